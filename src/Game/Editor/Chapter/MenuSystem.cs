using System.Numerics;
using Norvel.App;
using Norvel.Editor.Arrange;
using Norvel.Editor.Trial;
using Norvel.Exercises;
using Norvel.Server;

namespace Norvel.Editor.Chapter;

/// <summary>Manages the list of exercises and questions of the open chapter, and which of them are chosen.</summary>
public sealed partial class MenuSystem : AppSystem
{
    readonly List<GroupQuestionButton> entries = [];
    MenuPanel panel = null!;
    EditModePanel editPanel = null!;
    PoolSystem pool = null!;
    SavingDesk desk = null!;
    /// <summary>
    /// Until this time, clicks are ignored. After a row has moved away under the
    /// pointer, the second half of a double click would choose its neighbour.
    /// </summary>
    double deafUntil;
    /// <summary>
    /// The question whose arrow was pressed last. Its row has moved away from
    /// the pointer, so another press at the same position still belongs to it.
    /// </summary>
    (QuestionHolderButton? holder, int step, Vector2 place, double until) moving;

    public int maxExercisesToLoad = 10;

    public ChapterModel SelectedChapter { get; private set; } = null!;
    public GroupQuestionButton? SelectedGroupQuestion { get; private set; }
    public QuestionHolderButton? QuestionHolder { get; private set; }

    /// <summary>True while the open exercise or question is being deleted.</summary>
    public bool IsGoing => SelectedGroupQuestion is { } open && desk.IsGoing(open.Model) || QuestionHolder is { } chosen && desk.IsGoing(chosen.Model);

    /// <summary>Whether the author has deleted the question or its exercise, even if the back-end hasn't answered yet.</summary>
    internal bool IsLeaving(QuestionModel inQuestion) => !SelectedChapter.Exercises.Exists(exercise => exercise.Questions.Contains(inQuestion) && !desk.IsGoing(exercise) && !desk.IsGoing(inQuestion));

    /// <summary>Raised before the chosen exercise closes.</summary>
    public event Action? OnCloseExercise;

    public override void Initialize()
    {
        base.Initialize();
        SelectedChapter = Application.GetEditorModel()!.selectedChapter!;
        panel = Need<MenuPanel>();
        editPanel = Need<EditModePanel>();
        pool = Need<PoolSystem>();
        desk = Need<SavingDesk>();
        panel.newExerciseBtn.OnClick += CreateNewExercise;
        panel.mainHolder.OnScrolled += _ => LoadWhereSeen();
        desk.OnChanged += ShowMarks;
    }

    /// <summary>Fills the list and opens the first question, or the one that was open before.</summary>
    public void GenerateExercises()
    {
        SelectedChapter.Exercises = [.. SelectedChapter.Exercises.OrderBy(static exercise => exercise.index)];
        foreach (var exercise in SelectedChapter.Exercises) exercise.Questions = [.. exercise.Questions.OrderBy(static question => question.index)];
        Number();
        LoadWhereSeen();
        var last = Application.GetEditorModel()!.lastQuestion;
        if (SelectedChapter.Exercises.Find(exercise => exercise.Questions.Exists(question => question.id == last)) is { } open)
            OpenSelectedExercise(open, open.Questions.Find(question => question.id == last)!);
        else OpenAt(0);
    }

    /// <summary>Opens the exercise at this position, or the last one if the list is shorter.</summary>
    void OpenAt(int inPlace)
    {
        var exercises = SelectedChapter.Exercises;
        if (exercises.Count > 0) OnSelectGroupQuestion(EntryOf(exercises[Math.Min(inPlace, exercises.Count - 1)]));
        else editPanel.ShowEmptyChapter(CreateNewExercise);
    }

    /// <summary>Creates the entries of the list page by page, as far as the author has scrolled.</summary>
    void LoadWhereSeen()
    {
        while (entries.Count < SelectedChapter.Exercises.Count && (!panel.IsFull || panel.mainHolder.VerticalPosition <= 0.1f)) LoadExercises(maxExercisesToLoad);
    }

    /// <summary>Creates the list entries of all exercises. This is needed before exercises are put into another order.</summary>
    public void LoadAll() => LoadExercises(SelectedChapter.Exercises.Count);

    void LoadExercises(int inCount)
    {
        var page = SelectedChapter.Exercises.Skip(entries.Count).Take(inCount).ToList();
        foreach (var exercise in page) AddEntry(exercise);
        panel.UpdateSize();
    }

    GroupQuestionButton AddEntry(ExerciseModel inExercise)
    {
        var entry = pool.Spawn<GroupQuestionButton>("GroupQuestionBtn", panel.Entries);
        entry.Bind(inExercise);
        entry.SetIndexText();
        entry.RemoveAllListeners();
        entry.OnSelect += Click;
        entry.OnNewQuestion += CreateQuestionHolder;
        entries.Add(entry);
        return entry;
    }

    /// <summary>Numbers all exercises and questions in their present order.</summary>
    public void Number()
    {
        foreach (var (place, exercise) in SelectedChapter.Exercises.Index())
        {
            exercise.index = place;
            foreach (var (number, question) in exercise.Questions.Index()) (question.index, question.isComplete) = (number + 1, TemplatesSystem.IsComplete(question));
        }
        ShowOrder(SelectedChapter.Exercises);
        Need<DesignModeSystem>().UpdateOrder(SelectedChapter);
        Need<MenuElementEditor>().UpdateExercises();
    }

    /// <summary>Shows the chapter's exercises in this order, which may differ from the stored one.</summary>
    public void ShowOrder(List<ExerciseModel> inOrder)
    {
        Need<TemplatesSystem>().Number(inOrder);
        foreach (var entry in entries.OrderBy(entry => inOrder.IndexOf(entry.Model)).ToArray())
        {
            entry.Object.SiblingIndex = int.MaxValue;
            entry.SetIndexText();
        }
    }

    void Click(SelectableButton inEntry)
    {
        var (now, pointer) = (Host.Clock.Seconds, Host.Input.Position);
        if (now < deafUntil) return;
        // Another press at the same position moves the question again, but not when the keyboard has chosen an entry elsewhere.
        if (now < moving.until && moving.holder == QuestionHolder && Vector2.Distance(pointer, moving.place) < Input.DragDistance && inEntry.Rect.Contains(pointer)) Move(QuestionHolder!, moving.step);
        else OnSelectGroupQuestion(inEntry);
    }

    /// <summary>Chooses an exercise with one of its questions, or a question of the chosen exercise.</summary>
    /// <param name="inQuestion">The id of the question to open with an exercise; -1 for its first one.</param>
    public void OnSelectGroupQuestion(SelectableButton inEntry, int inQuestion = -1)
    {
        if (inEntry is QuestionHolderButton question) HandleQuestionHolderSelection(question);
        else HandleGroupQuestionSelection((GroupQuestionButton)inEntry, inQuestion);
    }

    void HandleGroupQuestionSelection(GroupQuestionButton inEntry, int inQuestion)
    {
        if (inEntry == SelectedGroupQuestion) return;
        CloseSelected();
        SelectedGroupQuestion = inEntry;
        inEntry.Select();
        GenerateQuestions(inEntry);
        ShowMarks();
        panel.ScrollToTarget(inEntry);
        var wanted = inEntry.Holders.FirstOrDefault(holder => inQuestion == -1 || holder.Model.id == inQuestion);
        if (wanted != null) HandleQuestionHolderSelection(wanted);
        else ShowEmptyExercise();
    }

    /// <summary>Chooses a question by its records, even if the list has no entry for its exercise yet.</summary>
    public void OpenSelectedExercise(ExerciseModel inExercise, QuestionModel inQuestion)
    {
        var entry = EntryOf(inExercise);
        OnSelectGroupQuestion(entry, inQuestion.id);
        if (entry.Holders.FirstOrDefault(holder => holder.Model == inQuestion) is { } wanted) HandleQuestionHolderSelection(wanted);
    }

    GroupQuestionButton EntryOf(ExerciseModel inExercise)
    {
        var place = SelectedChapter.Exercises.IndexOf(inExercise);
        while (entries.Count <= place) LoadExercises(maxExercisesToLoad);
        return entries[place];
    }

    void CloseSelected()
    {
        OnCloseExercise?.Invoke();
        UnselectQuestion();
        if (SelectedGroupQuestion is not { } open) return;
        foreach (var holder in open.Holders) pool.Despawn(holder.Object);
        open.Clear();
        open.Unselect();
        SelectedGroupQuestion = null;
    }

    void UnselectQuestion()
    {
        QuestionHolder?.Unselect();
        QuestionHolder = null;
        EventsManager.InvokeEvent(MenuEvents.OnUnselectQuestion, this);
    }

    void HandleQuestionHolderSelection(QuestionHolderButton inHolder)
    {
        // Scrolls even to the question that is already open, because the author may have scrolled away from it.
        panel.ScrollToTarget(inHolder);
        if (inHolder == QuestionHolder) return;
        UnselectQuestion();
        Choose(inHolder);
    }

    void Choose(QuestionHolderButton inHolder)
    {
        QuestionHolder = inHolder;
        inHolder.Select();
        EventsManager.InvokeEvent(MenuEvents.OnSelectQuestion, this, inHolder.Model, inHolder.Model.templateId);
    }

    void ShowEmptyExercise()
    {
        var entry = SelectedGroupQuestion!;
        editPanel.ShowEmptyExercise(() => CreateQuestionHolder(entry));
    }

    void GenerateQuestions(GroupQuestionButton inEntry)
    {
        foreach (var question in inEntry.Model.Questions) AddHolder(inEntry, question);
    }

    QuestionHolderButton AddHolder(GroupQuestionButton inEntry, QuestionModel inQuestion)
    {
        var holder = pool.Spawn<QuestionHolderButton>("HolderQuestionBtn", inEntry.Object);
        holder.Bind(inQuestion);
        holder.RemoveAllListeners();
        holder.OnSelect += Click;
        holder.OnMove += Move;
        holder.OnRemoveQuestion += RemoveQuestion;
        inEntry.AddQuestion(holder);
        return holder;
    }

    void ShowMarks()
    {
        // Only exercises with a complete question have a number.
        if (SelectedChapter.Exercises.Exists(static exercise => exercise.Questions.Exists(static question => question.isComplete != TemplatesSystem.IsComplete(question)))) Number();
        if (SelectedGroupQuestion is not { } open) return;
        open.newQuestionBtn.Interactable = !desk.IsGoing(open.Model);
        foreach (var holder in open.Holders) holder.ShowMark();
    }

    public override void ReleaseReferences()
    {
        if (desk.IsAlive()) desk.OnChanged -= ShowMarks;
        OnCloseExercise = null;
        entries.Clear();
        SelectedGroupQuestion = null;
        QuestionHolder = null;
    }
}
