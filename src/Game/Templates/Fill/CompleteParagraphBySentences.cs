using System.Numerics;
using Norvel.Exercises;
using Norvel.Exercises.Settings;
using Norvel.Ui;

namespace Norvel.Templates;

/// <summary>A paragraph with gaps, into which pupils drag the missing words, beside a picture.</summary>
public sealed class CompleteParagraphBySentences : ParagraphTemplate
{
    const float Gap = 16, WidestPicture = 340, LargestFont = 70, TrayBeside = 0.4f, PictureAboveTray = 0.3f;

    readonly LayoutSettings<SelectableSettingsData> layout;

    public PictureFrame targetImage = null!;

    public CompleteParagraphBySentences() => layout = new LayoutSettings<SelectableSettingsData>(new() { fontSize = 51, spacing = 10, verticalSpacing = 10, verticalPadding = 10 })
        .Slider("SettingFontSize", 0, 100, static (ref v) => ref v.fontSize, UpdateFonts)
        .Slider("SettingSpacing", 0, 100, static (ref v) => ref v.spacing, UpdateSpacing)
        .Slider("SettingVerticalSpacing", 0, 100, static (ref v) => ref v.verticalSpacing, UpdateSpacing)
        .Toggle("SettingMoved", static (ref v) => ref v.isActive, UpdatePadding)
        .Slider("SettingVerticalPadding", -200, 300, static (ref v) => ref v.verticalPadding, UpdatePadding);

    public override LayoutSettings Layout => layout;

    public static CompleteParagraphBySentences Build(Builder inParent)
    {
        var template = inParent.Template<CompleteParagraphBySentences>();
        var area = template.Area.Inside();
        template.AddParagraph(area);
        template.targetImage = PictureFrame.Build(area);
        // The tray is drawn above the paragraph, so that words on their way out of the tray stay visible.
        template.options = PieceTray.Build(area);
        return template;
    }

    public override void GenerateCompleted()
    {
        UpdatePadding();
        options.Shuffle();
        UpdateFonts();
    }

    /// <summary>
    /// Places the picture at the end of the lines, the text at their beginning and the tray below both. If the text is too long for this, it gets the
    /// whole height, and the tray stands below the picture.
    /// </summary>
    void Arrange()
    {
        options.Turn(Reading.Chapter);
        options.isBeside = false;
        options.Fit();
        Arrange(0, options.Rect.Height + Gap, Area.Rect.Height - options.Rect.Height - Gap);
        var width = TrayBeside * Area.Rect.Width;
        if (!paragraph.Scrolls || width < options.LeastWidth) return;
        options.isBeside = true;
        Arrange(width, 0, PictureAboveTray * Area.Rect.Height);
        options.Fill(Reading.Chapter, Area.Rect.Width - width, targetImage.Object.Active ? targetImage.Rect.Height + Gap : 0, 0, 0);
        options.Fit();
    }

    void Arrange(float inLeastBeside, float inBelow, float inHighestPicture)
    {
        var reading = Reading.Chapter;
        var hasPicture = targetImage.Show(Question.GetFieldByType(QuizFieldsType.Image)?.iconA ?? 0, new Vector2(WidestPicture, inHighestPicture));
        targetImage.At(reading, Anchor.UpperRight);
        var beside = MathF.Max(inLeastBeside, hasPicture ? targetImage.Rect.Width : 0);
        var voice = PlaceVoice(reading);
        // Beside a picture or its voice button, the text begins at the edge.
        paragraph.isBlock = beside == 0 && voice == 0;
        paragraph.Fill(reading, voice, 0, beside > 0 ? beside + 3 * Gap : 0, inBelow);
        UpdateSpacing();
    }

    // The words are drawn a little smaller than the stored size.
    void UpdateFonts()
    {
        var wanted = layout.Values.fontSize - 3;
        SetFontSize(wanted > LargestFont ? 65 : wanted);
        Arrange();
    }

    void UpdateSpacing() => FitParagraph(layout.Values.spacing, layout.Values.verticalSpacing);

    void UpdatePadding()
    {
        paragraph.Up = layout.Values.isActive ? layout.Values.verticalPadding : 0;
        paragraph.UpdateLayout();
    }
}
