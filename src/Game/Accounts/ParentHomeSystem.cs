using Norvel.Accounts.Children;
using Norvel.App;
using Norvel.Server;
using Norvel.Ui;

namespace Norvel.Accounts;

/// <summary>Opens the parent's home, and leaves it: by closing the program or by signing out.</summary>
public sealed class ParentHomeSystem : AppSystem
{
    ParentHomePanel? panel;
    StudentListSystem? studentSystem;
    PlayerPopUpsSystem? popups;

    public string quitAppMessageId = "LeaveAppQuestion", disconnectMessageId = "SignOutQuestion";

    ParentHomePanel Panel => panel = panel.OrNull() ?? Need<ParentHomePanel>();
    StudentListSystem StudentSystem => studentSystem ??= Need<StudentListSystem>();
    PlayerPopUpsSystem Popups => popups ??= Need<PlayerPopUpsSystem>();

    public void OpenHome()
    {
        Panel.OpenPanel();
        StudentSystem.GenerateStudents();
    }

    public void CloseApp() =>
        Popups.QuickChoice(UiTexts.Get(quitAppMessageId), Quit, null, UiTexts.Get("LeaveAppYes"), UiTexts.Get("LeaveAppNo"));

    void Quit()
    {
        this.LeaveTrace("Quit app");
        Host.Close();
    }

    public void Disconnect() =>
        Popups.QuickChoice(UiTexts.Get(disconnectMessageId), SignOut, null, UiTexts.Get("SignOutButton"), UiTexts.Get("ButtonCancel"));

    /// <summary>The back-end hears of it when it can be reached; on this device it holds at once.</summary>
    void SignOut()
    {
        this.LeaveTrace("ParentSignOut");
        var models = Application.GetPlayerModel()!;
        var request = DataBaseManager.CreatePostRequest(ApiList.SignOut());
        if (GetSystem<PushNotificationsSystem>() is { } messages) request.form.Add("token", messages.DeviceToken());
        // Sent again later, it would sign out whoever is there by then.
        request.isSilent = true;
        models.ForgetParent();
        DataBaseManager.SendRequestGeneric<object>(request, null, (error, _) => Host.Log.Error("Error Occurred while signing out: " + error), skipLock: true);
        models.GoToSignIn();
    }

    public override void ReleaseReferences()
    {
        panel = null;
        studentSystem = null;
        popups = null;
    }
}
