using System.Numerics;
using Norvel.App;
using SkiaSharp;

namespace Norvel.Presentation;

/// <summary>The ways to show a text. The numbers are those of <see cref="TextMode"/>.</summary>
public enum MultiTypeText { Plain = 0, RightToLeft = 1, Math = 2, Rich = 3 }

/// <summary>
/// The text of answer pieces, questions, labels and buttons. Callers choose how
/// it is shown, and can fit its size to the words as soon as the text is set.
/// </summary>
public sealed class MultiStyleText : SceneBehaviour
{
    Text? renderer;

    public string Content { get; private set; } = "";
    public MultiTypeText CurrentType { get; private set; }
    public RectTransform RectTransform => Rect;
    /// <summary>The component on the same object that draws the text.</summary>
    public Text Renderer => renderer ??= Get<Text>() ?? Object.Add<Text>();
    public RectTransform CurrentObjectTransform => Rect;
    public Text GetText() => Renderer;

    bool IsKnown => Enum.IsDefined(CurrentType);

    /// <summary>Returns the way to show a text: as mathematics if it contains some, otherwise by the direction of its surroundings.</summary>
    public static MultiTypeText KindFor(LayoutType inLayout, bool inIsMath = false) =>
        inIsMath ? MultiTypeText.Math : inLayout == LayoutType.RTL ? MultiTypeText.RightToLeft : MultiTypeText.Plain;

    /// <summary>A text with a fraction is drawn as mathematics, unless the caller has chosen rich text. With an unknown type, nothing is shown.</summary>
    public void SetText(string? inText, MultiTypeText inType, LayoutType inLayout)
    {
        Content = inText ?? "";
        var isPlain = inType is MultiTypeText.Plain or MultiTypeText.RightToLeft;
        CurrentType = isPlain && Content.Contains(@"\frac", StringComparison.Ordinal) ? MultiTypeText.Math : inType;
        Renderer.Enabled = IsKnown;
        if (!IsKnown) return;
        Renderer.Mode = (TextMode)CurrentType;
        Renderer.RightToLeft = inLayout == LayoutType.RTL;
        Renderer.Value = Content;
    }

    /// <summary>Sets the height that the text needs at the current width, and returns the size.</summary>
    public Vector2 SetAutoHeight()
    {
        UpdateHeight();
        return Rect.Size;
    }

    public void UpdateHeight()
    {
        if (IsKnown) Rect.Height = Renderer.PreferredHeight;
    }

    /// <summary>Sets the width that the text needs without wrapping, and returns the size.</summary>
    public Vector2 SetAutoWidth()
    {
        if (IsKnown) Rect.Width = Renderer.PreferredWidth;
        return Rect.Size;
    }

    public void StretchAll() => Rect.StretchToParent();

    public int GetFontSize() => IsKnown ? (int)Renderer.Size : 0;

    /// <summary>Rounds the size down to a whole number, except for mathematics.</summary>
    public void SetFontSize(float inSize)
    {
        if (IsKnown) Renderer.Size = CurrentType == MultiTypeText.Math ? inSize : MathF.Truncate(inSize);
    }

    public void SetLineSpacingSize(float inSpacing)
    {
        if (IsKnown && CurrentType != MultiTypeText.Math) Renderer.LineSpacing = inSpacing;
    }

    public void SetFont(string? inFont) => Renderer.Font = inFont;
    public void SetAlignment(TextAnchor inAnchor) => Renderer.Anchor = inAnchor;

    public void SetTextColor(SKColor inColor)
    {
        if (IsKnown) Renderer.Color = inColor;
    }

    /// <summary>Puts a mathematical text on one line.</summary>
    public void FixTextDraw()
    {
        if (CurrentType == MultiTypeText.Math) Renderer.Value = Renderer.Value.Replace('\n', ' ');
    }

    /// <summary>Removes the line breaks from a mathematical text, and returns whether there were any.</summary>
    public bool FixLine()
    {
        if (CurrentType != MultiTypeText.Math || Renderer.Value.AsSpan().IndexOfAny('\r', '\n') < 0) return false;
        Renderer.Value = Renderer.Value.Replace("\r", "").Replace("\n", "");
        return true;
    }

    public override void ReleaseReferences() => renderer = null;
}
