using Norvel.App;
using Norvel.Data;
using Norvel.Editor;
using Norvel.Editor.Fields;
using Norvel.Engine;
using Norvel.Exercises;
using Norvel.Server;

namespace Norvel.Tests;

public class QuestionFieldTests
{
    static ChapterModel Chapter => Application.GetEditorModel()!.selectedChapter!;
    static IEnumerable<QuestionModel> Questions => Chapter.Exercises.SelectMany(static exercise => exercise.Questions);
    static QuizFieldContainerSystem Fields => Application.GetSystem<QuizFieldContainerSystem>()!;
    static SavingDesk Desk => Application.GetSystem<SavingDesk>()!;

    static IEnumerable<T> Shown<T>() where T : Component => Application.GetPanel<FieldsContainer>()!.Object.GetAll<T>();

    static void Bind(GameSession inGame, QuestionModel inQuestion)
    {
        Fields.BindData(inQuestion, Application.GetSystem<TemplatesSystem>()!.GetTemplateMap(inQuestion.templateId).model);
        inGame.WaitFor(() => inGame.Find("Add a field") != null, "the fields");
    }

    static void Write(GameSession inGame, EditedText inText, string inWords)
    {
        inText.Object.GetUpwards<ScrollView>()!.Reveal(inText.Rect);
        inGame.Tap(inText.Field);
        inGame.Type(inWords);
    }

    [Theory]
    [InlineData("Year 3", "Français", "Lecture", "Au bord de la rivière")]
    [InlineData("Year 5", "English", "Picture games", "The picture box")]
    [InlineData("Year 5", "English", "Word games", "The word workshop")]
    [InlineData("Year 5", "Maths", "Calculation", "The number lab")]
    [InlineData("Year 3", "اللغة العربية", "التعبير", "صندوق الألعاب")]
    public void Looks(params string[] inPlace)
    {
        using var game = WritingTests.Open(inPlace);
        foreach (var question in Questions.DistinctBy(static question => question.templateId))
        {
            Bind(game, question);
            game.Pass(0.1f);
            game.Picture($"fields-{question.templateId}");
        }
    }

    /// <summary>What an author sees of a field, and what ties it to others.</summary>
    static string Describe(QuizFieldModel inField) =>
        $"{inField.id} {inField.index} {inField.type} {inField.parentId} {inField.isParent} \"{inField.textA}\" \"{inField.textB}\" {inField.toggleA} {inField.audioData}";

    /// <summary>Every kind of question gets its fields, is filled by hand, and is the same after the program was closed.</summary>
    [Fact]
    public void QuestionsOfEveryKindAreWrittenAndFoundAgain()
    {
        using var game = WritingTests.Open("Year 3", "Français", "Lecture", "Au bord de la rivière");
        var exercise = Chapter.Exercises[0];
        var written = new Dictionary<int, string[]>();
        foreach (var map in Application.GetSystem<TemplatesSystem>()!.Templates.Where(static map => map.model.templateStatus != TemplateStatus.CannotUse))
        {
            var question = new QuestionModel(Chapter.id, exercise.id, exercise.Questions.Count + 1, map.model.id, (int)ContentLanguage.French);
            Records.Create(question, reply => question.id = Json.Read<QuestionModel>(reply).id);
            game.WaitFor(() => question.id > 0, "the question");
            Bind(game, question);
            Assert.Equal(map.model.fieldsBoundaries.x, question.Fields.Count);
            if (game.Find("Add inside") != null)
            {
                game.Tap("Add inside");
                game.WaitFor(() => question.Fields.Exists(static field => field.isChild), "a field inside");
            }
            game.Picture($"fields-new-{map.model.id}");
            foreach (var text in Shown<EditedText>().ToArray()) Write(game, text, "Mot " + map.model.id);
            foreach (var toggle in Shown<Toggle>().ToArray())
            {
                toggle.Object.GetUpwards<ScrollView>()!.Reveal(toggle.Rect);
                game.Tap(toggle);
            }
            Fields.ClearAllFields();
            written[question.id] = [.. question.Fields.Select(Describe)];
        }
        game.WaitFor(static () => Desk.Unsaved == 0, "all saves");

        game.Restart();
        game.WaitFor(() => game.Scene == "MainEditor" && game.Find("Edit chapter") != null && Application.GetEditorModel()!.selectedChapter != null, "the tree");
        game.Tap("Edit chapter");
        game.WaitForScene("InEditor");
        foreach (var question in Questions.Where(question => written.ContainsKey(question.id)))
        {
            Bind(game, question);
            Assert.Equal(written[question.id], question.Fields.Select(Describe));
            written.Remove(question.id);
        }
        Assert.Empty(written);
    }
}
