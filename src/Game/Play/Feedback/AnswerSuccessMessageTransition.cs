/*
 * Celebrates a right answer, then shows the question's own message with an optional picture and
 * voice. BindData must come before PlayTransition, because it lays out the message and keeps the
 * question for Speak. PlayTransition starts the celebration with the message hidden; PlaySuccess
 * later swaps the two, reads the message aloud and brings in the button. CloseTransition shrinks
 * the message away before the panel goes on.
 */
using System.Numerics;
using Norvel.App;
using Norvel.Figure;
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Play.Feedback;

/// <summary>The screen after a right answer to a question with a success message. Tumbo celebrates, then the message appears.</summary>
public sealed class AnswerSuccessMessageTransition : AnswerTransitionBase
{
    const float UsualSize = 50, LargeSize = 72;
    const int MostLargeLines = 3;
    /// <summary>
    /// Counted from PlayTransition, the message starts to appear at 1.5 seconds and the button at
    /// 1.5 + 0.6 + 0.5 - 0.35 = 2.25 seconds.
    /// </summary>
    const float JoySeconds = 1.5f, ComeSeconds = 0.6f, ReadSeconds = 0.5f, LeaveSeconds = 0.65f;

    /// <summary>
    /// Kept so that the voice button can repeat the message at any time. It is null until BindData
    /// has run, and Speak then does nothing.
    /// </summary>
    QuestionModel? model;

    public Celebration celebration = null!;
    public RectTransform successObjects = null!;
    public MultiStyleText successMessage = null!;
    public Text resultTitle = null!;
    public Image successImage = null!;
    public Button voice = null!;
    public AudioAnimation voiceAnimation = null!;
    public TumboFigure tumbo = null!;
    public ResultButton skipButton = null!;
    public ResetCountdown remainingTime = null!;

    public static AnswerSuccessMessageTransition Build(Builder inInside)
    {
        var screen = inInside.Add<AnswerSuccessMessageTransition>("Success").Fill().Hidden();
        var (inside, reading) = (screen.Inside(), Reading.Chapter);
        screen.celebration = Celebration.Build(inside);
        // Tumbo and the card share this group, so one change of scale moves both. The celebration,
        // the button and the countdown stay outside and keep their size.
        var group = inside.Group("Message").Fill();
        screen.successObjects = group.Rect;
        screen.tumbo = group.Inside().Tumbo("Tumbo").Size(380, 399).At(reading, Anchor.LowerLeft, 36, 182);
        var card = group.Inside().Card("Card", 48, inFloats: true).Size(1345, 723).At(reading, Anchor.Right, -151, 83).Inside();
        screen.voice = card.Button("Voice", Look.Leaf, 44).Size(88, 88).At(reading, Anchor.UpperLeft, 0, 0);
        screen.voice.Inside().Image("Glyph", inInside.Host.Pictures.Glyph("sound", Look.Paper)).Size(50, 50).Untouchable().Mirrored = reading.FromRight;
        screen.voiceAnimation = screen.voice.Object.Add<AudioAnimation>();
        screen.voice.OnClick += screen.Speak;
        screen.resultTitle = card.Text("Title", PlayLanguage.Text("FeedbackGreat"), 60, 800, Look.LeafLip, reading.Start);
        screen.successImage = card.Image("Picture").Size(500, 624).At(reading, Anchor.Right, -48).Untouchable();
        screen.successImage.Corner = 32;
        var message = card.Text("Text", "", UsualSize, 600, Look.Ink);
        message.Overflow = TextOverflow.Shrink;
        screen.successMessage = message.Object.Add<MultiStyleText>();
        screen.skipButton = ResultButton.Build(inside, "Continue", "PlayNext", Look.Primary, reading.Onward, 540, inSize: Look.Huge).At(Anchor.Bottom, 0, 36);
        screen.remainingTime = ResetCountdown.Build(inside).At(reading, Anchor.LowerRight, -124, 44);
        screen.skipButton.InnerButton.OnClick += screen.CloseTransition;
        return screen;
    }

    public void BindData(QuestionModel inQuestion)
    {
        model = inQuestion;
        var reading = Reading.Chapter;
        var picture = inQuestion.HasSuccessIcon ? Application.GetChapterIcon(inQuestion.successIconId) : null;
        successImage.Object.Active = picture.IsAlive();
        successImage.Picture = picture;
        const float start = 64;
        // The card is 1345 wide with margins of 64, which leaves 1217 for the text. A picture
        // takes 500 and a gap of 32, so 685 remain.
        var width = 1345 - 2 * start - (picture.IsAlive() ? 500 + 32 : 0);
        var hasVoice = inQuestion.successVocalId != 0;
        voice.Object.Active = hasVoice;
        voice.At(reading, Anchor.UpperLeft, start, -48);
        // The voice button is 88 wide with a gap of 28. The title moves aside by 116 to make room,
        // or begins at the margin if there is no voice.
        var room = hasVoice ? 88 + 28 : 0;
        resultTitle.Size(width - room, 88).At(reading, Anchor.UpperLeft, start + room, -48);
        successMessage.SetText(inQuestion.successMessage, MultiStyleText.KindFor(reading.Layout, inQuestion.IsMath), reading.Layout);
        successMessage.SetFont(inQuestion.HasFontFamily ? Need<FontSystem>().GetFontByName(inQuestion.fontFamily) : null);
        // A short message is large and stands beside the middle of the picture. A long one begins below the title.
        successMessage.SetFontSize(LargeSize);
        // The line breaks depend on the text, its font, size and width, so all of these are set
        // before the layout is read.
        successMessage.Size(width, 0);
        // The message is tried at the large size first. If it needs a fourth line, or a word has
        // to be broken, it gets the usual size instead.
        var isShort = successMessage.Renderer.Layout is { LineCount: <= MostLargeLines, BreaksWord: false };
        successMessage.SetFontSize(isShort ? LargeSize : UsualSize);
        successMessage.SetAlignment(isShort ? reading.Start : reading.Of(TextAnchor.UpperLeft));
        if (isShort) successMessage.Size(width, 400).At(reading, Anchor.Left, start);
        else successMessage.Size(width, 500).At(reading, Anchor.UpperLeft, start, -172);
    }

    /// <param name="nextTimeResetAt">When the exercise can earn stars again; empty if it can now.</param>
    public void PlayTransition(string? nextTimeResetAt)
    {
        remainingTime.Play(nextTimeResetAt);
        Panel.PlaySound(true);
        skipButton.ResetState();
        // A change of scale left over from an earlier showing would bring the message back too
        // early, so it is stopped before the scale becomes 0.
        Host.Tweens.Kill(successObjects);
        successObjects.Scale = Vector2.Zero;
        celebration.Play(true);
        CallLater(nameof(PlaySuccess), PlaySuccess, JoySeconds);
    }

    void PlaySuccess()
    {
        celebration.Leave(ComeSeconds);
        tumbo.Play(TumboState.Happy);
        successObjects.ScaleTo(1, ComeSeconds).Ease(EaseType.BackEaseOut);
        // The button appears a little later, so that the pupil sees the picture and the first words before closing them.
        CallLater(nameof(ReadSeconds), () => skipButton.PlayAnimation(true), ComeSeconds + ReadSeconds - 0.35f);
        Speak();
    }

    /// <summary>
    /// Runs once when the message appears and again at each tap on the voice button.
    /// </summary>
    void Speak()
    {
        // Ends here when there is no question yet or when its voice number is 0, which means that
        // it has no voice.
        if (model is not { successVocalId: not 0 } question) return;
        AudioSystem.ClearAudioClip();
        AudioSystem.PlayAudio(Application.GetAudioClip(question.successVocalId), voiceAnimation, false);
    }

    void CloseTransition()
    {
        if (!Panel.Choose()) return;
        // The voice may still be reading the message, and would otherwise be heard while the
        // screen closes.
        AudioSystem.StopAudio();
        skipButton.ResetState();
        // The panel is told only when the message has shrunk away, so the pupil sees the whole
        // movement.
        successObjects.ScaleTo(0, LeaveSeconds).Ease(EaseType.BackEaseIn).OnComplete(Panel.CloseSuccessTransition);
    }
}
