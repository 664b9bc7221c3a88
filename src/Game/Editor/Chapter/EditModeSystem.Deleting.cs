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
        var seen = SeenIn(inWhole);
        Need<EditorPopupsSystem>().YesOrNoWarning(inQuestion, () => Delete(inRecord, inWhole, inQuestion, inDeleted, seen), null, inForm: inForm);
    }

    /// <summary>What the author knows of it at this moment. Whoever asks takes it along from before: what comes while the question stands lies behind it.</summary>
    internal static SeenContent SeenIn(AppModel inWhole)
    {
        var exercise = inWhole as ExerciseModel;
        // Situations that were sent may have arrived.
        var seen = SeenContent.Of([inWhole, .. (exercise?.Questions ?? [(QuestionModel)inWhole]).SelectMany(Need<EditorSituationSystem>().SentFor)]);
        foreach (var piece in Need<EditModeSystem>().news)
            if (piece.Unseen != null) seen.Without(piece.Unseen);
        return seen;
    }

    /// <summary>The author may have moved it before, and that is still on its way: it is deleted where it stands then.</summary>
    void Delete(AppModel inRecord, AppModel inWhole, string inQuestion, Action inDeleted, SeenContent inSeen)
    {
        var place = PlaceOf(inWhole);
        desk.Plan(inRecord);
        desk.LetGo(inRecord);
        fields.WhenMade(inRecord == inWhole ? QuestionsOf(inWhole) : [], done =>
        {
            if (this.IsAlive()) Records.Delete(inRecord, inDeleted, error =>
            {
                if (this.IsAlive() && DataBaseManager.IsTaken(error)) AskAgain(inWhole, GoesWith(inRecord), inSeen, inQuestion, () => Delete(inRecord, inWhole, inQuestion, inDeleted, inSeen));
            }, inSeen, inRecord == inWhole ? PlaceOf(inWhole) ?? place : null);
            desk.EndPlan(inRecord);
            done();
        });
    }

    /// <summary>Where the list shows it; nothing when it no longer does. An exercise stands in itself.</summary>
    static ExerciseModel? ExerciseOf(AppModel inWhole) => Exercises.Find(exercise => exercise == inWhole || inWhole is QuestionModel question && exercise.Questions.Contains(question));
    static (int chapter, int exercise)? PlaceOf(AppModel inWhole) => ExerciseOf(inWhole) is { } shown ? (Need<MenuSystem>().SelectedChapter.id, shown.id) : null;

    /// <summary>A field takes along what is inside it.</summary>
    static Predicate<AppModel>? GoesWith(AppModel inRecord) =>
        inRecord is QuizFieldModel gone ? record => record is QuizFieldModel field && (field.id == gone.id || field.parentId == gone.id) : null;

    /// <summary>A colleague has written there meanwhile. The author sees what there is now, and decides anew.</summary>
    /// <param name="inGoes">What goes of it; nothing when it goes as a whole.</param>
    void AskAgain(AppModel inWhole, Predicate<AppModel>? inGoes, SeenContent inSeen, string inQuestion, Action inYes) => Ask(inWhole, reply =>
    {
        if (IsElsewhere(inWhole, reply)) return;
        var name = NameOf(inWhole);
        List<string> words = [], moved = [];
        var exercise = inWhole as ExerciseModel;
        foreach (var now in exercise != null ? Json.Read<ExerciseModel>(reply).Questions : [Json.Read<QuestionModel>(reply)])
        {
            var known = Exercises.SelectMany(static place => place.Questions).FirstOrDefault(question => question.id == now.id);
            var isMoved = exercise != null && known != null && !exercise.Questions.Contains(known);
            if (isMoved)
            {
                moved.Add(NameOf(known!));
                inSeen.Add(SeenIn(known!));
                Need<MenuSystem>().Follow(known!, exercise!);
            }
            if (!inSeen.Learn(now, words, inGoes) && !isMoved && exercise != null) continue;
            if (known != null) LoadAgain(known, inIsTold: true, inIsWhole: true);
            else if (exercise != null) Need<MenuSystem>().TakeNew(exercise, now);
        }
        var news = (moved.Count > 0 ? EditorPopUpText.About(EditorPopUpText.MovedHere, KeptWork.Some(moved)) + " " : "")
            + (words.Count > 0 || moved.Count == 0 ? EditorPopUpText.About(EditorPopUpText.Unseen, KeptWork.Some(words.Select(Quotation.Of))) : "");
        Need<EditorPopupsSystem>().YesOrNoWarning($"{name}: {news.Trim()}\n{inQuestion}", inYes, null);
    }, () => LoadAgain(inWhole), inFailed: SayNotShown);

    /// <summary>Whoever wanted to move it hears that a colleague was first.</summary>
    internal void FollowElsewhere(AppModel inWhole) => Ask(inWhole, reply => IsElsewhere(inWhole, reply), () => LoadAgain(inWhole), inFailed: SayNotShown);

    /// <summary>A colleague has moved it: the list follows, and there is nothing to delete any more where the author meant it. Whoever loads a question or an exercise again asks this first.</summary>
    bool IsElsewhere(AppModel inWhole, string inReply)
    {
        // It may have gone from the list since it was asked for.
        if (PlaceOf(inWhole) is not { } place) return true;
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
        if (ExerciseOf(inRecord) is { } exercise && PlaceIn(inReply, inRecord) != PlaceOf(inRecord)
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
