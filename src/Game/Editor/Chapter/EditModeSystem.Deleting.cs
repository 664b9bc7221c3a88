using System.Collections;
using Norvel.App;
using Norvel.Editor.Arrange;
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
        Need<EditorPopupsSystem>().YesOrNoWarning(inQuestion, () => Delete(inRecord, inWhole, known, inQuestion, inDeleted), null, inForm: inForm);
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
            else Need<EditorPopupsSystem>().YesOrNoWarning($"{(isMoved ? EditorPopUpText.Elsewhere : EditorPopUpText.About(EditorPopUpText.Unseen, KeptWork.Some(words.Select(Quotation.Of))))}\n{inQuestion}",
                () => Look(inWhole, inRecord, inKnown, inGoes, inQuestion, inYes, inNo), inNo);
        }, error =>
        {
            if (!this.IsAlive()) return;
            // Then there is nothing to see.
            if (DataBaseManager.IsGone(error)) inYes();
            else inNo();
        });
    }

    static string PlaceOf(AppModel inWhole) => inWhole is QuestionModel question ? $"{question.chapterId},{question.exerciseId}" : $"{((ExerciseModel)inWhole).chapterId}";

    /// <summary>Where the list shows it; nothing when it no longer does. An exercise stands in itself.</summary>
    static ExerciseModel? ExerciseOf(AppModel inWhole) => Exercises.Find(exercise => exercise == inWhole || inWhole is QuestionModel question && exercise.Questions.Contains(question));
    static (int chapter, int exercise)? ShownIn(AppModel inWhole) => ExerciseOf(inWhole) is { } shown ? (Need<MenuSystem>().SelectedChapter.id, shown.id) : null;

    /// <summary>Whoever wanted to move it hears that a colleague was first.</summary>
    internal void FollowElsewhere(AppModel inWhole) => Ask(inWhole, reply => IsElsewhere(inWhole, reply), () => LoadAgain(inWhole), inFailed: SayNotShown);

    /// <summary>A colleague has moved it: the list follows, and there is nothing to delete any more where the author meant it. Whoever loads a question or an exercise again asks this first.</summary>
    bool IsElsewhere(AppModel inWhole, string inReply)
    {
        // It may have gone from the list since it was asked for.
        if (ShownIn(inWhole) is not { } place) return true;
        var (chapter, exercise) = PlaceIn(inReply, inWhole);
        if ((chapter, exercise) == place) return false;
        // A question may have gone along with its exercise.
        var known = Exercises.Find(shown => shown.id == exercise);
        var moved = exercise == place.exercise ? known! : inWhole;
        if (moved == inWhole && chapter == place.chapter && known != null)
        {
            Tell(EditorPopUpText.MovedAway, NameOf(moved));
            Need<MenuSystem>().Follow((QuestionModel)inWhole, known);
        }
        else StartRoutine(DropSaved(moved));
        return true;
    }

    /// <summary>What is on its way is saved in the other chapter, too. Only the answers say what is left out.</summary>
    IEnumerator DropSaved(AppModel inMoved)
    {
        while (QuestionsOf(inMoved).SelectMany(static question => question.Fields.Prepend<AppModel>(question)).Any(desk.IsSaving)) yield return null;
        // Several answers may have told of the same move.
        if (ExerciseOf(inMoved) == null) yield break;
        Tell(EditorPopUpText.MovedAway, NameOf(inMoved));
        Drop(inMoved, inIsTold: true);
    }

    static (int chapter, int exercise) PlaceIn(string inReply, AppModel inWhole)
    {
        if (inWhole is ExerciseModel exercise) return (Json.Read<ExerciseModel>(inReply).chapterId, exercise.id);
        var question = Json.Read<QuestionModel>(inReply);
        return (question.chapterId, question.exerciseId);
    }

    /// <summary>Whoever writes in something that a colleague has moved goes on elsewhere, and hears of it. A move of one's own is followed when its answer comes.</summary>
    internal void FollowStored(AppModel inRecord, string inReply)
    {
        if (ExerciseOf(inRecord) is { } exercise && PlaceIn(inReply, inRecord) != ShownIn(inRecord)
            && !((AppModel[])[inRecord, exercise]).Any(IsUnsettled)) LoadAgain(inRecord);
        if (inRecord is ExerciseModel whole) FollowMoved(whole, inReply);
    }

    /// <summary>What the exercise holds no more may be in another one. While its order was still to be saved, nobody could say so.</summary>
    void FollowMoved(ExerciseModel inExercise, string inReply)
    {
        var now = Json.Read<ExerciseModel>(inReply).Questions;
        foreach (var question in inExercise.Questions.FindAll(question => !now.Exists(stored => stored.id == question.id) && !IsUnsettled(question)))
            Ask(question, reply => IsElsewhere(question, reply), static () => { });
    }

    bool IsUnsettled(AppModel inRecord) => desk.IsSaving(inRecord) || desk.IsRefused(inRecord);

    internal static void SayNotShown() => Need<EditorPopupsSystem>().QuickError(EditorPopUpText.NotShown);
}
