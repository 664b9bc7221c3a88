/*
 * Builds a typing exercise from the question's WordsGenerator field. Build hands that field to
 * text, which puts the fixed words into paragraph and calls BuildGap at each answer, so that words
 * and gaps follow each other as written. The gaps are kept in text order, because Reveal finds
 * neighbours by their index. The fields text, paragraph and audioBtn must be set before Build
 * runs.
 */
using Norvel.App;
using Norvel.Exercises;
using Norvel.Exercises.Pieces;
using Norvel.Exercises.Settings;
using Norvel.Ui;

namespace Norvel.Templates;

/// <summary>A paragraph with gaps, into which pupils type the missing words.</summary>
public sealed partial class CompleteParagraphByWriting : TypingTemplate
{
    readonly LayoutSettings<SelectableSettingsData> layout;
    readonly List<InputParagraphElement> gaps = [];
    GapText text = null!;

    public PieceFlow paragraph = null!;
    public PictureFrame targetImage = null!;
    public Button audioBtn = null!;

    /// <summary>
    /// Each slider gets a reference to a field of the settings struct, so it changes the stored
    /// value and not a copy.
    /// </summary>
    public CompleteParagraphByWriting() =>
        layout = new LayoutSettings<SelectableSettingsData>(new() { fontSize = 53, imageHeight = UsualPicture, padding = 10, spacing = 9, verticalSpacing = 15, blockSize = 120 })
        .Slider("SettingFontSize", 0, 100, static (ref v) => ref v.fontSize, Arrange)
        .Slider("SettingWidth", 0, 500, static (ref v) => ref v.blockSize, Arrange)
        .Slider("SettingSpacing", 0, 100, static (ref v) => ref v.spacing, Arrange)
        .Slider("SettingVerticalSpacing", 0, 100, static (ref v) => ref v.verticalSpacing, Arrange)
        .Slider("SettingPictureHeight", 0, 500, static (ref v) => ref v.imageHeight, Arrange)
        .Slider("SettingPictureAside", 0, 200, static (ref v) => ref v.padding, Arrange);

    public override LayoutSettings Layout => layout;
    protected override float FadeIn => 0.3f;

    /// <summary>
    /// Applies the same test as BuildGap, so a text whose answers can't be typed counts as having
    /// no gap.
    /// </summary>
    public static string? Missing(QuestionModel inQuestion) => GapText.Missing(inQuestion, TypedText.CanBeTyped);

    protected override void Build()
    {
        gaps.Clear();
        // Reads the reading direction from Question and resets the rows, so it must run before
        // Add.
        text.Clear();
        var field = Question.GetFieldByType(QuizFieldsType.WordsGenerator)!;
        text.Add(field, BuildGap);
        BindVoice(audioBtn, WordGaps.GetAudioID(field.audioData));
    }

    // A gap without a word is left out, because pupils couldn't fill it.
    void BuildGap(TextRun inRun)
    {
        if (!TypedText.CanBeTyped(inRun.Text)) return;
        var gap = Take<InputParagraphElement>(BlockName.ParagraphInputField, paragraph.pieces);
        gap.Initialize(inRun.Text);
        gap.OnResized += UpdateParagraphLayout;
        gap.OnEntered += Reveal;
        gap.OnFull += SayFull;
        gaps.Add(gap);
        answers.Add(gap.Answer);
    }

    /// <summary>Scrolls to the gap and its neighbours, because the Tab key only reaches visible fields.</summary>
    void Reveal(InputParagraphElement inGap)
    {
        var place = gaps.IndexOf(inGap);
        if (place > 0) paragraph.Reveal(gaps[place - 1]);
        if (place + 1 < gaps.Count) paragraph.Reveal(gaps[place + 1]);
        // Comes last, so that the scrolling ends at the entered gap if its neighbours don't fit
        // beside it.
        paragraph.Reveal(inGap);
    }

    static void SayFull()
    {
        var message = PlayLanguage.Text("PlayTooManyLetters");
        // Without a player's pop-up system, the message goes to the editor's.
        if (Application.GetSystem<PlayerPopUpsSystem>() is { } pupils) pupils.Toast(message, pupils.Host.Pictures.Get("warning"));
        else Need<EditorPopupsSystem>().Toast(message);
    }
}
