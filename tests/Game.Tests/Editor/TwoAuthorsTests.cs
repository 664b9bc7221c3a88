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
using Norvel.Ui;

namespace Norvel.Tests;

/// <summary>Both authors make many changes.</summary>
public class TwoAuthorsTests : TwoAuthors
{
    static readonly string[] words = ["Le héron", "s’envole", "anticonstitutionnellement", "العُصفورُ", "يُغَرِّدُ", "The otter", "½ & 2 = 3 ?", "\"où\""];

    /// <summary>
    /// True when the author may change this value. Each author has one half of all values, so it is known what must be stored in the end.
    /// </summary>
    static bool IsMine(int inAuthor, AppModel inRecord, string inKey) => (inRecord.GetId() + inKey.Sum(static sign => sign)) % 2 == inAuthor;

    /// <summary>Changes a random value of a question through its form.</summary>
    static void Write(GameSession inGame, int inAuthor, Random inChance, SortedDictionary<string, string> inExpected)
    {
        T Any<T>(IReadOnlyList<T> inThings) => inThings[inChance.Next(inThings.Count)];
        // Questions that the colleague has deleted are left out.
        var question = Any([.. Chapter.Exercises.SelectMany(static exercise => exercise.Questions).Where(question => inExpected.ContainsKey(Name(question, "mainQuestion")))]);
        GoTo(question);
        var text = $"{Any(words)} {Any(words)} {inChance.Next(1000)}";
        List<(AppModel record, string key, Action change)> changes =
        [
            (question, "mainQuestion", () => Type(Form.mainQuestion)), (question, "subQuestion", () => Type(Form.subQuestion)), (question, "successMessage", () => Type(Form.successMessage)),
            (question, "isAutoPlay", () => Form.isAutoPlay.IsOn ^= true),
            (question, "successIconId", () => inGame.Host.Scenes.Active.GetAll<PictureButton>().First(static button => button.Name == "Success picture").SubmitIcon(Any(Application.GetEditorModel()!.chapterIconsHolder.Icons))),
        ];
        foreach (var field in Application.GetSystem<QuizFieldContainerSystem>()!.AllFields.Where(static field => field.model.QFType == QuizFieldsType.ToggleText))
            changes.Add((field.model, "textA", () => Type(field.Object.GetAll<EditedText>().First())));
        var (record, key, change) = Any(changes.FindAll(entry => IsMine(inAuthor, entry.record, entry.key) && inExpected.ContainsKey(Name(entry.record, entry.key))));
        change();
        inExpected[Name(record, key)] = record.ToForm()[key];

        void Type(EditedText inText)
        {
            inText.Field.Value = text;
            // Some texts are saved at once, others after a pause in the typing.
            if (inChance.Next(2) == 0) inText.End();
            else inGame.Pass(SavingDesk.Rest + 0.1f);
        }
    }

    /// <summary>The connection is slow, gets interrupted and loses responses.</summary>
    [Fact]
    public void TheLastChangesOfBothAuthorsAreStoredAndNothingElseChanges()
    {
        const int Seed = 6, Changes = 150;
        var chance = new Random(Seed);
        using var first = WritingTests.Open(river);
        using var second = StaffSignInTests.AtTree(first);
        WritingTests.GoIn(second, river, inIsInUse: true);
        GameSession[] authors = [first, second];
        var expected = Stored(first);
        var known = expected.Keys.Select(RecordOf).ToHashSet();
        Queue<Errand> errands = new(Errands(expected).OrderBy(_ => chance.Next()));
        for (var i = 0; i < Changes; i++)
        {
            var author = chance.Next(2);
            if (i % 10 == 9 && errands.TryDequeue(out var errand))
            {
                author = errand.Author;
                first.Server.EndFaults();
                // Unsaved words in a deleted question would open the offer to copy them.
                if (errand.Deletes) SaveAll();
                Switch(authors[author]);
                // The back-end carries the request out, but its response gets lost.
                first.Server.Fault("/v2/**", "lose", inMethod: errand.Method);
                var isDone = false;
                errand.Do(authors[author], () => isDone = true);
                authors[author].WaitFor(() => isDone, errand.Method + " " + errand.Name);
            }
            Switch(authors[author]);
            if (chance.Next(3) == 0) first.Server.Fault("/v2/**", ((string[])["pass", "cut", "lose", "status"])[chance.Next(4)], inStatus: 500, inDelayMs: chance.Next(100), inMethod: "PUT");
            Write(authors[author], author, chance, expected);
            foreach (var game in authors) game.Pass(chance.Next(10) / 60f);
        }
        first.Server.EndFaults();
        SaveAll();
        var stored = Stored(first);
        var created = stored.Keys.Select(RecordOf).Where(record => !known.Contains(record)).Distinct().ToList();
        Assert.Equal(2, created.Count(static record => record.StartsWith(nameof(QuestionModel), StringComparison.Ordinal)));
        foreach (var key in stored.Keys.ToList())
            if (created.Contains(RecordOf(key))) stored.Remove(key);
            else if (RecordOf(key).StartsWith(nameof(ExerciseModel), StringComparison.Ordinal))
                stored[key] = string.Join(',', stored[key].Split(',').Where(id => known.Contains($"{nameof(QuestionModel)} {id}")));
        Assert.Equal(expected, stored);

        void SaveAll()
        {
            foreach (var game in authors)
            {
                Switch(game);
                Application.GetSystem<QuizFieldContainerSystem>()!.EndEdit();
                game.WaitFor(() =>
                {
                    if (Desk.Refused > 0) Desk.TryAgain();
                    return Desk.Unsaved == 0;
                }, "all to be saved");
            }
        }
    }

    sealed record Errand(string Name, int Author, string Method, Action<GameSession, Action> Do, bool Deletes = false);

    /// <summary>
    /// Returns the changes that Write doesn't make, such as a deletion or a move. Each is made once, in random order, while both authors go on
    /// writing.
    /// </summary>
    static List<Errand> Errands(SortedDictionary<string, string> inExpected)
    {
        // Each tool has its own objects for these records, so they are found by their ids.
        var exercises = Chapter.Exercises.Select(static exercise => exercise.id).ToList();
        ExerciseModel Exercise(int inPlace) => Chapter.Exercises.Find(exercise => exercise.id == exercises[inPlace])!;
        QuestionModel Question(int inExercise, int inId) => Exercise(inExercise).Questions.Find(question => question.id == inId)!;
        var ids = Chapter.Exercises.Select(static exercise => exercise.Questions.Select(static question => question.id).ToList()).ToList();
        void Order(int inExercise, params int[] inIds) => inExpected[Name(Exercise(inExercise), "questions")] = string.Join(',', inIds);
        void Forget(QuestionModel inQuestion, params List<AppModel> inMore)
        {
            foreach (var record in inMore.Concat(inQuestion.Fields))
                foreach (var key in inExpected.Keys.Where(key => RecordOf(key) == $"{record.GetType().Name} {record.GetId()}").ToList()) inExpected.Remove(key);
        }
        void ChangeSituation(GameSession inGame, string inKey, Action inDone)
        {
            var question = Question(0, ids[0][0]);
            GoTo(question);
            // The next frame arranges the form.
            inGame.Step();
            inGame.Tap("Situation");
            var view = Application.GetPanel<SituationView>()!;
            inGame.WaitFor(() => view.IsOpen, "the dialog");
            (inKey == "title" ? view.situationTitle : view.inputField).Field.Value = inExpected[Name(question.situation!, inKey)] = "Le vent " + inKey;
            SituationWritingTests.SaveAlone(inGame);
            inGame.WaitFor(() => !view.IsOpen, "its end");
            inDone();
        }
        // If the colleague has written in the question, the author is asked a second time.
        static void SayYes(GameSession inGame, Func<bool> inIsDone)
        {
            inGame.Tap("Yes");
            inGame.WaitFor(() => inIsDone() || inGame.Sees(EditorPopUpText.Unseen), "its end, or the second question");
            if (!inIsDone()) inGame.Tap("Yes");
            inGame.WaitFor(inIsDone, "its end");
        }
        return
        [
            new("a question is deleted", 0, "DELETE", (game, done) =>
            {
                var question = Question(3, ids[3][0]);
                GoTo(question);
                Forget(question, question, question.situation!);
                Order(3, ids[3][1], ids[3][2]);
                Menu.QuestionHolder!.editBtn.Click();
                SayYes(game, () => Menu.QuestionHolder?.Model != question);
                done();
            }, Deletes: true),
            new("a question goes up", 1, "PUT", (_, done) =>
            {
                GoTo(Question(4, ids[4][2]));
                Order(4, ids[4][0], ids[4][2], ids[4][1]);
                Menu.QuestionHolder!.indexUpButton.Click();
                done();
            }),
            new("a question moves to another exercise", 0, "PUT", (_, done) =>
            {
                var question = Question(1, ids[1][1]);
                GoTo(question);
                var entry = Menu.SelectedGroupQuestion!;
                Order(1, ids[1][0], ids[1][2]);
                Order(0, [.. ids[0], question.id]);
                inExpected[Name(question, "exerciseId")] = $"{exercises[0]}";
                Application.GetSystem<ArrangeSystem>()!.MoveQuestion(question, exercises[0], error =>
                {
                    Assert.Null(error);
                    Menu.OnUpdateExercise(entry, question);
                    done();
                });
            }),
            new("a question is copied", 1, "POST", (_, done) => Application.GetSystem<ArrangeSystem>()!.CopyQuestion(Question(2, ids[2][0]), exercises[2], error =>
            {
                Assert.Null(error);
                done();
            })),
            new("a question is new", 0, "POST", (game, done) =>
            {
                GoTo(Question(2, ids[2][2]));
                Menu.SelectedGroupQuestion!.newQuestionBtn.Click();
                WritingTests.Choose(game, "Other", "Résumé");
                game.WaitFor(() => Menu.QuestionHolder is { } holder && !ids[2].Contains(holder.Model.id), "the question");
                done();
            }),
            new("a question gets another template", 1, "PUT", (game, done) =>
            {
                var question = Question(2, ids[2][1]);
                GoTo(question);
                Forget(question);
                inExpected[Name(question, "templateId")] = "129";
                game.Tap("Template");
                WritingTests.Choose(game, "Other", "Résumé");
                SayYes(game, () => question.templateId == 129);
                done();
            }, Deletes: true),
            // One author writes the title of a situation, the other one its text.
            new("a situation gets another title", 0, "POST", (game, done) => ChangeSituation(game, "title", done)),
            new("a situation gets another text", 1, "POST", (game, done) => ChangeSituation(game, "text", done)),
            new("the exercises get another order", 1, "POST", (_, done) =>
            {
                List<ExerciseModel> order = [Exercise(0), Exercise(1), Exercise(2), Exercise(4), Exercise(3), Exercise(5)];
                inExpected[Name(Chapter, "exercises")] = Ids(order);
                Menu.ReorderExercises(order, error =>
                {
                    Assert.Null(error);
                    done();
                });
            }),
            new("a question gets a layout", 0, "PUT", (_, done) =>
            {
                var question = Question(0, ids[0][0]);
                inExpected[Name(question, "additionalData")] = question.additionalData = "{\"size\":0.5}";
                question.UpdateDataBase(_ => done());
            }),
        ];
    }
}
