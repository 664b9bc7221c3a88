using System.Numerics;
using Norvel.Play.Hud;
using Norvel.Ui;

namespace Norvel.Play.Feedback;

/// <summary>A button that grows into view and can be pressed only afterwards.</summary>
public sealed class ResultButton : Component
{
    const float Pop = 0.35f;

    public Button InnerButton { get; private set; } = null!;

    public static ResultButton Build(Builder inInside, string inName, string inTextId, ButtonLook inLook, string? inGlyph, float inWidth, bool inGlyphFirst = false, ButtonSize? inSize = null)
    {
        var size = inSize ?? Look.Large;
        var button = inInside.Push(inName, PlayLanguage.Text(inTextId), inLook, size).Size(inWidth, size.Height);
        if (inGlyph != null) ValidationButton.AddArrow(button, inGlyph, inGlyphFirst);
        return button.Object.Add(new ResultButton { InnerButton = button });
    }

    /// <summary>Hides the button. It can't be pressed until <see cref="PlayAnimation"/> has shown it again.</summary>
    public void ResetState()
    {
        Host.Tweens.Kill(Rect);
        InnerButton.TakesFocus = InnerButton.TakesEnter = false;
        Group.LetPress(false);
        Rect.Scale = Vector2.Zero;
    }

    /// <param name="inIsNext">Whether the Enter key presses this button.</param>
    public void PlayAnimation(bool inIsNext = false) => Rect.ScaleTo(1, Pop).Ease(EaseType.BackEaseOut).OnComplete(() =>
    {
        Group.LetPress(true);
        InnerButton.TakesFocus = true;
        // The Enter key works even if the pupil taps elsewhere and the button loses the focus.
        InnerButton.TakesEnter = inIsNext;
        if (inIsNext) InnerButton.Focus();
    });

    CanvasGroup Group => Get<CanvasGroup>() ?? Object.Add<CanvasGroup>();
}
