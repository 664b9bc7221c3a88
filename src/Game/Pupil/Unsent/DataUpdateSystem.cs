using Norvel.App;

namespace Norvel.Pupil.Unsent;

/// <summary>Sends the results that couldn't be sent earlier, because the program had ended or the connection was lost.</summary>
public sealed class DataUpdateSystem : AppSystem
{
    public override void Initialize()
    {
        base.Initialize();
        if (Application.GetPlayerModel() is { currentStudent: { } pupil } && PendingScores.Read(pupil.id).Count > 0) Outbox.Send(pupil.id);
    }

    public override void ReleaseReferences() { }
}
