using System.Collections;
using Norvel.App;
using Norvel.Editor.Chapter;
using Norvel.Server;

namespace Norvel.Editor;

/// <summary>
/// Waits for the last saves before the window closes or the author leaves a chapter.
/// If some changes can't be saved, the author is asked whether to leave anyway.
/// </summary>
public sealed class UnsavedWork : AppSystem
{
    /// <summary>Seconds to wait for the last saves.</summary>
    const double Patience = 3;
    internal const string NotKept = "What you changed last can’t be saved: the disk may be full.\nLeave anyway and lose it?";

    Routine? closing;

    static SavingDesk Desk => Need<SavingDesk>();

    public override void Initialize()
    {
        base.Initialize();
        Host.MayClose = () =>
        {
            if (GetPanel<PermanentUIPanel>() is { } chapter) chapter.Leave(inCloses: true);
            else if (Desk.Unkept == 0 && Host.Settings.Flush()) return true;
            else
            {
                closing?.Stop();
                closing = StartRoutine(SaveFirst(inCloses: true, Host.Close));
            }
            return false;
        };
    }

    /// <param name="inCloses">True when the window is to close, false when the author only leaves the chapter.</param>
    internal static IEnumerator SaveFirst(bool inCloses, Action inGo)
    {
        var (clock, settings) = (GameHost.Current.Clock, GameHost.Current.Settings);
        var until = clock.Seconds + Patience;
        while (Desk.Unsaved > Desk.Refused && !Desk.IsOffline && clock.Seconds < until) yield return null;
        // Flush waits for the disk, which may be slow. So it is called once here, and not in MayGo, which the message below calls in every frame.
        var isKept = !inCloses || settings.Flush();
        if (MayGo())
        {
            inGo();
            yield break;
        }
        if (isKept && inCloses && Desk.Unkept == 0) Need<EditorPopupsSystem>().YesOrNoInfo(SavingState.LeaveForNow(Desk, "Close now?"), inGo, null, MayGo);
        else Need<EditorPopupsSystem>().YesOrNoWarning(isKept ? SavingState.LeaveAllTheSame(Desk) : NotKept, inGo, null, MayGo);

        // If the window closes while no chapter is open, changes that are stored on this device
        // don't count, because the message about them needs the title of the open chapter.
        bool MayGo() => isKept && (inCloses && GetPanel<PermanentUIPanel>() == null ? Desk.Unkept : Desk.Unsaved) == 0;
    }

    public override void ReleaseReferences() => Host.MayClose = null;
}
