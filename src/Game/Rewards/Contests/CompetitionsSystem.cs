using Norvel.App;
using Norvel.Server;
using Norvel.Shell.Loading;

namespace Norvel.Rewards.Contests;

/// <summary>Asks how the current contest stands, again and again while a pupil looks at it.</summary>
public sealed class CompetitionsSystem : AppSystem, ITick, IAssignable
{
    public sealed class UpdatedCompetitionData
    {
        public CompetitionModel? currentCompetition;
        public StudentCompetitionData? currentCompetitionData;
    }

    float currentTimer;
    bool isUpdating;

    /// <summary>Seconds.</summary>
    public float threshold = 30;

    /// <summary>Everybody who asked is told when the request that is out has its answer.</summary>
    public event Action? OnServerUpdate;

    static PlayerModels Models => Application.GetPlayerModel()!;

    public void Assign()
    {
        currentTimer = 0;
        IsRun = false;
    }

    public void StartCounter() => IsRun = true;
    public void StopCounter() => IsRun = false;

    public void Tick()
    {
        if (!IsRun) return;
        currentTimer += Host.Clock.Delta;
        if (currentTimer < threshold) return;
        currentTimer = 0;
        Log($"Invoke Timer At Threshold: {threshold}", DebugColor.Blue);
        GetUpdatedCompetition(ShowNews);
    }

    static void ShowNews() => GetPanel<EventsPanel>()?.UpdateSection();

    /// <summary>Without an answer the callback isn't called, and what is known stays.</summary>
    public void GetUpdatedCompetition(Action inCallback)
    {
        if (Models is not { currentStudent: { } pupil, currentCompetition: { } current }) return;
        OnServerUpdate += inCallback;
        if (isUpdating) return;
        isUpdating = true;
        // Once it is over, or when none was on, another one may have begun.
        if (current is { id: > 0, isOngoing: true }) Ask<UpdatedCompetitionData>(ApiList.UpdatedCompetition(pupil.id, current.id), pupil, Take);
        else Ask<LoadMainApp.CompetitionsData>(ApiList.Competition(pupil.id), pupil, LoadMainApp.AssignCompetitions);
    }

    void Ask<T>(string inAddress, UserModel inPupil, Action<T> inTake) where T : notnull
    {
        var request = DataBaseManager.CreateGetRequest(inAddress);
        request.sort = RequestSort.Silent;
        DataBaseManager.SendRequest(request, reply => End(() =>
        {
            // Another child may be playing by now.
            if (Models.currentStudent?.id == inPupil.id) inTake(Json.Read<T>(reply));
        }), error =>
        {
            Host.Log.Error(error);
            OnServerUpdate = null;
            End(null);
        }, skipLock: true);
    }

    void End(Action? inTake)
    {
        isUpdating = false;
        var waiting = OnServerUpdate;
        OnServerUpdate = null;
        inTake?.Invoke();
        waiting?.Invoke();
    }

    void Take(UpdatedCompetitionData inNews)
    {
        if (inNews.currentCompetition == null) return;
        Models.currentCompetition = inNews.currentCompetition;
        Models.currentStudent!.currentCompetitionData = inNews.currentCompetitionData;
        if (!inNews.currentCompetition.isOngoing) GetUpdatedCompetition(ShowNews);
    }

    public override void ReleaseReferences() => OnServerUpdate = null;
}
