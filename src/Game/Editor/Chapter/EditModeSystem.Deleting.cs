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
    /// <param name="inQuestion">What its author has said yes to.</param>
    internal void Delete(AppModel inRecord, AppModel inWhole, string inQuestion, Action inDeleted) => Delete(inRecord, inWhole, inQuestion, inDeleted, SeenIn(inWhole));

    /// <summary>Situations that were sent may have arrived.</summary>
    static SeenContent SeenIn(AppModel inWhole) =>
        SeenContent.Of([inWhole, .. (inWhole is ExerciseModel exercise ? exercise.Questions : [(QuestionModel)inWhole]).SelectMany(Need<EditorSituationSystem>().SentFor)]);

    void Delete(AppModel inRecord, AppModel inWhole, string inQuestion, Action inDeleted, SeenContent inSeen) => Records.Delete(inRecord, inDeleted, error =>
    {
        if (this.IsAlive() && DataBaseManager.IsTaken(error)) AskAgain(inWhole, inSeen, inQuestion, () => Delete(inRecord, inWhole, inQuestion, inDeleted, inSeen));
    }, inSeen);

    /// <summary>A colleague has written there meanwhile. The author sees what there is now, and decides anew.</summary>
    void AskAgain(AppModel inWhole, SeenContent inSeen, string inQuestion, Action inYes) => Ask(inWhole, reply =>
    {
        List<string> words = [];
        foreach (var now in inWhole is ExerciseModel ? Json.Read<ExerciseModel>(reply).Questions : [Json.Read<QuestionModel>(reply)])
        {
            if (!inSeen.Learn(now, words) && inWhole is ExerciseModel) continue;
            if (Exercises.SelectMany(static exercise => exercise.Questions).FirstOrDefault(question => question.id == now.id) is { } known) LoadAgain(known, inIsTold: true, inIsWhole: true);
            else if (inWhole is ExerciseModel exercise) Need<MenuSystem>().TakeNew(exercise, now);
        }
        var news = words.Count == 0 ? "" : ": " + KeptWork.Some(words.Select(static text => Quotation.Of(text)));
        Need<EditorPopupsSystem>().YesOrNoWarning($"{NameOf(inWhole)}{EditorPopUpText.Unseen}{news}.\n{inQuestion}", inYes, null);
    }, () => LoadAgain(inWhole));

    string NameOf(AppModel inWhole) => inWhole is ExerciseModel exercise ? GroupQuestionButton.NameOf(exercise) + ": " : Named((QuestionModel)inWhole);
}
