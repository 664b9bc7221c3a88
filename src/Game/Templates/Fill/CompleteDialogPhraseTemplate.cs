using Norvel.Exercises;
using Norvel.Exercises.Settings;
using Norvel.Ui;

namespace Norvel.Templates;

/// <summary>Pupils fill the gaps in what one of two characters says.</summary>
public sealed class CompleteDialogPhraseTemplate : ParagraphTemplate
{
    const float Gap = 32, Side = 40, Edge = 12, LargestFont = 70, RowsApart = 18;

    readonly LayoutSettings<SelectableSettingsData> layout;

    public Dialogue talk = null!;

    public CompleteDialogPhraseTemplate() =>
        layout = new LayoutSettings<SelectableSettingsData>(new() { fontSize = 50, imageHeight = 300, spacing = 10, verticalSpacing = 10, width = 510, imageAPos = -550, imageBPos = 550 })
        .Slider("SettingFontSize", 0, 100, static (ref v) => ref v.fontSize, Arrange)
        .Slider("SettingSpacing", 0, 100, static (ref v) => ref v.spacing, Arrange)
        .Slider("SettingVerticalSpacing", 0, 100, static (ref v) => ref v.verticalSpacing, Arrange)
        .Slider("SettingBubbleWidth", 100, 1200, static (ref v) => ref v.width, Arrange)
        .Slider("SettingVerticalPadding", -200, 200, static (ref v) => ref v.verticalPadding, Arrange)
        .Slider("SettingPictureSize", 100, 400, static (ref v) => ref v.imageHeight, Arrange)
        .Slider("SettingFirstPicture", -700, 700, static (ref v) => ref v.imageAPos, Arrange)
        .Slider("SettingSecondPicture", -700, 700, static (ref v) => ref v.imageBPos, Arrange);

    public override LayoutSettings Layout => layout;

    public static CompleteDialogPhraseTemplate Build(Builder inParent)
    {
        var template = inParent.Template<CompleteDialogPhraseTemplate>();
        var area = template.Area.Inside();
        template.talk = Dialogue.Build(area);
        template.AddParagraph(template.talk.imageHolder.Inside());
        // The tray is drawn in front of the text, so that words on their way out of the tray stay visible.
        template.options = PieceTray.Build(area);
        return template;
    }

    protected override void Build()
    {
        talk.Show(Question.GetFieldByType(QuizFieldsType.ImageImage));
        base.Build();
    }

    /// <summary>Leaves out additional words that equal a right one, because they would be right answers, too.</summary>
    protected override void BuildDecoy(string inWord, int inAudioId)
    {
        if (!slots.Exists(slot => slot.CorrectSentence == inWord)) base.BuildDecoy(inWord, inAudioId);
    }

    public override void GenerateCompleted()
    {
        options.Shuffle();
        Arrange();
    }

    void Arrange()
    {
        var (reading, values) = (Reading.Chapter, layout.Values);
        SetFontSize(values.fontSize >= LargestFont ? 65 : values.fontSize);
        options.Turn(reading);
        options.Fit();
        talk.Fill(0, 0, 0, options.Rect.Height + Gap);
        talk.Arrange(values, values.imageHeight);
        paragraph.Fill(reading, Side + PlaceVoice(reading), Edge, Side, Edge);
        // The height of the bubble depends on the number of lines, which depends on its width. So the lines are arranged at full height first.
        talk.SetHeight(float.MaxValue, 0);
        var lines = FitParagraph(values.spacing, values.verticalSpacing + RowsApart);
        if (paragraph.Scale < 1)
        {
            talk.Widen();
            lines = FitParagraph(values.spacing, values.verticalSpacing);
        }
        talk.SetHeight(lines <= 1 ? 200 : 100 * lines + 100, values.verticalPadding);
        paragraph.UpdateLayout();
    }
}
