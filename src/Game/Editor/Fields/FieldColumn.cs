using Norvel.Ui;
using Norvel.Ui.Staff;
using SkiaSharp;

namespace Norvel.Editor.Fields;

/// <summary>Fields one below the other, with headings, and a button for one more at the end.</summary>
static class FieldColumn
{
    public const string Heading = "Heading";

    /// <summary>Brings the fields into this order. A heading stands only where it differs from that of the field above.</summary>
    /// <param name="inCount">Stands beside the first heading.</param>
    public static void Arrange(Component inColumn, IReadOnlyList<QuizFieldBase> inFields, Component inLast, float inSize, float inStart = 0, string inCount = "")
    {
        foreach (var old in inColumn.Object.Children.Where(static child => child.Tag == Heading).ToArray()) old.Destroy();
        var place = 0;
        for (var i = 0; i < inFields.Count; i++)
        {
            var title = inFields[i].heading.Title;
            if (i == 0 || title != inFields[i - 1].heading.Title)
            {
                var line = inColumn.Inside().Group(title).Edge(Anchor.Top, inSize * 1.5f, inStart, inStart).Tagged(Heading);
                var text = line.Inside().Text("Title", title, inSize, 800, inSize > StaffLook.CaptionSize ? Look.Ink : Look.InkSoft, TextAnchor.MiddleLeft).Fill();
                if (i == 0 && inCount.Length > 0) line.Inside().Text("Count", inCount, StaffLook.CaptionSize, 500, Look.InkSoft, TextAnchor.MiddleLeft).Fill(text.PreferredWidth + 14, 2, 0, 0);
                line.Object.SiblingIndex = place++;
            }
            inFields[i].Object.SiblingIndex = place++;
        }
        inLast.Object.SiblingIndex = place;
    }

    static ButtonLook Dashed(SKColor inText) => new(SKColors.Transparent, SKColors.Transparent, inText) { Frame = StaffLook.Frame, OffFace = SKColors.Transparent, OffText = StaffLook.Off };

    /// <summary>As wide as the fields, with a dashed frame, for there is nothing yet.</summary>
    public static Button AddButton(this Builder inInside, string inName, string inText)
    {
        var button = inInside.StaffPush(inName, inText, Dashed(Look.Lagoon), "plus");
        button.Get<Box>()!.Dash = 8;
        return button;
    }

    /// <summary>Where something else follows than what stands above the button, authors read what.</summary>
    public static void Name(this Button inAddButton, IReadOnlyList<QuizFieldBase> inFields, FieldHeading? inNext, string inUsual)
    {
        var dress = inAddButton.Dress();
        dress.Label!.Value = inNext != null && (inFields.Count == 0 || inFields[^1].heading.Title != inNext.Title) ? "Add: " + inNext.Title : inUsual;
        dress.ShowGlyph("plus", false, 34, new(FromRight: false));
    }

    /// <summary>It still takes the press, which says why.</summary>
    public static void ShowFull(this Button inAddButton, bool inIsFull) => inAddButton.Dress().Colours = Dashed(inIsFull ? StaffLook.Off : Look.Lagoon);
}
