using Norvel.Exercises;
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Templates;

// The layout of the exercise, and how it uses the values that authors can change.
partial class CompleteParagraphByWriting
{
    const float UsualPicture = 345.27f, Picture = 440, SmallestFont = 26, LargestFont = 65, RowsApart = 47, Step = 16;

    public static CompleteParagraphByWriting Build(Builder inParent)
    {
        var template = inParent.Template<CompleteParagraphByWriting>();
        var area = template.Area.Inside();
        template.paragraph = PieceFlow.Build(area, "Paragraph");
        template.paragraph.hasTicks = true;
        template.text = new GapText(template, template.paragraph);
        template.targetImage = PictureFrame.Build(area);
        template.audioBtn = area.Voice("Question voice");
        return template;
    }

    public override void GenerateCompleted() => Arrange();

    /// <summary>Places the picture at the end of the lines and the text where reading begins.</summary>
    void Arrange()
    {
        var (reading, values) = (Reading.Chapter, layout.Values);
        var side = MathF.Min(Picture * values.imageHeight / UsualPicture, Area.Rect.Height);
        var hasPicture = targetImage.Show(Question.GetFieldByType(Data.QuizFieldsType.Image)?.iconA ?? 0, new(Picture, side));
        targetImage.At(reading, Anchor.Right);
        audioBtn.At(reading, Anchor.UpperLeft, -12);
        paragraph.Fill(reading, audioBtn.Object.Active ? 96 : 0, 0, hasPicture ? targetImage.Rect.Width + 38 + values.padding : 0, 0);
        // The words are drawn a little smaller than the stored size.
        var font = Math.Clamp(values.fontSize - 5, SmallestFont, LargestFont);
        text.SetFontSize(font);
        foreach (var answer in answers) answer.SetTextSize(font);
        var width = gaps.Select(static gap => gap.AutoWidth).Append(values.blockSize).Max();
        foreach (var gap in gaps) gap.Resize(width);
        Spread(SmallestFont / font);
    }

    /// <summary>Spreads a few lines apart. If there are many, they first move closer together and then shrink.</summary>
    void Spread(float inSmallest)
    {
        var closest = layout.Values.verticalSpacing;
        for (var apart = MathF.Max(closest, RowsApart); ; apart = MathF.Max(closest, apart - Step))
        {
            paragraph.Spread(layout.Values.spacing, apart);
            if (paragraph.Fit(1)) return;
            if (apart <= closest) break;
        }
        paragraph.Fit(inSmallest);
    }

    /// <summary>Makes space for a gap that has become wider while the pupil types.</summary>
    public void UpdateParagraphLayout() => paragraph.UpdateLayout();
}
