/*
 * Celebrates a completed exercise step by step. ResetStates comes first: it stops what is still
 * running, hides the window and fills in the figures. PlayCorrectAnimation then starts Enter,
 * which opens the window, shows the gains and lights the earned stars one after another.
 * FinishAnimations jumps to the end of that sequence, and Leave hands the pupil's choice to the
 * panel. The fields entrance and hasGains record how far the sequence has come.
 */
using System.Collections;
using System.Globalization;
using System.Numerics;
using Norvel.App;
using Norvel.Figure;
using Norvel.Presentation;
using Norvel.Ui;
using Norvel.Ui.Scenery;

namespace Norvel.Play.Feedback;

/// <summary>The screen after a completed exercise. It shows the stars, the reward and the progress of the chapter.</summary>
public sealed partial class AnswerFullTransition : AnswerTransitionBase
{
    const float PopSeconds = 0.5f, StarsApart = 0.3f;

    /// <summary>
    /// Set while Enter runs and null otherwise, which tells FinishAnimations whether there is
    /// anything to skip.
    /// </summary>
    Routine? entrance;
    /// <summary>
    /// True once ShowGains has run since the last reset, so that skipping doesn't play the gains
    /// twice.
    /// </summary>
    bool hasGains;

    public RectTransform popupWindow = null!;
    public Text resultText = null!, detailText = null!, starsLabel = null!;
    public List<ResultStar> stars = [];
    public Progress collectedStars = null!;
    public SceneObject chapterStars = null!;
    public RewardBox rewardBox = null!;
    public ResetCountdown newStars = null!;
    public ResultButton restartButton = null!, nextButton = null!;
    public TumboFigure tumbo = null!;
    public Confetti confetti = null!;

    // Null when authors try their questions, because they earn nothing.
    static PlayableExerciseSystem? Results => Application.GetSystem<PlayableExerciseSystem>();
    static bool Pays => Results?.IsRewardAvailable == true;

    public void ResetStates()
    {
        // Comes before the rest, because an Enter that is still running would light stars again
        // after their reset.
        StopAllRoutines();
        entrance = null;
        hasGains = false;
        Host.Tweens.Kill(popupWindow);
        popupWindow.Scale = Vector2.Zero;
        foreach (var star in stars) star.ResetState();
        if (Results is { IsRewardAvailable: true } results) rewardBox.SetReward(results.RewardType, results.Stars);
        else rewardBox.HideCounters();
        confetti.IsForPerfectResult = EarnedStars.Count() == stars.Count;
        restartButton.ResetState();
        nextButton.ResetState();
        ShowFigures();
    }

    void ShowFigures()
    {
        var exercise = Need<GameplaySystem>().CurrentExercise!;
        // Without results the mistakes count as 0, and comparing the missing stars gives false, so
        // the sentence is the one for no mistake. With results, 0 mistakes but 2 of 3 stars gives
        // "Done".
        var mistakes = Results?.ScoreNumberOfMistakes ?? 0;
        // Exercises with a picture on their tile have no number that the sentence could mention.
        var sentence = (exercise.buttonType == Data.ExerciseButtonType.Index ? "Feedback" : "FeedbackWithoutNumber")
            + mistakes switch { 0 => Results?.Stars < stars.Count ? "Done" : "NoMistake", 1 => "OneMistake", _ => "Mistakes" };
        // Another play of a closed exercise pays nothing. Then a countdown to the next stars takes the place of the reward.
        rewardBox.Object.Active = Pays;
        newStars.Play(Pays ? null : exercise.score?.nextTimeResetAt);
        // An author's mistakes and stars aren't counted.
        chapterStars.Active = detailText.Object.Active = Results != null;
        // Reads whether the countdown is active, so it must follow newStars.Play. The title and
        // details stay up if a reward or countdown is shown, sink by 90 if only the chapter's
        // stars are left, and by 190 for authors.
        var drop = Pays || newStars.Object.Active ? 0 : Results != null ? 90 : 190;
        resultText.At(Anchor.Top, 0, -126 - drop);
        detailText.At(Anchor.Top, 0, -236 - drop);
        resultText.Value = PlayLanguage.Text("FeedbackRight");
        detailText.Value = string.Format(CultureInfo.InvariantCulture, PlayLanguage.Text(sentence), exercise.displayIndex, mistakes);
        if ((Application.GetDataModel() as Data.PlayerModels)?.selectedChapter is not { } chapter) return;
        // Can only hide the group, never bring it back, so it stays hidden for authors.
        chapterStars.Active &= chapter.totalStars > 0;
        var collected = chapter.PlayableExercises.Sum(static e => e.score?.stars ?? 0);
        starsLabel.Value = string.Create(CultureInfo.InvariantCulture, $"{collected}/{chapter.totalStars}");
        collectedStars.Value = chapter.totalStars > 0 ? (float)collected / chapter.totalStars : 0;
    }

    public void PlayCorrectAnimation() => entrance = StartRoutine(Enter());

    IEnumerator Enter()
    {
        AudioSystem.Play(AudioList.CorrectAnswerFull);
        tumbo.Play(TumboState.RightAnswer);
        popupWindow.ScaleTo(1, PopSeconds).Ease(EaseType.BackEaseOut);
        // Waits 0.13 seconds, so the gains begin while the window is still opening.
        yield return Wait.Seconds(PopSeconds * 0.26f);
        ShowGains();
        foreach (var star in EarnedStars)
        {
            star.Light();
            // Adds the star's index to Star1, so the sounds of the stars must follow one another
            // in AudioList.
            AudioSystem.Play(AudioList.Star1 + stars.IndexOf(star));
            yield return Wait.Seconds(StarsApart);
        }
        entrance = null;
    }

    /// <summary>
    /// Asks the question host for the count at each use. Take gives no stars for 0 and at most the
    /// whole list for a larger number.
    /// </summary>
    IEnumerable<ResultStar> EarnedStars => stars.Take(IQuestionHost.Current.Stars);

    void ShowGains()
    {
        hasGains = true;
        rewardBox.PlayAnimation();
        restartButton.PlayAnimation();
        nextButton.PlayAnimation(true);
        Host.Scenes.ReleaseMemory();
    }

    /// <summary>Skips the rest of the animation when the pupil taps the screen.</summary>
    public void FinishAnimations()
    {
        if (entrance == null) return;
        entrance.Stop();
        entrance = null;
        Host.Tweens.Kill(popupWindow);
        popupWindow.Scale = Vector2.One;
        // A tap in the first 0.13 seconds comes before Enter has shown the gains, and without them
        // the buttons wouldn't appear.
        if (!hasGains) ShowGains();
        foreach (var star in EarnedStars) star.Light(0);
    }

    void Leave(TransitionAction inAction)
    {
        if (Panel.Choose()) Panel.Finish(inAction);
    }
}
