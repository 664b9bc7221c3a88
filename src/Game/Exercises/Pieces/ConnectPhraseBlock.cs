using System.Numerics;
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Exercises.Pieces;

/// <summary>A phrase to join with another one.</summary>
public sealed class ConnectPhraseBlock : JoinableBlock
{
    const float VoiceRoom = 88, VoiceSide = 64, Margin = 28, NarrowMargin = 12;

    public MultiStyleText mlText = null!;

    /// <summary>How wide the piece has to be to show its phrase on one line.</summary>
    public float WantedWidth => mlText.Renderer.PreferredWidth + 2 * Margin + Dress.StartRoom;
    /// <summary>The same where it stands in a row, with its voice above the phrase.</summary>
    public float WidthInRow => mlText.Renderer.PreferredWidth + 2 * NarrowMargin;
    /// <summary>The clip that speaks what is shown; 0 for none.</summary>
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

    /// <param name="inIsFont">Both pieces of a pair show the same phrase, one of them in another font.</param>
    /// <param name="inSpeaks">Whether the column on the left speaks in that case.</param>
    public void BindData(QuizFieldModel inField, ConnectType inType, CurvedLineRenderer? inLine, bool inIsMath, bool inIsFont = false, bool inSpeaks = false)
    {
        var reading = Reading.Chapter;
        // The first text of a pair always stands on the right, wherever reading begins.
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

    /// <summary>In a row or in a column. Ends lie towards each other.</summary>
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
        // A target keeps its voice clear of its socket.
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
    }
}
