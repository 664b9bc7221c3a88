using Norvel.App;
using Norvel.Server;
using Norvel.Shell.Loading;

namespace Norvel.Rewards.Contests;

/// <summary>Loads the state of the current contest, again and again while the pupil looks at it.</summary>
public sealed class CompetitionsSystem : AppSystem, ITick, IAssignable
{
    public sealed class UpdatedCompetitionData
    {
        public CompetitionModel? currentCompetition;
        public StudentCompetitionData? currentCompetitionData;
    }

    float currentTimer;
    bool isUpdating;

    /// <summary>Seconds between two requests.</summary>
    public float threshold = 30;

    /// <summary>Raised when the response to the current request has arrived. Each callback runs only once.</summary>
    public event Action? OnServerUpdate;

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

    /// <summary>Loads the state of the current contest. If the request fails, the callback isn't called, and the known state stays.</summary>
    public void GetUpdatedCompetition(Action inCallback)
    {
        if (Models is not { currentStudent: { } pupil, currentCompetition: { } current }) return;
        OnServerUpdate += inCallback;
        if (isUpdating) return;
        isUpdating = true;
        // If the contest has ended, or if there was none, another one may have begun.
        if (current is { id: > 0, isOngoing: true }) Ask<UpdatedCompetitionData>(ApiList.UpdatedCompetition(pupil.id, current.id), pupil, Take);
        else Ask<LoadMainApp.CompetitionsData>(ApiList.Competition(pupil.id), pupil, LoadMainApp.AssignCompetitions);
    }

    void Ask<T>(string inAddress, UserModel inPupil, Action<T> inTake) where T : notnull
    {
        var request = DataBaseManager.CreateGetRequest(inAddress);
        request.sort = RequestSort.Silent;
        DataBaseManager.SendRequest(request, reply => End(() =>
        {
            // Another pupil may be playing by now, whose data must not change.
            if (Models.currentStudent?.id == inPupil.id) inTake(Json.Read<T>(reply));
        }), error =>
        {
            Host.Log.Error(error);
            OnServerUpdate = null;
            End(null);
        });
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
