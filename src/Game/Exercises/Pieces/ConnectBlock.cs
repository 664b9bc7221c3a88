/*
 * Builds a row from two dressed surfaces: the wide face with the text and voice button, and the
 * gap that receives the picture. Initialize binds the field and the voice, then Resize lays the
 * row out for its height and reading direction. A picture that arrives or leaves changes the state
 * of the row, and judging compares pairs of text and picture across all rows.
 */
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Exercises.Pieces;

/// <summary>A row with a text and, at its end, a slot for the picture of the text. Pupils can drop the picture anywhere on the row.</summary>
public sealed class ConnectBlock : PlaceBlock
{
    const float Margin = 38, VoiceSide = 64, VoiceRoom = 94, GapEdge = 10;

    /// <summary>
    /// Dresses the whole row and shows its state and mark, while the inherited Dress belongs to the
    /// gap.
    /// </summary>
    PieceDress row = null!;
    CanvasGroup holder = null!;
    Box gap = null!;
    IReadOnlyList<ConnectBlock> all = [];

    public MultiStyleText targetText = null!;

    public override Component Holder => holder;

    public static ConnectBlock Build(Builder inParent)
    {
        var piece = inParent.Add<ConnectBlock>("Text").Tagged(SlotFinder.SlotTag);
        piece.Object.Add<TriggerArea>();
        var face = piece.Inside().Box("Face", Look.Paper, 28).Fill().Untouchable();
        var inside = face.Inside().Group("Above the lip");
        var text = inside.Inside().Text("Text", "", 50, 700, Look.Ink);
        text.Overflow = TextOverflow.Shrink;
        text.Frame = PieceDress.Frame;
        piece.targetText = text.Object.Add<MultiStyleText>();
        piece.row = face.AsPiece(text);
        piece.row.Content = inside;
        piece.row.MarkOnCorner = true;
        piece.gap = inside.Inside().Box("Gap", Look.Sand, 20).Untouchable();
        piece.Dress = piece.gap.AsPiece(null, 0, 4);
        piece.holder = piece.gap.Inside().Group("Picture");
        piece.audioBtn = inside.Inside().Voice("Voice", VoiceSide);
        return piece;
    }

    /// <param name="inAll">All texts of the question.</param>
    public void Initialize(QuizFieldModel inField, LayoutType inLayout, IReadOnlyList<ConnectBlock> inAll)
    {
        base.Initialize(inField);
        all = inAll;
        targetText.Show(inField, inLayout);
        BindVoice(inField.HasAudioA, PlayAudio);
    }

    /// <param name="inPicture">The side length of the pictures in the tray.</param>
    public void Resize(float inHeight, float inPicture)
    {
        var reading = Reading.Chapter;
        Rect.Height = inHeight;
        var side = inHeight - 2 * GapEdge;
        gap.Size(side, side).At(reading, Anchor.Right, -GapEdge);
        // The holder keeps the tray's picture size and is scaled down instead. With a height of
        // 120 the gap is 100 wide, so a picture of 200 is shown at half size.
        holder.Size(inPicture, inPicture).Scaled(side / inPicture);
        // Initialize must have bound the voice by now, because the text's room depends on whether
        // the button is active.
        var hasVoice = audioBtn!.Object.Active;
        audioBtn!.Scaled(MathF.Min(1, inHeight / (VoiceSide + 24))).At(reading, Anchor.Left, 12);
        targetText.SetAlignment(reading.Start);
        // The end inset, side plus two gap edges, equals the row height, so the text stops before
        // the gap.
        targetText.Fill(reading, hasVoice ? 12 + VoiceRoom : Margin, 0, side + 2 * GapEdge, 0);
    }

    protected override void Changed() => row.State = IsConnected ? PieceState.Placed : PieceState.ToUse;

    /// <summary>
    /// Pairs are compared by value, so fields with the same text sign and picture count as equal.
    /// An empty row gives null.
    /// </summary>
    public override bool IsCorrect() => this.IsRight(all, static text => text.With(text.Block?.Model), all.Select(static text => text.With(text.Model)));

    (string text, int picture)? With(QuizFieldModel? inPicture) => inPicture == null ? null : (QuizFieldModel.SignOf(Model!.textA, Model.textAVocal), ImageConnectBlock.PictureOf(inPicture));

    public override void SetColor() => row.State = IsCorrect() ? PieceState.Right : PieceState.Wrong;
}
