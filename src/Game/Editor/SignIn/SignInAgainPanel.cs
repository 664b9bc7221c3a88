using Norvel.App;
using Norvel.Ui;
using Norvel.Ui.Staff;

namespace Norvel.Editor.SignIn;

/// <summary>
/// Asks for the password over the open screen after the session has ended. Another member of staff can only sign in after signing out here.
/// </summary>
public sealed class SignInAgainPanel : StaffDialog, ISignInForm
{
    /// <summary>The drawing order: above all forms and dialogs of a scene, below its messages.</summary>
    const int Order = 18;
    const float Width = 720, Half = (Width - 2 * Edge - 16) / 2;

    InputField username = null!, password = null!;
    Button signInButton = null!;
    StaffBusy busy = null!;
    Component note = null!;
    bool isWaiting;

    public static SignInAgainPanel Build(Builder inScene)
    {
        var panel = inScene.StaffDialog<SignInAgainPanel>("SignInAgain", "Sign in again", Width, 460, Order);
        panel.Explain("Your session has ended.");
        var inside = panel.Card.Inside();
        var name = inside.StaffEntry("User name").Size(Half, 72).At(Anchor.UpperLeft, Edge, -160).Labelled("User name");
        name.Frame.Color = StaffLook.Page;
        panel.username = name.Field;
        panel.username.Interactable = false;
        panel.password = inside.StaffEntry("Password again").Size(Half, 72).At(Anchor.UpperRight, -Edge, -160).Labelled("Password").Field;
        panel.password.Content = InputContent.Masked;
        var note = inside.Group("Note").At(Anchor.UpperLeft, Edge, -256).Size(Width - 2 * Edge, 44);
        note.Inside().Image("Glyph", inScene.Host.Pictures.Glyph("info", Look.Lagoon)).At(Anchor.Left).Size(30, 30).Untouchable();
        note.Inside().Text("Text", "Nothing that you typed is lost.", 24, 500, Look.InkSoft, TextAnchor.MiddleLeft).Fill(44, 0, 0, 0);
        panel.note = note;
        panel.busy = inside.StaffBusy("Waiting").At(Anchor.UpperLeft, Edge, -256).Hidden();
        inside.StaffPush("Leave", "Sign out", inGlyph: "exit").At(Anchor.LowerLeft, Edge, Edge).OnClick += static () => Need<EditorSignInSystem>().TryLeave();
        panel.signInButton = inside.StaffPush("Sign in again", "Sign in", StaffLook.Next).Width(220).At(Anchor.LowerRight, -Edge, Edge);
        return panel;
    }

    public override void Initialize(Application app)
    {
        base.Initialize(app);
        signInButton.OnClick += Send;
        password.OnChanged += _ => ShowWaiting(isWaiting);
        password.OnSubmitted += _ =>
        {
            if (signInButton.IsInteractable) Send();
        };
    }

    public override void OpenPanel(Action? callback = null)
    {
        username.SetSilently(Application.GetEditorModel()!.editorUserModel?.username ?? "");
        password.SetSilently("");
        ShowWaiting(false);
        // The password can only get the focus once the panel is completely open.
        base.OpenPanel(() =>
        {
            // An author who is typing into the chapter must not continue in the password.
            if (!Host.Keyboard.IsWriting) password.Focus();
            callback?.Invoke();
        });
    }

    void Send() => Need<EditorSignInSystem>().OnTryLogin(username.Value, password.Value, this);

    public void TypePassword() => password.Focus();

    public void ShowWaiting(bool inIsWaiting)
    {
        isWaiting = inIsWaiting;
        busy.Object.Active = inIsWaiting;
        note.Object.Active = !inIsWaiting;
        signInButton.Interactable = !inIsWaiting && password.Value.Length > 0;
    }
}
