/*
 * Shows one picture and lays the text fields of the question on it. Build creates picture and
 * fields, then GenerateCompleted sizes the picture and fits the stage. The base class creates the
 * fields and judges them.
 */
using Norvel.Exercises.Settings;

namespace Norvel.Templates;

/// <summary>A picture with fields, into which pupils type missing words or numbers.</summary>
public sealed class WriteOnPictureTemplate : WritingOnStage
{
    readonly LayoutSettings<SelectableSettingsData> layout;

    /// <summary>
    /// Each slider calls GenerateCompleted, so a new height or shift is laid out at once without
    /// building the fields again.
    /// </summary>
    public WriteOnPictureTemplate() => layout = new LayoutSettings<SelectableSettingsData>(new() { imageHeight = 632 })
        .Slider("SettingPictureHeight", 100, 1000, static (ref v) => ref v.imageHeight, GenerateCompleted)
        .Slider("SettingPictureUp", -300, 300, static (ref v) => ref v.padding, GenerateCompleted);

    public override LayoutSettings Layout => layout;

    public static string? Missing(QuestionModel inQuestion) => Missing(inQuestion, QuizFieldsType.ToggleText);
    /// <summary>
    /// Without a picture this is true. Otherwise one field with text that pupils have to fill,
    /// still at the default position, makes it false; given fields are ignored.
    /// </summary>
    public static bool IsPlaced(QuestionModel inQuestion) =>
        inQuestion.GetFieldByType(QuizFieldsType.Image) is not { HasIconA: true }
            || !inQuestion.GetFieldsByType(QuizFieldsType.ToggleText).Exists(static place => place is { toggleA: false, HasTextA: true } && place.Position == default);

    public static WriteOnPictureTemplate Build(Builder inParent) => Make<WriteOnPictureTemplate>(inParent);

    protected override void Build()
    {
        var hasPicture = stage.Show(Question.GetFieldByType(QuizFieldsType.Image)?.iconA ?? 0);
        if (!hasPicture) Log("//. Image QField is NULL!!");
        BuildFields(QuizFieldsType.ToggleText);
    }

    public override void GenerateCompleted()
    {
        stage.SizePicture(layout.Values.imageHeight, new(0, layout.Values.padding));
        stage.Fit();
    }
}
