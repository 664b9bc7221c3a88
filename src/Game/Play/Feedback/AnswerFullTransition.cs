using System.Collections;
using System.Globalization;
using System.Numerics;
using Norvel.App;
using Norvel.Data;
using Norvel.Engine;
using Norvel.Pet;
using Norvel.Pet.Figure;
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Play.Feedback;

/// <summary>The exercise is done: its stars, its reward, and where the chapter stands now.</summary>
public sealed partial class AnswerFullTransition : AnswerTransitionBase
{
    const float PopSeconds = 0.5f, StarsApart = 0.3f;

    public RectTransform popupWindow = null!;
    public Text resultText = null!, detailText = null!, starsLabel = null!;
    public List<ResultStar> stars = [];
    public Progress collectedStars = null!;
    public RewardBox rewardBox = null!;
    public ResultButton restartButton = null!, nextButton = null!;
    public TumboFigure tumbo = null!;

    static PlayableExerciseSystem Play => Application.GetSystem<PlayableExerciseSystem>()!;

    public void ResetStates()
    {
        StopAllRoutines();
        Host.Tweens.Kill(popupWindow);
        popupWindow.Scale = Vector2.Zero;
        foreach (var star in stars) star.ResetState();
        rewardBox.ResetState();
        restartButton.ResetState();
        nextButton.ResetState();
        ShowFigures();
    }

    void ShowFigures()
    {
        var exercise = Application.GetSystem<GameplaySystem>()!.CurrentExercise!;
        var mistakes = Play.ScoreNumberOfMistakes;
        var number = exercise.displayIndex;
        resultText.Value = PlayLanguage.Text("FeedbackRight");
        detailText.Value = string.Format(CultureInfo.InvariantCulture, PlayLanguage.Text(mistakes switch { 0 => "FeedbackNoMistake", 1 => "FeedbackOneMistake", _ => "FeedbackMistakes" }), number, mistakes);
        if (Application.GetPlayerModel()?.selectedChapter is not { } chapter) return;
        var collected = chapter.exercises.Sum(static e => e.score?.stars ?? 0);
        starsLabel.Value = string.Create(CultureInfo.InvariantCulture, $"{collected}/{chapter.totalStars}");
        collectedStars.Value = chapter.totalStars > 0 ? (float)collected / chapter.totalStars : 0;
    }

    public void PlayCorrectAnimation() => StartRoutine(Enter());

    IEnumerator Enter()
    {
        AudioSystem.Play(AudioList.CorrectAnswerFull);
        tumbo.Play(TumboState.RightAnswer);
        popupWindow.ScaleTo(1, PopSeconds).Ease(EaseType.BackEaseOut);
        yield return Wait.Seconds(PopSeconds * 0.26f);
        var earned = Play.GetNumberOfStars();
        rewardBox.SetReward(Play.RewardType, earned, Play.IsRewardAvailable);
        restartButton.PlayAnimation();
        nextButton.PlayAnimation(true);
        for (var i = 0; i < Math.Min(earned, stars.Count); i++)
        {
            stars[i].Light();
            AudioSystem.Play(AudioList.Star1 + i);
            yield return Wait.Seconds(StarsApart);
        }
    }

    void Leave(TransitionAction inAction)
    {
        if (!Panel.Choose()) return;
        // A reward that was left lying is the pupil's all the same.
        Application.GetSystem<UserProgressTracker>()?.GrantReward();
        Panel.Finish(inAction);
    }
}
