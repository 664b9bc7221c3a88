using Norvel.App;
using Norvel.Data;
using Norvel.Engine;

namespace Norvel.Exercises.Pieces;

/// <summary>A picture that belongs to a text. The text speaks, not the picture: it would give the answer away.</summary>
public sealed class ImageConnectBlock : CarriedPicture
{
    public static ImageConnectBlock Build(Builder inParent) => Make<ImageConnectBlock>(inParent, "Picture");

    public override void Initialize(QuizFieldModel inQuizFieldModel)
    {
        Plate.Show(Application.GetChapterIcon(inQuizFieldModel.iconA).IsAlive() ? inQuizFieldModel.iconA : inQuizFieldModel.iconB, null);
        Prepare(inQuizFieldModel, inSpeaks: false);
    }

    public override bool IsCorrect() => (Place as ConnectBlock)?.IsCorrect() == true;
    /// <summary>The text is marked, with the picture in it.</summary>
    public override void SetColor() => (Place as ConnectBlock)?.SetColor();
}
