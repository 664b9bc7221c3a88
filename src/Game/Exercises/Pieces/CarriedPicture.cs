/*
 * Adds a picture plate to the carried card: Make builds it as the card's content, and Resize keeps
 * it arranged to the card's size.
 */
using System.Numerics;

namespace Norvel.Exercises.Pieces;

/// <summary>A picture that pupils drag into slots.</summary>
public abstract class CarriedPicture : CarriedCard
{
    protected PicturePlate Plate { get; private set; } = null!;

    protected static new T Make<T>(Builder inParent, string inName) where T : CarriedPicture, new()
    {
        var piece = Make<T>(inParent, inName, static (piece, face) =>
        {
            piece.Plate = PicturePlate.Build(face);
            return (piece.Plate, piece.Plate.Caption);
        });
        // This has to follow the inner Make, which creates the plate through the callback and then
        // assigns Dress.
        piece.Dress.OnStateChanged += piece.Plate.Dye;
        return piece;
    }

    public override void Resize(Vector2 inSize)
    {
        base.Resize(inSize);
        Plate.Arrange(inSize);
    }
}
