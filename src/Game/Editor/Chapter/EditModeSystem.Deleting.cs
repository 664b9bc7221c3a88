using Norvel.App;
using Norvel.Editor.Situations;
using Norvel.Editor.Tree;
using Norvel.Server;

namespace Norvel.Editor.Chapter;

/// <summary>Whoever deletes something takes nothing along that a colleague has written there and the author has not seen.</summary>
partial class EditModeSystem
{
    /// <param name="inRecord">An exercise, a question, or a field.</param>
    /// <param name="inWhole">The exercise or question that it is or belongs to.</param>
    /// <param name="inForm">The question goes with it.</param>
    internal void AskToDelete(AppModel inRecord, AppModel inWhole, string inQuestion, Action inDeleted, Component? inForm = null)
    {
        var known = KnownIn(inWhole);
        string? colleague = null;
        if (inRecord == inWhole) LookForColleague(() => colleague = "A colleague is working on this chapter.");
        Need<EditorPopupsSystem>().YesOrNoWarning(inQuestion, () => Delete(inRecord, inWhole, known, inQuestion, inDeleted), null, inForm: inForm, inNews: () => colleague);
    }

    /// <summary>Nobody waits for the answer.</summary>
    static void LookForColleague(Action inFound)
    {
        var models = Application.GetEditorModel()!;
        var request = DataBaseManager.CreateGetRequest(ApiList.GetChapterChapterTypes(models.selectedLevel!.id, models.selectedSubject!.id, models.selectedChapterType!.id));
        (request.sort, request.isNowOrNever) = (RequestSort.Silent, true);
        DataBaseManager.SendRequest(request, Json.ReadList<ChapterModel>, chapters =>
        {
            if (chapters.Exists(chapter => chapter.id == models.selectedChapter?.id && !chapter.isAvailableToEdit)) inFound();
        }, static _ => { }, true);
    }

    /// <summary>At this moment. Whoever asks takes it along from before: what comes while the question stands lies behind it.</summary>
    internal static KnownTexts KnownIn(AppModel inWhole) => new([inWhole, .. QuestionsOf(inWhole).SelectMany(Need<EditorSituationSystem>().SentFor)]);

    /// <summary>Whoever has added something to it, or moved it, gets that first.</summary>
    void Delete(AppModel inRecord, AppModel inWhole, KnownTexts inKnown, string inQuestion, Action inDeleted)
    {
        desk.Plan(inRecord);
        var end = desk.LetGo(inRecord);
        fields.WhenMade(inRecord == inWhole ? QuestionsOf(inWhole) : [], done =>
        {
            Look(inWhole, inRecord, inKnown, GoesWith(inRecord), inQuestion, () =>
            {
                Records.Delete(inRecord, inDeleted);
                End();
            }, () =>
            {
                end("");
                End();
            });

            void End()
            {
                desk.EndPlan(inRecord);
                done();
            }
        });
    }

    /// <summary>A field takes along what is inside it.</summary>
    static Predicate<AppModel>? GoesWith(AppModel inRecord) =>
        inRecord is QuizFieldModel gone ? record => record is QuizFieldModel field && (field.id == gone.id || field.parentId == gone.id) : null;

    /// <summary>Looks just before something goes. Where a colleague has written or moved it meanwhile, its author reads that and decides anew.</summary>
    /// <param name="inGoes">Which records of the whole go; nothing when it goes altogether.</param>
    internal RestRequest Look(AppModel inWhole, AppModel inRecord, KnownTexts inKnown, Predicate<AppModel>? inGoes, string inQuestion, Action inYes, Action inNo)
    {
        // Its author may have moved it since.
        inKnown.Learn(PlaceOf(inWhole));
        return Records.Look(inWhole, inRecord, reply =>
        {
            if (!this.IsAlive()) return;
            AppModel now = inWhole is ExerciseModel ? Json.Read<ExerciseModel>(reply) : Json.Read<QuestionModel>(reply);
            var (isMoved, words) = (inKnown.Learn(PlaceOf(now)), inKnown.Learn(now, inGoes));
            if (!isMoved && words.Count == 0) inYes();
            else Need<EditorPopupsSystem>().YesOrNoWarning($"{(isMoved ? EditorPopUpText.Elsewhere : $"{EditorPopUpText.Unseen}:\n{Quotation.Of(words)}")}\n{inQuestion}",
                () => Look(inWhole, inRecord, inKnown, inGoes, inQuestion, inYes, inNo), () =>
                {
                    inNo();
                    // Its author wants to see it.
                    OpenAnew();
                });
        }, error =>
        {
            if (!this.IsAlive()) return;
            // Then there is nothing to see.
            if (DataBaseManager.IsGone(error)) inYes();
            else inNo();
        });
    }

    static List<QuestionModel> QuestionsOf(AppModel inWhole) => inWhole is ExerciseModel exercise ? exercise.Questions : [(QuestionModel)inWhole];

    static string PlaceOf(AppModel inWhole) => inWhole is QuestionModel question ? $"{question.chapterId},{question.exerciseId}" : $"{((ExerciseModel)inWhole).chapterId}";
}
