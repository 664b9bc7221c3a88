using Norvel.Accounts.SignIn;
using Norvel.App;
using Norvel.Server;
using Norvel.Ui;

namespace Norvel.Accounts;

/// <summary>
/// Opens the sign-in once the back-end no longer knows the user who is signed in here: a new password was chosen on another device, or
/// the account was deleted there. A pupil who is playing a chapter can finish it first.
/// </summary>
public sealed class SessionEnd : AppSystem, ITick
{
    public override void Initialize()
    {
        base.Initialize();
        Need<ServerMessages>().signOut = this.SignOut;
    }

    public void Tick()
    {
        if (DataBaseManager.HasSessionEnded && !Application.IsLoadingScene && Application.CurrentScene != PlayerSceneName.InGame) LeadToSignIn();
    }

    static void LeadToSignIn()
    {
        // The message about a lost connection concerned the user who is being signed out.
        GetSystem<ServerMessages>()?.lostInternetPanel?.ClosePopup();
        var models = Application.GetPlayerModel()!;
        // If unsaved texts are lost with the screen, the message says so. Their failed save may be what has led here.
        var reason = UnsavedForms.Warn(UiTexts.Get("SignedOutElsewhere"));
        models.ForgetParent();
        models.GoToSignIn(() => Need<PlayerPopUpsSystem>().QuickInfo(reason, Need<PhoneSectionPanel>().TypePhone));
    }

    public override void ReleaseReferences() { }
}
