using Norvel.App;
using Norvel.Data;
using Norvel.Editor;
using Norvel.Editor.Arrange;
using Norvel.Editor.Chapter;
using Norvel.Editor.Fields;
using Norvel.Editor.Pickers;
using Norvel.Editor.Situations;
using Norvel.Engine;
using Norvel.Play.Zoom;
using Norvel.Server;
using Norvel.Ui;

namespace Norvel.Tests;

/// <summary>Two authoring tools with one back-end, whose authors work in the same chapter.</summary>
public abstract class TwoAuthors
{
    private protected static readonly string[] river = ["Year 3", "Français", "Lecture", "Au bord de la rivière"];

    // These properties belong to the tool that stepped last.
    private protected static ChapterModel Chapter => Application.GetEditorModel()!.selectedChapter!;
    private protected static MenuSystem Menu => Application.GetSystem<MenuSystem>()!;
    private protected static SavingDesk Desk => Application.GetSystem<SavingDesk>()!;
    private protected static QuestionForm Form => Application.GetPanel<EditModePanel>()!.questionForm;

    private protected static void Switch(GameSession inGame) => inGame.Host.Step(0);

    /// <summary>Returns every value of the chapter that the back-end has stored, and the order of its questions.</summary>
    private protected static SortedDictionary<string, string> Stored(GameSession inGame)
    {
        ChapterModel? chapter = null;
        Switch(inGame);
        var address = $"{ApiList.LevelV2()}/3/subjects/{Chapter.subjectId}/chapters/{Chapter.id}";
        DataBaseManager.SendRequest(DataBaseManager.CreateGetRequest(address), reply => chapter = Json.Read<ChapterModel>(reply), null, true);
        inGame.WaitFor(() => chapter != null, "the chapter as it is stored");
        return ValuesOf(chapter!);
    }

    private protected static SortedDictionary<string, string> ValuesOf(ChapterModel inChapter)
    {
        var values = new SortedDictionary<string, string>(StringComparer.Ordinal) { [Name(inChapter, "exercises")] = Ids(inChapter.Exercises) };
        foreach (var exercise in inChapter.Exercises)
        {
            values[Name(exercise, "questions")] = Ids(exercise.Questions);
            foreach (var question in exercise.Questions)
            {
                Add(question, question.PlainForm());
                foreach (var field in question.Fields) Add(field, field.PlainForm());
                if (question.situation != null) Add(question.situation, question.situation.ToForm());
            }
        }
        return values;

        void Add(AppModel inRecord, Form inForm)
        {
            // The order is compared instead of the index, because gaps between the numbers don't matter.
            foreach (var (key, value) in inForm)
                if (key != "index" || inRecord is QuizFieldModel) values[Name(inRecord, key)] = value;
        }
    }

    private protected static string Name(AppModel inRecord, string inKey) => $"{inRecord.GetType().Name} {inRecord.GetId()} {inKey}";
    private protected static string Ids(IEnumerable<AppModel> inRecords) => string.Join(',', inRecords.Select(static record => record.GetId()));
    private protected static List<EditedText> Texts() => [.. Application.GetSystem<QuizFieldContainerSystem>()!.AllFields.Select(static field => field.Object.GetAll<EditedText>().First())];
    private protected static void GoTo(QuestionModel inQuestion) => Menu.OpenSelectedExercise(Chapter.Exercises.Find(exercise => exercise.Questions.Contains(inQuestion))!, inQuestion);
    private protected static List<AppPanel> Open() => [.. Application.Panels.Where(static panel => panel is CardScreen { IsOpen: true } or MenuElementEditor { IsOpen: true } or ImageZoomPanel { IsOpen: true })];
    private protected static string RecordOf(string inKey) => inKey[..inKey.LastIndexOf(' ')];
}
