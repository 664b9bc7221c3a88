using System.Collections;
using Norvel.App;
using Norvel.Editor.Chapter;
using Norvel.Editor.Fields;
using Norvel.Server;

namespace Norvel.Editor.Arrange;

/// <summary>
/// Copies or moves a question or an exercise. The methods stand in the order of the steps. The
/// author can open another exercise meanwhile, so all steps use what was chosen at the first step.
/// </summary>
partial class MenuElementEditor
{
    const string Unsaved = "This can’t be copied or moved yet: something that you changed there can’t be saved now.";
    const string Played = "Pupils have already worked on it, and an exam begins without results. Press “Copy there”.";

    /// <param name="Question">Null for the whole exercise.</param>
    /// <param name="Verb">For the error message, such as "copied".</param>
    /// <param name="Request">Sends the request. Gets the action to call with null, or with the error.</param>
    /// <param name="Done">Called when the back-end has copied or moved it.</param>
    sealed record Transfer(ExerciseModel Exercise, QuestionModel? Question, string Verb, Action<Action<string?>> Request, Action Done)
    {
        public AppModel Whole => Question != null ? Question : Exercise;
        public QuestionModel[] Questions => Question != null ? [Question] : [.. Exercise.Questions];
        public List<AppModel> Parts => [.. Questions.SelectMany(static question => question.Fields.Prepend<AppModel>(question)).Append(Whole)];
        public bool IsDeleted => Question != null ? Menu.IsLeaving(Question) : !Menu.SelectedChapter.Exercises.Contains(Exercise);
    }

    void MoveElement()
    {
        // The panel may have been closed while the author was asked about the order.
        if (entry is not { } exercise) return;
        var (question, place) = (Question, target.Chosen);
        if (IsExercise) Ask($"Are you sure you want to move this exercise definitely to ({place.Label}) ? ", new(exercise.Model, null, "moved",
            done => Arranger.MoveExercise(exercise.Model, place.ChapterId, done), () => Menu.OnUpdateMenu(exercise)));
        else Ask($"Are you sure you want to move this question definitely to ex with index ({place.Label}) ? ", new(exercise.Model, question, "moved",
            done => Arranger.MoveQuestion(question!, place.ExerciseId, done), () =>
            {
                Menu.OnUpdateExercise(exercise, question!);
                Messages.QuickInfo("Question moved successfully !");
            }));
    }

    void CopyElement()
    {
        if (entry?.Model is not { } exercise) return;
        var (question, place) = (Question, target.Chosen);
        if (IsExercise) Ask($"Are you sure you want to create a copy of this exercise in {place.Label} ?", new(exercise, null, "copied",
            done => Arranger.CopyExercise(exercise, place.ChapterId, done), static () => Messages.QuickInfo("Exercise copied successfully !")));
        else Ask($"Are you sure you want to create a copy of this question in exercise with index {place.Label} ?", new(exercise, question, "copied",
            done => Arranger.CopyQuestion(question!, place.ExerciseId, done), static () => Messages.QuickInfo("Question copied successfully !")));
    }

    void Ask(string inQuestion, Transfer inTransfer) => Messages.YesOrNoInfo(inQuestion, () =>
    {
        Desk.Plan(inTransfer.Whole);
        ShowWaiting(true);
        Need<QuizFieldContainerSystem>().EndEdit();
        StartRoutine(WhenSaved(inTransfer));
    }, null);

    /// <summary>Waits until all changes are saved and all new fields are created, so that none is left behind.</summary>
    IEnumerator WhenSaved(Transfer inTransfer)
    {
        while (inTransfer.Questions.Any(static question => Need<QuizFieldContainerSystem>().IsMaking(question)) || inTransfer.Parts.Exists(Desk.IsSaving)) yield return null;
        // Retries refused changes once: the back-end may only have been busy.
        foreach (var part in inTransfer.Parts.FindAll(Desk.IsRefused)) Desk.TryAgain(part);
        while (inTransfer.Parts.Exists(Desk.IsSaving)) yield return null;
        var isRefused = inTransfer.Parts.Exists(Desk.IsRefused);
        if (!isRefused && !inTransfer.IsDeleted)
        {
            QuestionLock.Change(inTransfer.Questions.Select(Need<QuizFieldContainerSystem>().LockOf), end => Send(inTransfer, end));
            yield break;
        }
        Desk.EndPlan(inTransfer.Whole);
        ShowWaiting(false);
        if (isRefused) Messages.QuickError(Unsaved);
    }

    void Send(Transfer inTransfer, Action inEnd)
    {
        inTransfer.Request(error =>
        {
            if (this.IsAlive()) Answered(inTransfer, error);
            // The next change checks whether a colleague has moved the question. So it may only begin when this move has ended.
            inEnd();
        });
        Desk.EndPlan(inTransfer.Whole);
    }

    void Answered(Transfer inTransfer, string? inError)
    {
        ShowWaiting(false);
        if (inError == null)
        {
            if (entry?.Model == inTransfer.Exercise) CloseEditor();
            inTransfer.Done();
            return;
        }
        var (part, place) = inTransfer.Question != null ? ("question", "exercise") : ("exercise", "chapter");
        var failure = $"The {part} was not {inTransfer.Verb}.";
        if (DataBaseManager.IsGone(inError)) Need<EditModeSystem>().OpenAnew($"{failure}\nSomebody has deleted this {part} or that {place}.");
        else Messages.QuickError(DataBaseManager.IsTaken(inError) ? $"{failure}\n{Played}" : failure);
    }
}
