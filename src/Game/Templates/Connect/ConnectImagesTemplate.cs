/*
 * Builds two joinable pieces from each field that has something to show on both sides, and places
 * the origins in a row above the targets. Arrange gives all pieces one common size, taken from the
 * room and the number of pairs.
 */
using System.Numerics;
using Norvel.Exercises;
using Norvel.Exercises.Pieces;
using Norvel.Ui;

namespace Norvel.Templates;

/// <summary>Pupils join pictures that belong together. The pictures stand in two rows.</summary>
public sealed class ConnectImagesTemplate : ConnectTemplate<ConnectImageBlock>
{
    const float Side = 206, BetweenRows = 94, Apart = 133, Closest = 24;

    public static ConnectImagesTemplate Build(Builder inParent) => Build<ConnectImagesTemplate>(inParent);

    static IEnumerable<QuizFieldModel> PairsOf(QuestionModel inQuestion) =>
        inQuestion.GetFieldsByType(QuizFieldsType.ImageABTextAB).Where(static field => field is { ShowsA: true, ShowsB: true });

    public static string? Missing(QuestionModel inQuestion) => PairsOf(inQuestion).Count() < 2 ? "Make at least two pairs, with a picture or a text on both sides." : null;

    protected override void Build()
    {
        foreach (var field in PairsOf(Question))
        {
            var (origin, target, line) = AddPair(BlockName.ConnectImage);
            origin.BindData(field, ConnectType.Origin, line);
            // A pair has one line, and the origin holds it, so the target gets none.
            target.BindData(field, ConnectType.Target, null);
            AddVoice(field.textAVocal, origin.audioAnimations);
            AddVoice(field.textBVocal, target.audioAnimations);
        }
    }

    protected override void Arrange()
    {
        var room = Area.Rect.Size;
        // In a room 1600 wide, 8 pairs get 1624 / 8 - 24 = 179 each. With 6 pairs it would be
        // about 247, which the next line cuts to 206.
        var size = new Vector2((room.X + Closest) / origins.Count - Closest, (room.Y - BetweenRows) / 2);
        size = Vector2.Min(size, new Vector2(Side));
        // Without names the pieces become squares of the shorter side. A single named piece is
        // enough to keep the full size for all.
        if (!Pieces.Any(static piece => piece.HasName)) size = new Vector2(MathF.Min(size.X, size.Y));
        foreach (var piece in Pieces) piece.Resize(size);
        Row(originsHolder, 1);
        Row(targetsHolder, -1);

        void Row(CustomGridLayout inRow, float inUp)
        {
            // The rows lie equally far from the centre: pieces 206 high are moved by 150 up or
            // down, which leaves 94 between them.
            inRow.Size(room.X, size.Y).At(Anchor.Center, 0, inUp * (size.Y + BetweenRows) / 2);
            inRow.Fit(new Vector2(room.X, size.Y), origins.Count, inApart: new Vector2(Apart, 0));
        }
    }
}
