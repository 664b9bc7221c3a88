using Norvel.App;
using Norvel.Data;
using Norvel.Engine;

namespace Norvel.Exercises.Pieces;

/// <summary>A picture that belongs to a text.</summary>
public sealed class ImageConnectBlock : CarriedPicture
{
    public static ImageConnectBlock Build(Builder inParent) => Make<ImageConnectBlock>(inParent, "Picture");

    public override void Initialize(QuizFieldModel inQuizFieldModel) =>
        Show(inQuizFieldModel, Application.GetChapterIcon(inQuizFieldModel.iconA).IsAlive() ? inQuizFieldModel.iconA : inQuizFieldModel.iconB);

    public override bool IsCorrect() => (Place as ConnectBlock)?.IsCorrect() == true;
    /// <summary>The text is marked, with the picture in it.</summary>
    public override void SetColor() => (Place as ConnectBlock)?.SetColor();
}
