using Norvel.App;
using Norvel.Server;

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
        GetUpdatedCompetition(static () => GetPanel<EventsPanel>()?.UpdateSection());
    }

    /// <summary>Without an answer the callback isn't called, and what is known stays.</summary>
    public void GetUpdatedCompetition(Action inCallback)
    {
        if (Models is not { currentStudent: { } pupil, currentCompetition: { id: > 0 } current }) return;
        OnServerUpdate += inCallback;
        if (isUpdating) return;
        isUpdating = true;
        var request = DataBaseManager.CreateGetRequest(ApiList.UpdatedCompetition(pupil.id, current.id));
        request.isSilent = true;
        DataBaseManager.SendRequest(request, reply => End(() => Take(pupil.id, Json.Read<UpdatedCompetitionData>(reply))), error =>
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

    // Another child may be playing by now.
    static void Take(int inPupil, UpdatedCompetitionData inNews)
    {
        if (Models.currentStudent is not { } pupil || pupil.id != inPupil || inNews.currentCompetition == null) return;
        Models.currentCompetition = inNews.currentCompetition;
        pupil.currentCompetitionData = inNews.currentCompetitionData;
    }

    public override void ReleaseReferences() => OnServerUpdate = null;
}
