/*
 * Passes name and password to EditorSignInSystem. The system reports back through ISignInForm:
 * ShowWaiting(true) before the request goes out, ShowWaiting(false) on either outcome, then
 * TypePassword after an error. The button works only while both entries have text and no response
 * is pending.
 */
using Norvel.App;

namespace Norvel.Editor.SignIn;

/// <summary>The form in which a member of staff signs in with name and password.</summary>
public sealed partial class EditorSignInPanel : AppPanel, ISignInForm
{
    EditorSignInSystem? system;
    bool isWaiting;

    public InputField username = null!, password = null!;
    public Button signInButton = null!;

    public override void Initialize(Application app)
    {
        base.Initialize(app);
        signInButton.OnClick += OnClickSignIn;
        username.OnChanged += _ => UpdateSignInBtnState();
        password.OnChanged += _ => UpdateSignInBtnState();
        username.OnSubmitted += _ => password.Focus();
        // Submitting bypasses the button, so its state is checked here; otherwise an empty name or
        // a second request could go out.
        password.OnSubmitted += _ =>
        {
            if (signInButton.IsInteractable) OnClickSignIn();
        };
        UpdateSignInBtnState();
    }

    public override void OpenPanel(Action? callback = null)
    {
        base.OpenPanel(callback);
        username.Focus();
    }

    public void UpdateSignInBtnState() => signInButton.Interactable = !isWaiting && username.Value.Length > 0 && password.Value.Length > 0;

    public void OnClickSignIn() => (system ??= Need<EditorSignInSystem>()).OnTryLogin(username.Value, password.Value, this);

    public void TypePassword() => password.Focus();

    public void ShowWaiting(bool inIsWaiting)
    {
        // Set first, because UpdateSignInBtnState reads it.
        isWaiting = inIsWaiting;
        busy.Object.Active = inIsWaiting;
        UpdateSignInBtnState();
    }

    public override void ReleaseReferences()
    {
        base.ReleaseReferences();
        system = null;
    }
}
