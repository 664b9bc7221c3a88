using System.Collections;
using Norvel.Accounts.Children;
using Norvel.App;
using Norvel.Pupil.Counters;
using Norvel.Server;
using Norvel.Ui;

namespace Norvel.Accounts;

/// <summary>Opens the parent's home, and leaves it: by closing the program or by signing out.</summary>
public sealed class ParentHomeSystem : AppSystem
{
    /// <summary>When a parent signs out, the program waits at most this many seconds for the children's results to be sent.</summary>
    const float Patience = 5;

    ParentHomePanel? panel;
    StudentListSystem? studentSystem;
    PlayerPopUpsSystem? popups;

    public string quitAppMessageId = "LeaveAppQuestion", disconnectMessageId = "SignOutQuestion", keptMessageId = "SignOutKept";

    ParentHomePanel Panel => panel = panel.OrNull() ?? Need<ParentHomePanel>();
    StudentListSystem StudentSystem => studentSystem ??= Need<StudentListSystem>();
    PlayerPopUpsSystem Popups => popups ??= Need<PlayerPopUpsSystem>();

    public void OpenHome()
    {
        Panel.OpenPanel();
        StudentSystem.GenerateStudents();
    }

    public void CloseApp() =>
        Popups.QuickChoice(UnsavedForms.Warn(UiTexts.Get(quitAppMessageId)), Quit, null, UiTexts.Get("LeaveAppYes"), UiTexts.Get("LeaveAppNo"));

    void Quit()
    {
        this.LeaveTrace("Quit app");
        Host.Close();
    }

    public void Disconnect()
    {
        if (Need<UserProgressTracker>().HasKept) StartRoutine(SendBefore());
        else AskToSignOut(disconnectMessageId);
    }

    /// <summary>Sends the children's results before the parent signs out, because that is impossible afterwards.</summary>
    IEnumerator SendBefore()
    {
        Application.Interactive = false;
        var tracker = Need<UserProgressTracker>();
        tracker.SendKeptSoon();
        var end = Host.Clock.Seconds + Patience;
        while (tracker.HasKept && Host.Clock.Seconds < end && GetSystem<InternetCheckSystem>() is { Status: ConnectionStatus.Connected }) yield return null;
        Application.Interactive = true;
        AskToSignOut(tracker.HasKept ? keptMessageId : disconnectMessageId);
    }

    void AskToSignOut(string inMessageId) =>
        Popups.QuickChoice(UnsavedForms.Warn(UiTexts.Get(inMessageId)), this.SignOut, null, UiTexts.Get("SignOutButton"), UiTexts.Get("ButtonCancel"));

    public override void ReleaseReferences()
    {
        panel = null;
        studentSystem = null;
        popups = null;
    }
}
