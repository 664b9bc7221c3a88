using Norvel.App;
using Norvel.Editor.Arrange;
using Norvel.Editor.Situations;
using Norvel.Editor.Trial;
using Norvel.Server;
using Norvel.Ui;

namespace Norvel.Editor.Chapter;

/// <summary>How exercises and questions come, move and go. The list follows the back-end: what it refuses doesn't happen here either.</summary>
partial class MenuSystem
{
    /// <summary>Seconds in which another press moves the same question on.</summary>
    const float MovesOn = 2;

    /// <summary>Exercises and questions that are still to come.</summary>
    int awaited;

    public void CreateNewExercise()
    {
        // Whoever presses twice wants one.
        if (awaited > 0 || Host.Clock.Seconds < deafUntil) return;
        // The new one comes last, so all others must stand before it.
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

    /// <summary>What was copied within the chapter comes into the list, and its author goes on with the copy.</summary>
    internal void TakeCopy(ExerciseModel inCopy)
    {
        if (inCopy.chapterId != SelectedChapter.id) return;
        new ConvertOldDataToNew().FixData(Application.GetEditorModel()!, inCopy);
        LoadAll();
        Take(inCopy);
    }

    /// <summary>Whoever copies into another exercise stays where they are.</summary>
    internal void TakeCopy(QuestionModel inCopy)
    {
        if (SelectedChapter.Exercises.Find(exercise => exercise.id == inCopy.exerciseId) is not { } place) return;
        EditModeSystem.Receive(inCopy);
        Take(place, inCopy);
        if (SelectedGroupQuestion?.Model == place && !IsOccupied) OpenSelectedExercise(place, inCopy);
    }

    void CreateQuestionHolder(GroupQuestionButton inEntry) => Need<SelectTemplateSystem>().InitiateSelectionDialog(map => OnSubmitTemplate(inEntry.Model, map), inEntry);

    /// <summary>The question is written from now on. The back-end has it a moment later.</summary>
    void OnSubmitTemplate(ExerciseModel inExercise, TemplateMap inMap)
    {
        var question = new QuestionModel(SelectedChapter.id, inExercise.id, inExercise.Questions.Count + 1, inMap.model.id, SelectedChapter.language);
        Create(question, stored =>
        {
            question.id = stored.id;
            question.KnowStored(stored.ToForm());
            LostWords.Drop([question.mainQuestion, question.subQuestion, question.successMessage]);
            if (question.Changes().Count > 0) Records.Save(question);
            inExercise.Questions.Add(question);
            Number();
            // Without a connection the answer may come when another exercise is open.
            if (SelectedGroupQuestion is not { } open || open.Model != inExercise) return;
            var holder = AddHolder(open, question);
            if (editPanel.CurrentQuestion == question) HandleQuestionHolderSelection(holder);
        }, () =>
        {
            Need<EditModeSystem>().Tell("");
            if (editPanel.CurrentQuestion != question || SelectedGroupQuestion is not { } open) return;
            CloseSelected();
            HandleGroupQuestionSelection(open, -1);
        });
        UnselectQuestion();
        editPanel.BindQuestion(question, inMap);
        editPanel.questionForm.mainQuestion.Field.Focus();
    }

    /// <summary>Then nobody is led to something new: without a connection it may come long after it was asked for.</summary>
    internal bool IsOccupied => Host.Input.Focused is InputField || Need<MenuElementEditor>().IsTrying || Application.Panels.Any(static panel => panel is CardScreen { IsOpen: true });

    void Create<T>(T inRecord, Action<T> inTake, Action? inFailed = null) where T : AppModel
    {
        Need<MenuElementEditor>().CloseEditor();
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
            if (DataBaseManager.IsGone(error) && inRecord is QuestionModel question && SelectedChapter.Exercises.Exists(exercise => exercise.id == question.exerciseId && !desk.IsGoing(exercise))) Need<EditModeSystem>().OpenAnew();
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

    /// <summary>The back-end has the question no more.</summary>
    void Drop(QuestionModel inQuestion)
    {
        if (SelectedChapter.Exercises.Find(exercise => exercise.Questions.Contains(inQuestion)) is not { } exercise) return;
        TakeOut(EntryOf(exercise), inQuestion);
        Forget(inQuestion);
    }

    /// <summary>The question has moved to another exercise, where its last changes still go.</summary>
    public void OnUpdateExercise(GroupQuestionButton inEntry, QuestionModel inQuestion)
    {
        // The list may show it there already.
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
        // Without a connection the answer may come when another exercise is open.
        if (inEntry.Holders.FirstOrDefault(holder => holder.Model == inQuestion) is { } gone)
        {
            var wasOpen = gone == QuestionHolder;
            if (wasOpen)
            {
                // It would go on with the next question.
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
        // As long as nothing waits, the list stands here as the back-end has it, whatever has come and gone.
        if (!desk.IsUnsaved(entry.Model)) entry.Model.KnowStored(entry.Model.PlainForm());
        entry.Exchange(place, place + inStep);
        panel.ScrollToTarget(inHolder);
        deafUntil = Host.Clock.Seconds + Pressing.DoubleClick;
        Records.Save(entry.Model);
    }

    /// <summary>Deletes the chosen exercise, once the author is sure.</summary>
    public void RemoveExercise()
    {
        var exercise = SelectedGroupQuestion!.Model;
        var questions = exercise.Questions.Count switch { 0 => "", 1 => " with its question", var count => $" with its {count} questions" };
        Need<EditModeSystem>().AskToDelete(exercise, exercise, $"Delete this exercise{questions}?\n{EditorPopUpText.RemoveExercise}", () =>
        {
            if (this.IsAlive()) Drop(exercise);
        });
    }

    /// <summary>The back-end has the exercise no more.</summary>
    internal void Drop(ExerciseModel inExercise)
    {
        if (!SelectedChapter.Exercises.Contains(inExercise)) return;
        OnUpdateMenu(EntryOf(inExercise));
        foreach (var question in inExercise.Questions) Forget(question);
        desk.Forget(inExercise);
    }

    /// <summary>The exercise is no longer part of the chapter. If it has moved to another one, its last changes still go there.</summary>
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

    /// <summary>Drops all unsaved changes of a question. Call it once nothing shows the question any more, for what goes from the screen saves what was typed last.</summary>
    void Forget(QuestionModel inQuestion)
    {
        foreach (var field in inQuestion.Fields) desk.Forget(field);
        // What is still being typed into one of them has no place any more.
        inQuestion.Fields.Clear();
        desk.Forget(inQuestion);
        Need<EditorSituationSystem>().Leave(inQuestion);
    }

    /// <param name="inOrder">All exercises of the chapter.</param>
    /// <param name="inDone">Gets nothing when the back-end has them in this order. Else the old one stays.</param>
    public void ReorderExercises(List<ExerciseModel> inOrder, Action<string?> inDone)
    {
        LoadAll();
        var request = DataBaseManager.CreatePostRequest(ApiList.ReOrderExercise());
        request.form = new Form { { "reorderedQuestionGroups", string.Join(',', inOrder.Select(static exercise => exercise.id)) }, { "indexIn", SelectedChapter.id } };
        DataBaseManager.SendRequest(request, _ =>
        {
            if (!this.IsAlive()) return;
            // Some may have come or gone since.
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
