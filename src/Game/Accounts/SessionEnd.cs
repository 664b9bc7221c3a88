using Norvel.Accounts.SignIn;
using Norvel.App;
using Norvel.Server;
using Norvel.Ui;

namespace Norvel.Accounts;

/// <summary>
/// Leads to the sign-in once the back-end no longer knows who is signed in here: a new password was chosen on another device, or the
/// account was deleted there. Whoever plays a chapter plays on until they leave it.
/// </summary>
public sealed class SessionEnd : AppSystem, ITick
{
    public void Tick()
    {
        if (DataBaseManager.HasSessionEnded && !Application.IsLoadingScene && Application.CurrentScene != PlayerSceneName.InGame) LeadToSignIn();
    }

    static void LeadToSignIn()
    {
        // What could not be loaded was for somebody who is no longer here.
        GetSystem<ServerMessages>()?.lostInternetPanel?.ClosePopup();
        var models = Application.GetPlayerModel()!;
        // What is typed goes with the screen, also when its save has led here.
        var reason = UnsavedForms.Warn(UiTexts.Get("SignedOutElsewhere"));
        models.ForgetParent();
        models.GoToSignIn(() => Need<PlayerPopUpsSystem>().QuickInfo(reason, Need<PhoneSectionPanel>().TypePhone));
    }

    public override void ReleaseReferences() { }
}
