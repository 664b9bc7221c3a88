using Norvel.Exercises;
using Norvel.Exercises.Pieces;
using Norvel.Exercises.Settings;

namespace Norvel.Templates;

/// <summary>Several pictures with text fields among them.</summary>
public sealed class WriteOnPicturesTemplate : WritingOnStage
{
    // The question itself has no layout values. Authors choose a picture and change the values of that picture.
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
