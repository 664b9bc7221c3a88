using Norvel.App;

namespace Norvel.Ui;

/// <summary>Lets a progress bar grow to its value.</summary>
public sealed class ProgressAnimator : SceneBehaviour
{
    const float Start = 0.01f;

    Tween? growing;

    public Progress background = null!;
    public float progressDuration = 0.75f;
    public EaseType progressEase = EaseType.CubicEaseIn;

    /// <summary>Lets the bar grow from its beginning to this value, from 0 to 1.</summary>
    public void SetProgress(float inProgress)
    {
        SetProgressImmediately(MathF.Min(Start, inProgress));
        growing = Host.Tweens.To(this, () => background.Value, value => background.Value = value, inProgress, progressDuration).Ease(progressEase);
    }

    public void SetProgressImmediately(float inProgress)
    {
        growing?.Kill();
        background.Value = inProgress;
    }

    public void ChangeDirection(bool isLTR) => background.FromRight = !isLTR;

    public override void ReleaseReferences() => growing = null;
}

public static class ProgressVerbs
{
    public static ProgressAnimator Animated(this Progress inBar) => inBar.Object.Add(new ProgressAnimator { background = inBar });
}
