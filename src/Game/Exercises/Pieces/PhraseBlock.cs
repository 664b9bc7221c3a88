/*
 * Builds and runs one movable phrase card: a number box, the text, an optional voice button and a
 * grip of six dots. Build creates the parts once, BindData fills them for a question, and Resize
 * lays them out. The current position isn't stored here but read from the sibling index of the
 * piece, both for the shown number and for judging. Colours follow the dress state, to which Dye
 * listens.
 */
using System.Globalization;
using System.Numerics;
using Norvel.Presentation;
using Norvel.Ui;
using SkiaSharp;

namespace Norvel.Exercises.Pieces;

/// <summary>A phrase that belongs at a certain position in a list. It shows the number of its current position.</summary>
public sealed class PhraseBlock : BlockBase
{
    const float Edge = 22, Gap = 20, VoiceSide = 64, VoiceRoom = 80, DotsRoom = 64, Dot = 6, NumberPart = 0.6f;

    Box orderBox = null!;
    CanvasGroup dots = null!;
    /// <summary>
    /// Shared with the other phrases and still growing during BindData. IsCorrect indexes it with
    /// the sibling index, so it must be complete by then and the siblings must match its entries.
    /// </summary>
    IReadOnlyList<PhraseBlock> all = [];

    public MultiStyleText valueTxt = null!;
    public Text orderText = null!;

    public ReorderItem Item { get; private set; } = null!;
    /// <summary>The right position, from 0.</summary>
    public int Index { get; private set; }

    public static PhraseBlock Build(Builder inParent)
    {
        var piece = inParent.Add<PhraseBlock>("Phrase").Size(1230, 100);
        piece.Item = piece.Object.Add<ReorderItem>();
        var face = piece.Inside().Box("Face", Look.Paper, 28).Fill();
        var inside = face.Inside().Group("Above the lip");
        piece.orderBox = inside.Inside().Box("Order", Look.Sand, 16).Untouchable();
        piece.orderText = piece.orderBox.Inside().Text("Number", "", 38, 800, Look.Ink).Fill();
        var text = inside.Inside().Text("Text", "", 46, 700, Look.Ink);
        text.Overflow = TextOverflow.Shrink;
        piece.valueTxt = text.Object.Add<MultiStyleText>();
        piece.audioBtn = inside.Inside().Voice("Voice", VoiceSide);
        piece.dots = inside.Inside().Group("Dots").Size(3 * Dot, 6 * Dot);
        // Two columns and three rows: the last dot, i = 5, lies at x = 12 and y = -30, which fills
        // the group of 18 by 36.
        for (var i = 0; i < 6; i++) piece.dots.Inside().Box("Dot", new SKColor(0xFFB4B9CB), Dot / 2).Size(Dot, Dot).At(Anchor.UpperLeft, i % 2 * 2 * Dot, i / 2 * -2.5f * Dot).Untouchable();
        piece.Dress = face.AsPiece(text);
        piece.Dress.Margin = 0;
        piece.Dress.Content = inside;
        // Subscribed once for the life of the piece; ResetBlock leaves it in place, so a reused
        // piece still changes its colours.
        piece.Dress.OnStateChanged += piece.Dye;
        return piece;
    }

    /// <param name="inAll">The list of all phrases, in their right order. During this call it contains only the phrases before this one.</param>
    public void BindData(QuizFieldModel inField, bool hasMathExpression, IReadOnlyList<PhraseBlock> inAll)
    {
        Initialize(inField);
        (Index, all) = (inAll.Count, inAll);
        var reading = Reading.Chapter;
        valueTxt.SetText(inField.textA, MultiStyleText.KindFor(reading.Layout, hasMathExpression || inField.textAHasFraction), reading.Layout);
        valueTxt.SetAlignment(reading.Start);
        BindVoice(inField.HasAudioA, PlayAudio);
        ResetColor();
    }

    /// <summary>
    /// Call this after BindData, because the text starts further in when the voice button is
    /// active.
    /// </summary>
    public void Resize(Vector2 inSize)
    {
        Rect.Size = inSize;
        var reading = Reading.Chapter;
        var side = MathF.Truncate(inSize.Y * NumberPart);
        // On low pieces the box keeps equal distances above, below and beside it. A height of 100
        // gives a side of 60 and an edge of 20, so the text starts at 100, or at 180 with a voice.
        var edge = MathF.Min(Edge, (inSize.Y - side) / 2);
        orderBox.Size(side, side).At(reading, Anchor.Left, edge);
        orderText.Size = MathF.Max(26, side * 0.62f);
        var start = edge + side + Gap;
        if (audioBtn!.Object.Active)
        {
            audioBtn.Scaled(MathF.Min(1, inSize.Y / (VoiceSide + 24))).At(reading, Anchor.Left, start - 12);
            start += VoiceRoom;
        }
        valueTxt.Fill(reading, start, 0, DotsRoom + Edge, 0);
        dots.At(reading, Anchor.Right, -32);
    }

    /// <summary>Shows the number of the position where the phrase lies or would land.</summary>
    public void SetBlockOrder() => orderText.Value = (Object.SiblingIndex + 1).ToString(CultureInfo.InvariantCulture);

    public void Take() => Tilt();

    /// <summary>Moves the phrase to a screen position as if a hand carried it.</summary>
    public void TravelTo(Vector2 inPlace, float inSeconds)
    {
        Take();
        Host.Tweens.To(Rect, () => Rect.Position, place => Rect.Position = place, inPlace, inSeconds).Ease(EaseType.SineEaseInOut);
    }

    public void EndDrag()
    {
        Item.Drop();
        // Stops a movement begun by TravelTo, which would otherwise go on setting the position
        // after the drop.
        Host.Tweens.Kill(Rect);
        Straighten();
        ResetColor();
    }

    public void ResetColor() => Dress.State = PieceState.ToUse;

    /// <summary>
    /// A judged phrase loses its dots and gets a light number on a strong colour.
    /// </summary>
    void Dye(PieceState inState)
    {
        var isJudged = inState is PieceState.Right or PieceState.Wrong;
        dots.Object.Active = !isJudged;
        orderBox.Color = inState switch { PieceState.Right => Look.Leaf, PieceState.Wrong => Look.Coral, _ => Look.Sand };
        orderText.Color = isJudged ? Look.Paper : Look.Ink;
    }

    /// <summary>Equal phrases are interchangeable.</summary>
    public override bool IsCorrect() => Index == Object.SiblingIndex || all[Object.SiblingIndex].Model!.SignA == Model!.SignA;
    public override void SetColor() => Dress.State = IsCorrect() ? PieceState.Right : PieceState.Wrong;

    public override void ResetBlock()
    {
        Item.Drop();
        // Takes a new empty list instead of clearing the shared one, which other phrases may still
        // need.
        all = [];
        ResetColor();
    }
}
