using Norvel.Ui;
using SkiaSharp;

namespace Norvel.Accounts;

/// <summary>Extension methods that build the parents' screens.</summary>
static class AccountVerbs
{
    /// <summary>The width of the forms for phone numbers, passwords and codes.</summary>
    public const float FormWidth = 632;

    /// <summary>Adds a line of text over the whole width of a form.</summary>
    public static Text Line(this Builder inForm, string inTextId, float inTop, float inSize, int inWeight, SKColor inColor)
    {
        var text = inForm.Text(inTextId, UiTexts.Get(inTextId), inSize, inWeight, inColor, Reading.Program.Start).Edge(Anchor.Top, inSize * 1.5f, inDistance: inTop - inSize * 0.75f);
        text.Overflow = TextOverflow.Shrink;
        return text;
    }

    /// <summary>Adds a button that consists of its text alone.</summary>
    public static Button Link(this Builder inInside, string inName, string inText = "")
    {
        var link = inInside.Push(inName, inText, new ButtonLook(SKColors.Transparent, SKColors.Transparent, Look.Lagoon), new ButtonSize(64, 16, 0, 32));
        link.Dress().Label!.Fill();
        return link;
    }

    /// <summary>Fills the first or the second half of the screen, in reading order.</summary>
    public static T TakeHalf<T>(this T inThing, bool inIsSecond) where T : Component
    {
        var (rect, start) = (inThing.Rect, inIsSecond != Reading.Program.FromRight ? 0.5f : 0);
        rect.AnchorMin = new(start, 0);
        rect.AnchorMax = new(start + 0.5f, 1);
        rect.SizeDelta = rect.AnchoredPosition = default;
        return inThing;
    }
}
