using Norvel.Exercises;
using Norvel.Ui;

namespace Norvel.Play.OwnJudgement;

/// <summary>A speech bubble with an answer. Its height follows the text, as far as there is room.</summary>
sealed class AnswerBubble : Component
{
    const float Margin = 48, Above = 34, Tip = 44, VoiceRoom = 108;

    Box tip = null!;
    LongText text = null!;

    public Button Voice { get; private set; } = null!;

    public static AnswerBubble Build(Builder inInside)
    {
        var ground = inInside.Group("Bubble");
        var bubble = ground.Object.Add<AnswerBubble>();
        var inside = ground.Inside();
        bubble.tip = inside.Box("Tip", Look.LagoonPale, 6).Size(Tip, Tip).Turned(45).Untouchable();
        inside.Box("Ground", Look.LagoonPale, 40).Fill().Untouchable();
        bubble.Voice = inside.Voice("Voice", 88).Hidden();
        bubble.Voice.ShowVoiceOn(PieceState.Placed);
        bubble.text = LongText.Build(inside, "Text", 46, 600, Look.Ink);
        return bubble;
    }

    /// <param name="inStart">The width that is left free for the speaker.</param>
    /// <param name="inTop">The upper edge for a short text. A longer text extends up to <paramref name="inHighest"/>.</param>
    public void Show(string inText, bool inIsMath, float inStart, float inTop, float inHighest, float inLeast)
    {
        var reading = Reading.Chapter;
        var room = Object.Parent!.Rect.Height;
        this.Fill(reading, inStart, inTop, 0, 0);
        Place(reading);
        text.Show(inText, inIsMath);
        var height = Math.Clamp(text.Needs + 2 * Above, inLeast, room - inHighest);
        var top = MathF.Min(inTop, room - height);
        this.Fill(reading, inStart, top, 0, room - top - height);
        Place(reading);
        text.Arrange();
        // The tip stays beside the speaker's head, however high the bubble is.
        tip.At(reading, Anchor.UpperLeft, -Tip * 0.3f, -(inTop - top) - 130);
    }

    void Place(Reading inReading)
    {
        var hasVoice = Voice.Object.Active;
        text.Fill(inReading, hasVoice ? Margin + VoiceRoom : Margin, Above, hasVoice ? Margin : 28, Above);
        Voice.TurnVoice(inReading);
        Voice.At(inReading, Anchor.UpperLeft, Margin - 8, -Above + 6);
    }
}
