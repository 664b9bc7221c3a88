using System.Numerics;
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Exercises.Pieces;

/// <summary>A phrase that pupils join with another one by a line.</summary>
public sealed class ConnectPhraseBlock : JoinableBlock
{
    const float VoiceRoom = 88, VoiceSide = 64, Margin = 28, NarrowMargin = 12;

    public MultiStyleText mlText = null!;

    /// <summary>The width that the piece needs to show its phrase on one line.</summary>
    public float WantedWidth => mlText.Renderer.PreferredWidth + 2 * Margin + Dress.StartRoom;
    /// <summary>The width that the piece needs in a row, where its voice button stands above the phrase.</summary>
    public float WidthInRow => mlText.Renderer.PreferredWidth + 2 * NarrowMargin;
    /// <summary>The voice clip of the phrase; 0 if there is none.</summary>
    public int AudioId { get; private set; }

    public static ConnectPhraseBlock Build(Builder inParent)
    {
        var piece = Make<ConnectPhraseBlock>(inParent, "Phrase", 28, out var face);
        var text = face.Inside().Text("Text", "", 45, 700, Look.Ink);
        text.Overflow = TextOverflow.Shrink;
        text.Frame = PieceDress.Frame;
        piece.mlText = text.Object.Add<MultiStyleText>();
        piece.Dress = face.Get<Box>()!.AsPiece(text);
        piece.Dress.Margin = Margin;
        piece.audioBtn = piece.Inside().Voice("Voice", VoiceSide);
        piece.animScale = 1.04f;
        return piece;
    }

    /// <param name="inIsFont">Whether both pieces of a pair show the same phrase, one of them in another font.</param>
    /// <param name="inSpeaks">Whether the left column has voices, too, if both columns show the same phrases.</param>
    public void BindData(QuizFieldModel inField, ConnectType inType, CurvedLineRenderer? inLine, bool inIsMath, bool inIsFont = false, bool inSpeaks = false)
    {
        var reading = Reading.Chapter;
        // The first text of a pair always stands on the right. Origins stand where reading begins, so in French they show the second text.
        var isOnTheLeft = inType == ConnectType.Origin != reading.FromRight;
        var isSecond = isOnTheLeft && !inIsFont;
        var (text, hasFraction) = isSecond ? (inField.textB, inField.textBHasFraction) : (inField.textA, inField.textAHasFraction);
        var type = MultiStyleText.KindFor(reading.Layout, inIsMath || hasFraction);
        mlText.SetText(type == MultiTypeText.Plain ? QuestionHeader.TurnParentheses(text) : text, type, reading.Layout);
        AudioId = isSecond ? inField.textBVocal : inIsFont && isOnTheLeft && !inSpeaks ? 0 : inField.textAVocal;
        Shown = (0, QuizFieldModel.SignOf(text, AudioId));
        Assign(inField, inType, inLine);
        BindVoice(AudioId > 0, () => PlayAudioWithId(AudioId));
        Dress.MarkSize = inType == ConnectType.Target ? 50 : 0;
        Stand(false);
    }

    /// <summary>Arranges the piece for a row or a column. The sockets of a pair face each other.</summary>
    public void Stand(bool inIsInRow)
    {
        var (reading, isTarget) = (Reading.Chapter, Type == ConnectType.Target);
        PlaceSocket(inIsInRow ? new Vector2(0.5f, isTarget ? 1 : 0) : new Vector2(isTarget == reading.FromRight ? 1 : 0, 0.5f));
        Dress.MarkOnCorner = inIsInRow;
        Dress.StartRoom = AudioId > 0 && !inIsInRow ? VoiceRoom : 0;
        if (inIsInRow)
        {
            audioBtn!.At(reading, Anchor.UpperLeft);
            mlText.Fill(NarrowMargin, AudioId > 0 ? VoiceSide : 0, NarrowMargin, Dress.Lip);
        }
        // The voice button of a target stays clear of its socket.
        else audioBtn!.At(reading, Anchor.Left, isTarget ? 26 : 12, Dress.Lip / 2);
    }

    public void SetHeight(float inHeight)
    {
        Rect.Height = MathF.Truncate(inHeight);
        audioBtn!.Scaled(MathF.Min(1, inHeight / (VoiceSide + 24)));
    }

    public override void ResetBlock()
    {
        base.ResetBlock();
        mlText.SetFont(null);
        mlText.Renderer.LineSpacing = 1;
    }
}
