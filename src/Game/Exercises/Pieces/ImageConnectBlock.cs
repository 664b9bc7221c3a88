namespace Norvel.Exercises.Pieces;

/// <summary>A picture that belongs to a text. The text speaks, not the picture: it would give the answer away.</summary>
public sealed class ImageConnectBlock : CarriedPicture
{
    public static ImageConnectBlock Build(Builder inParent) => Make<ImageConnectBlock>(inParent, "Picture");

    public override void Initialize(QuizFieldModel inQuizFieldModel)
    {
        Plate.Show(PictureOf(inQuizFieldModel), null);
        Prepare(inQuizFieldModel, inSpeaks: false);
    }

    /// <summary>Authors may put the picture in either place.</summary>
    internal static int PictureOf(QuizFieldModel inField) => inField.HasIconA ? inField.iconA : inField.iconB;

    public override bool IsCorrect() => (Place as ConnectBlock)?.IsCorrect() == true;
    /// <summary>The text is marked, with the picture in it.</summary>
    public override void SetColor() => (Place as ConnectBlock)?.SetColor();
}
