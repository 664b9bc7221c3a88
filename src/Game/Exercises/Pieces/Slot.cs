using System.Globalization;
using System.Numerics;
using Norvel.Ui;

namespace Norvel.Exercises.Pieces;

/// <summary>A slot in a row. It can show its number.</summary>
public sealed class Slot : PlaceBlock
{
    const float NumberPart = 0.36f;

    TriggerArea area = null!;

    public Text indexTxt = null!;

    public static Slot Build(Builder inParent)
    {
        var face = inParent.Box("Place", Look.Sand, 38).Tagged(SlotFinder.SlotTag).Untouchable();
        var piece = face.Object.Add<Slot>();
        piece.area = piece.Object.Add<TriggerArea>();
        piece.indexTxt = face.Inside().Text("Number", "", 76, 800, new(0xFFD8CBAF)).Fill();
        piece.Dress = face.AsPiece(null, 0);
        return piece;
    }

    /// <param name="inIndex">The number of the slot, from 1.</param>
    public void SetIndexData(int inIndex, bool showIndex)
    {
        indexTxt.Value = inIndex.ToString(CultureInfo.InvariantCulture);
        indexTxt.Object.Active = showIndex;
    }

    public void Resize(Vector2 inSize)
    {
        Rect.Size = inSize;
        area.Size = inSize;
        indexTxt.Size = MathF.Truncate(inSize.X * NumberPart);
    }

    /// <summary>Whether the slot holds the piece of its own field, or one that looks like it.</summary>
    public override bool IsCorrect() => Block?.IsLike(Model!) == true;
}
