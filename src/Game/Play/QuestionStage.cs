using Norvel.App;
using Norvel.Exercises;
using Norvel.Play.OwnJudgement;
using Norvel.Ui.Keyboard;

namespace Norvel.Play;

/// <summary>The result of checking an answer.</summary>
public enum Verdict
{
    /// <summary>The answer isn't complete. It wasn't judged, and the pupil can continue with it.</summary>
    Unfinished,
    NextPhase,
    /// <summary>The pupil compares the answer with the author's. <see cref="IQuestionHost.TakeOwnJudgement"/> is called afterwards.</summary>
    OwnJudgement,
    Right,
    Wrong,
}

/// <summary>Shows one question at a time and checks its answer, both for pupils and for authors who try their questions.</summary>
/// <param name="inCard">Returns the card that shows the questions. Its scene may be loaded after this object was created.</param>
public sealed class QuestionStage(Func<QuestionCard?> inCard)
{
    readonly HashSet<QuestionModel> brokenQuestions = [];

    /// <summary>Raised when the question is visible and can be answered.</summary>
    public event Action? Ready;
    /// <summary>Raised with the reason when the question can't be shown. The screen isn't locked then, so the user can open another question.</summary>
    public event Action<string>? Broken;

    public QuestionModel? Question { get; private set; }
    /// <summary>The component that plays the question; null when no question is open, or a broken one.</summary>
    public TemplateBase? Template { get; private set; }

    /// <summary>True when the question can't be shown, because its exercise kind has no screen yet or its content is wrong.</summary>
    public bool IsBroken => Question is { } question && HasBroken(question);
    /// <summary>True when a question is open, whether it can be answered or is broken.</summary>
    public bool IsShown => IsBroken || Template is { IsReady: true };
    public bool HasBroken(QuestionModel inQuestion) => brokenQuestions.Contains(inQuestion);

    /// <summary>True when all questions of an exercise are solved. An exercise that has only pages and broken questions is never solved.</summary>
    public bool IsSolved(ExerciseModel? inExercise, Predicate<QuestionModel> inIsSettled)
    {
        var questions = inExercise?.questions ?? [];
        return questions.TrueForAll(inIsSettled) && (questions.Count == 0 || questions.Exists(question => !HasBroken(question) && !TemplatesSystem.KindOf(question).IsPage));
    }

    /// <summary>Checks whether the current page must still be read, because an exercise that has only pages isn't done otherwise.</summary>
    /// <returns>The id of the message for the pupil; null if the page was read, or if the exercise has other questions.</returns>
    public string? WhatIsUnread(ExerciseModel? inExercise) =>
        inExercise != null && TemplatesSystem.IsOnlyRead(inExercise) && Template is { IsReady: true } page && !page.GetResult() ? page.UnfinishedTextId : null;

    /// <inheritdoc cref="TemplateBase.OnlyLacksSomething"/>
    public bool OnlyLacksSomething => Template is { OnlyLacksSomething: true };

    /// <summary>True when the last answer was judged because its time had run out.</summary>
    public bool IsTimeOver { get; private set; }

    /// <summary>Replaces the previous question. <see cref="Ready"/> or <see cref="Broken"/> is raised before this method returns.</summary>
    public void Show(QuestionModel inQuestion, AppSection inSection)
    {
        Clear();
        Application.Need<VirtualKeyboardSystem>().CloseKeyboardDialog();
        Question = inQuestion;
        brokenQuestions.Remove(inQuestion);
        inCard()?.BindData(inQuestion);
        var templates = Application.Need<TemplatesSystem>();
        var map = templates.GetTemplateMap(inQuestion.templateId);
        templates.GetTemplate(map.reference, template => InitializeTemplate(template, new TemplateInfo(inQuestion, inSection, map.model)), GiveUp);
    }

    /// <summary>Removes the template that plays the question. The template can then be reused for another question.</summary>
    public void Clear()
    {
        Application.Need<TemplatesTutorialSystem>().EndTutorial();
        if (Template is not { } template) return;
        Template = null;
        template.OnError -= OnTemplateError;
        template.OnReady -= OnTemplateReady;
        if (template.IsAlive()) Application.Need<TemplatesSystem>().ResetTemplate(template);
    }

    void InitializeTemplate(TemplateBase inTemplate, TemplateInfo inInfo)
    {
        Template = inTemplate;
        inCard()?.AttachTemplate(inTemplate);
        inTemplate.OnError += OnTemplateError;
        inTemplate.OnReady += OnTemplateReady;
        try
        {
            inTemplate.Initialize(inInfo);
        }
        catch (Exception error)
        {
            // Wrong content can cause any exception. Then only this question is lost, not the whole chapter.
            GameHost.Current.Log.Exception(error);
            GiveUp(error.Message);
        }
    }

    void OnTemplateReady()
    {
        inCard()?.Unlock();
        Ready?.Invoke();
    }

    void OnTemplateError(string inErrorMessage)
    {
        if (Template?.IsReady == true) GameHost.Current.Log.Error("//0. Template Error: " + inErrorMessage);
        else GiveUp(inErrorMessage);
    }

    void GiveUp(string inError)
    {
        GameHost.Current.Log.Error("//0. Template Error: " + inError);
        Clear();
        brokenQuestions.Add(Question!);
        Application.Interactive = true;
        inCard()?.ShowBroken();
        Broken?.Invoke(inError);
    }

    /// <summary>Shows the right answer, unless the question is broken. For most exercise kinds, the question is then locked.</summary>
    public void ShowAnswer(Action? inShown = null)
    {
        if (Template is not { IsReady: true } template) return;
        template.ShowCorrectAnswer();
        if (!template.Model.staysOpen && !(template.Model.staysOpenForAuthors && template.Section == AppSection.Editor)) inCard()?.Lock();
        inShown?.Invoke();
    }

    /// <summary>Checks the answer of a question that is ready. Marks what was right and wrong until the next try.</summary>
    /// <param name="isTimer">Whether the time has run out. Then an unfinished answer is judged, too, unless the question has several phases.</param>
    public Verdict Verify(bool isTimer)
    {
        var template = Template!;
        var isMultiPhase = template.TemplateType == TemplateType.MultiPhase;
        if (!template.IsFinished() && (isMultiPhase || !isTimer)) return Verdict.Unfinished;
        IsTimeOver = isTimer;
        // The screen that follows has sounds of its own.
        template.StopAllAudioClips();
        var isRight = template.GetResult();
        if (!template.Model.staysOpen) template.HighlightAnswers(true);
        // On the next try, the Tab key begins at the question again.
        GameHost.Current.Keyboard.ForgetFocus();
        return !isRight ? Verdict.Wrong
            : isMultiPhase ? template.IsLastPhase() ? Verdict.Right : Verdict.NextPhase
            : ManualAnswerSystem.Ask(this) ? Verdict.OwnJudgement : Verdict.Right;
    }

    /// <summary>Removes the answer, so that the question can be tried again. The pieces stay the same.</summary>
    public void Restart()
    {
        Template?.RestartTemplate();
        inCard()?.Unlock();
    }

    public void NextPhase() => Template?.NextPhase();

    /// <summary>Drops all references at the end of the scene, when the template needn't be returned any more.</summary>
    public void DropReferences()
    {
        (Question, Template) = (null, null);
        brokenQuestions.Clear();
    }
}
