using System.Collections;
using Norvel.App;
using Norvel.Editor.Chapter;
using Norvel.Server;

namespace Norvel.Editor;

/// <summary>Nobody closes the window or leaves a chapter over changes that the back-end doesn't have, unless they say that it doesn't matter.</summary>
public sealed class UnsavedWork : AppSystem
{
    /// <summary>Seconds for the last saves.</summary>
    const double Patience = 3;
    const string NotKept = "What you changed last can’t be saved: the disk may be full.\nLeave anyway and lose it?";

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

    /// <param name="inCloses">The program ends. What lies on the device is sent when the chapter is opened again.</param>
    internal static IEnumerator SaveFirst(bool inCloses, Action inGo)
    {
        var (clock, settings) = (GameHost.Current.Clock, GameHost.Current.Settings);
        var until = clock.Seconds + Patience;
        while (Desk.Unsaved > Desk.Refused && !Desk.IsOffline && clock.Seconds < until) yield return null;
        // Asked once, for the disk may be slow.
        var isKept = !inCloses || settings.Flush();
        if (MayGo())
        {
            inGo();
            yield break;
        }
        if (isKept && inCloses && Desk.Unkept == 0) Need<EditorPopupsSystem>().YesOrNoInfo(SavingState.CloseForNow(Desk), inGo, null, MayGo);
        else Need<EditorPopupsSystem>().YesOrNoWarning(isKept ? SavingState.LeaveAllTheSame(Desk) : NotKept, inGo, null, MayGo);

        // Only over an open chapter can anybody say where the rest is that lies on the device.
        bool MayGo() => isKept && (inCloses && GetPanel<PermanentUIPanel>() == null ? Desk.Unkept : Desk.Unsaved) == 0;
    }

    public override void ReleaseReferences() => Host.MayClose = null;
}
