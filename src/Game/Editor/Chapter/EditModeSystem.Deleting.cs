using Norvel.App;
using Norvel.Editor.Fields;
using Norvel.Editor.Situations;
using Norvel.Editor.Tree;
using Norvel.Server;

namespace Norvel.Editor.Chapter;

/// <summary>
/// Deletes exercises, questions and fields. If a colleague has written something
/// there that the author hasn't seen, the author gets to read it first.
/// </summary>
partial class EditModeSystem
{
    /// <param name="inRecord">The exercise, question or field to delete.</param>
    /// <param name="inWhole">The exercise or question itself; for a field, its question.</param>
    /// <param name="inForm">The message closes, unanswered, when this control is destroyed.</param>
    internal void AskToDelete(AppModel inRecord, AppModel inWhole, string inQuestion, Action inDeleted, Component? inForm = null)
    {
        var known = KnownIn(inWhole);
        string? colleague = null;
        if (inRecord == inWhole) LookForColleague(() => colleague = "A colleague is working on this chapter.");
        Need<EditorPopupsSystem>().YesOrNoWarning(inQuestion, () => Delete(inRecord, inWhole, known, inQuestion, inDeleted), null, inForm: inForm, inNews: () => colleague);
    }

    /// <summary>Calls back if a colleague is working on the chapter. An error is ignored: this is only an additional warning.</summary>
    static void LookForColleague(Action inFound)
    {
        var models = Application.GetEditorModel()!;
        var request = DataBaseManager.CreateGetRequest(ApiList.GetChapterChapterTypes(models.selectedLevel!.id, models.selectedSubject!.id, models.selectedChapterType!.id));
        (request.sort, request.isNowOrNever) = (RequestSort.Silent, true);
        DataBaseManager.SendRequest(request, Json.ReadList<ChapterModel>, chapters =>
        {
            if (chapters.Exists(chapter => chapter.id == models.selectedChapter?.id && !chapter.isAvailableToEdit)) inFound();
        }, static _ => { });
    }

    /// <summary>
    /// Returns the texts that the author knows now. Call this before asking for
    /// a confirmation, because the message hides whatever changes behind it.
    /// </summary>
    internal static KnownTexts KnownIn(AppModel inWhole) => new([inWhole, .. QuestionsOf(inWhole).SelectMany(Need<EditorSituationSystem>().SentFor)]);

    /// <summary>Deletes the record after all earlier requests that add something to it or move it.</summary>
    void Delete(AppModel inRecord, AppModel inWhole, KnownTexts inKnown, string inQuestion, Action inDeleted)
    {
        // The back-end doesn't know the question yet, so it is created without this field.
        if (inWhole.GetId() < 1)
        {
            inDeleted();
            return;
        }
        desk.Plan(inRecord, inIsDeletion: true);
        QuestionLock.Change(QuestionsOf(inWhole).Select(fields.LockOf), done =>
        {
            CheckBeforeDeleting(inWhole, inRecord, inKnown, GoesWith(inRecord), inQuestion, () =>
            {
                Records.Delete(inRecord, inDeleted);
                End();
            }, End);

            void End()
            {
                desk.EndPlan(inRecord, inIsDeletion: true);
                done();
            }
        });
    }

    /// <summary>
    /// Selects the records that are deleted with a field: the field itself and those inside it. Returns null for a whole exercise or question.
    /// </summary>
    static Predicate<AppModel>? GoesWith(AppModel inRecord) =>
        inRecord is QuizFieldModel gone ? record => record is QuizFieldModel field && (field.id == gone.id || field.parentId == gone.id) : null;

    /// <summary>
    /// Reads the exercise or question again, just before it or a part of it is deleted.
    /// If a colleague has changed or moved it meanwhile, the author is asked again.
    /// </summary>
    /// <param name="inGoes">Selects the records that will be deleted; null for all.</param>
    internal RestRequest CheckBeforeDeleting(AppModel inWhole, AppModel inRecord, KnownTexts inKnown, Predicate<AppModel>? inGoes, string inQuestion, Action inYes, Action inNo)
    {
        // Notes where the exercise or question is now, so that a move by the author isn't reported as a colleague's change.
        inKnown.Learn(PlaceOf(inWhole));
        return Records.ReadAgain(inWhole, inRecord, reply =>
        {
            if (!this.IsAlive()) return;
            AppModel now = inWhole is ExerciseModel ? Json.Read<ExerciseModel>(reply) : Json.Read<QuestionModel>(reply);
            var (isMoved, words) = (inKnown.Learn(PlaceOf(now)), inKnown.Learn(now, inGoes));
            if (!isMoved && words.Count == 0) inYes();
            else Need<EditorPopupsSystem>().YesOrNoWarning($"{(isMoved ? EditorPopUpText.Elsewhere : $"{EditorPopUpText.Unseen}:\n{Quotation.Of(words)}")}\n{inQuestion}",
                () => CheckBeforeDeleting(inWhole, inRecord, inKnown, inGoes, inQuestion, inYes, inNo), () =>
                {
                    inNo();
                    // The author has cancelled, and wants to see the colleague's change.
                    OpenAnew();
                });
        }, error =>
        {
            if (!this.IsAlive()) return;
            // A colleague has already deleted it, so there is nothing left to show.
            if (DataBaseManager.IsGone(error)) inYes();
            else inNo();
        });
    }

    static List<QuestionModel> QuestionsOf(AppModel inWhole) => inWhole is ExerciseModel exercise ? exercise.Questions : [(QuestionModel)inWhole];

    static string PlaceOf(AppModel inWhole) => inWhole is QuestionModel question ? $"{question.chapterId},{question.exerciseId}" : $"{((ExerciseModel)inWhole).chapterId}";
}
