/*
 * Offers the pupil two ways on from a card with Tumbo. Build makes five buttons once, each tied to
 * its own TransitionAction, and PlayCorrectionTransition shows just the two that suit the case,
 * then lets the card pop up. A tap goes through Panel.Choose to Panel.Finish, which receives the
 * action of the button.
 */
using System.Numerics;
using Norvel.Figure;
using Norvel.Ui;

namespace Norvel.Play.Feedback;

/// <summary>Offers to try again or to see the right answer. It follows several wrong answers to a question, and every exam paper.</summary>
public sealed class AnswerCorrectionTransition : AnswerTransitionBase
{
    const float Width = 964, Height = 562, ButtonWidth = 420, PopSeconds = 0.5f;

    public RectTransform popupWindow = null!;
    public TumboFigure tumbo = null!;
    public Text banner = null!, resultText = null!, mainText = null!;
    public ResultButton restartBtn = null!, correctionBtn = null!, restartExamBtn = null!, correctionExamBtn = null!, continueBtn = null!;

    public static AnswerCorrectionTransition Build(Builder inInside)
    {
        var screen = inInside.Add<AnswerCorrectionTransition>("Correction").Fill().Hidden();
        var card = screen.Inside().Card("Card", 48).Size(Width, Height).At(Anchor.Center, 0, -32);
        card.Shadow = Look.Lifted;
        screen.popupWindow = card.Rect;
        var inside = card.Inside();
        screen.tumbo = inside.Tumbo("Tumbo").Size(240, 252).At(Anchor.Top, 0, 204);
        screen.tumbo.Object.Find("shadow")!.Active = false;
        screen.banner = inside.Chip("Label", PlayLanguage.Text("CorrectionLabel"), inInk: Look.InkSoft);
        screen.banner.Rect.Parent!.Object.Get<Box>()!.Width(210).At(Anchor.Top, 0, -52);
        screen.resultText = inside.Text("Title", PlayLanguage.Text("CorrectionTitle"), 62, 800, Look.Ink).Size(Width - 96, 90).At(Anchor.Top, 0, -112);
        screen.resultText.Overflow = TextOverflow.Shrink;
        screen.mainText = inside.Text("Text", "", 36, 500, Look.InkSoft).Size(720, 150).At(Anchor.Top, 0, -186);
        screen.correctionBtn = screen.Choice(inside, "ShowAnswer", "CorrectionShow", "eye", false, TransitionAction.ShowCorrection);
        screen.restartBtn = screen.Choice(inside, "TryAgain", "CorrectionTry", "retry", true, TransitionAction.RestartQuestion);
        screen.correctionExamBtn = screen.Choice(inside, "ShowCorrection", "CorrectionExamShow", "eye", true, TransitionAction.ShowCorrection);
        screen.restartExamBtn = screen.Choice(inside, "PlayAgain", "PlayExamAgain", "retry", false, TransitionAction.RestartQuestion);
        screen.continueBtn = screen.Choice(inside, "Continue", "FeedbackContinue", Reading.Chapter.Onward, true, TransitionAction.NextExercise);
        return screen;
    }

    /// <summary>
    /// Makes one button with its action. The suggested way on has the primary colour; the other
    /// choice is white, and needs the border to stand out from the card.
    /// </summary>
    ResultButton Choice(Builder inInside, string inName, string inTextId, string inGlyph, bool inIsNext, TransitionAction inAction)
    {
        var button = ResultButton.Build(inInside, inName, inTextId, inIsNext ? Look.Primary : Look.White, inGlyph, ButtonWidth, inAction != TransitionAction.NextExercise);
        if (!inIsNext) (button.Get<Box>()!.Border, button.Get<Box>()!.BorderColor) = (4, Look.Line);
        button.InnerButton.OnClick += () =>
        {
            // Finish runs only if the panel accepts the choice, so a tap that Choose turns down
            // has no effect.
            if (Panel.Choose()) Panel.Finish(inAction);
        };
        return button;
    }

    /// <param name="isExam">Whether the question is an exam paper. The program can't judge it: the pupil compares it with the right answers.</param>
    public void PlayCorrectionTransition(bool isExam, bool hasCorrection)
    {
        banner.Value = PlayLanguage.Text(isExam ? "CorrectionExamLabel" : "CorrectionLabel");
        resultText.Value = PlayLanguage.Text(isExam ? "CorrectionExamTitle" : "CorrectionTitle");
        // An exam without right answers to show gets a text of its own. For other questions, an
        // answer that only lacks something is called incomplete instead of wrong.
        mainText.Value = PlayLanguage.Text(isExam ? hasCorrection ? "CorrectionExamText" : "CorrectionExamAgainText"
            : IQuestionHost.Current.Stage.OnlyLacksSomething ? "FeedbackIncomplete" : "CorrectionText");
        tumbo.Wear(ClothesSlot.Hat, isExam ? "graduation-cap" : null);
        // The first of the pair is the white button, the second the suggested one. An exam with a
        // correction gives restartExamBtn and correctionExamBtn; without one, continueBtn takes
        // the second place, as there is nothing to compare with.
        var (other, next) = isExam ? (restartExamBtn, hasCorrection ? correctionExamBtn : continueBtn) : (correctionBtn, restartBtn);
        // Goes through all five, because an earlier play may have left a different pair visible.
        // Two become active and three are hidden, but each is reset.
        foreach (var button in (ResultButton[])[correctionBtn, restartBtn, correctionExamBtn, restartExamBtn, continueBtn])
        {
            button.Object.Active = button == other || button == next;
            button.ResetState();
        }
        // The corners are set at each play, so they follow the reading direction of the chapter
        // that is open now.
        other.At(Reading.Chapter, Anchor.LowerLeft, 48, 48);
        next.At(Reading.Chapter, Anchor.LowerRight, -48, 48);
        // An earlier pop that is still running would go on changing the scale, so it is stopped
        // before the card starts again from 0.8.
        Host.Tweens.Kill(popupWindow);
        popupWindow.Scale = new Vector2(0.8f);
        popupWindow.ScaleTo(1, PopSeconds).Ease(EaseType.BackEaseOut);
        tumbo.Play(TumboState.Idle);
        // The buttons start after 0.5 * 0.26 = 0.13 seconds, while the card is still growing.
        CallLater(nameof(PopSeconds), () =>
        {
            next.PlayAnimation(true);
            other.PlayAnimation();
        }, PopSeconds * 0.26f);
    }
}
