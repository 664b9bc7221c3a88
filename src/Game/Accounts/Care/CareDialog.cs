using Norvel.App;
using Norvel.Ui;

namespace Norvel.Accounts.Care;

/// <summary>A dialog that fades in over the screen of its host. The host keeps it and opens it again.</summary>
public abstract class CareDialog : InGameAsset
{
    const float FadeSeconds = 0.3f;

    Canvas canvas = null!;
    CanvasGroup group = null!;
    Tween? fade;

    protected static T Begin<T>(Box inGround, int inOrder) where T : CareDialog, new()
    {
        var dialog = inGround.Object.Add(new T { canvas = inGround.Object.Add<Canvas>(), group = inGround.Object.Add<CanvasGroup>() });
        dialog.canvas.Order = inOrder;
        dialog.canvas.Enabled = false;
        dialog.group.Alpha = 0;
        return dialog;
    }

    protected void Show(bool inIsShown)
    {
        group.LetPress(false);
        canvas.Enabled = canvas.Enabled || inIsShown;
        fade?.Kill();
        fade = group.FadeTo(inIsShown ? 1 : 0, FadeSeconds).OnComplete(() =>
        {
            group.LetPress(inIsShown);
            canvas.Enabled = inIsShown;
        });
    }

    public override void ReleaseReferences()
    {
        base.ReleaseReferences();
        fade?.Kill();
    }
}
