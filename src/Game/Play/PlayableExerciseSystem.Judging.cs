using Norvel.Exercises;
using Norvel.Play.Hud;
using Norvel.Pupil.Counters;

namespace Norvel.Play;

public enum GameResultTransitionType { Exercise = 0, Question = 1, Phase = 2, Correction = 3, Exam = 4, SuccessMessageTransition = 5 }

// Judges the answer when the large button is pressed, and chooses the screen that follows.
partial class PlayableExerciseSystem
{
    // True from the judgement of an answer until the next question, phase or try, so that no answer counts twice.
    bool isJudged;

    /// <summary>After this many wrong answers to a question, the pupil may see the right one.</summary>
    public int maxMistakesNumber = 2;

    /// <summary>True when the last answer or page has completed the exercise.</summary>
    public bool CompletesExercise { get; private set; }

    public void VerifyAnswer(bool isTimer)
    {
        if (isJudged || CurrentPlayableTemplate is not { IsReady: true } template) return;
        StartWhenDue();
        var verdict = Stage.Verify(isTimer);
        if (verdict == Verdict.Unfinished)
        {
            // The timers needn't be stopped here, because PlayClock stops while the message is open.
            PlayMessages.Show(template.UnfinishedTextId);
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
        if (TemplatesSystem.IsPaperAmongQuestions(CurrentQuestion!, currentExercise!))
        {
            PassPaper(template.HasCorrection);
            return;
        }
        if (template.TemplateType != TemplateType.MultiPhase) CountCombo(verdict == Verdict.Right);
        SimpleTemplate(verdict == Verdict.Right);
    }

    /// <summary>Goes on after an exam paper among questions, which is neither right nor wrong. The pupil sees its correction first, if there is one.</summary>
    void PassPaper(bool inHasCorrection)
    {
        isJudged = true;
        if (!inHasCorrection)
        {
            GoOn();
            return;
        }
        Scores.AutoSave = false;
        SaveResultAndChapter();
        Gameplay.OnGetResult(GameResultTransitionType.Exam, false);
    }

    public void TakeOwnJudgement(int inMistakes)
    {
        attempt.ownDoubts += inMistakes;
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

    /// <summary>Stores whether the answer was right, and opens the screen that shows it.</summary>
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
        if (isRight) unseen = CompletesExercise ? null : attempt;
        var type = isRight
            ? string.IsNullOrEmpty(question.successMessage) ? end : GameResultTransitionType.SuccessMessageTransition
            : isPaper ? GameResultTransitionType.Exam
            : attempt.mistakesInQuestion >= maxMistakesNumber ? GameResultTransitionType.Correction
            : end;
        Scores.AutoSave = false;
        // The result is stored before the screen shows it, so that the pupil can't lose it any more.
        SaveResultAndChapter();
        Gameplay.OnGetResult(type, isRight);
    }

    /// <summary>The kind of reward that the subject pays for its exercises.</summary>
    public RewardTypes RewardType => playerModels?.selectedSubject?.rewardType is > 0 and var type and <= (int)RewardTypes.Coins ? (RewardTypes)type : RewardTypes.Cakes;

    /// <summary>Tells whether the exercise has ended, or only the question.</summary>
    GameResultTransitionType EndOfQuestion(bool inIsRight)
    {
        var isEnd = inIsRight ? GetExerciseStatus() : CurrentQuestion!.id == LastQuestionId;
        // After a better result in a closed exercise, the result screen would show stars that the pupil hasn't earned.
        var isClosed = currentScore is { canUpdate: false } score && score.stars < Stars;
        return isEnd && !isClosed ? GameResultTransitionType.Exercise : GameResultTransitionType.Question;
    }

    /// <summary>The id of the message for a pupil who must read the current page before going on; null if there is nothing left to read.</summary>
    public string? WhatIsUnread => currentScore is { isDone: false } ? Stage.WhatIsUnread(currentExercise) : null;

    /// <summary>Goes on without judging an answer. After the last question, this may complete the exercise.</summary>
    public void GoOn()
    {
        StartWhenDue();
        var gameplay = Gameplay;
        if (WhatIsUnread is { } word)
        {
            PlayMessages.Show(word);
            Need<InGameHUDPanel>().EnableInput();
        }
        else if (!gameplay.IsLastQuestion) gameplay.NextQuestion();
        else if ((currentScore?.canUpdate == true || unseen == attempt) && EndOfQuestion(true) == GameResultTransitionType.Exercise)
        {
            // The time stops, because the pupil only looks at the result now.
            Scores.StopTimer();
            Scores.AutoSave = false;
            CompletesExercise = true;
            SaveResultAndChapter();
            unseen = null;
            gameplay.OnGetResult(GameResultTransitionType.Exercise, true);
        }
        else EndExercise();
    }

    /// <summary>Ends the exercise: returns to a question that is still open, or shows new trophies and opens the next exercise.</summary>
    public void EndExercise()
    {
        if (ReturnsToOpenQuestion()) return;
        unseen = null;
        Scores.StopTimer();
        Scores.AutoSave = false;
        // An exercise of pages is done only now, so it is stored here. NextExercise must not store it again: that would count as another attempt at a
        // finished exercise, and its time would be subtracted from the chapter's.
        SaveResultAndChapter();
        currentScore = null;
        Need<UserProgressTracker>().ShowReached(Gameplay.NextExercise);
    }

    /// <summary>True when going on leads to the current question again, because it is the last one and the only one that is still open.</summary>
    public bool ComesAgain => Gameplay.IsLastQuestion && FirstOpenQuestion >= 0 && currentExercise!.questions[FirstOpenQuestion] == CurrentQuestion;

    /// <summary>Goes to the first question that is still open, such as one whose answer was only shown. Returns false if there is none.</summary>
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
