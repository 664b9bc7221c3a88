using Norvel.App;
using Norvel.Ui;

namespace Norvel.Accounts.Care;

/// <summary>A dialog that fades in over the screen of its host.</summary>
public abstract class CareDialog : InGameAsset
{
    const float FadeSeconds = 0.3f;
    /// <summary>Over the screens of a scene, below the new password.</summary>
    const int CardOrder = 14;

    Canvas canvas = null!;
    CanvasGroup group = null!, front = null!;
    Tween? fade;

    protected static PlayerPopUpsSystem PopUps => Application.Need<PlayerPopUpsSystem>();

    /// <summary>A card over the darkened screen.</summary>
    protected static T OnCard<T>(Builder inParent, string inName, float inWidth, float inHeight, out Builder outInside) where T : CareDialog, new()
    {
        var dialog = Begin<T>(inParent.Box(inName, Look.Scrim).Fill(), CardOrder, out var inside);
        var card = inside.Card("Card", 48).Size(inWidth, inHeight);
        card.Shadow = Look.Lifted;
        outInside = card.Inside();
        return dialog;
    }

    /// <param name="outInside">What lies there can be pressed once it has come; the ground keeps presses from what is beneath at once.</param>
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

    /// <summary>Brings a dialog over the screen of its host. It stays there for the next time.</summary>
    /// <param name="inFirst">Once, when it was made.</param>
    /// <param name="inAgain">Each time after that.</param>
    public static void Bring<T>(AddressableObjectsList inName, SceneObject inHost, Action<T> inFirst, Action<T> inAgain) where T : CareDialog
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
