using Norvel.Ui;

namespace Norvel.Exercises.Pieces;

/// <summary>A picture, with its name if it has one, that belongs at a certain position in a row.</summary>
public sealed class DragImageBlock : CarriedPicture
{
    public static DragImageBlock Build(Builder inParent) => Make<DragImageBlock>(inParent, "Picture");

    public bool HasName => Plate.HasCaption;

    public override void Initialize(QuizFieldModel inQuizFieldModel)
    {
        Plate.Ground = PlayLanguage.Subject.Pale;
        Plate.Show(inQuizFieldModel.iconA, inQuizFieldModel.textA, inQuizFieldModel.HasAudioA);
        Prepare(inQuizFieldModel);
    }

    public override bool IsCorrect() => (Place as Slot)?.IsCorrect() == true;
}
