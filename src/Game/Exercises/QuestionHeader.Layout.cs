/*
 * Builds the question header and arranges its texts and voice buttons in the reading direction.
 * Arrange first measures the question at its real width, then derives the header's height and the
 * position of the second text from that. The resulting Growth is what the card reads to move the
 * exercise down, so it must be read after Arrange.
 */
using Norvel.Presentation;
using Norvel.Ui;
using Norvel.Ui.Keyboard;

namespace Norvel.Exercises;

partial class QuestionHeader
{
    const float Edge = 48, Voice = 80, SmallVoice = 48, Touch = 88, Gap = 24, Height = 160, MostGrowth = 90, GrownEdge = 14;

    public static QuestionHeader Build(Builder inCard)
    {
        var header = inCard.Add<QuestionHeader>("Header").Edge(Anchor.Top, Height);
        header.Object.Add<KeptInSight>();
        var inside = header.Inside();
        header.mainQuestionTxt = Line(inside, "Question", 52, 800, Look.Ink);
        header.subQuestionTxt = Line(inside, "Second", 34, 500, Look.InkSoft);
        (header.mainQuestionAudioBtn, header.audioAnimationQuestion) = VoiceButton(inside, "Voice", Voice);
        (header.subQuestionAudioBtn, header.audioAnimationSubQuestion) = VoiceButton(inside, "SecondVoice", SmallVoice);
        header.mainQuestionAudioBtn.OnClick += () => header.PlayAudio(true);
        header.subQuestionAudioBtn.OnClick += () => header.PlayAudio(false);
        return header;
    }

    static MultiStyleText Line(Builder inInside, string inName, float inSize, int inWeight, SkiaSharp.SKColor inColour)
    {
        var text = inInside.Text(inName, "", inSize, inWeight, inColour);
        // Growth is limited, so a text that still doesn't fit its area has to shrink.
        text.Overflow = TextOverflow.Shrink;
        return text.Object.Add<MultiStyleText>();
    }

    static (Button, AudioAnimation) VoiceButton(Builder inInside, string inName, float inSide)
    {
        var button = inInside.Button(inName, Look.LagoonPale, inSide / 2).Size(inSide, inSide);
        button.Inside().Image("Glyph", inInside.Host.Pictures.Glyph("sound", Look.Lagoon)).Size(inSide * 0.55f, inSide * 0.55f).Untouchable();
        // The touch area is larger than the visible part. It ends above the answers.
        button.Inside().Box("Touch", SkiaSharp.SKColors.Transparent).Size(Touch, Touch).At(Anchor.Center, 0, 2);
        return (button, button.Object.Add<AudioAnimation>());
    }

    // Places texts and voice buttons. Missing parts leave their space to the others. The width of the question determines its height, and everything
    // below follows.
    void Arrange()
    {
        // Runs again when the end room changes, so start and Growth are worked out afresh each
        // time.
        var reading = Reading.Chapter;
        var hasSecond = subQuestionTxt.Object.Active;
        var start = Edge;
        if (mainQuestionAudioBtn.Object.Active)
        {
            mainQuestionAudioBtn.At(reading, Anchor.UpperLeft, Edge, -(hasSecond ? 49 : 40));
            start += Voice + Gap;
        }
        // A provisional placing that gives the text its width. The measurements below depend on
        // it; the height is corrected afterwards.
        Place(reading, mainQuestionTxt, start, 0, Height);
        var question = mainQuestionTxt.Renderer;
        // A question that fits on one line when it is slightly smaller counts as one line.
        var isOneLine = question.Value.AsSpan().Trim().IndexOf('\n') < 0 && 0.88f * question.PreferredWidth <= question.Rect.Width;
        // Two lines need more room than one, and so do vowel marks.
        var isHigh = !isOneLine || ArabicText.HasMarks(question.Value);
        // The top and height of the question within a header that hasn't grown.
        var (top, height) = (hasSecond, isHigh) switch { (true, true) => (12, 94), (true, false) => (24, 72), (false, true) => (4, 152), _ => (16, 128) };
        // Growth is the height that the text lacks, plus the larger top margin. Without a second
        // text, a preferred height of 200 gives 200 + 14 - 152 = 62. The header becomes 222 high,
        // and the text gets 152 + 62 - 14 = 200, exactly what it needs.
        Growth = isOneLine ? 0 : Math.Clamp(question.PreferredHeight + GrownEdge - height, 0, MostGrowth);
        this.Edge(Anchor.Top, Height + Growth);
        Place(reading, mainQuestionTxt, start, Growth > 0 ? top + GrownEdge : top, Growth > 0 ? height + Growth - GrownEdge : height);
        mainQuestionAudioBtn.TurnVoice(reading);
        subQuestionAudioBtn.TurnVoice(reading);
        if (subQuestionAudioBtn.Object.Active)
        {
            // Moves down by Growth like the second text, to stay below a question that has grown.
            subQuestionAudioBtn.At(reading, Anchor.UpperLeft, start, -(isHigh ? 106 : 94) - Growth);
            start += SmallVoice + 12;
        }
        // Start still includes the room of the visible voice buttons; without any, the text begins
        // at the edge.
        Place(reading, subQuestionTxt, start, (isHigh ? 104 : 92) + Growth, 52);
    }

    /// <summary>
    /// The end margin includes endRoom: 200 units requested by an exercise leave 248 free.
    /// </summary>
    void Place(Reading inReading, MultiStyleText inText, float inStart, float inTop, float inHeight)
    {
        inText.SetAlignment(inReading.Start);
        inText.Edge(inReading, Anchor.Top, inHeight, inStart, Edge + endRoom, inTop);
    }
}
