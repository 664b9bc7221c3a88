using Norvel.App;
using Norvel.Data;
using Norvel.Exercises;
using Norvel.Pet;
using Norvel.Play.Hud;

namespace Norvel.Play;

public enum GameResultTransitionType { Exercise = 0, Question = 1, Phase = 2, Correction = 3, Exam = 4, SuccessMessageTransition = 5 }

// From the press on the large button to the choice of the screen that answers it.
partial class PlayableExerciseSystem
{
    /// <summary>An exam on paper: the pupil compares, nothing is judged.</summary>
    public const int ExamPaper = 39;

    // The answer is given and its screen is on the way: nothing counts twice.
    bool isJudged;
    int tryNumberOfMistakes;

    /// <summary>So many wrong answers to one question, and the right one is offered.</summary>
    public int maxMistakesNumber = 2;

    public int ScoreNumberOfMistakes { get; private set; }
    /// <summary>The last answer was the one that was missing.</summary>
    public bool CompletesExercise { get; private set; }

    public void SetMistakes(int inMistakes) => ScoreNumberOfMistakes = inMistakes;

    /// <param name="isTimer">The time for the answer is over: it counts as it is.</param>
    public void VerifyAnswer(bool isTimer)
    {
        if (isJudged || CurrentPlayableTemplate is not { IsReady: true } template) return;
        Scores?.StopTimer();
        var isMultiPhase = template.TemplateType == TemplateType.MultiPhase;
        if (!template.IsFinished() && (isMultiPhase || !isTimer))
        {
            AskToFinish(template);
            return;
        }
        var result = template.GetResult();
        if (isMultiPhase && result && !template.IsLastPhase())
        {
            isJudged = true;
            GetSystem<InGameHUDSystem>()?.PauseTimer();
            Gameplay?.OnGetResult(GameResultTransitionType.Phase, true);
            return;
        }
        if (!isMultiPhase) CountCombo(result);
        SimpleTemplate(result);
    }

    void CountCombo(bool inIsRight)
    {
        if (playerModels?.achievements is not { } achievements) return;
        if (inIsRight)
        {
            achievements.currentQuestionsCombo++;
            return;
        }
        achievements.SetBestCombo();
        achievements.currentExercisesCombo = achievements.currentQuestionsCombo = 0;
    }

    /// <summary>Judges the answer and opens the screen that says so.</summary>
    public void SimpleTemplate(bool inIsCorrect)
    {
        if (CurrentQuestion is not { } question) return;
        isJudged = true;
        GetSystem<InGameHUDSystem>()?.StopTimer();
        var isRight = inIsCorrect && question.templateId != ExamPaper;
        question.state = isRight ? QuestionState.Correct : QuestionState.Wrong;
        if (!isRight)
        {
            ScoreNumberOfMistakes++;
            tryNumberOfMistakes++;
        }
        var end = EndOfQuestion(isRight);
        CompletesExercise = isRight && end == GameResultTransitionType.Exercise;
        var type = isRight
            ? string.IsNullOrEmpty(question.successMessage) ? end : GameResultTransitionType.SuccessMessageTransition
            : question.templateId == ExamPaper ? GameResultTransitionType.Exam
            : tryNumberOfMistakes >= maxMistakesNumber ? GameResultTransitionType.Correction
            : end;
        if (Scores is { } scores) scores.AutoSave = false;
        // Before anything is shown: what the pupil sees is safe.
        SaveResult();
        Gameplay?.OnGetResult(type, isRight);
    }

    void SaveResult()
    {
        // Should the program end between the two, the pupil may earn the reward again. The other way round it would be lost.
        if (CompletesExercise && currentScore?.canUpdate == true) GetSystem<UserProgressTracker>()?.HoldReward(RewardType, GetNumberOfStars());
        UpdateCurrentExerciseScore();
    }

    /// <summary>What the subject pays for its exercises.</summary>
    public RewardTypes RewardType => playerModels?.selectedSubject?.rewardType is > 0 and var type and <= (int)RewardTypes.Coins ? (RewardTypes)type : RewardTypes.Cakes;

    /// <summary>The large result belongs to the answer that completes the exercise, but not to a closed record that would gain by it.</summary>
    GameResultTransitionType EndOfQuestion(bool inIsRight)
    {
        var isEnd = inIsRight ? GetExerciseStatus() : CurrentQuestion!.id == LastQuestionId;
        var isClosed = !canBeUpdated && currentScore?.stars < GetNumberOfStars();
        return isEnd && !isClosed ? GameResultTransitionType.Exercise : GameResultTransitionType.Question;
    }

    /// <summary>Goes on from a question without an answer to judge. After a broken one the exercise may be complete.</summary>
    public bool ShowsResultInstead()
    {
        if (!IsBroken || Gameplay?.IsLastQuestion != true || currentScore?.canUpdate != true || !GetExerciseStatus()) return false;
        CompletesExercise = true;
        SaveResult();
        Gameplay.OnGetResult(GameResultTransitionType.Exercise, true);
        return true;
    }

    void AskToFinish(TemplateBase inTemplate)
    {
        var text = inTemplate.Model.category switch
        {
            TemplatesCategories.Selecting => "PlayChooseAnswer",
            TemplatesCategories.CompleteFields or TemplatesCategories.Installing => "PlayEmptyGap",
            _ => "PlayNotFinished"
        };
        AddressableScenesSystem.OpenScene(AddressableScenesList.PlayerPopUps, () =>
        {
            // In the language of the exercise, like everything around it.
            var button = GetPanel<PlayerPopUpsView>()?.QuickPopup?.ConfirmationText;
            button?.SetText(PlayLanguage.Text("ButtonOk"), Presentation.MultiStyleText.KindFor(PlayLanguage.Layout), PlayLanguage.Layout);
            GetSystem<PlayerPopUpsSystem>()?.QuickInfo(PlayLanguage.Text(text), () => Scores?.ContinueTimer());
        });
    }
}
