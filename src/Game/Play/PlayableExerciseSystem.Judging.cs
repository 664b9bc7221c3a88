using Norvel.Exercises;
using Norvel.Play.Hud;
using Norvel.Rewards;

namespace Norvel.Play;

public enum GameResultTransitionType { Exercise = 0, Question = 1, Phase = 2, Correction = 3, Exam = 4, SuccessMessageTransition = 5 }

// From the press on the large button to the choice of the screen that answers it.
partial class PlayableExerciseSystem
{
    // The answer is given and its screen is on the way: nothing counts twice.
    bool isJudged;

    /// <summary>So many wrong answers to one question, and the right one is offered.</summary>
    public int maxMistakesNumber = 2;

    /// <summary>The last answer was the one that the exercise still lacked.</summary>
    public bool CompletesExercise { get; private set; }

    public void VerifyAnswer(bool isTimer)
    {
        if (isJudged || CurrentPlayableTemplate is not { IsReady: true } template) return;
        StartWhenDue();
        var verdict = Stage.Verify(isTimer);
        if (verdict == Verdict.Unfinished)
        {
            // Time goes on once the message has gone.
            PlayMessages.Say(template.UnfinishedTextId);
            return;
        }
        Scores.StopTimer();
        if (verdict == Verdict.NextPhase)
        {
            isJudged = true;
            Need<InGameHUDSystem>().PauseTimer();
            Gameplay.OnGetResult(GameResultTransitionType.Phase, true);
            return;
        }
        if (verdict == Verdict.OwnJudgement)
        {
            isJudged = true;
            Need<InGameHUDSystem>().StopTimer();
            return;
        }
        if (template.TemplateType != TemplateType.MultiPhase) CountCombo(verdict == Verdict.Right);
        SimpleTemplate(verdict == Verdict.Right);
    }

    public void TakeOwnJudgement(int inMistakes)
    {
        ownDoubts[currentExercise!] = ownDoubts.GetValueOrDefault(currentExercise!) + inMistakes;
        CountCombo(true);
        SimpleTemplate(true);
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
        Need<InGameHUDSystem>().StopTimer();
        var isPaper = TemplatesSystem.KindOf(question).IsPaper;
        var isRight = IQuestionHost.IsRight(question, inIsCorrect);
        question.state = isRight ? QuestionState.Correct : QuestionState.Wrong;
        if (!isRight) CountMistake();
        var end = EndOfQuestion(isRight);
        CompletesExercise = isRight && end == GameResultTransitionType.Exercise;
        if (isRight) (unseenResult, isUnseenPaid) = (CompletesExercise ? null : currentExercise, canBeUpdated);
        var type = isRight
            ? string.IsNullOrEmpty(question.successMessage) ? end : GameResultTransitionType.SuccessMessageTransition
            : isPaper ? GameResultTransitionType.Exam
            : tryNumberOfMistakes >= maxMistakesNumber ? GameResultTransitionType.Correction
            : end;
        Scores.AutoSave = false;
        // Before anything is shown: what the pupil sees is safe.
        SaveResult();
        Gameplay.OnGetResult(type, isRight);
    }

    /// <summary>What the subject pays for its exercises.</summary>
    public RewardTypes RewardType => playerModels?.selectedSubject?.rewardType is > 0 and var type and <= (int)RewardTypes.Coins ? (RewardTypes)type : RewardTypes.Cakes;

    /// <summary>The large result belongs to the answer that completes the exercise, but not to a closed record that would gain by it.</summary>
    GameResultTransitionType EndOfQuestion(bool inIsRight)
    {
        var isEnd = inIsRight ? GetExerciseStatus() : CurrentQuestion!.id == LastQuestionId;
        var isClosed = !canBeUpdated && currentScore?.stars < Stars;
        return isEnd && !isClosed ? GameResultTransitionType.Exercise : GameResultTransitionType.Question;
    }

    /// <summary>The id of what is said when the pupil has to read the present page before going on.</summary>
    public string? WhatIsUnread => currentScore is { isDone: false } ? Stage.WhatIsUnread(currentExercise) : null;

    /// <summary>With the last question the exercise may be complete.</summary>
    public void GoOn()
    {
        StartWhenDue();
        var gameplay = Gameplay;
        if (WhatIsUnread is { } word)
        {
            PlayMessages.Say(word);
            Need<InGameHUDPanel>().EnableInput();
        }
        else if (!gameplay.IsLastQuestion) gameplay.NextQuestion();
        else if ((currentScore?.canUpdate == true || IsResultUnseen) && EndOfQuestion(true) == GameResultTransitionType.Exercise)
        {
            // Nobody answers while looking at what was reached.
            Scores.StopTimer();
            Scores.AutoSave = false;
            CompletesExercise = true;
            SaveResult();
            unseenResult = null;
            gameplay.OnGetResult(GameResultTransitionType.Exercise, true);
        }
        else EndExercise();
    }

    /// <summary>After the last question, judged or read: what is still open comes again, then what was reached, then the next exercise.</summary>
    public void EndExercise()
    {
        if (ReturnsToOpenQuestion()) return;
        Scores.StopTimer();
        Scores.AutoSave = false;
        // A page is done only now. Saved once more on the way on, it would pass for another try at something finished, whose time doesn't count.
        SaveResult();
        currentScore = null;
        Need<UserProgressTracker>().ShowReached(Gameplay.NextExercise);
    }

    /// <summary>Whoever goes on finds the present question once more: it is the last one, and no other is open.</summary>
    public bool ComesAgain => Gameplay.IsLastQuestion && FirstOpenQuestion >= 0 && currentExercise!.questions[FirstOpenQuestion] == CurrentQuestion;

    /// <summary>At the end, the questions come again whose answer was only looked at.</summary>
    bool ReturnsToOpenQuestion()
    {
        var open = FirstOpenQuestion;
        if (open >= 0) Gameplay.GoTo(open);
        return open >= 0;
    }

    public void RestartQuestion()
    {
        isJudged = false;
        Stage.Restart();
    }

    public void NextPhase()
    {
        isJudged = false;
        Stage.NextPhase();
        Scores.ContinueTimer();
        Need<InGameHUDSystem>().ContinueTimer();
    }
}
