using Norvel.Exercises.Settings;

namespace Norvel.Templates;

/// <summary>A statement, mostly with a picture, and two answers in words.</summary>
public sealed class TrueOrFalseTemplate : TwoAnswers<CustomSelectableButton>
{
    const float AnswerWidth = 325, AnswerHeight = 126, Between = 32, Gap = 85;
    /// <summary>The coloured square behind the picture is this much larger than the height that the author has set.</summary>
    const float Higher = 120;

    readonly LayoutSettings<SelectableSettingsData> layout;

    public TrueOrFalseTemplate() => layout = new LayoutSettings<SelectableSettingsData>(SelectableSettingsData.Default)
        .Slider("SettingHeight", 0, 250, static (ref v) => ref v.height, Arrange)
        .Slider("SettingFontSize", 0, 100, static (ref v) => ref v.fontSize, Arrange);

    public override LayoutSettings Layout => layout;
    protected override IEnumerable<QuizFieldModel> Answers => PhrasesOf(Question);
    protected override QuizFieldModel? Statement => Question.GetFieldByType(QuizFieldsType.ImageText) ?? Question.GetFieldByType(QuizFieldsType.Text);

    public static string? Missing(QuestionModel inQuestion) => MissingOfTwo(PhrasesOf(inQuestion));

    public static TrueOrFalseTemplate Build(Builder inParent) =>
        Build<TrueOrFalseTemplate>(inParent, static inside => CustomSelectableButton.Build(inside, "First"), static inside => CustomSelectableButton.Build(inside, "Second"));

    protected override void Arrange()
    {
        textImageBody.UpdateFontSize(layout.Values.fontSize);
        // Both answers are as wide as the longer one needs.
        var width = Math.Clamp(Options.Max(static answer => answer.PreferredWidth), AnswerWidth, (Area.Rect.Width - Between) / 2);
        foreach (var answer in Options) answer.Size(width, AnswerHeight);
        Place(layout.Values.height + Higher, Gap, Between);
    }
}
