/*
 * Builds a card with one line of text, sizes that text from the card's width, and counts as
 * correct only while its place is a Slot that reports itself correct.
 */
using System.Numerics;
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Exercises.Pieces;

/// <summary>A number or short text that belongs at a certain position in a row.</summary>
public sealed class DragNumberBlock : CarriedCard
{
    const float TextPart = 0.36f, Edge = 12;

    Image spoken = null!;

    public MultiStyleText titleTxt = null!;

    public static DragNumberBlock Build(Builder inParent) => Make<DragNumberBlock>(inParent, "Number", static (piece, face) =>
    {
        var content = face.Group("Above the lip");
        var text = content.Inside().Text("Value", "", 76, 800, Look.Ink).Fill(Edge, 0, Edge, 0);
        text.Overflow = TextOverflow.Shrink;
        text.Wrap = false;
        piece.spoken = content.Inside().SpokenSign();
        piece.titleTxt = text.Object.Add<MultiStyleText>();
        return (content, text);
    });

    /// <summary>
    /// The spoken sign shows only if SignA differs from textA, and is mirrored in chapters read
    /// from the right.
    /// </summary>
    public override void Initialize(QuizFieldModel inQuizFieldModel)
    {
        titleTxt.Show(inQuizFieldModel, Reading.Chapter.Layout);
        (spoken.Object.Active, spoken.Mirrored) = (inQuizFieldModel.SignA != inQuizFieldModel.textA, Reading.Chapter.FromRight);
        Prepare(inQuizFieldModel);
    }

    public override void Resize(Vector2 inSize)
    {
        base.Resize(inSize);
        // A width of 200 gives a font size of 72; text too long for that shrinks, as it can't
        // wrap.
        titleTxt.SetFontSize(inSize.X * TextPart);
    }

    public override bool IsCorrect() => (Place as Slot)?.IsCorrect() == true;
}
