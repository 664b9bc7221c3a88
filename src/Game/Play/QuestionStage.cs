using Norvel.App;
using Norvel.Exercises;
using Norvel.Play.OwnJudgement;
using Norvel.Ui.Keyboard;

namespace Norvel.Play;

/// <summary>What follows when an answer is to be judged.</summary>
public enum Verdict
{
    /// <summary>There is no whole answer yet: nothing was judged, and one goes on.</summary>
    Unfinished,
    NextPhase,
    /// <summary>The pupil compares it; <see cref="IQuestionHost.TakeOwnJudgement"/> follows.</summary>
    OwnJudgement,
    Right,
    Wrong,
}

/// <summary>One question at a time, until it can be answered or has turned out broken. It doesn't care who answers, and what for.</summary>
/// <param name="inCard">Where questions are seen. Asked anew for each: the card's scene may open after this was made.</param>
public sealed class QuestionStage(Func<QuestionCard?> inCard)
{
    readonly HashSet<QuestionModel> brokenQuestions = [];
    Action? whenReady;
    // Counts the questions shown: what arrives for an earlier one comes too late.
    int shown;

    /// <summary>The question is seen and can be answered.</summary>
    public event Action? Ready;
    /// <summary>The question can't be shown, and why. The screen is free: one can go on to another.</summary>
    public event Action<string>? Broken;

    public QuestionModel? Question { get; private set; }
    /// <summary>What plays the question; none while it is fetched and when the question is broken.</summary>
    public TemplateBase? Template { get; private set; }

    /// <summary>The question can't be shown: its kind has no screen yet, or its content allows none.</summary>
    public bool IsBroken => Question is { } question && HasBroken(question);
    /// <summary>Nothing more comes: the question can be answered, or it never will be.</summary>
    public bool IsSettled => IsBroken || Template is { IsReady: true };
    public bool HasBroken(QuestionModel inQuestion) => brokenQuestions.Contains(inQuestion);

    /// <summary>Whether every question of an exercise is solved. Pages and those that can't be shown ask for nothing, as long as there are others.</summary>
    public bool IsSolved(ExerciseModel? inExercise, Predicate<QuestionModel> inIsSettled)
    {
        var questions = inExercise?.questions ?? [];
        return questions.TrueForAll(inIsSettled) && (questions.Count == 0 || questions.Exists(question => !HasBroken(question) && !TemplatesSystem.KindOf(question).IsPage));
    }

    /// <summary>An exercise that only has to be read would end with nothing when somebody leaves this page unread.</summary>
    /// <returns>The id of what is said then; nothing for all other pages and exercises.</returns>
    public string? WhatIsUnread(ExerciseModel? inExercise) =>
        inExercise != null && TemplatesSystem.IsOnlyRead(inExercise) && Template is { IsReady: true } page && !page.GetResult() ? page.UnfinishedTextId : null;

    /// <summary>The last answer was judged because its time was over.</summary>
    public bool IsTimeOver { get; private set; }

    /// <summary>Takes the place of the question before. <see cref="Ready"/> or <see cref="Broken"/> follows, maybe at once.</summary>
    public void Show(QuestionModel inQuestion, AppSection inSection)
    {
        Clear();
        Application.Need<VirtualKeyboardSystem>().CloseKeyboardDialog();
        Question = inQuestion;
        brokenQuestions.Remove(inQuestion);
        inCard()?.BindData(inQuestion);
        var templates = Application.Need<TemplatesSystem>();
        var map = templates.GetTemplateMap(inQuestion.templateId);
        var mine = shown;
        templates.GetTemplate(map.reference, template =>
        {
            if (mine == shown) InitializeTemplate(template, new TemplateInfo(inQuestion, inSection, map.model));
            else template.Object.Destroy();
        }, error =>
        {
            if (mine == shown) GiveUp(error);
        });
    }

    /// <summary>Gives back what plays the question.</summary>
    public void Clear()
    {
        shown++;
        whenReady = null;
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
            // Content can be wrong in more ways than one can name. It costs this question, not the chapter.
            GameHost.Current.Log.Exception(error);
            GiveUp(error.Message);
        }
    }

    void OnTemplateReady()
    {
        inCard()?.Unlock();
        var waiting = whenReady;
        whenReady = null;
        Ready?.Invoke();
        waiting?.Invoke();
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

    /// <summary>Asked for while the question still builds, the answer is shown as soon as it can be. Then nobody changes it.</summary>
    public void ShowAnswer(Action? inShown = null)
    {
        if (Template is { IsReady: true } template)
        {
            template.ShowCorrectAnswer();
            if (!template.Model.staysOpen && !(template.Model.staysOpenForAuthors && template.Section == AppSection.Editor)) inCard()?.Lock();
            inShown?.Invoke();
        }
        else if (!IsBroken) whenReady = () => ShowAnswer(inShown);
    }

    /// <summary>Judges the answer of a question that is ready. The pupil sees what was right, until another try.</summary>
    /// <param name="isTimer">The time for it is over: it counts as it is.</param>
    public Verdict Verify(bool isTimer)
    {
        var template = Template!;
        var isMultiPhase = template.TemplateType == TemplateType.MultiPhase;
        if (!template.IsFinished() && (isMultiPhase || !isTimer)) return Verdict.Unfinished;
        IsTimeOver = isTimer;
        // What follows has a voice of its own.
        template.StopAllAudioClips();
        var isRight = template.GetResult();
        if (!template.Model.staysOpen) template.HighlightAnswers(true);
        return !isRight ? Verdict.Wrong
            : isMultiPhase ? template.IsLastPhase() ? Verdict.Right : Verdict.NextPhase
            : ManualAnswerSystem.Ask(this) ? Verdict.OwnJudgement : Verdict.Right;
    }

    /// <summary>Another try: the answer is gone, the pieces stay.</summary>
    public void Restart()
    {
        Template?.RestartTemplate();
        inCard()?.Unlock();
    }

    public void NextPhase() => Template?.NextPhase();

    /// <summary>For the end of the scene, when there is nothing to give back to.</summary>
    public void Forget()
    {
        (Question, Template, whenReady) = (null, null, null);
        brokenQuestions.Clear();
    }
}
