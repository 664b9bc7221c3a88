/*
 * Shows and hides a dialog through its canvas, opacity and response to presses. The immediate
 * methods end a running fade and set all three at once, while the others finish their work when
 * the fade ends.
 */
using Norvel.App;

namespace Norvel.Ui;

/// <summary>A dialog inside a panel, which fades in and out by itself.</summary>
public abstract class PanelBase : SceneBehaviour
{
    Canvas? canvas;
    CanvasGroup? group;
    Tween? fade;

    public float panelFadeSpeed = 0.15f;

    public Canvas Canvas => canvas ??= Get<Canvas>() ?? Object.Add<Canvas>();
    public CanvasGroup CanvasGroup => group ??= Get<CanvasGroup>() ?? Object.Add<CanvasGroup>();

    public void OpenDialogImmediately()
    {
        fade?.Kill();
        Canvas.Enabled = true;
        CanvasGroup.Alpha = 1;
        CanvasGroup.LetPress(true);
    }

    public void OpenDialog(Action? inCallBack = null)
    {
        CanvasGroup.Alpha = 0;
        Canvas.Enabled = true;
        Fade(1, () =>
        {
            CanvasGroup.LetPress(true);
            inCallBack?.Invoke();
        });
    }

    public void CloseDialogImmediately()
    {
        fade?.Kill();
        CanvasGroup.Alpha = 0;
        CanvasGroup.LetPress(false);
        Canvas.Enabled = false;
    }

    public void CloseDialog(Action? callBack = null)
    {
        // Presses stop before the fade, and keyboard focus inside the dialog is dropped, so a
        // disappearing dialog takes no input.
        CanvasGroup.LetPress(false);
        Fade(0, () =>
        {
            Canvas.Enabled = false;
            callBack?.Invoke();
        });
    }

    void Fade(float inTo, Action inDone)
    {
        // Otherwise, a closing fade could still switch off the canvas after the dialog was
        // reopened.
        fade?.Kill();
        fade = CanvasGroup.FadeTo(inTo, panelFadeSpeed).OnComplete(inDone);
    }

    public override void ReleaseReferences()
    {
        canvas = null;
        group = null;
    }
}
