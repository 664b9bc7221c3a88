/*
 * Lays out the sign-in form, with the brand on the left half and the entries and button on the
 * right. Build stores the controls in the panel's fields. Initialize subscribes to them, so Build
 * has to run first.
 */
using Norvel.Ui;
using Norvel.Ui.Staff;

namespace Norvel.Editor.SignIn;

partial class EditorSignInPanel
{
    const float FormWidth = 562, FieldHeight = 72;

    StaffBusy busy = null!;

    public static EditorSignInPanel Build(Builder inScene)
    {
        var panel = inScene.Box("EditorSignIn", Look.Paper).Fill().Object.Add<EditorSignInPanel>();
        var side = panel.Inside().Box("Side", StaffLook.Page);
        // A size delta of zero makes the box fill exactly the area between its anchors.
        side.Rect.AnchorMin = default;
        side.Rect.AnchorMax = new(0.5f, 1);
        side.Rect.SizeDelta = side.Rect.AnchoredPosition = default;
        var brand = EditorBrand.Build(side.Inside());
        // The intro's animation also ends with the last lamp lit.
        brand.Light(brand.loadingImages.Count - 1, true);

        var half = panel.Inside().Group("Half");
        half.Rect.AnchorMin = new(0.5f, 0);
        half.Rect.AnchorMax = new(1, 1);
        half.Rect.SizeDelta = half.Rect.AnchoredPosition = default;
        var form = half.Inside().Group("Form").Size(FormWidth, 620).Inside();
        form.Text("Title", "Sign in", 54, 800, Look.Ink, TextAnchor.MiddleLeft).At(Anchor.UpperLeft).Size(FormWidth, 76);
        form.Text("For whom", "For the people who write the lessons.", StaffLook.TextSize, 500, Look.InkSoft, TextAnchor.MiddleLeft).At(Anchor.UpperLeft, 0, -76).Size(FormWidth, 40);
        panel.username = Field(form, "User name", 178);
        panel.password = Field(form, "Password", 302);
        panel.password.Content = InputContent.Masked;
        panel.signInButton = form.StaffPush("Sign in", "Sign in", StaffLook.Next, "next", true).Size(FormWidth, 80).At(Anchor.UpperLeft, 0, -418);
        panel.busy = form.StaffBusy("Waiting").At(Anchor.UpperLeft, 0, -518).Hidden();
        return panel;
    }

    /// <summary>
    /// inTop counts down from the form's upper edge, hence the minus: 178 plus the height of 72
    /// ends at 250, which leaves 52 before the password at 302.
    /// </summary>
    static InputField Field(Builder inForm, string inName, float inTop) =>
        inForm.StaffEntry(inName).Size(FormWidth, FieldHeight).At(Anchor.UpperLeft, 0, -inTop).Labelled(inName).Field;
}
