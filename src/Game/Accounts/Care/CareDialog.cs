using Norvel.App;
using Norvel.Ui;

namespace Norvel.Accounts.Care;

/// <summary>A dialog that fades in over the screen of its host.</summary>
public abstract class CareDialog : InGameAsset
{
    const float FadeSeconds = 0.3f;
    /// <summary>The sort order of cards: above the screens of a scene, below the dialog for a new password.</summary>
    const int CardOrder = 14;

    Canvas canvas = null!;
    CanvasGroup group = null!, front = null!;
    Tween? fade;

    protected static PlayerPopUpsSystem PopUps => Application.Need<PlayerPopUpsSystem>();

    /// <summary>Creates a dialog that is a card over the darkened screen.</summary>
    protected static T OnCard<T>(Builder inParent, string inName, float inWidth, float inHeight, out Builder outInside) where T : CareDialog, new()
    {
        var dialog = Begin<T>(inParent.Box(inName, Look.Scrim).Fill(), CardOrder, out var inside);
        var card = inside.Card("Card", 48).Size(inWidth, inHeight);
        card.Shadow = Look.Lifted;
        outInside = card.Inside();
        return dialog;
    }

    /// <param name="outInside">Builds the content, which can be pressed once the dialog has
    /// faded in. The background blocks presses on the screen below from the start.</param>
    protected static T Begin<T>(Box inGround, int inOrder, out Builder outInside) where T : CareDialog, new()
    {
        var dialog = inGround.Object.Add(new T { canvas = inGround.Object.Add<Canvas>(), group = inGround.Object.Add<CanvasGroup>() });
        dialog.canvas.Order = inOrder;
        dialog.canvas.Enabled = false;
        dialog.group.Alpha = 0;
        dialog.front = inGround.Inside().Group("Front").Fill();
        outInside = dialog.front.Inside();
        return dialog;
    }

    /// <summary>Opens a dialog over the screen of its host. The dialog stays there and is used again the next time.</summary>
    /// <param name="inFirst">Called the first time, after the dialog was created.</param>
    /// <param name="inAgain">Called each time after that.</param>
    public static void Open<T>(AddressableObjectsList inName, SceneObject inHost, Action<T> inFirst, Action<T> inAgain) where T : CareDialog
    {
        if (inHost.Children.Select(static child => child.Get<T>()).FirstOrDefault(static dialog => dialog.IsAlive()) is { } known) inAgain(known);
        else Application.Need<AddressableObjectsSystem>().GetAsset(inName, asset => inFirst((T)asset), inHost);
    }

    protected void Show(bool inIsShown)
    {
        group.LetPress(inIsShown);
        front.LetPress(false);
        canvas.Enabled = canvas.Enabled || inIsShown;
        fade?.Kill();
        fade = group.FadeTo(inIsShown ? 1 : 0, FadeSeconds).OnComplete(() =>
        {
            front.LetPress(inIsShown);
            canvas.Enabled = inIsShown;
        });
    }

    public override void ReleaseReferences()
    {
        base.ReleaseReferences();
        fade?.Kill();
    }
}
