using System.Globalization;
using Norvel.App;
using Norvel.Exercises;
using Norvel.Server;

namespace Norvel.Editor.Chapter;

/// <summary>The list of exercises and questions of the chapter that is open, and which of them are chosen.</summary>
public sealed partial class MenuSystem : AppSystem
{
    /// <summary>After a row has moved away under the pointer, the second half of a double click would choose its neighbour. Seconds.</summary>
    const double Deaf = 0.4;

    readonly List<GroupQuestionButton> entries = [];
    MenuPanel panel = null!;
    EditModePanel editPanel = null!;
    PoolSystem pool = null!;
    SavingDesk desk = null!;
    double deafUntil;

    public int maxExercisesToLoad = 10;

    public ChapterModel SelectedChapter { get; private set; } = null!;
    public GroupQuestionButton? SelectedGroupQuestion { get; private set; }
    public QuestionHolderButton? QuestionHolder { get; private set; }

    /// <summary>The chosen exercise is about to give way to another one.</summary>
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

    /// <summary>Fills the list and opens the first question.</summary>
    public void GenerateExercises()
    {
        SelectedChapter.Exercises = [.. SelectedChapter.Exercises.OrderBy(static exercise => exercise.index)];
        foreach (var exercise in SelectedChapter.Exercises) exercise.Questions = [.. exercise.Questions.OrderBy(static question => question.index)];
        CorrectExercises(inIsFresh: true);
        foreach (var exercise in SelectedChapter.Exercises) CorrectQuestions(exercise, inIsFresh: true);
        Number();
        LoadWhereSeen();
        OpenFirst();
    }

    void OpenFirst()
    {
        if (entries.Count > 0) OnSelectGroupQuestion(entries[0]);
        else editPanel.ShowEmptyChapter(CreateNewExercise);
    }

    /// <summary>Entries are made page by page, as far as the list is looked at.</summary>
    void LoadWhereSeen()
    {
        while (entries.Count < SelectedChapter.Exercises.Count && (!panel.IsFull || panel.mainHolder.VerticalPosition <= 0.1f)) LoadExercises(maxExercisesToLoad);
    }

    /// <summary>Makes the entries of all exercises, for whoever puts them into another order.</summary>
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

    public void Number() => ShowOrder(SelectedChapter.Exercises);

    /// <summary>Shows all exercises of the chapter in this order, which need not be that of the chapter.</summary>
    public void ShowOrder(List<ExerciseModel> inOrder)
    {
        Need<TemplatesSystem>().Number(inOrder);
        foreach (var entry in entries.OrderBy(entry => inOrder.IndexOf(entry.Model)).ToArray())
        {
            entry.Object.SiblingIndex = int.MaxValue;
            entry.SetIndexText();
        }
    }

    void CorrectExercises(bool inIsFresh = false) => Correct(SelectedChapter.Exercises, 0, static (exercise, place) => exercise.index = place, inIsFresh);
    static void CorrectQuestions(ExerciseModel inExercise, bool inIsFresh = false) => Correct(inExercise.Questions, 1, static (question, place) => question.index = place, inIsFresh);

    /// <summary>
    /// Exercises and questions are numbered without gaps. When one has gone, the back-end has closed the gap itself, and only what
    /// was moved here is saved: a colleague may have saved another order, which an older list must not undo.
    /// </summary>
    /// <param name="inIsFresh">The list is as it was loaded: wrong places are put right there, too.</param>
    static void Correct<T>(List<T> inRecords, int inFirst, Action<T, int> inPut, bool inIsFresh) where T : AppModel
    {
        var moved = inRecords.FindAll(IsMoved);
        if (!inIsFresh)
        {
            // A move may have arrived halfway: the back-end goes by the places that it had until then.
            var there = inRecords.OrderBy(static record => int.Parse(record.Stored!["index"], CultureInfo.InvariantCulture)).ThenBy(static record => record.GetId());
            foreach (var (place, record) in there.Index()) record.KnowStored(new() { { "index", inFirst + place } });
        }
        foreach (var (place, record) in inRecords.Index())
        {
            inPut(record, inFirst + place);
            if (IsMoved(record) || moved.Contains(record)) Records.Save(record);
        }

        static bool IsMoved(T inRecord) => inRecord.Changes().ContainsKey("index");
    }

    void Click(SelectableButton inEntry)
    {
        if (Host.Clock.Seconds >= deafUntil) OnSelectGroupQuestion(inEntry);
    }

    /// <summary>Chooses an exercise with one of its questions, or a question of the chosen exercise.</summary>
    /// <param name="inQuestion">Id of the question to open with an exercise; the first one otherwise.</param>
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
        panel.UpdateSize();
        var wanted = inEntry.Holders.FirstOrDefault(holder => inQuestion == -1 || holder.Model.id == inQuestion);
        if (wanted != null) HandleQuestionHolderSelection(wanted);
        else ShowEmptyExercise();
        panel.mainHolder.Reveal(inEntry.Rect);
    }

    /// <summary>Chooses a question by its records, however far down the list it stands.</summary>
    public void OpenSelectedExercise(ExerciseModel inExercise, QuestionModel inQuestion)
    {
        var entry = EntryOf(inExercise);
        OnSelectGroupQuestion(entry, inQuestion.id);
        if (entry.Holders.FirstOrDefault(holder => holder.Model == inQuestion) is { } wanted) HandleQuestionHolderSelection(wanted);
        panel.ScrollToTarget(entry);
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
        if (QuestionHolder is not { } chosen) return;
        QuestionHolder = null;
        chosen.Unselect();
        EventsManager.InvokeEvent(MenuEvents.OnUnselectQuestion, this);
    }

    void HandleQuestionHolderSelection(QuestionHolderButton inHolder)
    {
        if (inHolder == QuestionHolder) return;
        UnselectQuestion();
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
        foreach (var holder in SelectedGroupQuestion?.Holders ?? []) holder.ShowMark();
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
