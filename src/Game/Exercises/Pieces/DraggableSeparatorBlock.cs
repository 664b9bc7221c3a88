using System.Numerics;
using Norvel.Engine;
using Norvel.Ui;
using SkiaSharp;

namespace Norvel.Exercises.Pieces;

/// <summary>Parts two words. In the tray it is a card with a line on it, in the text only the line. A tap takes it back.</summary>
public sealed class DraggableSeparatorBlock : CarriedBlock
{
    public const float LineWidth = 14, LineHeight = 104;
    const float AboveFinger = 40, Edge = 8;

    static readonly Vector2 card = new(74, 124);

    Box line = null!;

    public static DraggableSeparatorBlock Build(Builder inParent)
    {
        var piece = Make<DraggableSeparatorBlock>(inParent, "Separator").Size(card.X + Edge, card.Y + 2 * Edge);
        piece.TriggerSize = new Vector2(20, 60);
        piece.Get<DragBlock>()!.offset = new Vector2(0, AboveFinger);
        var button = piece.Inside().Button("Face", Look.Paper, 24).Size(card.X, card.Y);
        button.TakesFocus = false;
        button.OnClick += () =>
        {
            if (piece.IsPlaced) piece.Disconnect();
        };
        var face = button.Inside().Group("Above the lip");
        piece.line = face.Inside().Box("Line", Look.Lagoon, 6).Size(12, 64).Untouchable();
        piece.Dress = button.Get<Box>()!.AsPiece(null, 7, 4);
        piece.Dress.Content = face;
        piece.Dress.MarkOnCorner = true;
        piece.Dress.MarkSize = 38;
        piece.Dress.OnStateChanged += piece.Show;
        return piece;
    }

    /// <param name="inNextPlace">Where the keyboard sends it.</param>
    public void Initialize(Reading inReading, Func<Vector2> inNextPlace)
    {
        Listen();
        NextPlace = inNextPlace;
        Dress.Reading = inReading;
        Dress.State = PieceState.ToUse;
    }

    void Show(PieceState inState)
    {
        var isCard = inState is PieceState.ToUse or PieceState.Held;
        line.Object.Active = isCard;
        Dress.Face.Size(isCard ? card.X : LineWidth, isCard ? card.Y : LineHeight);
        Dress.Face.Corner = isCard ? 24 : LineWidth / 2;
        Dress.Own = inState switch
        {
            PieceState.Placed => Plain(Look.Lagoon),
            PieceState.Target => Plain(Look.Sun),
            PieceState.Right => Plain(Look.Leaf),
            PieceState.Wrong => Plain(Look.Coral),
            _ => null,
        };
    }

    internal static PieceDress.Colours Plain(SKColor inColor) => new(inColor, inColor, inColor, inColor, false);

    /// <summary>What waits in the tray says nothing about the answer.</summary>
    public void Rest() => Dress.State = PieceState.ToUse;

    public override bool IsCorrect() => (Place as SlotSeparatorBlock)?.IsSeparator == true;
}
