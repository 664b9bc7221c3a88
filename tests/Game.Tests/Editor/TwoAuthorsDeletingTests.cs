using Norvel.App;
using Norvel.Data;
using Norvel.Editor;
using Norvel.Editor.Arrange;
using Norvel.Editor.Chapter;
using Norvel.Editor.Fields;
using Norvel.Editor.Pickers;
using Norvel.Editor.Situations;
using Norvel.Engine;
using Norvel.PopUps;
using Norvel.Server;

namespace Norvel.Tests;

/// <summary>No author deletes a colleague's work without having seen it.</summary>
public class TwoAuthorsDeletingTests : TwoAuthors
{
    /// <summary>
    /// The author's list still shows a question or exercise that a colleague has moved. The entry looks outdated, but deleting it would delete the
    /// moved record. A question may have moved with its exercise.
    /// </summary>
    [Theory]
    [InlineData("a question", "questions", "exerciseId", 32102)]
    [InlineData("a question", "questions", "exerciseId", 32201)]
    [InlineData("a question", "exercises", "chapterId", 322)]
    [InlineData("an exercise", "exercises", "chapterId", 322)]
    public void DeletingARecordThatAColleagueHasMovedNeedsASecondConfirmation(string inWhat, string inMoved, string inKey, int inPlace)
    {
        using var game = WritingTests.Open(river);
        var question = Menu.QuestionHolder!.Model;
        game.Server.ElsewhereAsStaff(HttpMethod.Put, $"/v2/{inMoved}/{(inMoved == "questions" ? question.id : question.exerciseId)}", (inKey, $"{inPlace}"));
        AskToDelete(game, inWhat);
        game.Tap("Yes");
        game.WaitFor(() => game.Sees(EditorPopUpText.Elsewhere), "the second question");
        game.Pass(0.5f);
        game.Picture("two-authors-elsewhere-" + inWhat);
        game.Tap("No");
        game.Pass(1);
        string? stored = null;
        DataBaseManager.SendRequest(Records.SaveRequest(question, static () => []), reply => stored = reply, null, true);
        game.WaitFor(() => stored != null, "what there is of it");
    }

    /// <summary>Changes that were still being saved are stored in the new place, too.</summary>
    [Theory]
    [InlineData("questions", "exerciseId", 32201)]
    [InlineData("exercises", "chapterId", 322)]
    public void ChangesToAMovedRecordAreSavedInItsNewPlace(string inWhat, string inKey, int inPlace)
    {
        using var game = WritingTests.Open(river);
        var (exercise, question) = (Menu.SelectedGroupQuestion!.Model, Menu.QuestionHolder!.Model);
        game.Server.Fault($"/v2/fields/{question.Fields[0].id}", "pass", inTimes: -1, inDelayMs: 60000, inMethod: "PUT");
        Texts()[0].Field.Value = "Son coq";
        game.Pass(1);
        game.Server.ElsewhereAsStaff(HttpMethod.Put, $"/v2/{inWhat}/{(inWhat == "questions" ? question : (AppModel)exercise).GetId()}", (inKey, $"{inPlace}"));
        Form.successMessage.Field.Value = "Bravo, Lina !";
        game.Pass(3);
        game.Server.EndFaults();
        WritingTests.WaitUntilSaved(game);
        string? stored = null;
        DataBaseManager.SendRequest(Records.SaveRequest(question, static () => []), reply => stored = reply, null, true);
        game.WaitFor(() => stored != null, "what there is of it");
        Assert.Equal("Son coq", Json.Read<QuestionModel>(stored!).Fields[0].textA);
    }

    /// <summary>The author first sees what the colleague has written, and is then asked again.</summary>
    [Theory]
    [InlineData("another template", true)]
    [InlineData("an answer", true)]
    [InlineData("a question", false)]
    [InlineData("an exercise", false)]
    [InlineData("an exercise", true)]
    public void WordsOfAColleagueAreShownBeforeTheyAreDeleted(string inWhat, bool inIsDeleted)
    {
        using var game = WritingTests.Open(river);
        var (exercise, question) = (Menu.SelectedGroupQuestion!.Model, Menu.QuestionHolder!.Model);
        var field = question.Fields[2];
        // The author's own words may have arrived as well, though the response gets lost.
        game.Server.Fault($"/v2/fields/{question.Fields[1].id}", "lose", inTimes: -1, inMethod: "PUT");
        Application.GetSystem<QuizFieldContainerSystem>()!.AllFields[1].Object.GetAll<EditedText>().First().Field.Value = "Le héron";
        game.WaitFor(static () => Desk.Refused > 0, "the lost answer");
        game.Server.ElsewhereAsStaff(HttpMethod.Put, $"/v2/fields/{field.id}", ("textA", "La loutre"));
        game.Server.ElsewhereAsStaff(HttpMethod.Post, $"/v2/questions/{exercise.Questions[1].id}/exercises/{exercise.id}/clone");
        AskToDelete(game, inWhat);
        game.Tap("Yes");
        game.WaitFor(() => game.Sees(EditorPopUpText.Unseen), "the second question");
        game.Pass(0.6f);
        game.Picture("two-authors-unseen-" + inWhat);
        Assert.True(game.Sees("“La loutre”"));
        Assert.False(game.Sees("Le héron”"));
        game.Server.EndFaults();
        game.Tap(inIsDeleted ? "Yes" : "No");
        game.Pass(1);
        WritingTests.WaitUntilSaved(game);
        Assert.Equal(!inIsDeleted, Stored(game).ContainsKey(Name(field, "textA")));
        Assert.Null(game.Find("Yes") ?? game.Find("Ok"));
    }

    /// <summary>
    /// A colleague's words that appear on the dimmed screen, behind the open confirmation, count as unseen. The author's own words, even if saved
    /// late, don't.
    /// </summary>
    [Theory]
    [InlineData("another template")]
    [InlineData("a question")]
    [InlineData("an exercise")]
    [InlineData("a situation")]
    public void WordsThatArriveBehindTheConfirmationCountAsUnseen(string inWhat)
    {
        using var game = WritingTests.Open(river);
        var question = Menu.QuestionHolder!.Model;
        var field = question.Fields[2];
        game.Server.ElsewhereAsStaff(HttpMethod.Put, $"/v2/questions/{question.id}", ("successMessage", "Bien !"));
        game.Server.ElsewhereAsStaff(HttpMethod.Put, $"/v2/fields/{field.id}", ("textA", "La loutre"));
        game.Server.ElsewhereAsStaff(HttpMethod.Post, $"/v2/situations/{question.situation!.id}/update", ("title", "À la ferme"));
        game.Server.Fault("/v2/questions/*", "pass", inDelayMs: 60000, inMethod: "PUT");
        game.Tap(Form.successMessage.Field);
        game.Type("Bravo");
        Application.GetSystem<QuizFieldContainerSystem>()!.AllFields[1].Object.GetAll<EditedText>().First().Field.Value = "Le héron";
        AskToDelete(game, inWhat);
        game.Pass(0.6f);
        game.Server.EndFaults();
        game.Tap("Yes");
        game.WaitFor(() => game.Sees(EditorPopUpText.Unseen), "the second question");
        game.Pass(0.6f);
        game.Picture("two-authors-behind-" + inWhat);
        Assert.Equal(inWhat != "a situation", game.Sees("“La loutre”"));
        Assert.False(game.Sees("Le héron”"));
        game.Tap("No");
        Assert.True(Stored(game).ContainsKey(Name(field, "textA")));
    }

    /// <summary>Only the author has written in the new field or the copy.</summary>
    [Theory]
    [InlineData("a new field")]
    [InlineData("a copy")]
    public void RecordsThatTheAuthorCreatedNeedNoSecondConfirmation(string inWhat)
    {
        using var game = inWhat == "a copy" ? WritingTests.Open(river) : WritingTests.Open("Year 5", "English", "Picture games", "The picture box");
        var question = inWhat == "a copy" ? Menu.QuestionHolder!.Model : QuestionFieldTests.OfKind(124);
        GoTo(question);
        game.Pass(0.5f);
        var exercise = Menu.SelectedGroupQuestion!.Model;
        if (inWhat == "a copy")
        {
            var isDone = false;
            Application.GetSystem<ArrangeSystem>()!.CopyQuestion(question, exercise.id, _ => isDone = true);
            game.WaitFor(() => isDone, "the copy");
        }
        else
        {
            game.Server.Stop();
            game.Tap("Add a field");
            game.Pass(1);
        }
        AskToDelete(game, inWhat == "a copy" ? "an exercise" : "a question");
        game.Tap("Yes");
        game.Pass(1);
        if (inWhat != "a copy") game.Server.Start();
        game.WaitFor(() => game.Find("Yes") != null || !Chapter.Exercises.Contains(exercise) || !exercise.Questions.Contains(question), "its end", 60);
        Assert.Null(game.Find("Yes"));
    }

    /// <summary>The author moves a question and deletes it before the back-end has responded to the move.</summary>
    [Theory]
    [InlineData("lost", false)]
    [InlineData("offline", false)]
    [InlineData("offline", true)]
    public void AMoveByTheAuthorNeedsNoSecondConfirmation(string inLine, bool inIsUnsaved)
    {
        using var game = WritingTests.Open(river);
        var question = Menu.QuestionHolder!.Model;
        game.Tap("Arrange");
        game.Pass(0.6f);
        ArrangeTests.Choose(game, [.. river, "3"]);
        if (inLine == "offline") game.Server.Stop();
        else
        {
            game.Server.Fault("/v2/questions/*", "lose", inMethod: "PUT");
            game.Server.Fault("/v2/questions/*", "pass", inDelayMs: 60000, inMethod: "PUT");
        }
        if (inIsUnsaved) game.Tap("Hard");
        game.Tap("Move there");
        game.Tap("Yes");
        game.Pass(1);
        game.Tap("Delete question");
        game.Tap("Yes");
        game.Pass(1);
        if (inLine == "offline") game.Server.Start();
        else game.Server.EndFaults();
        if (!inIsUnsaved)
        {
            game.WaitFor(() => game.Sees("Question moved successfully !"), "the move", 60);
            game.Pass(0.6f);
            game.Tap("Ok");
        }
        game.WaitFor(() => game.Find("Yes") != null || !Chapter.Exercises.Exists(exercise => exercise.Questions.Contains(question)), "its end", 60);
        game.Pass(2);
        Assert.Null(game.Find("Yes") ?? game.Find("Ok"));
        Assert.DoesNotContain(Name(question, "id"), Stored(game).Keys);
    }

    /// <summary>The tool repairs older content after loading it. These repairs must not count as a colleague's changes.</summary>
    [Fact]
    public void UnchangedContentNeedsNoSecondConfirmation()
    {
        using var game = WritingTests.Open(river);
        var (models, all) = (Application.GetEditorModel()!, 0);
        foreach (var known in Json.Read<CourseChapters>(File.ReadAllText(Path.Combine(AppContext.BaseDirectory, "course", "course.json"))).chapters)
        {
            string? stored = null;
            DataBaseManager.SendRequest(DataBaseManager.CreateGetRequest($"{ApiList.LevelV2()}/{known.levelId}/subjects/{known.subjectId}/chapters/{known.id}"), reply => stored = reply, null, true);
            game.WaitFor(() => stored != null, "the chapter");
            var chapter = Json.Read<ChapterModel>(stored!);
            new ConvertOldDataToNew().Fix(chapter, models.remoteConfig, static (_, _) => { });
            foreach (var (exercise, now) in chapter.Exercises.Zip(Json.Read<ChapterModel>(stored!).Exercises))
            {
                all += now.Questions.Count;
                Assert.Empty(new KnownTexts(exercise).Learn(now));
            }
        }
        Assert.True(all > 700);
    }

    sealed class CourseChapters
    {
        public List<ChapterModel> chapters = [];
    }

    /// <summary>The confirmation mentions a colleague who has the chapter open: the back-end may lack the colleague's newest words.</summary>
    [Theory]
    [InlineData("a question")]
    [InlineData("an exercise")]
    public void TheQuestionBeforeDeletingNamesAColleagueInTheChapter(string inWhat)
    {
        using var game = WritingTests.Open(river);
        var (exercise, question) = (Menu.SelectedGroupQuestion!.Model, Menu.QuestionHolder!.Model);
        game.Server.OpenElsewhere(Chapter.id);
        AskToDelete(game, inWhat);
        game.WaitFor(() => game.Sees("A colleague is working on this chapter."), "the word about it");
        game.Pass(0.5f);
        game.Picture("two-authors-colleague-" + inWhat);
        Assert.True(game.Sees(inWhat == "a question" ? "Delete question 1?" : "Delete this exercise"));
        game.Tap("Yes");
        game.WaitFor(() => !Chapter.Exercises.Contains(exercise) || !exercise.Questions.Contains(question), "its end");
    }

    static void AskToDelete(GameSession inGame, string inWhat)
    {
        switch (inWhat)
        {
            case "another template":
                inGame.Tap("Template");
                WritingTests.Choose(inGame, "Other", "Résumé");
                break;
            case "an answer": Application.GetSystem<QuizFieldContainerSystem>()!.AllFields[2].AskToRemoveField(); break;
            case "a question": inGame.Tap("Delete question"); break;
            case "an exercise": Menu.RemoveExercise(); break;
            default:
                inGame.Tap("Situation");
                inGame.Pass(0.8f);
                inGame.Tap(Application.GetPanel<SituationView>()!.deleteSituationBtn);
                break;
        }
    }

    /// <summary>
    /// The deletion was delayed, and the colleague has written in the question since. By now the author has opened another question.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ALateDeletionDoesNotDeleteNewWords(bool inIsTemplate)
    {
        using var game = WritingTests.Open(river);
        var question = Menu.QuestionHolder!.Model;
        game.Server.Fault("/v2/questions/*", "pass", inDelayMs: 60000, inMethod: "PUT");
        if (inIsTemplate)
        {
            game.Tap("Template");
            WritingTests.Choose(game, "Other", "Résumé");
        }
        else game.Tap("Delete question");
        game.Tap("Yes");
        game.WaitFor(() => game.Server.HasFaulted, "the request");
        game.Pass(0.6f);
        // This text stays when the template changes, so the second confirmation must not quote it.
        if (inIsTemplate) Form.successMessage.Field.Value = "Bravo !";
        GoTo(Chapter.Exercises[0].Questions[1]);
        game.Server.ElsewhereAsStaff(HttpMethod.Post, "/v2/fields", ("questionId", $"{question.id}"), ("templateId", $"{question.templateId}"), ("index", "3"), ("type", question.Fields[2].type), ("textA", "L’âne"));
        game.Server.EndFaults();
        game.WaitFor(() => game.Sees(EditorPopUpText.Unseen), "the second question");
        game.Pass(0.6f);
        game.Picture("two-authors-late-" + inIsTemplate);
        Assert.True(game.Sees("“L’âne”") && !game.Sees("“Bravo !”"));
        game.Tap("No");
        game.Pass(0.6f);
        Assert.False(Desk.IsGoing(question));
    }
}
