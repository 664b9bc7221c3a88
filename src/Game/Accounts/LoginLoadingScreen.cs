using Norvel.App;
using Norvel.Ui;
using Norvel.Ui.Scenery;

namespace Norvel.Accounts;

/// <summary>Covers a form while its request is running, and asks the user to wait. If the response comes at once, nothing is shown.</summary>
public sealed class LoginLoadingScreen : SceneBehaviour
{
    const float Patience = 0.15f, FadeSeconds = 0.15f;
    /// <summary>Seconds until the user can cancel the request.</summary>
    internal const float LongWait = 4;
    /// <summary>The sort order: above the other panels of the screen, below messages.</summary>
    const int Order = 13;

    CanvasGroup form = null!, group = null!;
    BusyCover cover = null!;
    Action? givenUp;
    Tween? appearing;

    public bool IsOpen => cover.IsShown;

    /// <param name="inForm">The form that can't be pressed meanwhile. The cover lies above it, in the same parent.</param>
    public static LoginLoadingScreen Build(CanvasGroup inForm)
    {
        var cover = inForm.Object.Parent!.Inside().BusyCover(UiTexts.Get("BusyMoment"));
        var screen = inForm.Object.Parent!.Add<LoginLoadingScreen>();
        screen.form = inForm;
        screen.cover = cover;
        screen.group = cover.Object.Add<CanvasGroup>();
        cover.Object.Add<Canvas>().Order = Order;
        cover.OnCancel += () => screen.givenUp?.Invoke();
        return screen;
    }

    /// <param name="inGiveUp">Called when the user cancels. Null if the user can't go on without the response.</param>
    public void Open(Action? inGiveUp = null)
    {
        if (IsOpen) return;
        givenUp = inGiveUp;
        if (inGiveUp != null) CallLater(nameof(LongWait), cover.OfferToCancel, LongWait);
        form.LetPress(false);
        cover.IsShown = true;
        group.Alpha = 0;
        appearing = Host.Tweens.After(this, Patience, () => appearing = group.FadeTo(1, FadeSeconds));
    }

    public void Close()
    {
        CancelCall(nameof(LongWait));
        appearing?.Kill();
        cover.IsShown = false;
        form.LetPress(true);
    }

    public override void ReleaseReferences()
    {
        appearing?.Kill();
        givenUp = null;
    }
}
