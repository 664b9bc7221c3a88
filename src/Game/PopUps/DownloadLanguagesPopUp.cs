using Norvel.App;
using Norvel.Ui;

namespace Norvel.PopUps;

/// <summary>Shows the progress of the download when the user has chosen another language.</summary>
public sealed partial class DownloadLanguagesPopUp : CardScreen
{
    Tween? moving, filling;
    Action? whenCancelled;

    public Progress progressFill = null!;
    /// <summary>Seconds.</summary>
    public float animationDuration = 0.3f;
    public EaseType animationEase = EaseType.QuadEaseInOut;

    public override void Initialize(Application app)
    {
        base.Initialize(app);
        CanvasGroup.Alpha = 0;
    }

    /// <param name="callback">Runs once the pop-up is open and the download may begin.</param>
    /// <param name="inCancelled">Runs when the user closes the pop-up.</param>
    public void OpenPopUp(Action? callback = null, string inLanguageName = "", Action? inCancelled = null)
    {
        whenCancelled = inCancelled;
        Arrange(inLanguageName);
        SetProgress(0);
        OpenPanel();
        Ground.Enabled = true;
        Move(0, () => callback?.Invoke());
    }

    /// <param name="inPart">From 0 to 1. At 1 the pop-up closes as soon as its bar is full.</param>
    public void UpdateProgression(float inPart)
    {
        filling?.Kill();
        filling = Host.Tweens.To(this, () => progressFill.Value, SetProgress, inPart, 1).Ease(EaseType.Linear);
        if (inPart >= 1 - 1e-6f) filling.OnComplete(ClosePopUp);
    }

    void Cancel()
    {
        var cancelled = whenCancelled;
        ClosePopUp();
        cancelled?.Invoke();
    }

    public void ClosePopUp()
    {
        if (!IsOpen) return;
        filling?.Kill();
        whenCancelled = null;
        IsOpen = false;
        Ground.Enabled = false;
        LetPress(false);
        Move(ClosedHeight, () =>
        {
            ClosePanelImmediately();
            SetProgress(0);
        });
    }

    void Move(float inHeight, Action inDone)
    {
        moving?.Kill();
        moving = Card.Rect.MoveToY(inHeight, animationDuration).Ease(animationEase).OnComplete(inDone);
    }

    public override void ReleaseReferences()
    {
        base.ReleaseReferences();
        moving = filling = null;
        whenCancelled = null;
    }
}
