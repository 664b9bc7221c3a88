using Norvel.App;
using Norvel.Figure;
using Norvel.Ui;
using Norvel.Ui.Scenery;

namespace Norvel.Accounts.SignIn;

/// <summary>The half of the sign-in that shows Tumbo, and the background of its forms. It stays while the forms change.</summary>
public sealed class SignInPicture : AppPanel
{
    public static SignInPicture Build(Builder inScene)
    {
        var panel = inScene.Box("Sign-in picture", Look.Cream).Fill().Object.Add(new SignInPicture { permanent = true });
        var side = panel.Inside().Group("Half").TakeHalf(inIsSecond: false);
        var valley = side.Inside().Scenery(SceneryKind.SignIn);
        valley.OnGround.Tumbo("Tumbo").Standing(960, 904, 460, 483).Play(TumboState.Happy);
        side.Inside().Wordmark(119).At(Anchor.Top, 0, -88);
        side.Inside().Text("Slogan", UiTexts.Get("AppSlogan"), 38, 600, Look.Ink).At(Anchor.Top, 0, -214).Size(800, 60);
        return panel;
    }
}
