using System.Numerics;
using Norvel.Ui;

namespace Norvel.Exercises.Pieces;

/// <summary>One letter of a word. The pupil chooses it by turning a wheel.</summary>
public sealed class LetterSlot : BlockBase
{
    const float Corner = 40, LargestFont = 70, FontPart = 0.55f, Beyond = 9, LargestMark = 38;

    static readonly PieceDress.Colours held = new(Look.Paper, Look.LagoonPaleLip, Look.Lagoon, Look.Ink, true);

    PieceDress slot = null!;

    public DraggableHolder draggableHolder = null!;

    public string CorrectChar { get; private set; } = "";
    /// <summary>The letter in the slot or, while the wheel is between two letters, the one that was there before.</summary>
    public string InSlotChar => draggableHolder.LastLetter?.Value ?? "";

    /// <summary>Raised when the pupil takes the wheel, and when the pupil or the program turns it.</summary>
    public event Action? OnDragEnter;

    public static LetterSlot Build(Builder inParent)
    {
        var wheel = inParent.Box("Wheel", Look.Paper, Corner);
        var piece = wheel.Object.Add<LetterSlot>();
        piece.Dress = wheel.AsPiece();
        var slot = wheel.Inside().Box("Slot", Look.Paper, Corner).Untouchable();
        piece.slot = slot.AsPiece(null, 0, 7);
        piece.slot.MarkOnCorner = true;
        piece.draggableHolder = DraggableHolder.AddTo(wheel);
        return piece;
    }

    public void Initialize(string inLetter)
    {
        CorrectChar = inLetter;
        draggableHolder.Clear();
        draggableHolder.OnTurned += Show;
    }

    /// <param name="inStep">The distance between two letters of the wheel.</param>
    /// <param name="inApart">The distance between two wheels.</param>
    public void Arrange(Vector2 inSize, float inStep, float inApart)
    {
        this.Size(inSize.X, inSize.Y);
        var corner = MathF.Min(Corner, inSize.X * 0.3f);
        (Dress.Face.Corner, slot.Face.Corner) = (corner, corner);
        slot.Size(inSize.X + MathF.Min(2 * Beyond, inApart), inStep + 6).At(Anchor.Center);
        slot.MarkSize = MathF.Min(LargestMark, inSize.X / 2);
        draggableHolder.Arrange(new Vector2(inSize.X, inStep), MathF.Min(LargestFont, inSize.X * FontPart));
    }

    void Show()
    {
        Dress.Own = draggableHolder.IsHeld ? held : null;
        slot.State = draggableHolder.Letter != null ? PieceState.Placed : PieceState.Target;
        Dye(Look.Ink);
        OnDragEnter?.Invoke();
    }

    void Dye(SkiaSharp.SKColor inColor)
    {
        foreach (var letter in draggableHolder.Letters)
            if (letter == draggableHolder.Letter) letter.Activate(inColor);
            else letter.Deactivate();
    }

    /// <summary>Only the exact letter is right: a capital letter doesn't equal a small one.</summary>
    public override bool IsCorrect() => InSlotChar == CorrectChar;

    public override void SetColor()
    {
        // If the answer is judged while the wheel is being turned, the wheel goes back to its last letter.
        if (draggableHolder.LastLetter is not { } letter) return;
        if (letter != draggableHolder.Letter || draggableHolder.IsHeld) draggableHolder.Turn(letter);
        slot.State = IsCorrect() ? PieceState.Right : PieceState.Wrong;
        Dye(IsCorrect() ? Look.LeafLip : Look.CoralLip);
    }

    public void SetCorrectAnswer()
    {
        draggableHolder.TurnTo(CorrectChar);
        SetColor();
    }

    public override void ResetBlock()
    {
        OnDragEnter = null;
        draggableHolder.Clear();
        Dress.Own = null;
    }
}
