/*
 * Shows a picture or statement with a thumb up and a thumb down as the two answers. The static
 * Build hands over how each thumb is made, and the base class takes the fields from Answers and
 * Statement. Arrange sizes the thumbs and then places everything, and each slider calls it again.
 * The answer fields are taken unfiltered, both for the check in Missing and for the exercise.
 */
using Norvel.Exercises.Settings;

namespace Norvel.Templates;

/// <summary>A picture, mostly with a statement, and two thumbs as answers.</summary>
public sealed class TrueOrFalseImageTemplate : TwoAnswers<CustomSelectableImageButton>
{
    readonly LayoutSettings<SelectableSettingsData> layout;

    /// <summary>
    /// Here, width is the side of a thumb, blockSize the width of its caption, and padding the
    /// distance above the answers. The vertical padding isn't set, so it starts at 0.
    /// </summary>
    public TrueOrFalseImageTemplate() => layout = new LayoutSettings<SelectableSettingsData>(new()
    {
        imageHeight = 500, spacing = 100, padding = 100, width = 250, fontSize = 50, fontSecondSize = 50, blockSize = 250
    })
        .Slider("SettingPictureSize", 100, 500, static (ref v) => ref v.imageHeight, Arrange)
        .Slider("SettingVerticalPadding", -200, 200, static (ref v) => ref v.verticalPadding, Arrange)
        .Slider("SettingPieceSize", 150, 350, static (ref v) => ref v.width, Arrange)
        .Slider("SettingCaptionSize", 0, 100, static (ref v) => ref v.fontSecondSize, Arrange)
        .Slider("SettingCaptionWidth", 100, 350, static (ref v) => ref v.blockSize, Arrange)
        .Slider("SettingBetweenPieces", 0, 300, static (ref v) => ref v.spacing, Arrange)
        .Slider("SettingAboveAnswers", 0, 200, static (ref v) => ref v.padding, Arrange);

    public override LayoutSettings Layout => layout;
    protected override bool SpeaksByItself => false;
    protected override IEnumerable<QuizFieldModel> Answers => AnswersOf(Question);
    protected override QuizFieldModel? Statement => Question.GetFieldByType(QuizFieldsType.ImageText);

    /// <summary>Returns the answers, including those without a text, because a thumb is clear without one.</summary>
    static List<QuizFieldModel> AnswersOf(QuestionModel inQuestion) => inQuestion.GetFieldsByType(QuizFieldsType.ToggleText);

    public static string? Missing(QuestionModel inQuestion) => MissingOfTwo(AnswersOf(inQuestion));

    /// <summary>
    /// The order matters: the first function makes the thumb up and the second the thumb down.
    /// </summary>
    public static TrueOrFalseImageTemplate Build(Builder inParent) =>
        Build<TrueOrFalseImageTemplate>(inParent, static inside => CustomSelectableImageButton.Build(inside, "thumbs-up-medium"),
            static inside => CustomSelectableImageButton.Build(inside, "thumbs-down-medium"));

    protected override void Arrange()
    {
        ref readonly var values = ref layout.Values;
        // The side is held within the slider's range even if the stored value is outside it: 0
        // gives 150, and 400 gives 350. The caption values are passed on as stored.
        foreach (var answer in Options) answer.UpdateSide(Math.Clamp(values.width, 150, 350), values.blockSize, values.fontSecondSize);
        // The thumbs have their size before they are placed. A picture height under 100, such as a
        // stored 0, is raised to 100, so the picture can't vanish.
        Place(MathF.Max(values.imageHeight, 100), values.padding, values.spacing, values.verticalPadding);
    }
}
