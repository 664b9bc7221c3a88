/*
 * Shows a dialogue whose speech bubble holds the row in which pupils build the sentence, with the
 * tray of words below. Build fills the dialogue and leaves the words to the base class, and
 * GenerateCompleted shuffles the tray and calls Arrange. The layout settings call Arrange again at
 * each change, so it must work when repeated and doesn't shuffle.
 */
using Norvel.Exercises;
using Norvel.Exercises.Pieces;
using Norvel.Exercises.Settings;
using Norvel.Ui;

namespace Norvel.Templates;

/// <summary>Pupils build a sentence from its words. One of two characters says it.</summary>
public sealed class InstallPhraseDialogTemplate : PhraseTemplate
{
    const float Gap = 32, Larger = 5, Taller = 50, Spacing = 10;

    readonly LayoutSettings<SelectableSettingsData> layout;

    public Dialogue talk = null!;

    /// <summary>
    /// Each setting hands out a reference to its field, so that one short function serves for both
    /// reading and writing the value.
    /// </summary>
    public InstallPhraseDialogTemplate() =>
        layout = new LayoutSettings<SelectableSettingsData>(new() { width = 500, height = 160, imageHeight = 250, fontSize = 42, imageAPos = -550, imageBPos = 500, isActive = true })
        .Slider("SettingBubbleWidth", 100, 1200, static (ref v) => ref v.width, Arrange)
        .Slider("SettingBubbleHeight", 100, 400, static (ref v) => ref v.height, Arrange)
        .Slider("SettingVerticalPadding", -200, 200, static (ref v) => ref v.verticalPadding, Arrange)
        .Slider("SettingPictureSize", 100, 400, static (ref v) => ref v.imageHeight, Arrange)
        .Slider("SettingFontSize", 0, 100, static (ref v) => ref v.fontSize, Arrange)
        .Slider("SettingFirstPicture", -700, 700, static (ref v) => ref v.imageAPos, Arrange)
        .Slider("SettingSecondPicture", -700, 700, static (ref v) => ref v.imageBPos, Arrange)
        .Slider("SettingBubblePosition", -500, 500, static (ref v) => ref v.spacing, Arrange)
        .Toggle("SettingBubble", static (ref v) => ref v.isActive, Arrange);

    public override LayoutSettings Layout => layout;

    public static InstallPhraseDialogTemplate Build(Builder inParent)
    {
        var template = inParent.Template<InstallPhraseDialogTemplate>();
        var area = template.Area.Inside();
        template.talk = Dialogue.Build(area);
        // The row lives inside the dialogue, so the dialogue has to be built first.
        template.phraseLayout = PhraseRow.Build(template.talk.imageHolder.Inside()).Fill();
        template.phraseLayout.OnAttach += template.CloseTank;
        template.tankLayout = PieceTray.Build(area);
        return template;
    }

    protected override void Build()
    {
        talk.Show(Question.GetFieldByType(QuizFieldsType.ImageImage));
        base.Build();
    }

    public override void GenerateCompleted()
    {
        tankLayout.Shuffle();
        Arrange();
    }

    void Arrange()
    {
        var values = layout.Values;
        // The constants are added to the settings: a font size of 42 becomes 47, and a picture
        // height of 250 becomes 300 below.
        SetFontSize(values.fontSize + Larger);
        tankLayout.Turn(Reading.Chapter);
        tankLayout.Fit();
        // The dialogue gets the height that the tray leaves, so the tray must have its font size
        // and be fitted before this.
        talk.Fill(0, 0, 0, tankLayout.Rect.Height + Gap);
        talk.Arrange(values, values.imageHeight + Taller, values.spacing);
        talk.IsBubbleSeen = values.isActive;
        talk.SetHeight(values.height, values.verticalPadding);
        phraseLayout.Lines = PlayLanguage.Subject.Mid;
        // A result below 1 means that the words had to shrink to fit into the bubble.
        if (FitPhrase(Spacing, Spacing) >= 1) return;
        // The bubble grows before the words shrink.
        talk.Widen();
        // The row has new room after the widening, so the scale must be found again.
        FitPhrase(Spacing, Spacing);
    }
}
