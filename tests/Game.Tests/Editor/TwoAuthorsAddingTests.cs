using Norvel.App;
using Norvel.Data;
using Norvel.Editor;
using Norvel.Editor.Chapter;
using Norvel.Editor.Fields;
using Norvel.Editor.Pickers;
using Norvel.Editor.Situations;
using Norvel.Editor.Trial;
using Norvel.Engine;
using Norvel.PopUps;
using Norvel.Server;
using Norvel.Ui;

namespace Norvel.Tests;

/// <summary>Both authors add answers, or choose another template for a question.</summary>
public class TwoAuthorsAddingTests : TwoAuthors
{
    /// <summary>Each part of a calculation has a fixed place.</summary>
    [Fact]
    public void PartsThatBothAuthorsAddExistOnce()
    {
        using var first = WritingTests.Open(river);
        var question = QuestionFieldTests.New(first, 119);
        QuestionFieldTests.Bind(first, question);
        // Both authors open the calculation without its parts.
        Application.GetSystem<QuizFieldContainerSystem>()!.ClearAllFields();
        question.Fields.RemoveAll(static field => field.isChild);
        var copy = Json.Read<QuestionModel>(Json.Write(question));
        using var second = StaffSignInTests.AtTree(first);
        WritingTests.GoIn(second, river, inIsInUse: true);
        foreach (var (author, own) in new[] { (second, copy), (first, question) })
        {
            Switch(author);
            QuestionFieldTests.Bind(author, own);
            // The other required parts are added automatically, but not the unit.
            foreach (var count in (int[])[4, 5])
            {
                author.Tap("Add inside");
                author.WaitFor(() => own.Fields.Count(static field => field is { isChild: true, id: > 0 }) == count, "the next parts");
                author.Pass(0.5f);
            }
        }
        Assert.Equal(Ids(copy.Fields), Ids(question.Fields));
    }

    /// <summary>The question can't have more answers. The author sees what the colleague has added, and keeps the typed words.</summary>
    [Theory]
    [InlineData("Add a field", 1)]
    [InlineData("Add inside", 60)]
    public void WhereAColleagueHasTakenTheLastPlaceNothingIsAdded(string inButton, int inKind)
    {
        using var game = inKind == 1 ? WritingTests.Open(river) : WritingTests.Open("Year 5", "English", "Picture games", "The picture box");
        var question = QuestionFieldTests.OfKind(inKind);
        GoTo(question);
        game.Step();
        var (parent, kind) = (question.Fields.Find(static field => field.isParent), Application.GetPanel<EditModePanel>()!.CurrentTemplate!);
        var most = parent == null ? kind.fieldsBoundaries.y : kind.childrenFieldsBoundaries.y;
        List<QuizFieldModel> Alike() => Menu.QuestionHolder!.Model.Fields.FindAll(field => field.isChild == (parent != null) && (parent == null || field.parentId == parent.id));
        for (var i = Alike().Count; i < most; i++)
            game.Server.ElsewhereAsStaff(HttpMethod.Post, "/v2/fields", ("questionId", $"{question.id}"), ("index", "20"), ("type", Alike()[^1].type), ("textA", $"La loutre {i}"),
                ("isChild", $"{parent != null}"), ("parentId", $"{parent?.id ?? -1}"));
        Form.successMessage.Field.Value = "Bravo, Lina !";
        game.Tap(inButton);
        game.WaitFor(() => game.Sees(EditorPopUpText.Full), "the word about it");
        game.Pass(0.5f);
        game.Picture("two-authors-full-" + inKind);
        game.Tap("Ok");
        WritingTests.WaitUntilSaved(game);
        Assert.Equal((most, $"La loutre {most - 1}"), (Alike().Count, Alike()[^1].textA));
        Assert.Equal("Bravo, Lina !", Stored(game)[Name(question, "successMessage")]);
        Assert.Equal(most, Stored(game).Count(value => value.Key.EndsWith(parent == null ? " questionId" : " parentId", StringComparison.Ordinal) && value.Key.StartsWith(nameof(QuizFieldModel), StringComparison.Ordinal) && value.Value == $"{parent?.id ?? question.id}"));
    }

    /// <summary>
    /// The author's tool still shows the former template, or creates the first answers at the same time as the colleague's. Pupils must not get
    /// these answers twice.
    /// </summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void FieldsThatBothToolsCreateExistOnce(bool inIsWritten)
    {
        using var first = WritingTests.Open(river);
        using var second = StaffSignInTests.AtTree(first);
        WritingTests.GoIn(second, river, inIsInUse: true);
        GameSession[] authors = [second, first];
        foreach (var author in authors)
        {
            Switch(author);
            author.Tap("Template");
            WritingTests.Choose(author, "Selecting", "Vrai ou faux");
            author.Tap("Yes");
            if (!inIsWritten) continue;
            // The colleague has written in the question, so the author is asked again.
            if (author == first) author.Tap("Yes");
            author.WaitFor(static () => Menu.QuestionHolder!.Model.templateId == 102 && Texts().Count == 3, "the answers");
            if (author == second) Texts()[0].Field.Value = "Le héron nage.";
            WritingTests.WaitUntilSaved(author);
        }
        for (var i = 0; i < 100; i++)
            foreach (var author in authors) author.Step();
        var made = authors.Select(author =>
        {
            Switch(author);
            author.WaitFor(static () => Texts().Count == 3, "the answers");
            WritingTests.WaitUntilSaved(author);
            var question = Menu.QuestionHolder!.Model;
            Assert.Equal(inIsWritten ? "Le héron nage." : "", Texts()[0].Field.Value);
            return Ids(question.Fields);
        }).ToList();
        Assert.Equal(made[0], made[1]);
        var id = $"{Menu.QuestionHolder!.Model.id}";
        Assert.Equal(3, Stored(first).Count(value => value.Key.StartsWith(nameof(QuizFieldModel), StringComparison.Ordinal) && value.Key.EndsWith(" questionId", StringComparison.Ordinal) && value.Value == id));
    }

    /// <summary>A colleague's tool has created only the first of the question's three fields when the author loads the question.</summary>
    [Theory]
    [InlineData("choose the same template")]
    [InlineData("open the chapter")]
    public void FirstFieldsThatAColleagueHasBegunAreCompleted(string inAct)
    {
        using var game = WritingTests.Open(river);
        var id = Menu.QuestionHolder!.Model.id;
        game.Server.ElsewhereAsStaff(HttpMethod.Put, $"/v2/questions/{id}", ("templateId", "102"));
        game.Server.ElsewhereAsStaff(HttpMethod.Post, "/v2/fields", ("questionId", $"{id}"), ("index", "0"), ("type", "textImage"));
        if (inAct == "open the chapter")
        {
            game.Tap("Leave chapter");
            game.WaitForScene("MainEditor");
            game.WaitFor(static () => Application.GetEditorModel()!.selectedChapter != null, "the place of the last time");
            WritingTests.GoIn(game);
        }
        else
        {
            game.Tap("Template");
            WritingTests.Choose(game, "Selecting", "Vrai ou faux");
            game.Tap("Yes");
        }
        game.WaitFor(static () => Menu.QuestionHolder!.Model.templateId == 102 && Texts().Count == 3, "the answers");
        WritingTests.WaitUntilSaved(game);
        Assert.Equal([0, 1, 2], Menu.QuestionHolder!.Model.Fields.Select(static field => field.index));
    }

    /// <summary>The layout of another template, and fields for which this template has no place, would damage the question.</summary>
    [Theory]
    [InlineData("a layout")]
    [InlineData("a new answer")]
    [InlineData("an answer")]
    public void ChangesForAFormerTemplateAreDropped(string inChange)
    {
        using var first = WritingTests.Open(river);
        using var second = StaffSignInTests.AtTree(first);
        WritingTests.GoIn(second, river, inIsInUse: true);
        second.Tap("Template");
        WritingTests.Choose(second, "Other", "Résumé");
        second.Tap("Yes");
        second.WaitFor(() => Menu.QuestionHolder!.Model.Fields is [{ templateId: 129 }, ..], "the colleague's template");

        Switch(first);
        var question = Menu.QuestionHolder!.Model;
        if (inChange == "a layout")
        {
            first.Tap("Try it");
            first.WaitFor(static () => Application.GetSystem<DesignModeSystem>()!.Stage is { IsShown: true }, "the trial");
            first.Pass(0.5f);
            first.Tap(Application.GetPanel<DesignModePanel>()!.settings.settingsButton);
            var slider = first.Host.Scenes.Active.GetAll<Slider>().First(static slider => slider.Object.ActiveInTree);
            first.Drag(slider.Handle!.Object.Get<Box>()!, slider.Object.Parent!.Find("Number")!.Get<Text>()!);
            first.Tap(Application.GetPanel<DesignModePanel>()!.settings.saveButton);
        }
        else if (inChange == "a new answer") first.Tap("Add a field");
        else Application.GetSystem<QuizFieldContainerSystem>()!.AllFields[0].Object.GetAll<EditedText>().First().Field.Value = "Son cheval";
        first.WaitFor(() => first.Sees(EditorPopUpText.Changed), "the word about it");
        first.Pass(0.5f);
        first.Picture("two-authors-template");
        first.Tap(inChange == "an answer" ? "Yes" : "Ok");
        first.WaitFor(() => Menu.QuestionHolder!.Model.templateId == 129 && first.Find("Add a field") != null, "the question as it is now");
        question = Menu.QuestionHolder!.Model;
        WritingTests.WaitUntilSaved(first);
        Assert.Equal(("", 129), (question.additionalData, question.Fields[0].templateId));
        first.WaitFor(() => first.Host.ReadClipboard() == (inChange == "an answer" ? "Son cheval" : ""), "the words");
    }
}
