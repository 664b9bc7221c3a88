using Norvel.App;
using Norvel.Presentation;
using Norvel.Ui;
using SkiaSharp;

namespace Norvel.Accounts;

/// <summary>Extension methods that build the parents' screens.</summary>
static class AccountVerbs
{
    /// <summary>The width of the forms for phone numbers, passwords and codes.</summary>
    public const float FormWidth = 632;

    /// <summary>Adds a line of text over the whole width of a form.</summary>
    public static Text Line(this Builder inForm, AppPanel inPanel, string inTextId, float inTop, float inSize, int inWeight, SKColor inColor)
    {
        var text = inForm.Text(inTextId, UiTexts.Get(inTextId), inSize, inWeight, inColor, TextAnchor.MiddleLeft).Edge(Anchor.Top, inSize * 1.5f, inDistance: inTop - inSize * 0.75f);
        text.Overflow = TextOverflow.Shrink;
        return text.Says(inPanel, inTextId);
    }

    /// <summary>Adds a button that consists of its text alone.</summary>
    public static Button Link(this Builder inInside, string inName, string inText = "")
    {
        var link = inInside.Push(inName, inText, new ButtonLook(SKColors.Transparent, SKColors.Transparent, Look.Lagoon), new ButtonSize(64, 16, 0, 32));
        link.Dress().Label!.Fill();
        return link;
    }

    /// <summary>Fills the first or the second half of the screen, in reading order.</summary>
    public static void TakeHalf(this RectTransform inRect, bool inIsSecond)
    {
        var start = inIsSecond != Reading.Program.FromRight ? 0.5f : 0;
        inRect.AnchorMin = new(start, 0);
        inRect.AnchorMax = new(start + 0.5f, 1);
        inRect.SizeDelta = inRect.AnchoredPosition = default;
    }
}

/// <summary>A button that leads to the next step. The arrow after its text points in reading direction.</summary>
public sealed class OnwardButton : Component
{
    const float Distance = 46;

    public Button Button { get; private set; } = null!;

    internal static OnwardButton Build(Builder inInside, AppPanel inPanel, string inName, string inTextId)
    {
        var button = inInside.Push(inName, UiTexts.Get(inTextId), Look.Adult);
        var dress = button.Dress();
        dress.Picture = dress.Content.Inside().Image("Arrow").Size(56, 56).Untouchable();
        dress.Label!.Says(inPanel, inTextId);
        return button.Object.Add(new OnwardButton { Button = button });
    }

    /// <summary>Places text and arrow. Called after the text or the language has changed.</summary>
    public void Arrange()
    {
        var dress = Button.Dress();
        var reading = Reading.Program;
        dress.SetGlyph(reading.Onward);
        var word = MathF.Min(dress.Label!.PreferredWidth, Rect.Width - 48 - Distance);
        dress.Label.Anchor = TextAnchor.MiddleCenter;
        dress.Label.At(reading, Anchor.Center, -Distance / 2).Size(word, Rect.Height - 16);
        dress.Picture!.At(reading, Anchor.Center, (word + Distance) / 2);
    }
}
