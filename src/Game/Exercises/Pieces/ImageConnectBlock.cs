namespace Norvel.Exercises.Pieces;

/// <summary>A picture that belongs to a text. Only the text has a voice: the picture's voice would give the answer away.</summary>
public sealed class ImageConnectBlock : CarriedPicture
{
    public static ImageConnectBlock Build(Builder inParent) => Make<ImageConnectBlock>(inParent, "Picture");

    public override void Initialize(QuizFieldModel inQuizFieldModel)
    {
        Plate.Show(PictureOf(inQuizFieldModel), null);
        Prepare(inQuizFieldModel, inSpeaks: false);
    }

    /// <summary>Returns the picture of a field. Authors may store it on either side of the field.</summary>
    internal static int PictureOf(QuizFieldModel inField) => inField.HasIconA ? inField.iconA : inField.iconB;

    public override bool IsCorrect() => (Place as ConnectBlock)?.IsCorrect() == true;
    /// <summary>Shows the result on the text where the picture was dropped, not on the picture itself.</summary>
    public override void SetColor() => (Place as ConnectBlock)?.SetColor();
}
