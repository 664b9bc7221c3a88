using Norvel.App;
using Norvel.Exercises.Settings;
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Exercises;

/// <summary>
/// Shows one question, takes the answer and judges it. The object is used again for every later question of its kind.
/// A new kind says what its question must hold (the static <c>Missing</c> in <see cref="ExerciseAssets"/>), which pieces it is made of (<see cref="Build"/>), lays them out (<see cref="GenerateCompleted"/>) and judges them;
/// waiting, hiding and locking meanwhile, voices, and giving the pieces back are done here.
/// </summary>
public abstract partial class TemplateBase : InGameAsset, IReadsWithChapter
{
    CanvasGroup? group;

    /// <summary>The template cannot show its question. The screen is unlocked by then: the host may go on to another one.</summary>
    public event Action<string>? OnError;
    /// <summary>The question is seen and can be answered; corrections asked for earlier can be shown now.</summary>
    public event Action? OnReady;

    public QuestionModel Question { get; private set; } = null!;
    public AppSection Section { get; private set; }
    public TemplateModel Model { get; private set; } = null!;
    public bool IsReady { get; private set; }
    /// <summary>Where the pieces go: the question card below its header.</summary>
    public CanvasGroup Area { get; internal set; } = null!;
    /// <summary>Whether an exam has its right answers to show.</summary>
    public bool HasCorrection { get; protected set; }

    public TemplateType TemplateType => Model.type;
    public TemplateVerificationType TemplateVerificationType => Model.verificationType;
    public bool Visibility { get => Object.Active; set => Object.Active = value; }
    public CanvasGroup CanvasGroup => group ??= Get<CanvasGroup>() ?? Object.Add<CanvasGroup>();

    protected bool IsEditor => Section == AppSection.Editor;
    /// <summary>The direction of the exercise's language, whatever the program speaks.</summary>
    protected static LayoutType Direction => Reading.Chapter.Layout;

    /// <summary>The second font in which a field is shown, where it names one.</summary>
    protected internal static string? FontOf(QuizFieldModel inField) => inField.HasFont ? Need<FontSystem>().GetFontByName(inField.fontFamily) : null;

    /// <summary>What authors may change about the layout of this kind; read anew for every question.</summary>
    public virtual LayoutSettings? Layout => null;

    /// <summary>Shows another question. What a kind needs to know beforehand it reads in <see cref="Build"/>.</summary>
    public void Initialize(TemplateInfo inInfo)
    {
        Log("//. Initialize BaseTemplate");
        (Question, Section, Model) = (inInfo.question, inInfo.section, inInfo.model);
        HasCorrection = false;
        if (Area == null) throw new InvalidOperationException($"The layout of {GetType().Name} must begin with inParent.Template<{GetType().Name}>()");
        // The header is lower without a second line.
        Area.Rect.SetTop(string.IsNullOrEmpty(Question.subQuestion) ? 160 : 172);
        Layout?.Read(Question);
        Generate();
    }

    /// <summary>Whether the answer as it stands is right.</summary>
    public abstract bool GetResult();
    /// <summary>Whether there is a whole answer to judge.</summary>
    public abstract bool IsFinished();
    /// <summary>What the pupil is told who wants an unfinished answer judged.</summary>
    public virtual string UnfinishedTextId => Model.category == TemplatesCategories.CompleteFields ? "PlayEmptyGap" : "PlayNotFinished";
    public abstract void ShowCorrectAnswer();
    /// <summary>Takes the answer away and keeps the pieces, for another try.</summary>
    public abstract void RestartTemplate();
    /// <summary>Takes back what a tutorial did to the pieces.</summary>
    protected virtual void ClearAnswer() => RestartTemplate();

    /// <summary>
    /// Marks what the pupil chose, placed or typed as right or wrong. What was left alone stays as it is: it would give the answer away.
    /// <see cref="RestartTemplate"/> takes the marks away. After a right answer the celebration soon covers them.
    /// </summary>
    public virtual void HighlightAnswers(bool recheckIsCorrect) { }

    // For answers that pupils judge themselves, beside what authors would say.
    public virtual string GetUserAnswer() => "";
    public List<string> GetCorrectAnswers() => Examples.ConvertAll(static example => example.textA);
    public List<int> GetCorrectAudios() => Examples.ConvertAll(static example => example.textAVocal);
    protected List<QuizFieldModel> Examples => Question.GetFieldsByType(QuizFieldsType.Paragraph).FindAll(static example => !string.IsNullOrWhiteSpace(example.textA));

    public virtual void NextPhase() { }
    public virtual bool IsLastPhase() => true;

    /// <summary>The question ends. The pieces are still there; <see cref="RemoveBlocks"/> follows.</summary>
    public virtual void ResetTemplate()
    {
        StopBuilding();
        StopAllRoutines();
        StopAllAudioClips();
        ClearAudioList();
    }

    /// <summary>Ends the building of a question that its content does not allow.</summary>
    protected static BadQuestion Unplayable(string inReason) => new(inReason);
    protected sealed class BadQuestion(string inReason) : Exception(inReason);

    protected void SetError(string inText) => OnError?.Invoke(inText);

    public override void RemoveEvents()
    {
        base.RemoveEvents();
        OnError = null;
        OnReady = null;
    }
}
