using System.Collections;
using Norvel.App;
using Norvel.Editor.Chapter;
using Norvel.Editor.Fields;
using Norvel.Server;

namespace Norvel.Editor.Arrange;

/// <summary>
/// Moves, copies and deletes the chosen exercise, and sets difficulty and tags of
/// its open question. The list of exercises beside this panel can be used meanwhile.
/// </summary>
public sealed partial class MenuElementEditor : AppPanel
{
    const string Unsaved = "This can’t be copied or moved yet: something that you changed there can’t be saved now.";

    /// <summary>The exercises in the order that the author is trying out. Only the button "Save order" saves it.</summary>
    List<ExerciseModel> order = [];
    GroupQuestionButton? entry;
    QuestionModel? shown;
    bool isWaiting;

    public Button closeEditor = null!, reorderBtn = null!, delete = null!, copyBtn = null!, moveButton = null!, orderUp = null!, orderDown = null!, questionMode = null!, exerciseMode = null!;
    public TargetChoice target = null!;
    public QuestionTags tags = null!;
    public List<DifficultyButton> difficultyButtons = [];

    static MenuSystem Menu => Need<MenuSystem>();
    static SavingDesk Desk => PermanentController.GetSystem<SavingDesk>()!;
    static ArrangeSystem Arranger => Need<ArrangeSystem>();
    static EditorPopupsSystem Messages => Need<EditorPopupsSystem>();
    static QuestionModel? Question => Menu.QuestionHolder?.Model;

    /// <summary>True to copy or move the whole exercise, false for its open question only.</summary>
    bool IsExercise => !target.IsExercise;

    public override void Initialize(Application app)
    {
        base.Initialize(app);
        closeEditor.OnClick += () =>
        {
            // The Escape key presses this button, too: an open list closes first.
            if (!target.CloseOpenList()) CloseEditor();
        };
        foreach (var (button, press) in (ValueTuple<Button, Action>[])
            [(orderUp, () => ChangeOrder(-1)), (orderDown, () => ChangeOrder(1)), (reorderBtn, Reorder), (delete, static () => Menu.RemoveExercise()), (copyBtn, CopyElement), (moveButton, MoveElement)])
            button.OnClick += () =>
            {
                // While the panel fades out, its buttons can still be pressed, but no exercise belongs to them any more.
                if (entry != null) press();
            };
        questionMode.OnClick += () => EditExerciseToggle(false);
        exerciseMode.OnClick += () => EditExerciseToggle(true);
        Desk.OnChanged += ShowWaiting;
        target.Initialize();
        target.OnChanged += ShowButtons;
        foreach (var button in difficultyButtons) button.OnClick += (_, difficulty) => ChangeDifficulty(difficulty);
    }

    /// <summary>Opens the panel for the exercise that is chosen in the list.</summary>
    public void Open()
    {
        if (Menu.SelectedGroupQuestion is not { } chosen) return;
        entry = chosen;
        Menu.LoadAll();
        order = [.. Menu.SelectedChapter.Exercises];
        Menu.OnCloseExercise -= CloseEditor;
        Menu.OnCloseExercise += CloseEditor;
        target.Reset();
        target.AskFor(Question != null);
        UpdateTags(Question);
        ShowWaiting();
        mainHolder.VerticalPosition = 1;
        OpenPanel();
    }

    /// <summary>
    /// True while the author is trying out an order that isn't saved. New exercises and questions aren't opened automatically then.
    /// </summary>
    internal bool IsTrying => entry != null && !order.SequenceEqual(Menu.SelectedChapter.Exercises);

    /// <summary>Called when the chapter has got or lost exercises. The others keep the order that the author is trying out.</summary>
    internal void Follow()
    {
        if (entry == null) return;
        var exercises = Menu.SelectedChapter.Exercises;
        order = [.. order.Intersect(exercises).Union(exercises)];
        Menu.ShowOrder(order);
        ShowOrder();
    }

    public void CloseEditor()
    {
        if (!IsOpen || entry == null) return;
        entry = null;
        Menu.OnCloseExercise -= CloseEditor;
        // An order that was not saved is discarded.
        Menu.ShowOrder(Menu.SelectedChapter.Exercises);
        ClosePanel();
    }

    /// <summary>Shows the difficulty and tags of the open question, or hides them when no question is open.</summary>
    public void UpdateTags(QuestionModel? inQuestion)
    {
        if (entry == null) return;
        // If the same question is only shown again, the author's choice of the whole exercise stays.
        var isExercise = inQuestion == null || IsExercise && inQuestion == shown;
        shown = inQuestion;
        ShowQuestion(inQuestion);
        if (inQuestion != null)
        {
            foreach (var button in difficultyButtons) button.Initialise(inQuestion.difficultyLevel);
            tags.UpdateQuestion(inQuestion);
        }
        EditExerciseToggle(isExercise);
    }

    void ChangeDifficulty(string inDifficulty)
    {
        if (Question is not { } question) return;
        question.difficultyLevel = inDifficulty;
        question.UpdateDataBase(null);
        foreach (var button in difficultyButtons) button.Initialise(inDifficulty);
    }

    void EditExerciseToggle(bool inIsExercise)
    {
        ShowMode(inIsExercise);
        if (IsExercise != inIsExercise) target.AskFor(!inIsExercise);
        else ShowButtons();
    }

    void ChangeOrder(int inStep)
    {
        var place = order.IndexOf(entry!.Model);
        if (place + inStep < 0 || place + inStep >= order.Count) return;
        (order[place], order[place + inStep]) = (order[place + inStep], order[place]);
        Menu.ShowOrder(order);
        Need<MenuPanel>().ScrollToTarget(entry);
        ShowOrder();
    }

    void Reorder()
    {
        List<ExerciseModel> wanted = [.. order];
        Messages.YesOrNoWarning("Save the exercises in this order?\n" + EditorPopUpText.ReorderExercise, () =>
        {
            ShowWaiting(true);
            Menu.ReorderExercises(wanted, error =>
            {
                ShowWaiting(false);
                if (error == null) Messages.QuickInfo("Exercise Reordered successfully");
                else if (entry != null) Messages.QuickError("The order was not saved");
                if (entry == null) return;
                // If the panel was opened again before this answer, it still has the old order.
                order = [.. Menu.SelectedChapter.Exercises];
                Menu.ShowOrder(order);
                ShowOrder();
            });
        }, null);
    }

    void MoveElement()
    {
        var (exercise, question, place) = (entry!, Question, target.Chosen);
        if (IsExercise) Messages.YesOrNoInfo($"Are you sure you want to move this exercise definitely to ({place.Label}) ? ", () => WhenSaved(exercise.Model, null, done =>
            Arranger.MoveExercise(exercise.Model, place.ChapterId, done), () => Menu.OnUpdateMenu(exercise), "moved"), null);
        else Messages.YesOrNoInfo($"Are you sure you want to move this question definitely to ex with index ({place.Label}) ? ", () => WhenSaved(exercise.Model, question, done =>
            Arranger.MoveQuestion(question!, place.ExerciseId, done), () =>
        {
            Menu.OnUpdateExercise(exercise, question!);
            Messages.QuickInfo("Question moved successfully !");
        }, "moved"), null);
    }

    void CopyElement()
    {
        var (exercise, question, place) = (entry!.Model, Question, target.Chosen);
        if (IsExercise) Messages.YesOrNoInfo($"Are you sure you want to create a copy of this exercise in {place.Label} ?", () => WhenSaved(exercise, null, done =>
            Arranger.CopyExercise(exercise, place.ChapterId, done), () => Messages.QuickInfo("Exercise copied successfully !"), "copied"), null);
        else Messages.YesOrNoInfo($"Are you sure you want to create a copy of this question in exercise with index {place.Label} ?", () => WhenSaved(exercise, question, done =>
            Arranger.CopyQuestion(question!, place.ExerciseId, done), () => Messages.QuickInfo("Question copied successfully !"), "copied"), null);
    }

    /// <summary>
    /// Copies or moves a question or an exercise once all its changes are saved and all its new fields
    /// are created, so that none is left behind. The author may have opened another exercise by then.
    /// </summary>
    /// <param name="inQuestion">Null for the whole exercise.</param>
    /// <param name="inWhat">The verb for the error message, such as "copied".</param>
    void WhenSaved(ExerciseModel inExercise, QuestionModel? inQuestion, Action<Action<string?>> inSend, Action inDone, string inWhat)
    {
        AppModel record = inQuestion != null ? inQuestion : inExercise;
        Desk.Plan(record);
        ShowWaiting(true);
        Need<QuizFieldContainerSystem>().EndEdit();
        StartRoutine(Wait());

        IEnumerator Wait()
        {
            while (Parts().Exists(Desk.IsSaving)) yield return null;
            // Retries refused changes once: the back-end may only have been busy.
            foreach (var part in Parts().FindAll(Desk.IsRefused)) Desk.TryAgain(part);
            while (Parts().Exists(Desk.IsSaving)) yield return null;
            if (Parts().Exists(Desk.IsRefused))
            {
                Desk.EndPlan(record);
                ShowWaiting(false);
                Messages.QuickError(Unsaved);
                yield break;
            }
            // The author has deleted the question or exercise meanwhile.
            if (inQuestion != null ? Menu.IsLeaving(inQuestion) : !Menu.SelectedChapter.Exercises.Contains(inExercise))
            {
                Desk.EndPlan(record);
                ShowWaiting(false);
                yield break;
            }
            Need<QuizFieldContainerSystem>().WhenMade(Questions(), Send);
        }

        QuestionModel[] Questions() => inQuestion != null ? [inQuestion] : [.. inExercise.Questions];

        List<AppModel> Parts() => [.. Questions().SelectMany(static question => question.Fields.Prepend<AppModel>(question)).Append(record)];

        void Send(Action inEnd)
        {
            inSend(error =>
            {
                Answered(error);
                // Only now may the next change of the question be sent: it refers to the new place.
                inEnd();
            });
            Desk.EndPlan(record);
        }

        void Answered(string? error)
        {
            if (!this.IsAlive()) return;
            ShowWaiting(false);
            if (error == null)
            {
                if (entry?.Model == inExercise) CloseEditor();
                inDone();
                return;
            }
            var (part, place) = inQuestion != null ? ("question", "exercise") : ("exercise", "chapter");
            var failure = $"The {part} was not {inWhat}.";
            if (!DataBaseManager.IsGone(error))
            {
                Messages.QuickError(failure);
                return;
            }
            Need<EditModeSystem>().OpenAnew($"{failure}\nSomebody has deleted this {part} or that {place}.");
        }
    }

    public override void ReleaseReferences()
    {
        base.ReleaseReferences();
        if (PermanentController.GetSystem<SavingDesk>() is { } desk) desk.OnChanged -= ShowWaiting;
        (entry, shown) = (null, null);
        order = [];
    }
}
