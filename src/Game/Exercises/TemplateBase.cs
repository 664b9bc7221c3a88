using Norvel.App;
using Norvel.Exercises.Settings;
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Exercises;

/// <summary>
/// Shows one question, takes the pupil's answer and judges it. All questions of an exercise kind use the same object, one after the other. A new kind
/// defines what its questions must contain (the static <c>Missing</c> in <see cref="ExerciseAssets"/>), creates the pieces (<see cref="Build"/>),
/// arranges them (<see cref="GenerateCompleted"/>) and judges them. This class does the rest: it hides the exercise and locks the screen until the
/// question is ready, plays the voices and returns the pieces to the pool.
/// </summary>
public abstract partial class TemplateBase : InGameAsset, IReadsWithChapter
{
    CanvasGroup? group;

    /// <summary>
    /// Raised when the question can't be shown, with the reason. The screen is already unlocked, so the handler may open another question.
    /// </summary>
    public event Action<string>? OnError;
    /// <summary>Raised when the question is visible and can be answered. From now on its right answer can be shown, too.</summary>
    public event Action? OnReady;

    public QuestionModel Question { get; private set; } = null!;
    public AppSection Section { get; private set; }
    public TemplateModel Model { get; private set; } = null!;
    public bool IsReady { get; private set; }
    /// <summary>The container for the pieces: the question card below its header.</summary>
    public CanvasGroup Area { get; internal set; } = null!;
    /// <summary>True for an exam on paper to which a second paper with the right answers belongs.</summary>
    public bool HasCorrection { get; protected set; }

    public TemplateType TemplateType => Model.type;
    public TemplateVerificationType TemplateVerificationType => Model.verificationType;
    public bool Visibility { get => Object.Active; set => Object.Active = value; }
    public CanvasGroup CanvasGroup => group ??= Get<CanvasGroup>() ?? Object.Add<CanvasGroup>();

    protected bool IsEditor => Section == AppSection.Editor;
    /// <summary>The writing direction of the exercise's language, which may differ from that of the program.</summary>
    protected static LayoutType Direction => Reading.Chapter.Layout;

    /// <summary>Returns the font that the author chose for showing the text of a field a second time; null if there is none.</summary>
    protected internal static string? FontOf(QuizFieldModel inField) => inField.HasFont ? Need<FontSystem>().GetFontByName(inField.fontFamily) : null;

    /// <summary>The layout values that authors can change for this exercise kind. They are read again for each question.</summary>
    public virtual LayoutSettings? Layout => null;

    /// <summary>Shows another question. Exercise kinds read what they need from it in <see cref="Build"/>.</summary>
    public void Initialize(TemplateInfo inInfo)
    {
        Log("//. Initialize BaseTemplate");
        (Question, Section, Model) = (inInfo.question, inInfo.section, inInfo.model);
        HasCorrection = false;
        if (Area == null) throw new InvalidOperationException($"The layout of {GetType().Name} must begin with inParent.Template<{GetType().Name}>()");
        // A header without a second line takes less height.
        Area.Rect.SetTop(string.IsNullOrEmpty(Question.subQuestion) ? 160 : 172);
        Layout?.Read(Question);
        Generate();
    }

    /// <summary>Returns whether the current answer is right.</summary>
    public abstract bool GetResult();
    /// <summary>Whether a wrong answer only lacks something, because all that the pupil has chosen or placed is right. For a right answer, the value has no meaning.</summary>
    public virtual bool OnlyLacksSomething => false;
    /// <summary>Returns whether the answer is complete and can be judged.</summary>
    public abstract bool IsFinished();
    /// <summary>The message for a pupil who wants to have an unfinished answer judged.</summary>
    public virtual string UnfinishedTextId => Model.category == TemplatesCategories.CompleteFields ? "PlayEmptyGap" : "PlayNotFinished";
    public abstract void ShowCorrectAnswer();
    /// <summary>Removes the answer and keeps the pieces, for another attempt. Some exercise kinds shuffle them again.</summary>
    public abstract void RestartTemplate();
    /// <summary>Undoes what a tutorial did to the pieces. They stay where the pupil saw them before.</summary>
    protected virtual void ClearAnswer() => RestartTemplate();

    /// <summary>
    /// Marks everything that the pupil chose, placed or typed as right or wrong. Unused pieces get no mark, because it would reveal the answer. <see
    /// cref="RestartTemplate"/> removes the marks. After a right answer, the celebration soon covers them.
    /// </summary>
    public virtual void HighlightAnswers(bool recheckIsCorrect) { }

    // For answers that pupils judge themselves by comparing them with the author's answer.
    public virtual string GetUserAnswer() => "";
    public List<string> GetCorrectAnswers() => Examples.ConvertAll(static example => example.textA);
    public List<int> GetCorrectAudios() => Examples.ConvertAll(static example => example.textAVocal);
    protected List<QuizFieldModel> Examples => Question.GetFieldsByType(QuizFieldsType.Paragraph).FindAll(static example => !string.IsNullOrWhiteSpace(example.textA));

    public virtual void NextPhase() { }
    public virtual bool IsLastPhase() => true;

    /// <summary>Ends the question. Its pieces stay until <see cref="RemoveBlocks"/>, which is called next.</summary>
    public virtual void ResetTemplate()
    {
        StopBuilding();
        StopAllRoutines();
        StopAllAudioClips();
        ClearAudioList();
    }

    /// <summary>Creates the exception that stops the building of a question with unsuitable content.</summary>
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
