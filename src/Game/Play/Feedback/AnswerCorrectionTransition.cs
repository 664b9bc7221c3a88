using System.Numerics;
using Norvel.Figure;
using Norvel.Ui;

namespace Norvel.Play.Feedback;

/// <summary>After several tries, and after every answer on an exam paper: once more, or see how it goes.</summary>
public sealed class AnswerCorrectionTransition : AnswerTransitionBase
{
    const float Width = 964, Height = 562, ButtonWidth = 420, PopSeconds = 0.5f;

    public RectTransform popupWindow = null!;
    public TumboFigure tumbo = null!;
    public Text banner = null!, resultText = null!, mainText = null!;
    public ResultButton restartBtn = null!, correctionBtn = null!;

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
        screen.correctionBtn = ResultButton.Build(inside, "ShowAnswer", "CorrectionShow", Look.White, "eye", ButtonWidth, true);
        var face = screen.correctionBtn.Get<Box>()!;
        (face.Border, face.BorderColor) = (4, Look.Line);
        screen.restartBtn = ResultButton.Build(inside, "TryAgain", "CorrectionTry", Look.Primary, "retry", ButtonWidth, true);
        screen.correctionBtn.InnerButton.OnClick += () => screen.Leave(TransitionAction.ShowCorrection);
        screen.restartBtn.InnerButton.OnClick += () => screen.Leave(TransitionAction.RestartQuestion);
        return screen;
    }

    /// <param name="isExam">Nothing was wrong: the pupil compares.</param>
    public void PlayCorrectionTransition(bool isExam, bool hasCorrection)
    {
        banner.Value = PlayLanguage.Text(isExam ? "CorrectionExamLabel" : "CorrectionLabel");
        resultText.Value = PlayLanguage.Text(isExam ? "CorrectionExamTitle" : "CorrectionTitle");
        mainText.Value = PlayLanguage.Text(isExam ? hasCorrection ? "CorrectionExamText" : "CorrectionExamAgainText" : "CorrectionText");
        tumbo.Wear(ClothesSlot.Hat, isExam ? "graduation-cap" : null);
        correctionBtn.Object.Active = hasCorrection;
        correctionBtn.At(Reading.Chapter, Anchor.LowerLeft, 48, 48);
        if (hasCorrection) restartBtn.At(Reading.Chapter, Anchor.LowerRight, -48, 48);
        else restartBtn.At(Anchor.Bottom, 0, 48);
        restartBtn.ResetState();
        correctionBtn.ResetState();
        Host.Tweens.Kill(popupWindow);
        popupWindow.Scale = new Vector2(0.8f);
        popupWindow.ScaleTo(1, PopSeconds).Ease(EaseType.BackEaseOut);
        tumbo.Play(TumboState.Idle);
        CallLater(nameof(PopSeconds), () =>
        {
            restartBtn.PlayAnimation(true);
            if (hasCorrection) correctionBtn.PlayAnimation();
        }, PopSeconds * 0.26f);
    }

    void Leave(TransitionAction inAction)
    {
        if (Panel.Choose()) Panel.Finish(inAction);
    }
}
