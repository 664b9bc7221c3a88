/*
 * Builds the screen that follows a completed exercise: Tumbo beside a card with three stars, the
 * reward and the chapter's progress, and two buttons below. The parts go into fields that
 * ResetStates and ShowFigures fill before each showing. Both buttons end in Leave with their
 * action.
 */
using Norvel.Figure;
using Norvel.Ui;
using Norvel.Ui.Scenery;

namespace Norvel.Play.Feedback;

partial class AnswerFullTransition
{
    static readonly ButtonSize buttons = new(120, 40, 9, 52);

    public static AnswerFullTransition Build(Builder inInside)
    {
        var screen = inInside.Add<AnswerFullTransition>("Result").Fill().Hidden();
        var (inside, reading) = (screen.Inside(), Reading.Chapter);
        screen.confetti = inside.Confetti();
        // Tumbo isn't mirrored in Arabic, because he stands between two lamps of the background picture.
        screen.tumbo = inside.Tumbo("Tumbo").Size(400, 420).At(Anchor.LowerLeft, 86, 208);

        var window = inside.Group("Window").Fill();
        screen.popupWindow = window.Rect;
        var card = window.Inside().Card("Card", 48, inFloats: true).Size(900, 640).At(Anchor.Center, 0, -12).Inside();
        // The stars lie across the upper edge of the card. The middle one is the largest.
        screen.stars.Add(ResultStar.Build(card, 228, -274, -16, reading.Way * 14));
        // The order of these calls counts: EarnedStars takes stars from the start of the list, and
        // the index also picks the sound. With two stars earned, the first and this one light up.
        screen.stars.Add(ResultStar.Build(card, 298, 0, 24, 0));
        screen.stars.Add(ResultStar.Build(card, 228, 274, -16, reading.Way * -14));
        // The title and the details get no place here, because ShowFigures moves them down when
        // there is less to show below them.
        screen.resultText = card.Text("Title", "", 92, 800, Look.Ink).Size(800, 110);
        screen.detailText = card.Text("Details", "", 36, 600, Look.InkSoft).Size(820, 52);
        screen.detailText.Overflow = TextOverflow.Shrink;
        // The reward and the countdown share this part of the card. ShowFigures shows the reward
        // only while the exercise pays, and gives the countdown a time only when it doesn't.
        screen.rewardBox = RewardBox.Build(card).At(Anchor.Top, 0, -320);
        screen.newStars = ResetCountdown.Build(card).At(Anchor.Top, 0, -360);
        screen.chapterStars = card.Group("ChapterStars").Fill().Object;
        var chapter = screen.chapterStars.Inside();
        chapter.Image("Star", inInside.Host.Pictures.Get("star")).Size(46, 46).At(reading, Anchor.LowerLeft, 80, 45).Untouchable();
        screen.collectedStars = chapter.Progress("Stars").Size(574, 28).At(reading, Anchor.LowerLeft, 146, 54);
        screen.collectedStars.FromRight = reading.FromRight;
        screen.starsLabel = chapter.Text("StarsCount", "", 34, 800, Look.Ink, reading.End).Size(110, 50).At(reading, Anchor.LowerRight, -78, 43);

        // The widths and centres make the pair symmetrical: this button spans -392 to -48 and the
        // next one -20 to 392, with 28 between them. The copy made by "with" changes the text size
        // of this button alone.
        screen.restartButton = ResultButton.Build(inside, "Replay", "FeedbackReplay", Look.White, "retry", 344, true, buttons with { TextSize = 44 }).At(reading, Anchor.Center, -220, -426);
        screen.nextButton = ResultButton.Build(inside, "Continue", "FeedbackContinue", Look.Primary, reading.Onward, 412, inSize: buttons).At(reading, Anchor.Center, 186, -426);
        // Authors try single questions, so in the authoring tool this button repeats only the question.
        screen.restartButton.InnerButton.OnClick += () => screen.Leave(Results != null ? TransitionAction.RestartExercise : TransitionAction.RestartQuestion);
        screen.nextButton.InnerButton.OnClick += () => screen.Leave(TransitionAction.NextExercise);
        screen.rewardBox.BuildCounters(inside);
        return screen;
    }
}
