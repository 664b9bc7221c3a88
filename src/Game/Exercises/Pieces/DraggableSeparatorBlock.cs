using System.Numerics;
using Norvel.Ui;
using SkiaSharp;

namespace Norvel.Exercises.Pieces;

/// <summary>
/// A separator between two words. In the tray it is a card with a dashed line, in the text only the line. A tap returns it to the tray.
/// </summary>
public sealed class DraggableSeparatorBlock : CarriedBlock
{
    public const float LineWidth = 14, LineHeight = 104;
    const float AboveFinger = 40, Edge = 8;
    /// <summary>The width of the touch area of a line in the text. Words of one letter leave no more space.</summary>
    const float TouchWidth = 80;

    static readonly Vector2 card = new(74, 124);

    CutLine line = null!;
    PieceFlow text = null!;

    public static DraggableSeparatorBlock Build(Builder inParent)
    {
        var piece = Make<DraggableSeparatorBlock>(inParent, "Separator").Size(card.X + Edge, card.Y + 2 * Edge);
        piece.TriggerSize = new Vector2(20, 60);
        var button = piece.Inside().Button("Face", Look.Paper, 24).Size(card.X, card.Y);
        button.TakesFocus = false;
        button.OnClick += () =>
        {
            if (piece.IsPlaced) piece.Disconnect();
        };
        var face = button.Inside().Group("Above the lip");
        piece.line = face.Inside().Add<CutLine>("Line");
        piece.Dress = button.Get<Box>()!.AsPiece(null, 7, 4);
        piece.Dress.Content = face;
        piece.Dress.MarkOnCorner = true;
        piece.Dress.MarkSize = 38;
        piece.Dress.OnStateChanged += piece.Show;
        return piece;
    }

    /// <param name="inText">The text that the separator divides.</param>
    /// <param name="inNextPlace">Returns where the keyboard moves the separator.</param>
    public void Initialize(PieceFlow inText, Func<Vector2> inNextPlace)
    {
        Listen();
        text = inText;
        NextPlace = inNextPlace;
        Dress.State = PieceState.ToUse;
    }

    void Show(PieceState inState)
    {
        var isCard = inState is PieceState.ToUse or PieceState.Held;
        line.Size(isCard ? 12 : LineWidth, isCard ? 74 : LineHeight);
        line.Color = inState switch
        {
            PieceState.Target => Look.Sun,
            PieceState.Right => Look.Leaf,
            PieceState.Wrong => Look.Coral,
            _ => Look.Lagoon
        };
        Dress.Face.Size(isCard ? card.X : inState == PieceState.Placed ? TouchWidth : LineWidth, isCard ? card.Y : LineHeight);
        Dress.Face.Corner = isCard ? 24 : LineWidth / 2;
        // A held separator is drawn above the finger, which would hide it. It has the scale of the text, so that it doesn't hide small rows.
        var scale = inState == PieceState.Held ? text.Scale : 1;
        Dress.Face.Scaled(scale).At(Anchor.Center, 0, inState == PieceState.Held ? AboveFinger : 0);
        Dress.Own = isCard ? null : Unseen;
    }

    internal static readonly PieceDress.Colours Unseen = new(SKColors.Transparent, SKColors.Transparent, SKColors.Transparent, SKColors.Transparent, false);

    /// <summary>Removes the colours of right and wrong: a separator in the tray is neither.</summary>
    public void Rest() => Dress.State = PieceState.ToUse;

    public override bool IsCorrect() => Place is SlotSeparatorBlock place && place.IsCorrect();
}
