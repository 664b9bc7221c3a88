using Norvel.App;
using Norvel.Editor.Arrange;
using Norvel.Editor.Fields;
using Norvel.Editor.Situations;
using Norvel.Editor.Trial;
using Norvel.Server;
using Norvel.Ui;

namespace Norvel.Editor.Chapter;

/// <summary>
/// Creates, copies, moves and deletes exercises and questions. New and deleted ones only change the list once the back-end has answered.
/// </summary>
partial class MenuSystem
{
    /// <summary>Seconds after a press on an arrow in which another press at the same position moves the same question again.</summary>
    const float MovesOn = 2;

    /// <summary>The number of exercises and questions that are being created.</summary>
    int awaited;

    public void CreateNewExercise()
    {
        // A double click creates only one exercise.
        if (awaited > 0 || Host.Clock.Seconds < deafUntil) return;
        // The new exercise comes last in the list, so the entries of all others must exist before it.
        LoadAll();
        Create(new ExerciseModel(SelectedChapter.id, Application.Parameters.editor.defaultExerciseName, SelectedChapter.Exercises.Count), Take);
    }

    void Take(ExerciseModel inExercise)
    {
        SelectedChapter.Exercises.Add(inExercise);
        Number();
        var entry = AddEntry(inExercise);
        if (!IsOccupied) OnSelectGroupQuestion(entry);
    }

    /// <summary>Adds a copied exercise to the list if it belongs to this chapter, and opens it unless the author is occupied.</summary>
    internal void TakeCopy(ExerciseModel inCopy)
    {
        if (inCopy.chapterId != SelectedChapter.id) return;
        new ConvertOldDataToNew().FixData(Application.GetEditorModel()!, inCopy);
        LoadAll();
        Take(inCopy);
    }

    /// <summary>Adds a copied question to its exercise. The copy only opens if that exercise is the chosen one.</summary>
    internal void TakeCopy(QuestionModel inCopy)
    {
        if (SelectedChapter.Exercises.Find(exercise => exercise.id == inCopy.exerciseId) is not { } place) return;
        EditModeSystem.Receive(inCopy);
        Take(place, inCopy);
        if (SelectedGroupQuestion?.Model == place && !IsOccupied) OpenSelectedExercise(place, inCopy);
    }

    void CreateQuestionHolder(GroupQuestionButton inEntry) => Need<SelectTemplateSystem>().InitiateSelectionDialog(map => OnSubmitTemplate(inEntry.Model, map), inEntry);

    /// <summary>Opens a new question of the chosen exercise kind. The author can write it while the back-end is still creating it.</summary>
    void OnSubmitTemplate(ExerciseModel inExercise, TemplateMap inMap)
    {
        var fields = Need<QuizFieldContainerSystem>();
        var question = new QuestionModel(SelectedChapter.id, inExercise.id, inExercise.Questions.Count + 1, inMap.model.id, SelectedChapter.language) { id = fields.TemporaryId() };
        question.MarkStored(question.ToForm());
        Create(question, stored =>
        {
            question.id = stored.id;
            question.MarkStored(stored.ToForm());
            desk.SaveTyped();
            inExercise.Questions.Add(question);
            Number();
            fields.MakeNew(question);
            // The response may arrive late, when another exercise is already open.
            if (SelectedGroupQuestion is not { } open || open.Model != inExercise) return;
            var holder = AddHolder(open, question);
            if (editPanel.CurrentQuestion == question) Choose(holder);
        }, () =>
        {
            if (editPanel.CurrentQuestion == question && SelectedGroupQuestion is { } open)
            {
                CloseSelected();
                HandleGroupQuestionSelection(open, -1);
            }
            LostWords.Add(question.Fields.Prepend<AppModel>(question).SelectMany(KeptChange.WordsOf));
            Need<EditModeSystem>().ShowNews("");
            Forget(question);
        });
        UnselectQuestion();
        editPanel.BindQuestion(question, inMap);
        editPanel.questionForm.mainQuestion.Field.Focus();
    }

    /// <summary>
    /// True while the author is typing, trying out an order or using a dialog. New exercises
    /// and questions then don't open by themselves: they may arrive long after the request.
    /// </summary>
    internal bool IsOccupied => Host.Keyboard.Focused is InputField || Need<MenuElementEditor>().IsTrying || Application.Panels.Any(static panel => panel is CardScreen { IsOpen: true });

    void Create<T>(T inRecord, Action<T> inTake, Action? inFailed = null) where T : AppModel
    {
        Need<MenuElementEditor>().Leave();
        Await(1);
        Records.Create(inRecord, stored =>
        {
            if (!this.IsAlive()) return;
            Await(-1);
            deafUntil = Host.Clock.Seconds + Pressing.DoubleClick;
            inTake(stored);
        }, error =>
        {
            if (!this.IsAlive()) return;
            Await(-1);
            inFailed?.Invoke();
            if (DataBaseManager.IsGone(error) && inRecord is QuestionModel question
                && SelectedChapter.Exercises.Exists(exercise => exercise.id == question.exerciseId && !desk.IsGoing(exercise))) Need<EditModeSystem>().OpenAnew();
        }, inSeesTo: error => DataBaseManager.IsGone(error) && inRecord is QuestionModel);
    }

    void Await(int inMore)
    {
        awaited += inMore;
        panel.ShowBusy(awaited > 0);
    }

    void RemoveQuestion(QuestionHolderButton inHolder)
    {
        var question = inHolder.Model;
        Need<EditModeSystem>().AskToDelete(question, question, $"Delete question {question.index}?\n{EditorPopUpText.RemoveQuestion}", () =>
        {
            if (this.IsAlive()) Drop(question);
        });
    }

    /// <summary>Removes a question from the list after the back-end has deleted it.</summary>
    void Drop(QuestionModel inQuestion)
    {
        if (SelectedChapter.Exercises.Find(exercise => exercise.Questions.Contains(inQuestion)) is not { } exercise) return;
        TakeOut(EntryOf(exercise), inQuestion);
        Forget(inQuestion);
    }

    /// <summary>Moves a question in the list after the back-end has moved it to another exercise. Its unsaved changes are still sent.</summary>
    public void OnUpdateExercise(GroupQuestionButton inEntry, QuestionModel inQuestion)
    {
        if (!inEntry.Model.Questions.Contains(inQuestion)) return;
        TakeOut(inEntry, inQuestion);
        if (SelectedChapter.Exercises.Find(exercise => exercise.id == inQuestion.exerciseId) is { } target) Take(target, inQuestion);
    }

    void Take(ExerciseModel inExercise, QuestionModel inQuestion)
    {
        inExercise.Questions.Add(inQuestion);
        if (SelectedGroupQuestion is { } open && open.Model == inExercise) AddHolder(open, inQuestion);
        Number();
        panel.UpdateSize();
    }

    void TakeOut(GroupQuestionButton inEntry, QuestionModel inQuestion)
    {
        Need<DesignModeSystem>().Leave(inEntry.Model);
        var place = Math.Max(0, inEntry.Model.Questions.IndexOf(inQuestion));
        inEntry.Model.Questions.Remove(inQuestion);
        // The response may arrive late, when another exercise is already open.
        if (inEntry.Holders.FirstOrDefault(holder => holder.Model == inQuestion) is { } gone)
        {
            var wasOpen = gone == QuestionHolder;
            if (wasOpen)
            {
                // The panel for copying and moving would otherwise continue with the next question.
                Need<MenuElementEditor>().CloseEditor();
                UnselectQuestion();
            }
            inEntry.RemoveQuestion(gone);
            pool.Despawn(gone.Object);
            panel.UpdateSize();
            if (wasOpen && inEntry.Holders.Count == 0) ShowEmptyExercise();
            else if (wasOpen) HandleQuestionHolderSelection(inEntry.Holders[Math.Min(place, inEntry.Holders.Count - 1)]);
        }
        Number();
    }

    void Move(QuestionHolderButton inHolder, int inStep)
    {
        var entry = SelectedGroupQuestion!;
        var place = entry.Model.Questions.IndexOf(inHolder.Model);
        moving = (inHolder, inStep, Host.Input.Position, Host.Clock.Seconds + MovesOn);
        if (place + inStep < 0 || place + inStep >= entry.Model.Questions.Count) return;
        MarkOrderStored(entry.Model);
        entry.Exchange(place, place + inStep);
        panel.ScrollToTarget(inHolder);
        deafUntil = Host.Clock.Seconds + Pressing.DoubleClick;
        Records.Save(entry.Model);
    }

    /// <summary>
    /// Call this before an exercise is changed and saved. Adding and deleting questions changes the order at
    /// the back-end, too. So without unsaved changes, the present order is the stored one and needn't be sent.
    /// </summary>
    void MarkOrderStored(ExerciseModel inExercise)
    {
        if (!desk.IsUnsaved(inExercise)) inExercise.MarkStored(inExercise.PlainForm());
    }

    /// <summary>Deletes the chosen exercise after the author has confirmed it.</summary>
    public void RemoveExercise()
    {
        var exercise = SelectedGroupQuestion!.Model;
        var questions = exercise.Questions.Count switch { 0 => "", 1 => " with its question", var count => $" with its {count} questions" };
        Need<EditModeSystem>().AskToDelete(exercise, exercise, $"Delete this exercise{questions}?\n{EditorPopUpText.RemoveExercise}", () =>
        {
            if (this.IsAlive()) Drop(exercise);
        });
    }

    /// <summary>Removes an exercise from the list after the back-end has deleted it.</summary>
    internal void Drop(ExerciseModel inExercise)
    {
        if (!SelectedChapter.Exercises.Contains(inExercise)) return;
        OnUpdateMenu(EntryOf(inExercise));
        foreach (var question in inExercise.Questions) Forget(question);
        desk.Forget(inExercise);
    }

    /// <summary>
    /// Removes an exercise from the list after it was deleted or moved to another chapter. Unsaved changes of a moved one are still sent.
    /// </summary>
    public void OnUpdateMenu(GroupQuestionButton inEntry)
    {
        var exercise = inEntry.Model;
        Need<DesignModeSystem>().Leave(exercise);
        var (wasOpen, place) = (inEntry == SelectedGroupQuestion, SelectedChapter.Exercises.IndexOf(exercise));
        if (wasOpen) CloseSelected();
        SelectedChapter.Exercises.Remove(exercise);
        entries.Remove(inEntry);
        CardScreen.CloseFrom(inEntry.Object);
        pool.Despawn(inEntry.Object);
        Number();
        if (wasOpen) OpenAt(place);
        LoadWhereSeen();
    }

    /// <summary>
    /// Discards all unsaved changes of a question that was deleted or could not be created. Call this
    /// after its controls were closed, because they save the text that was typed last.
    /// </summary>
    void Forget(QuestionModel inQuestion)
    {
        foreach (var field in inQuestion.Fields) desk.Forget(field);
        // Clears the fields, so that text that is still being typed into one of them isn't saved.
        inQuestion.Fields.Clear();
        desk.Forget(inQuestion);
        Need<EditorSituationSystem>().Leave(inQuestion);
    }

    /// <param name="inOrder">All exercises of the chapter, in their new order.</param>
    /// <param name="inDone">Called with null when the back-end has stored the order, otherwise with the error. The old order then stays.</param>
    public void ReorderExercises(List<ExerciseModel> inOrder, Action<string?> inDone)
    {
        LoadAll();
        var request = DataBaseManager.CreatePostRequest(ApiList.ReOrderExercise());
        request.form = new Form { { "reorderedQuestionGroups", string.Join(',', inOrder.Select(static exercise => exercise.id)) }, { "indexIn", SelectedChapter.id } };
        DataBaseManager.SendRequest(request, _ =>
        {
            if (!this.IsAlive()) return;
            // Exercises may have been added or deleted since the request was sent.
            var exercises = SelectedChapter.Exercises = [.. inOrder.Intersect(SelectedChapter.Exercises).Union(SelectedChapter.Exercises)];
            entries.Sort((one, other) => exercises.IndexOf(one.Model) - exercises.IndexOf(other.Model));
            Number();
            inDone(null);
        }, error =>
        {
            Host.Log.Error("fail : " + error);
            if (this.IsAlive()) inDone(error);
        });
    }
}
