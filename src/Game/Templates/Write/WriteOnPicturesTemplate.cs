using Norvel.Exercises;
using Norvel.Exercises.Pieces;
using Norvel.Exercises.Settings;

namespace Norvel.Templates;

/// <summary>Several pictures with fields among them.</summary>
public sealed class WriteOnPicturesTemplate : WritingOnStage
{
    // Nothing of the question itself: authors choose a picture and find its own settings.
    readonly LayoutSettings<SelectableSettingsData> layout = new(default);

    public override LayoutSettings Layout => layout;

    public static string? Missing(QuestionModel inQuestion) => Missing(inQuestion, QuizFieldsType.ChildToggleText);

    public static WriteOnPicturesTemplate Build(Builder inParent) => Make<WriteOnPicturesTemplate>(inParent);

    protected override void Build()
    {
        stage.Show(0);
        foreach (var field in Question.Fields.Where(static field => field.QFType is QuizFieldsType.Image or QuizFieldsType.ParentImage))
            Take<DraggableImageBlock>(BlockName.DraggableImageBlock, stage.Things).LieOn(stage, field);
        BuildFields(QuizFieldsType.ChildToggleText);
    }

    public override void GenerateCompleted() => stage.Fit();
}
