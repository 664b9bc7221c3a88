using Norvel.Engine;
using Norvel.Ui;

namespace Norvel.Shell.Hub;

/// <summary>For screens that are put together anew in each language. Places are given as they are for reading from the left.</summary>
static class Sides
{
    public static bool AreSwapped => UiTexts.IsRightToLeft;

    /// <summary>Where a line begins.</summary>
    public static TextAnchor Start => AreSwapped ? TextAnchor.MiddleRight : TextAnchor.MiddleLeft;

    public static Anchor Of(Anchor inAnchor) => AreSwapped ? inAnchor + 2 - 2 * ((int)inAnchor % 3) : inAnchor;

    /// <summary>Like <see cref="Layout.At"/>, and on the other side where people read from the right.</summary>
    public static T Put<T>(this T inThing, Anchor inAnchor, float inX = 0, float inY = 0) where T : Component =>
        inThing.At(Of(inAnchor), AreSwapped ? -inX : inX, inY);

    /// <summary>Several lines are easier to read than small ones; the text shrinks only when they don't fit. Call it when the words have changed.</summary>
    public static void PreferLines(this Text inText)
    {
        inText.Overflow = TextOverflow.Overflow;
        if (inText.PreferredHeight > inText.Rect.Height) inText.Overflow = TextOverflow.Shrink;
    }

    /// <summary>Picture and word stand together in the middle of their button, the picture first.</summary>
    public static Button Centred(this Button inButton, float inSide, float inGap = 20)
    {
        var dress = inButton.Dress();
        var (label, picture) = (dress.Label!, dress.Picture!);
        var width = inButton.Rect.SizeDelta.X;
        var word = MathF.Min(label.PreferredWidth + 2, width - inSide - inGap - 48);
        label.Size(word, inButton.Rect.SizeDelta.Y - 16).Put(Anchor.Center, (inSide + inGap) / 2);
        picture.Size(inSide, inSide).Put(Anchor.Center, -(word + inGap) / 2);
        return inButton;
    }
}
