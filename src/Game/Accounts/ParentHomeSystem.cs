using Norvel.Accounts.Children;
using Norvel.App;
using Norvel.App.Tools;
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

    void SignOut()
    {
        this.LeaveTrace("ParentSignOut");
        Panel.loadingScreen.Open();
        var request = DataBaseManager.CreatePostRequest(ApiList.SignOut());
        if (GetSystem<PushNotificationsSystem>() is { } messages)
        {
            request.form.Add("token", messages.DeviceToken());
            messages.StopListening();
        }
        DataBaseManager.SendRequestGeneric<object>(request, _ => Leave(), (error, _) =>
        {
            Host.Log.Error($"Error Occurred while signing out: {error}\n *Going back to Auth scene...");
            Leave();
        });
    }

    /// <summary>Whatever the back-end said: on this device nobody is signed in any more.</summary>
    void Leave()
    {
        var models = Application.GetPlayerModel()!;
        models.ForgetStudent();
        models.ClearUsers();
        models.avatarIconHolder.ClearAll();
        Host.Settings.Delete(models.playerPrefKeys.accessToken);
        Host.Settings.Delete(models.playerPrefKeys.lastStudentKey);
        DataBaseManager.RemoveToken();
        Application.LoadPlayerScene(PlayerSceneName.Authentication);
    }

    public override void ReleaseReferences()
    {
        panel = null;
        studentSystem = null;
        popups = null;
    }
}
