using Norvel.Ui;
using Norvel.Ui.Staff;
using SkiaSharp;

namespace Norvel.Editor.Fields;

/// <summary>Arranges fields in a column, with headings, and with a button for another field at the end.</summary>
static class FieldColumn
{
    public const string Heading = "Heading";

    /// <summary>Puts the fields into this order. A field only gets a heading if the field above has a different one.</summary>
    /// <param name="inCount">The text beside the first heading, such as "2 of 6".</param>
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

    /// <summary>Adds a button for new fields. Its dashed frame stands for a field that doesn't exist yet.</summary>
    public static Button AddButton(this Builder inInside, string inName, string inText)
    {
        var button = inInside.StaffPush(inName, inText, Dashed(Look.Lagoon), "plus");
        button.Get<Box>()!.Dash = 8;
        return button;
    }

    /// <summary>Sets the text of the button. If the next field has another heading than the last one, the text names this heading.</summary>
    public static void Name(this Button inAddButton, IReadOnlyList<QuizFieldBase> inFields, FieldHeading? inNext, string inUsual)
    {
        var dress = inAddButton.Dress();
        dress.Label!.Value = inNext != null && (inFields.Count == 0 || inFields[^1].heading.Title != inNext.Title) ? "Add: " + inNext.Title : inUsual;
        dress.ShowGlyph("plus", false, 34, new(FromRight: false));
    }

    /// <summary>Greys the button out when no more fields can be added. It can still be pressed, and a message then gives the reason.</summary>
    public static void ShowFull(this Button inAddButton, bool inIsFull) => inAddButton.Dress().Colours = Dashed(inIsFull ? StaffLook.Off : Look.Lagoon);
}
