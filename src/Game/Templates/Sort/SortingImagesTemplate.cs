/*
 * Feeds the sorting base with the pictures of a question, whose sequence counts as the right
 * order, while the base builds, sizes and shuffles the pieces.
 */
using Norvel.Exercises;
using Norvel.Exercises.Pieces;

namespace Norvel.Templates;

/// <summary>Pupils put pictures in order.</summary>
public sealed class SortingImagesTemplate : SortingTemplate<DragImageBlock>
{
    protected override IEnumerable<QuizFieldModel> Sorted => PicturesOf(Question);
    protected override BlockName PieceName => BlockName.DragImage;
    /// <summary>
    /// One named piece is enough to make all pieces and slots taller, up to 1.25 times their width.
    /// </summary>
    protected override bool HasNames => pieces.Exists(static piece => piece.HasName);

    static IEnumerable<QuizFieldModel> PicturesOf(QuestionModel inQuestion) => inQuestion.GetFieldsByType(QuizFieldsType.ImageText).Where(static field => field.ShowsA);

    public static string? Missing(QuestionModel inQuestion) => PicturesOf(inQuestion).Count() < 2 ? "Choose at least two pictures to sort." : null;

    public static SortingImagesTemplate Build(Builder inParent) => Build<SortingImagesTemplate>(inParent);
}
