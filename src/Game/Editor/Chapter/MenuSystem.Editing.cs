using System.Text.Json;
using Norvel.App;
using Norvel.Data;
using Norvel.Engine;
using Norvel.Server;
using Norvel.Shell.PopUps;

namespace Norvel.Editor.Chapter;

/// <summary>How exercises and questions come, move and go. The list follows the back-end: what it refuses doesn't happen here either.</summary>
partial class MenuSystem
{
    bool isCreating;

    public void CreateNewExercise()
    {
        // The new one comes last, so all others must stand before it.
        while (entries.Count < SelectedChapter.Exercises.Count) LoadExercises(SelectedChapter.Exercises.Count);
        Create(new ExerciseModel(SelectedChapter.id, Application.Parameters.editor.defaultExerciseName, SelectedChapter.Exercises.Count), exercise =>
        {
            SelectedChapter.Exercises.Add(exercise);
            Number();
            OnSelectGroupQuestion(AddEntry(exercise));
        });
    }

    void CreateQuestionHolder(GroupQuestionButton inEntry) => Need<SelectTemplateSystem>().InitiateSelectionDialog(map => OnSubmitTemplate(inEntry.Model, map));

    void OnSubmitTemplate(ExerciseModel inExercise, TemplateMap inMap) =>
        Create(new QuestionModel(SelectedChapter.id, inExercise.id, inExercise.Questions.Count + 1, inMap.model.id, SelectedChapter.language), question =>
        {
            inExercise.Questions.Add(question);
            Number();
            // Without a connection the answer may come when another exercise is open.
            if (SelectedGroupQuestion is { } open && open.Model == inExercise) HandleQuestionHolderSelection(AddHolder(open, question));
            panel.UpdateSize();
        });

    /// <summary>One at a time: whoever presses twice wants one.</summary>
    void Create<T>(T inRecord, Action<T> inTake) where T : AppModel
    {
        if (isCreating || Host.Clock.Seconds < deafUntil) return;
        ShowCreating(true);
        Records.Create(inRecord, reply =>
        {
            if (!this.IsAlive()) return;
            ShowCreating(false);
            deafUntil = Host.Clock.Seconds + Deaf;
            T? stored;
            try { stored = Json.Read<T>(reply); }
            catch (JsonException error)
            {
                DataBaseManager.RequestFailed(error.Message);
                return;
            }
            inTake(stored);
        }, _ =>
        {
            if (this.IsAlive()) ShowCreating(false);
        });
    }

    void ShowCreating(bool inIsCreating)
    {
        isCreating = inIsCreating;
        panel.ShowBusy(inIsCreating);
    }

    void RemoveQuestion(QuestionHolderButton inHolder)
    {
        var (entry, question) = (SelectedGroupQuestion!, inHolder.Model);
        Need<EditorPopupsSystem>().YesOrNoWarning(EditorPopUpText.RemoveQuestion, () => Records.Delete(question, () =>
        {
            if (this.IsAlive()) Removed(entry, question);
        }), null);
    }

    void Removed(GroupQuestionButton inEntry, QuestionModel inQuestion)
    {
        foreach (var field in inQuestion.Fields) desk.Forget(field);
        desk.Forget(inQuestion);
        complete.Remove(inQuestion);
        inEntry.Model.Questions.Remove(inQuestion);
        // Without a connection the answer may come when another exercise is open.
        if (inEntry.Holders.FirstOrDefault(holder => holder.Model == inQuestion) is { } gone)
        {
            var wasOpen = gone == QuestionHolder;
            if (wasOpen) UnselectQuestion();
            inEntry.RemoveQuestion(gone);
            pool.Despawn(gone.Object);
            panel.UpdateSize();
            if (inEntry.Holders.Count == 0) ShowEmptyExercise();
            else if (wasOpen) HandleQuestionHolderSelection(inEntry.Holders[0]);
        }
        CorrectIndex(inEntry.Model);
        Number();
    }

    /// <summary>The neighbour is saved once the back-end has the first: refused halfway, two questions would claim one place.</summary>
    void Move(QuestionHolderButton inHolder, int inStep)
    {
        var entry = SelectedGroupQuestion!;
        var place = inHolder.Model.index - 1;
        var neighbour = entry.Holders[place + inStep].Model;
        entry.Exchange(place, place + inStep);
        deafUntil = Host.Clock.Seconds + Deaf;
        inHolder.SetIndexButtons(false, false);
        (inHolder.Model.index, neighbour.index) = (neighbour.index, inHolder.Model.index);
        inHolder.Model.UpdateDataBase(_ =>
        {
            neighbour.UpdateDataBase(null);
            entry.UpdateHolders();
        });
    }
}
