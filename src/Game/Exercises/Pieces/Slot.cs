using System.Globalization;
using System.Numerics;
using Norvel.Ui;

namespace Norvel.Exercises.Pieces;

/// <summary>A place in a row, with its number where that is wanted.</summary>
public sealed class Slot : PlaceBlock
{
    const float TriggerPart = 0.5f, NumberPart = 0.36f;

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

    /// <param name="inIndex">From 1.</param>
    public void SetIndexData(int inIndex, bool showIndex)
    {
        indexTxt.Value = inIndex.ToString(CultureInfo.InvariantCulture);
        indexTxt.Object.Active = showIndex;
    }

    public void Resize(Vector2 inSize)
    {
        Rect.Size = inSize;
        area.Size = inSize * TriggerPart;
        indexTxt.Size = MathF.Truncate(inSize.X * NumberPart);
    }

    /// <summary>Whether the piece of its own field lies here, or one that looks like it.</summary>
    public override bool IsCorrect() => Block?.IsLike(Model!) == true;
}
