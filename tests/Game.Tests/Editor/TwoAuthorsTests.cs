using Norvel.App;
using Norvel.Data;
using Norvel.Editor;
using Norvel.Editor.Arrange;
using Norvel.Editor.Chapter;
using Norvel.Editor.Fields;
using Norvel.Editor.Pickers;
using Norvel.Editor.Situations;
using Norvel.Editor.Trial;
using Norvel.Engine;
using Norvel.Play.Zoom;
using Norvel.PopUps;
using Norvel.Server;
using Norvel.Ui;

namespace Norvel.Tests;

/// <summary>Two tools with one back-end, and both authors in the same chapter.</summary>
public class TwoAuthorsTests
{
    static readonly string[] river = ["Year 3", "Français", "Lecture", "Au bord de la rivière"];
    static readonly string[] words = ["Le héron", "s’envole", "anticonstitutionnellement", "العُصفورُ", "يُغَرِّدُ", "The otter", "½ & 2 = 3 ?", "\"où\""];

    // Those of the tool that stepped last.
    static ChapterModel Chapter => Application.GetEditorModel()!.selectedChapter!;
    static MenuSystem Menu => Application.GetSystem<MenuSystem>()!;
    static SavingDesk Desk => Application.GetSystem<SavingDesk>()!;
    static QuestionForm Form => Application.GetPanel<EditModePanel>()!.questionForm;

    static void Switch(GameSession inGame) => inGame.Host.Step(0);

    /// <summary>Every value that the back-end has of the chapter, and the order of its questions.</summary>
    static SortedDictionary<string, string> Stored(GameSession inGame)
    {
        ChapterModel? chapter = null;
        Switch(inGame);
        var address = $"{ApiList.LevelV2()}/3/subjects/{Chapter.subjectId}/chapters/{Chapter.id}";
        DataBaseManager.SendRequest(DataBaseManager.CreateGetRequest(address), reply => chapter = Json.Read<ChapterModel>(reply), null, true);
        inGame.WaitFor(() => chapter != null, "the chapter as it is stored");
        return ValuesOf(chapter!);
    }

    static SortedDictionary<string, string> ValuesOf(ChapterModel inChapter)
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
            // The order says more: gaps between the numbers don't matter.
            foreach (var (key, value) in inForm)
                if (key != "index" || inRecord is QuizFieldModel) values[Name(inRecord, key)] = value;
        }
    }

    static string Name(AppModel inRecord, string inKey) => $"{inRecord.GetType().Name} {inRecord.GetId()} {inKey}";
    static string Ids(IEnumerable<AppModel> inRecords) => string.Join(',', inRecords.Select(static record => record.GetId()));

    static List<EditedText> Texts() => [.. Application.GetSystem<QuizFieldContainerSystem>()!.AllFields.Select(static field => field.Object.GetAll<EditedText>().First())];

    static void GoTo(QuestionModel inQuestion) => Menu.OpenSelectedExercise(Chapter.Exercises.Find(exercise => exercise.Questions.Contains(inQuestion))!, inQuestion);

    /// <summary>Of all that both can change, each has a half of its own: then it is known what must be there at the end.</summary>
    static bool IsMine(int inAuthor, AppModel inRecord, string inKey) => (inRecord.GetId() + inKey.Sum(static sign => sign)) % 2 == inAuthor;

    /// <summary>Changes something in a question, as its form does.</summary>
    static void Write(GameSession inGame, int inAuthor, Random inChance, SortedDictionary<string, string> inExpected)
    {
        T Any<T>(IReadOnlyList<T> inThings) => inThings[inChance.Next(inThings.Count)];
        // Not what a colleague has deleted.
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
            // Some go on at once, others wait until the text counts as typed.
            if (inChance.Next(2) == 0) inText.End();
            else inGame.Pass(SavingDesk.Rest + 0.1f);
        }
    }

    /// <summary>Over a line that is slow, breaks, and loses answers.</summary>
    [Fact]
    public void EachOnesLastChangesAreThereAndNothingElseWasTouched()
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
                // Whoever is still writing there would be offered the own words.
                if (errand.Deletes) SaveAll();
                Switch(authors[author]);
                // It is carried out, and nobody hears of it.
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

    /// <summary>The question whether to go in may stand for long.</summary>
    [Fact]
    public void WhoeverGoesInLateFindsTheChapterAsItIsByThen()
    {
        using var first = WritingTests.Open(river);
        var id = Menu.QuestionHolder!.Model.id;
        using var second = StaffSignInTests.AtTree(first);
        foreach (var name in river)
        {
            second.Tap(TreeTests.Entry(second, name));
            second.WaitFor(() => !second.Sees("One moment"), "what follows");
        }
        second.Tap("Edit chapter");
        second.WaitFor(() => second.Sees("Somebody else is working on this chapter"), "the question");
        first.Server.ElsewhereAsStaff(HttpMethod.Put, $"/v2/questions/{id}", ("mainQuestion", "Qui nage ?"));
        second.Tap("Yes");
        second.WaitForScene("InEditor");
        Assert.Equal("Qui nage ?", Chapter.Exercises[0].Questions[0].mainQuestion);
    }

    /// <summary>The list of chapters may have been loaded long before the colleague came. Whoever doesn't go in leaves no trace.</summary>
    [Fact]
    public void WhoeverOpensAChapterInUseIsAskedAndMayStayOutside()
    {
        using var first = StaffSignInTests.AtTree();
        using var second = StaffSignInTests.AtTree(first);
        foreach (var name in river) second.Tap(TreeTests.Entry(second, name));
        WritingTests.GoIn(first, river);

        second.Tap("Edit chapter");
        second.WaitFor(() => second.Sees("Somebody else is working on this chapter"), "the question");
        second.Tap("No");
        second.Pass(0.5f);
        GoInAgain(first);
        second.Server.Fault("/v2/chapters/*/situations", inStatus: 500);
        second.Tap("Edit chapter");
        second.Tap("Ok");
        second.Pass(0.5f);
        GoInAgain(first);

        // Only a chapter that nobody asks about can be entered this way.
        static void GoInAgain(GameSession inGame)
        {
            inGame.Tap("Leave chapter");
            inGame.WaitForScene("MainEditor");
            inGame.WaitFor(static () => Application.GetEditorModel()!.selectedChapter != null, "the place of the last time");
            WritingTests.GoIn(inGame);
        }
    }

    /// <summary>The chapter was given back, and nobody heard of it.</summary>
    [Theory]
    [InlineData(1, false)]
    [InlineData(3, true)]
    public void WhoeverLeavesOverABadLineIsOutsideOrStillHasTheChapter(int inLost, bool inStays)
    {
        using var first = WritingTests.Open(river);
        first.Server.Fault("/v2/chapter/*/unlock", "lose", inTimes: inLost);
        first.Tap("Leave chapter");
        first.WaitFor(() => first.Scene == "MainEditor" || first.Find("Ok") != null, "either");
        first.Pass(0.5f);
        Assert.Equal(inStays, first.Scene == "InEditor");
        using var second = StaffSignInTests.AtTree(first);
        WritingTests.GoIn(second, river, inIsInUse: inStays);
    }

    /// <summary>Its answer comes after the exercise has gone.</summary>
    [Fact]
    public void AnOrderBringsNoDeletedExerciseBack()
    {
        using var game = WritingTests.Open(river);
        var (isDone, order) = (false, Chapter.Exercises.AsEnumerable().Reverse().ToList());
        Menu.ReorderExercises(order, _ => isDone = true);
        Menu.Drop(order[1]);
        game.WaitFor(() => isDone, "the order");
        order.RemoveAt(1);
        Assert.Equal(order, Chapter.Exercises);
    }

    [Fact]
    public void ASignOfWorkThatComesLateKeepsNobodyOut()
    {
        using var first = WritingTests.Open(river);
        first.Server.Fault("/v2/chapter/*/lock", "pass", inDelayMs: 60000);
        first.Pass(61);
        first.Tap("Leave chapter");
        first.WaitForScene("MainEditor");
        first.Server.EndFaults();
        first.Pass(1);
        using var second = StaffSignInTests.AtTree(first);
        WritingTests.GoIn(second, river);
    }

    /// <summary>The list of whoever deletes may be older than a colleague's order.</summary>
    [Fact]
    public void WhoeverDeletesLeavesTheOrderThatAColleagueHasSaved()
    {
        using var first = WritingTests.Open(river);
        using var second = StaffSignInTests.AtTree(first);
        WritingTests.GoIn(second, river, inIsInUse: true);
        var isDone = false;
        var (exercises, questions) = (Chapter.Exercises.ToArray(), Chapter.Exercises[0].Questions.ToArray());
        Menu.ReorderExercises([.. exercises.Reverse()], error => isDone = error == null);
        second.WaitFor(() => isDone, "the colleague's order");
        GoTo(questions[2]);
        foreach (var _ in questions.Skip(1))
        {
            Menu.QuestionHolder!.indexUpButton.Click();
            WritingTests.WaitUntilSaved(second);
        }

        Switch(first);
        GoTo(Chapter.Exercises[0].Questions[0]);
        first.Step();
        first.Tap("Delete question");
        first.Tap("Yes");
        first.WaitFor(static () => Chapter.Exercises[0].Questions.Count == 2, "the end of the question");
        GoTo(Chapter.Exercises[1].Questions[0]);
        Menu.RemoveExercise();
        first.Tap("Yes");
        first.WaitFor(() => Chapter.Exercises.Count < exercises.Length, "the end of the exercise");
        first.Pass(1);
        WritingTests.WaitUntilSaved(first);
        var stored = Stored(first);
        Assert.Equal(Ids([.. exercises.Reverse().Where(exercise => exercise != exercises[1])]), stored[Name(Chapter, "exercises")]);
        Assert.Equal(Ids([questions[2], questions[1]]), stored[Name(exercises[0], "questions")]);
    }

    /// <summary>The move is refused, late, or waits for the connection, and the back-end still has the old order when it closes the gap.</summary>
    [Theory]
    [InlineData("refused", true)]
    [InlineData("late", true)]
    [InlineData("offline", true)]
    [InlineData("refused", false)]
    public void AMoveArrivesAlthoughAnotherQuestionGoesFirst(string inLine, bool inIsDeleted)
    {
        using var game = WritingTests.Open(river);
        var exercise = Chapter.Exercises[0];
        QuestionModel[] questions = [.. exercise.Questions];
        GoTo(questions[2]);
        game.Step();
        if (inLine == "offline") game.Server.Stop();
        else game.Server.Fault("/v2/exercises/*", inLine == "late" ? "pass" : "status", inStatus: 503, inTimes: 1, inDelayMs: inLine == "late" ? 60000 : 0, inMethod: "PUT");
        Menu.QuestionHolder!.indexUpButton.Click();
        game.Pass(0.5f);
        GoTo(questions[0]);
        game.Pass(0.5f);
        if (inIsDeleted)
        {
            game.Tap("Delete question");
            game.Tap("Yes");
        }
        else
        {
            var entry = Menu.SelectedGroupQuestion!;
            Application.GetSystem<ArrangeSystem>()!.MoveQuestion(questions[0], Chapter.Exercises[1].id, _ => Menu.OnUpdateExercise(entry, questions[0]));
        }
        game.Pass(0.5f);
        if (inLine == "offline") game.Server.Start();
        game.WaitFor(() => exercise.Questions.Count == 2, "the end", 60);
        game.Server.EndFaults();
        game.Pass(1);
        if (inLine == "refused") game.Tap("Try again");
        WritingTests.WaitUntilSaved(game);
        Assert.Equal(Ids([questions[2], questions[1]]), Ids(exercise.Questions));
        Assert.Equal(Ids(exercise.Questions), Stored(game)[Name(exercise, "questions")]);
    }

    /// <summary>The list is older than what the colleague has done.</summary>
    [Theory]
    [InlineData("deletes")]
    [InlineData("adds")]
    public void WhoeverMovesAQuestionStoresTheOrderOnTheScreen(string inColleague)
    {
        using var game = WritingTests.Open(river);
        var exercise = Chapter.Exercises[0];
        QuestionModel[] questions = [.. exercise.Questions];
        MoveUp(questions[2]);
        if (inColleague == "deletes") game.Server.ElsewhereAsStaff(HttpMethod.Delete, $"/v2/questions/{questions[0].id}");
        else
            for (var i = 0; i < 2; i++) game.Server.ElsewhereAsStaff(HttpMethod.Post, "/v2/questions", ("exerciseId", $"{exercise.id}"), ("templateId", "1"), ("index", $"{4 + i}"));
        MoveUp(questions[1]);
        Assert.Equal(Ids(questions), Ids(exercise.Questions));
        game.Tap("New question");
        WritingTests.Choose(game, "Other", "Résumé");
        game.WaitFor(() => exercise.Questions.Count == 4, "the question");
        var stored = Stored(game)[Name(exercise, "questions")].Split(',');
        // Those of the colleague stand between them.
        Assert.Equal(Ids(exercise.Questions.Skip(inColleague == "deletes" ? 1 : 0)), string.Join(',', inColleague == "adds" ? [.. stored[..3], stored[^1]] : stored));

        void MoveUp(QuestionModel inQuestion)
        {
            GoTo(inQuestion);
            Menu.QuestionHolder!.indexUpButton.Click();
            WritingTests.WaitUntilSaved(game);
        }
    }

    /// <summary>An order counts as a whole: the author sees the colleague's first, and then both moves stand.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void WhoeverMovesSomethingLeavesTheOrderThatAColleagueHasSavedMeanwhile(bool inIsExercise)
    {
        using var game = WritingTests.Open(river);
        var exercise = Chapter.Exercises[0];
        int[] ids = [.. inIsExercise ? Chapter.Exercises.Select(static exercise => exercise.id) : exercise.Questions.Select(static question => question.id)];
        int[] theirs = [ids[0], ids[2], ids[1], .. ids[3..]], both = [ids[2], ids[0], ids[1], .. ids[3..]];
        int[] Shown() => [.. inIsExercise ? Application.GetPanel<MenuPanel>()!.Entries.Children.Select(static child => child.Get<GroupQuestionButton>()!.Model.id) : Menu.SelectedGroupQuestion!.Holders.Select(static holder => holder.Model.id)];
        void MoveDown()
        {
            game.Tap(inIsExercise ? "Exercise down" : "Move down");
            if (!inIsExercise) return;
            game.Tap("Save order");
            game.Tap("Yes");
        }
        if (inIsExercise)
        {
            game.Server.ElsewhereAsStaff(HttpMethod.Post, "/v2/exercises/reorder", ("reorderedQuestionGroups", string.Join(',', theirs)));
            game.Tap("Arrange");
            game.Pass(0.6f);
        }
        else game.Server.ElsewhereAsStaff(HttpMethod.Put, $"/v2/exercises/{exercise.id}", ("questions", string.Join(',', theirs)));
        MoveDown();
        game.WaitFor(() => game.Sees(EditorPopUpText.Reordered), "the word about it");
        game.Pass(0.6f);
        game.Picture("two-authors-order-" + inIsExercise);
        Assert.Equal(theirs, Shown());
        game.Tap("Ok");
        game.Pass(0.6f);
        MoveDown();
        if (inIsExercise) game.WaitFor(() => game.Sees("Exercise Reordered successfully"), "the new order");
        WritingTests.WaitUntilSaved(game);
        Assert.Equal(both, Shown());
        Assert.Equal(string.Join(',', both), Stored(game)[inIsExercise ? Name(Chapter, "exercises") : Name(exercise, "questions")]);
    }

    /// <summary>Of a calculation each part has a place of its own.</summary>
    [Fact]
    public void WhatBothAddInsideIsThereOnce()
    {
        using var first = WritingTests.Open(river);
        var question = QuestionFieldTests.New(first, 119);
        QuestionFieldTests.Bind(first, question);
        var copy = Json.Read<QuestionModel>(Json.Write(question));
        using var second = StaffSignInTests.AtTree(first);
        WritingTests.GoIn(second, river, inIsInUse: true);
        foreach (var (author, own) in new[] { (second, copy), (first, question) })
        {
            Switch(author);
            QuestionFieldTests.Bind(author, own);
            for (var i = 1; i <= 5; i++)
            {
                author.Tap("Add inside");
                author.WaitFor(() => own.Fields.Count(static field => field.isChild) == i, "the next part");
            }
        }
        Assert.Equal(Ids(copy.Fields), Ids(question.Fields));
    }

    /// <summary>The game has no place for more. The author sees what the colleague has added, and keeps what was typed.</summary>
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
        List<QuizFieldModel> Alike() => question.Fields.FindAll(field => field.isChild == (parent != null) && (parent == null || field.parentId == parent.id));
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

    /// <summary>What looks like a leftover in the author's list is all that there is of it.</summary>
    [Theory]
    [InlineData("questions", "exerciseId", true)]
    [InlineData("questions", "exerciseId", false)]
    [InlineData("exercises", "chapterId", false)]
    public void WhatAColleagueHasMovedAwayIsNotDeletedThere(string inWhat, string inKey, bool inIsInChapter)
    {
        using var game = WritingTests.Open(river);
        var (exercise, question) = (Menu.SelectedGroupQuestion!.Model, Menu.QuestionHolder!.Model);
        AppModel moved = inWhat == "questions" ? question : exercise;
        var place = inIsInChapter ? Chapter.Exercises[1].id : inWhat == "questions" ? 32201 : 322;
        game.Server.ElsewhereAsStaff(HttpMethod.Put, $"/v2/{inWhat}/{moved.GetId()}", (inKey, $"{place}"));
        if (inWhat == "exercises") game.Tap("Arrange");
        game.Tap(inWhat == "questions" ? "Delete question" : "Delete exercise");
        game.Tap("Yes");
        game.WaitFor(() => game.Sees(EditorPopUpText.MovedAway), "the word about it");
        game.Pass(0.5f);
        game.Tap("Ok");
        Assert.Equal(inIsInChapter, Chapter.Exercises[1].Questions.Contains(question));
        Assert.DoesNotContain(question, Chapter.Exercises[0].Questions);
        string? stored = null;
        DataBaseManager.SendRequest(Records.SaveRequest(moved, static () => []), reply => stored = reply, null, true);
        game.WaitFor(() => stored != null, "what there is of it");
        Assert.Contains($"\"{inKey}\":{place}", stored, StringComparison.Ordinal);
    }

    /// <summary>The colleague has gone on writing in it there, and the author writes in the same place here.</summary>
    [Theory]
    [InlineData("questions", "exerciseId", 32201)]
    [InlineData("questions", "exerciseId", 32102)]
    [InlineData("exercises", "chapterId", 322)]
    public void WhatIsElsewhereIsNotWrittenAndDeletedHere(string inWhat, string inKey, int inPlace)
    {
        using var game = WritingTests.Open(river);
        var (exercise, question) = (Menu.SelectedGroupQuestion!.Model, Menu.QuestionHolder!.Model);
        game.Server.ElsewhereAsStaff(HttpMethod.Put, $"/v2/{inWhat}/{(inWhat == "questions" ? question : (AppModel)exercise).GetId()}", (inKey, $"{inPlace}"));
        game.Server.ElsewhereAsStaff(HttpMethod.Put, $"/v2/fields/{question.Fields[0].id}", ("textA", "Sa poule"));
        Texts()[0].Field.Value = "Son coq";
        game.WaitFor(() => game.Sees("Copy what was left out (“Son coq”)"), "the offer");
        Assert.True(game.Sees(EditorPopUpText.MovedAway));
        Assert.Equal(Chapter.Exercises.Find(other => other.id == inPlace), Chapter.Exercises.Find(other => other.Questions.Contains(question)));
        Assert.Equal(inWhat == "questions", Chapter.Exercises.Contains(exercise));
        if (inPlace == 32102) Assert.Equal("Sa poule", Texts()[0].Field.Value);
    }

    /// <summary>Its exercise has gone to another chapter with all that is in it.</summary>
    [Fact]
    public void AQuestionIsNotDeletedInAChapterThatItsAuthorDoesNotSee()
    {
        using var game = WritingTests.Open(river);
        var (exercise, count) = (Menu.SelectedGroupQuestion!.Model, Chapter.Exercises.Count);
        game.Server.ElsewhereAsStaff(HttpMethod.Put, $"/v2/exercises/{exercise.id}", ("chapterId", "322"));
        game.Tap("Delete question");
        game.Tap("Yes");
        game.WaitFor(() => game.Sees(EditorPopUpText.MovedAway), "the word about it");
        Assert.Equal(count - 1, Chapter.Exercises.Count);
    }

    /// <summary>The move had arrived, and nobody heard of it. What goes out again comes after the colleague's.</summary>
    [Theory]
    [InlineData("questions")]
    [InlineData("exercises")]
    public void AMoveThatComesAgainLateTakesNothingBack(string inWhat)
    {
        using var game = WritingTests.Open(river);
        var (question, exercise) = (Menu.QuestionHolder!.Model, Menu.SelectedGroupQuestion!.Model);
        var isQuestion = inWhat == "questions";
        game.Server.Fault($"/v2/{inWhat}/*", "lose", inMethod: "PUT");
        game.Server.Fault($"/v2/{inWhat}/*", "pass", inDelayMs: 60000, inMethod: "PUT");
        game.Tap("Arrange");
        game.Pass(0.6f);
        if (!isQuestion) game.Tap("Whole exercise");
        ArrangeTests.Choose(game, isQuestion ? [.. river, "3"] : ["Year 5", "Français", "Lecture", "Le dragon enrhumé"]);
        game.Tap("Move there");
        game.Tap("Yes");
        game.WaitFor(() => game.Server.HasFaulted, "the second try");
        game.Server.ElsewhereAsStaff(HttpMethod.Put, isQuestion ? $"/v2/questions/{question.id}" : $"/v2/exercises/{exercise.id}", isQuestion ? ("exerciseId", $"{Chapter.Exercises[1].id}") : ("chapterId", "322"));
        game.Server.EndFaults();
        game.WaitFor(() => game.Sees(EditorPopUpText.MovedAway), "the word about it");
        game.Pass(0.6f);
        game.Tap("Ok");
        Assert.Equal(isQuestion, Chapter.Exercises[1].Questions.Contains(question));
        Assert.Equal(isQuestion, Chapter.Exercises.Contains(exercise));
        if (isQuestion) Assert.Equal($"{Chapter.Exercises[1].id}", Stored(game)[Name(question, "exerciseId")]);
    }

    /// <summary>The tool still shows the former template, or makes the first answers just then: pupils must not get them twice.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void WhatBothMakeIsThereOnce(bool inIsWritten)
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
            author.WaitFor(static () => Menu.QuestionHolder!.Model.templateId == 102 && Texts().Count == 3, "the answers");
            if (author == second) Texts()[0].Field.Value = "Le héron nage.";
            WritingTests.WaitUntilSaved(author);
        }
        for (var i = 0; i < 100; i++)
            foreach (var author in authors) author.Step();
        var made = authors.Select(author =>
        {
            Switch(author);
            WritingTests.WaitUntilSaved(author);
            var question = Menu.QuestionHolder!.Model;
            Assert.Equal(inIsWritten ? "Le héron nage." : "", Texts()[0].Field.Value);
            return Ids(question.Fields);
        }).ToList();
        Assert.Equal(made[0], made[1]);
        var id = $"{Menu.QuestionHolder!.Model.id}";
        Assert.Equal(3, Stored(first).Count(value => value.Key.StartsWith(nameof(QuizFieldModel), StringComparison.Ordinal) && value.Key.EndsWith(" questionId", StringComparison.Ordinal) && value.Value == id));
    }

    /// <summary>Both would spoil the question: the layout of another template, and fields that this one has no place for.</summary>
    [Theory]
    [InlineData("a layout")]
    [InlineData("a new answer")]
    [InlineData("an answer")]
    public void WhatWasMadeForAnotherTemplateGivesWayToWhatIsThere(string inChange)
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
            first.WaitFor(static () => Application.GetSystem<DesignModeSystem>()!.Stage is { IsSettled: true }, "the trial");
            first.Pass(0.5f);
            first.Tap(Application.GetPanel<DesignModePanel>()!.settings.settingsButton);
            var slider = first.Host.Scenes.Active.GetAll<Slider>().First(static slider => slider.Object.ActiveInTree);
            first.Drag(slider.Handle!.Object.Get<Box>()!, slider.Object.Parent!.Find("Number")!.Get<Text>()!);
            first.Tap(Application.GetPanel<DesignModePanel>()!.settings.saveButton);
        }
        else if (inChange == "a new answer") first.Tap("Add a field");
        else Application.GetSystem<QuizFieldContainerSystem>()!.AllFields[0].Object.GetAll<EditedText>().First().Field.Value = "Son cheval";
        first.WaitFor(() => first.Sees(EditorPopUpText.OtherTemplate), "the word about it");
        first.Pass(0.5f);
        first.Picture("two-authors-template");
        first.Tap(inChange == "an answer" ? "Yes" : "Ok");
        first.WaitFor(() => question.templateId == 129 && first.Find("Add a field") != null, "the question as it is now");
        WritingTests.WaitUntilSaved(first);
        Assert.Equal(("", 129), (question.additionalData, question.Fields[0].templateId));
        first.WaitFor(() => first.Host.ReadClipboard() == (inChange == "an answer" ? "Son cheval" : ""), "the words");
    }

    /// <summary>The tool still shows what was there before. Nobody's words are lost, and the next letter goes into the new ones.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ALetterDoesNotReplaceWhatAColleagueHasWrittenMeanwhile(bool inIsField)
    {
        const string Theirs = "Que cherche Lina ? Dis-le avec une phrase.";
        using var game = WritingTests.Open(river);
        var question = Menu.QuestionHolder!.Model;
        var (time, icon) = (question.time + 30, question.successIconId + 1);
        AppModel record = inIsField ? question.Fields[0] : question;
        var key = inIsField ? "textA" : "mainQuestion";
        EditedText Text() => inIsField ? Application.GetSystem<QuizFieldContainerSystem>()!.AllFields[0].Object.GetAll<EditedText>().First() : Form.mainQuestion;
        var own = Text().Field.Value + "!!";
        game.Server.ElsewhereAsStaff(HttpMethod.Put, $"/v2/{(inIsField ? "fields" : "questions")}/{record.GetId()}", (key, Theirs));
        game.Server.ElsewhereAsStaff(HttpMethod.Put, $"/v2/questions/{question.id}", ("time", $"{time}"));
        Form.successMessage.Field.Value = "Bravo, Lina !";
        game.Tap(Text().Field);
        game.Press(Key.End);
        game.Type("!!");
        game.WaitFor(() => game.Sees(EditorPopUpText.Overtaken), "the word about it");
        game.Pass(0.5f);
        game.Picture("two-authors-letter");
        // Whoever goes on typing hasn't read it yet.
        game.Press(Key.Space);
        game.Type(" Oui.");
        game.Press(Key.Enter);
        game.Pass(1);
        game.Tap("Yes");
        game.WaitFor(() => game.Host.ReadClipboard() == own, "the own words");
        Assert.Equal(Theirs, Text().Field.Value);
        game.Pass(0.5f);
        game.Tap(Text().Field);
        game.Press(Key.End);
        game.Type(" Oui");
        game.Pass(1);
        WritingTests.WaitUntilSaved(game);
        var stored = Stored(game);
        Assert.Equal((Theirs + " Oui", "Bravo, Lina !", $"{time}"), (stored[Name(record, key)], stored[Name(question, "successMessage")], stored[Name(question, "time")]));
        Assert.Null(game.Find("Yes"));
    }

    /// <summary>Both write in one answer, and the colleague also elsewhere in the question.</summary>
    [Fact]
    public void WhoeverIsOvertakenSeesAllOfTheQuestionAsItStandsNow()
    {
        using var game = WritingTests.Open(river);
        var question = Menu.QuestionHolder!.Model;
        var icon = Application.GetEditorModel()!.chapterIconsHolder.Icons[0].id;
        game.Server.ElsewhereAsStaff(HttpMethod.Put, $"/v2/questions/{question.id}", ("subQuestion", "Regarde bien."), ("successIconId", $"{icon}"), ("time", "30"));
        game.Server.ElsewhereAsStaff(HttpMethod.Put, $"/v2/fields/{question.Fields[0].id}", ("textA", "La poule"));
        game.Server.ElsewhereAsStaff(HttpMethod.Put, $"/v2/fields/{question.Fields[1].id}", ("textA", "La vache"), ("toggleA", "True"));
        game.Server.ElsewhereAsStaff(HttpMethod.Post, "/v2/fields", ("questionId", $"{question.id}"), ("templateId", $"{question.templateId}"), ("index", "3"), ("type", question.Fields[2].type), ("textA", "L’âne"));
        game.Server.ElsewhereAsStaff(HttpMethod.Post, $"/v2/situations/{question.situation!.id}/update", ("title", "À la ferme"));
        // Nobody else has touched these two, and one of them is still to be saved when the question is loaded again.
        game.Server.Fault($"/v2/fields/{question.Fields[2].id}", "status", inStatus: 503, inMethod: "PUT");
        Texts()[2].Field.Value = "Le mouton";
        Form.successMessage.Field.Value = "Bravo, Lina !";
        Texts()[0].Field.Value = "Le coq";
        game.WaitFor(() => game.Sees(EditorPopUpText.Overtaken), "the word about it");
        game.Pass(0.5f);
        game.Picture("two-authors-whole");
        Assert.Equal(["La poule", "La vache", "Le mouton", "L’âne"], Texts().Select(static text => text.Field.Value));
        game.Tap("Yes");
        game.WaitFor(() => game.Host.ReadClipboard() == "Le coq", "the own words");
        game.Pass(0.5f);
        Desk.TryAgain();
        WritingTests.WaitUntilSaved(game);
        HashSet<string> records = [.. question.Fields.Append<AppModel>(question).Append(question.situation).Select(static record => RecordOf(Name(record, "")))];
        Assert.Empty(ValuesOf(Chapter).Where(value => records.Contains(RecordOf(value.Key))).Except(Stored(game)));
        Assert.Equal((QuestionTimerType.TimedAnswer, "Bravo, Lina !"), (question.TimerType, Form.successMessage.Field.Value));
    }

    /// <summary>The clips of a text are counted by its pieces, and a place has two numbers. What else the author has changed there is saved.</summary>
    [Theory]
    [InlineData("audioData", "0@207&0@", "xPos")]
    [InlineData("yPos", "100", "textA")]
    public void WhatMeansNothingAloneGivesWayAsAWhole(string inKey, string inTheirs, string inOwn)
    {
        using var game = WritingTests.Open(river);
        var field = QuestionFieldTests.OfKind(31).Fields[0];
        var expected = Stored(game);
        expected[Name(field, inKey)] = inTheirs;
        game.Server.ElsewhereAsStaff(HttpMethod.Put, $"/v2/fields/{field.id}", (inKey, inTheirs));
        (field.textA, field.xPos) = ("Un soir, " + field.textA, -200);
        expected[Name(field, inOwn)] = field.ToForm()[inOwn];
        Records.Save(field);
        game.WaitFor(() => game.Sees(EditorPopUpText.Overtaken), "the word about it");
        WritingTests.WaitUntilSaved(game);
        Assert.Equal(expected, Stored(game));
    }

    /// <summary>It belongs to a text that the colleague has changed or deleted, but nobody here has written that.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void WhoeverOnlyChoseAVoiceIsOfferedNoWords(bool inIsDeleted)
    {
        using var game = WritingTests.Open(river);
        var question = QuestionFieldTests.OfKind(31);
        var field = question.Fields[0];
        if (inIsDeleted) game.Server.ElsewhereAsStaff(HttpMethod.Delete, $"/v2/questions/{question.id}");
        else game.Server.ElsewhereAsStaff(HttpMethod.Put, $"/v2/fields/{field.id}", ("textA", field.ToForm()["textA"].Replace("poisson", "brochet")));
        field.audioData = field.audioData.Replace("446", "207");
        Records.Save(field);
        game.WaitFor(() => game.Sees(inIsDeleted ? EditorPopUpText.Deleted : EditorPopUpText.Overtaken), "the word about it");
        Assert.False(game.Sees("Copy what was left out"));
    }

    /// <summary>The change was still on its way when its author left, and arrives after the chapter was opened again.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void NobodyTakesTheOwnLateChangeForAColleagues(bool inIsKilled)
    {
        using var game = WritingTests.Open(river);
        var key = Name(Menu.QuestionHolder!.Model, "successMessage");
        game.Server.Fault("/v2/questions/*", "pass", inDelayMs: 60000, inMethod: "PUT");
        Form.successMessage.Field.Value = "Bravo";
        game.Tap("Leave chapter");
        game.Tap("Yes");
        game.WaitFor(() => game.Scene == "MainEditor" && Application.GetEditorModel()!.selectedChapter != null, "the way out");
        WritingTests.GoIn(game);
        game.Server.EndFaults();
        game.WaitFor(() => Stored(game)[key] == "Bravo", "the late change");
        Form.successMessage.Field.Value = "Bravo, Lina !";
        if (inIsKilled)
        {
            KeptWorkTests.StartAgain(game);
            game.WaitForScene("InEditor");
        }
        game.Pass(1);
        WritingTests.WaitUntilSaved(game);
        Assert.Equal("Bravo, Lina !", Stored(game)[key]);
    }

    /// <summary>The template, too, may come after the chapter was opened again; what is written there meanwhile can be taken along.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void NobodyTakesTheOwnLateTemplateForAColleagues(bool inIsWriting)
    {
        using var game = WritingTests.Open(river);
        game.Server.Fault("/v2/questions/*", "cut", inTimes: -1, inMethod: "PUT");
        game.Tap("Template");
        WritingTests.Choose(game, "Other", "Résumé");
        game.Tap("Yes");
        game.Pass(0.6f);
        game.Tap("Leave chapter");
        game.Tap("Yes");
        game.WaitFor(() => game.Scene == "MainEditor" && Application.GetEditorModel()!.selectedChapter != null, "the way out");
        WritingTests.GoIn(game);
        var question = Menu.QuestionHolder!.Model;
        Assert.NotEqual(129, question.templateId);
        game.Server.EndFaults();
        if (inIsWriting)
        {
            // It arrives, and its author hears nothing for long.
            game.Server.Fault("/v2/questions/*", "lose", inMethod: "PUT");
            game.Server.Fault("/v2/questions/*", "pass", inDelayMs: 60000, inMethod: "PUT");
            game.WaitFor(() => game.Server.HasFaulted, "the next try");
            Texts()[0].Field.Value = "Son cheval";
        }
        game.WaitFor(() => question.templateId == 129, "the late template");
        game.WaitFor(() => game.Sees(EditorPopUpText.OwnTemplate), "the word about it");
        game.Picture("two-authors-own-template");
        Assert.Equal(inIsWriting, game.Sees("“Son cheval”"));
        game.Tap(inIsWriting ? "Yes" : "Ok");
        game.Server.EndFaults();
        WritingTests.WaitUntilSaved(game);
        game.Pass(1);
        Assert.Null(game.Find("Ok") ?? game.Find("Yes"));
    }

    /// <summary>What a colleague has chosen before is no longer so.</summary>
    [Fact]
    public void WhoeverChoosesATemplateLastReadsNothingOfTheOneBefore()
    {
        using var game = WritingTests.Open(river);
        var question = Menu.QuestionHolder!.Model;
        game.Server.ElsewhereAsStaff(HttpMethod.Put, $"/v2/questions/{question.id}", ("templateId", "129"));
        game.Server.Fault("/v2/questions/*", "pass", inDelayMs: 60000, inMethod: "PUT");
        question.Fields[0].toggleA ^= true;
        Records.Save(question.Fields[0]);
        game.WaitFor(() => game.Server.HasFaulted, "what there is now");
        game.Tap("Template");
        WritingTests.Choose(game, "Sorting", "Ordonner des phrases");
        game.Tap("Yes");
        game.Pass(0.6f);
        game.Server.Fault("/v2/questions/*", "pass", inDelayMs: 60000, inMethod: "PUT");
        game.Server.EndFaults();
        WritingTests.WaitUntilSaved(game);
        game.Pass(1);
        Assert.Null(game.Find("Ok") ?? game.Find("Yes"));
        Assert.Equal($"{question.templateId}", Stored(game)[Name(question, "templateId")]);
        Assert.NotEqual(129, question.templateId);
    }

    /// <summary>It left the exercise and came back, so it stands last there.</summary>
    [Fact]
    public void AQuestionThatWasAwayIsMovedAsTheScreenShowsIt()
    {
        using var game = WritingTests.Open(river);
        var exercise = Chapter.Exercises[0];
        QuestionModel[] questions = [.. exercise.Questions];
        foreach (var target in (ExerciseModel[])[Chapter.Exercises[1], exercise])
        {
            GoTo(questions[1]);
            var (entry, isDone) = (Menu.SelectedGroupQuestion!, false);
            Application.GetSystem<ArrangeSystem>()!.MoveQuestion(questions[1], target.id, _ =>
            {
                Menu.OnUpdateExercise(entry, questions[1]);
                isDone = true;
            });
            game.WaitFor(() => isDone, "its other place");
        }
        GoTo(questions[1]);
        Menu.QuestionHolder!.indexUpButton.Click();
        WritingTests.WaitUntilSaved(game);
        Assert.Equal(Ids(questions), Ids(exercise.Questions));
        Assert.Equal(Ids(questions), Stored(game)[Name(exercise, "questions")]);
    }

    /// <summary>The author hears of it once, takes the own words along, and goes on.</summary>
    [Theory]
    [InlineData("questions")]
    [InlineData("exercises")]
    [InlineData("fields")]
    public void WhatAColleagueHasDeletedGoesAndTheWordsStay(string inWhat)
    {
        using var game = WritingTests.Open(river);
        var (exercise, question) = (Menu.SelectedGroupQuestion!.Model, Menu.QuestionHolder!.Model);
        var field = question.Fields[1];
        AppModel deleted = inWhat switch { "questions" => question, "exercises" => exercise, _ => field };
        game.Server.ElsewhereAsStaff(HttpMethod.Delete, $"/v2/{inWhat}/{deleted.GetId()}");
        if (inWhat == "fields") Application.GetSystem<QuizFieldContainerSystem>()!.AllFields.Find(editor => editor.model == field)!.Object.GetAll<EditedText>().First().Field.Value = "Le héron";
        else Form.successMessage.Field.Value = "Le héron";
        game.WaitFor(() => game.Sees("Copy what was left out"), "the offer");
        game.Pass(0.5f);
        game.Picture("two-authors-deleted-" + inWhat);
        // Whoever is still typing loses nothing.
        game.Press(Key.Enter);
        game.WaitFor(() => game.Host.ReadClipboard() == "Le héron", "the words, without what nobody has changed");
        Assert.Equal(0, Desk.Unsaved);
        Assert.Equal((inWhat != "exercises", inWhat == "fields"), (Chapter.Exercises.Contains(exercise), exercise.Questions.Contains(question) && Menu.QuestionHolder!.Model == question));
        Assert.DoesNotContain(field, inWhat == "fields" ? question.Fields : []);
        game.Pass(1);
        Assert.Null(game.Find("Yes"));
    }

    /// <summary>What a colleague deletes gives way to the next question, in the middle of a sentence.</summary>
    [Theory]
    [InlineData("questions")]
    [InlineData("exercises")]
    public void ASentenceDoesNotEndInTheNextQuestion(string inWhat)
    {
        using var game = WritingTests.Open(river);
        var (exercise, question) = (Menu.SelectedGroupQuestion!.Model, Menu.QuestionHolder!.Model);
        var before = Stored(game);
        game.Tap(Form.mainQuestion.Field);
        game.Press(Key.End);
        game.Type(" Le héron");
        WritingTests.WaitUntilSaved(game);
        game.Server.ElsewhereAsStaff(HttpMethod.Delete, $"/v2/{inWhat}/{(inWhat == "questions" ? question : (AppModel)exercise).GetId()}");
        foreach (var letter in " s’envole au-dessus de la rivière, et Lina le suit des yeux jusqu’au soir.")
        {
            game.Type($"{letter}");
            // Now and then the author thinks.
            game.Pass(letter == ',' ? 1 : 0.05f);
        }
        game.WaitFor(() => game.Sees("Copy what was left out"), "the offer");
        game.Pass(0.5f);
        game.Tap("Yes");
        game.WaitFor(() => game.Host.ReadClipboard().EndsWith(" s’envole au-dessus de la rivière,", StringComparison.Ordinal), "the words");
        game.Pass(1);
        var stored = Stored(game);
        Assert.All(stored.Where(static value => !value.Key.EndsWith("exercises", StringComparison.Ordinal) && !value.Key.EndsWith("questions", StringComparison.Ordinal)), value => Assert.Equal(before[value.Key], value.Value));
    }

    [Fact]
    public void TheSituationOfADeletedQuestionCanBeTakenAlong()
    {
        using var game = WritingTests.Open(river);
        var question = Menu.QuestionHolder!.Model;
        game.Tap("Situation");
        var view = Application.GetPanel<SituationView>()!;
        game.WaitFor(() => view.IsOpen, "the dialog");
        game.Pass(0.5f);
        game.Server.ElsewhereAsStaff(HttpMethod.Delete, $"/v2/questions/{question.id}");
        view.inputField.Field.Value = "Le héron";
        game.Tap("Save situation");
        game.Tap("Ok");
        game.WaitFor(() => game.Sees("Copy what was left out"), "the offer");
        game.Pass(0.5f);
        game.Picture("two-authors-situation");
        game.Tap("Yes");
        game.WaitFor(() => game.Host.ReadClipboard() == "Le héron", "the words");
        game.Pass(1);
        Assert.False(view.IsOpen || Menu.QuestionHolder!.Model == question || game.Sees(EditorPopUpText.Deleted));
    }

    /// <summary>Whatever is open over a question ends with it, else the author would go on writing for nothing, or choose for the next question.</summary>
    [Theory]
    [InlineData("Situation")]
    [InlineData("Situation", "Choose voice")]
    [InlineData("Situation", "Copy from this chapter")]
    [InlineData("Situation", "ZoomPicture")]
    [InlineData("Situation", "Preview situation")]
    [InlineData("Success picture")]
    [InlineData("Success picture", "Zoom")]
    [InlineData("Font")]
    [InlineData("Template")]
    [InlineData("Arrange")]
    public void WhatIsOpenOverADeletedQuestionGoesWithIt(params string[] inOpen)
    {
        using var game = WritingTests.Open(river);
        var question = Menu.QuestionHolder!.Model;
        game.Server.ElsewhereAsStaff(HttpMethod.Delete, $"/v2/questions/{question.id}");
        game.Server.Fault("/v2/questions/*", "pass", inDelayMs: 60000, inMethod: "PUT");
        game.Tap(Form.successMessage.Field);
        game.Type("Bravo, Lina !");
        foreach (var name in inOpen)
        {
            game.Tap(name);
            game.Pass(0.6f);
            if (name == "Situation") Application.GetPanel<SituationView>()!.inputField.Field.Value = "Le héron";
        }
        Assert.Equal(inOpen.Length, Open().Count);
        game.Server.EndFaults();
        game.WaitFor(() => game.Sees("Copy what was left out"), "the offer");
        game.Pass(0.6f);
        game.Picture("two-authors-open-" + inOpen[^1]);
        Assert.Empty(Open());
        game.Tap("Yes");
        game.WaitFor(() => game.Host.ReadClipboard() == (inOpen[0] == "Situation" ? "Bravo, Lina !\nLe héron" : "Bravo, Lina !"), "all words");
        game.Pass(1);
        Assert.Null(game.Find("Yes") ?? game.Find("Ok"));
        Assert.Empty(LostWords.Waiting);

    }

    static List<AppPanel> Open() => [.. Application.Panels.Where(static panel => panel is CardScreen { IsOpen: true } or MenuElementEditor { IsOpen: true } or ImageZoomPanel { IsOpen: true })];

    /// <summary>The chapter is still there, and its exercise unless that was deleted, too.</summary>
    [Theory]
    [InlineData("Chapter picture", "exercises", true)]
    [InlineData("New question", "questions", true)]
    [InlineData("New question", "exercises", false)]
    public void WhatIsOpenForSomethingElseStaysWhenAQuestionIsDeleted(string inOpen, string inWhat, bool inStays)
    {
        using var game = WritingTests.Open(river);
        var question = Menu.QuestionHolder!.Model;
        game.Server.ElsewhereAsStaff(HttpMethod.Delete, $"/v2/{inWhat}/{(inWhat == "questions" ? question.id : question.exerciseId)}");
        game.Server.Fault("/v2/questions/*", "pass", inDelayMs: 60000, inMethod: "PUT");
        Form.successMessage.Field.Value = "Bravo, Lina !";
        game.Tap(inOpen);
        game.Pass(0.6f);
        game.Server.EndFaults();
        game.Tap("Yes");
        game.Pass(0.6f);
        Assert.NotEqual(question, Menu.QuestionHolder!.Model);
        Assert.Equal(inStays, Open().Count == 1);
    }

    /// <summary>The answers have other rows then: a list opened from an old one would choose for nobody. The situation stays as it is.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void WhoeverIsOvertakenChoosesAndWritesForWhatIsSeen(bool inIsInSituation)
    {
        using var game = WritingTests.Open(river);
        game.Server.ElsewhereAsStaff(HttpMethod.Put, $"/v2/questions/{Menu.QuestionHolder!.Model.id}", ("successMessage", "Bien !"));
        game.Server.Fault("/v2/questions/*", "pass", inDelayMs: 60000, inMethod: "PUT");
        game.Tap(Form.successMessage.Field);
        game.Type("Bravo, Lina !");
        var view = Application.GetPanel<SituationView>()!;
        if (inIsInSituation)
        {
            game.Tap("Situation");
            game.Pass(0.6f);
            game.Tap(view.inputField.Field);
        }
        else game.Tap(Application.GetSystem<QuizFieldContainerSystem>()!.AllFields[0].Object.GetAll<VoiceButton>().First());
        game.Pass(0.6f);
        game.Server.EndFaults();
        game.WaitFor(() => game.Sees("Copy what was left out"), "the offer");
        game.Type("Oui.");
        Assert.Equal(inIsInSituation, view.inputField.Field.Value.Contains("Oui.", StringComparison.Ordinal));
        game.Pass(0.6f);
        Assert.Equal(inIsInSituation ? [view] : [], Open());
    }

    /// <summary>Whatever doesn't belong to its answers is the same as before.</summary>
    [Theory]
    [InlineData("Chapter picture")]
    [InlineData("Success picture")]
    [InlineData("Template")]
    [InlineData("Arrange", "Whole exercise")]
    public void WhoeverIsOvertakenGoesOnChoosing(params string[] inOpen)
    {
        using var game = WritingTests.Open(river);
        game.Server.ElsewhereAsStaff(HttpMethod.Put, $"/v2/questions/{Menu.QuestionHolder!.Model.id}", ("successMessage", "Bien !"));
        game.Server.Fault("/v2/questions/*", "pass", inDelayMs: 60000, inMethod: "PUT");
        Form.successMessage.Field.Value = "Bravo, Lina !";
        foreach (var name in inOpen)
        {
            game.Tap(name);
            game.Pass(0.6f);
        }
        game.Server.EndFaults();
        game.Tap("Yes");
        game.Pass(0.6f);
        Assert.Equal("Bien !", Form.successMessage.Field.Value);
        Assert.Single(Open());
        // The whole exercise is still what is to be moved.
        Assert.False(Application.GetPanel<MenuElementEditor>()!.target.IsExercise);
    }

    /// <summary>The author sees it first, and is asked again.</summary>
    [Theory]
    [InlineData("another template", true)]
    [InlineData("an answer", true)]
    [InlineData("a question", false)]
    [InlineData("an exercise", false)]
    [InlineData("an exercise", true)]
    public void WhatAColleagueHasWrittenDoesNotGoUnseen(string inWhat, bool inIsDeleted)
    {
        using var game = WritingTests.Open(river);
        var (exercise, question) = (Menu.SelectedGroupQuestion!.Model, Menu.QuestionHolder!.Model);
        var field = question.Fields[2];
        // The own words may have arrived, too.
        game.Server.Fault($"/v2/fields/{question.Fields[1].id}", "lose", inTimes: -1, inMethod: "PUT");
        Application.GetSystem<QuizFieldContainerSystem>()!.AllFields[1].Object.GetAll<EditedText>().First().Field.Value = "Le héron";
        game.WaitFor(static () => Desk.Refused > 0, "the lost answer");
        game.Server.ElsewhereAsStaff(HttpMethod.Put, $"/v2/fields/{field.id}", ("textA", "La loutre"));
        game.Server.ElsewhereAsStaff(HttpMethod.Post, $"/v2/questions/{exercise.Questions[1].id}/exercises/{exercise.id}/clone");
        var questions = exercise.Questions.Count;

        AskToDelete(game, inWhat);
        game.Tap("Yes");
        game.WaitFor(() => game.Sees(EditorPopUpText.Unseen), "the second question");
        game.Pass(0.6f);
        game.Picture("two-authors-unseen-" + inWhat);
        Assert.True(game.Sees("“La loutre”"));
        Assert.False(game.Sees("Le héron”"));
        Assert.Equal(("La loutre", inWhat == "an exercise" ? questions + 1 : questions), (field.textA, exercise.Questions.Count));
        game.Server.EndFaults();
        game.Tap(inIsDeleted ? "Yes" : "No");
        game.Pass(1);
        WritingTests.WaitUntilSaved(game);
        Assert.Equal(!inIsDeleted, Stored(game).ContainsKey(Name(field, "textA")));
        Assert.Null(game.Find("Yes") ?? game.Find("Ok"));
    }

    /// <summary>They come while the author is asked, behind the dimmed screen. The own words that came too late are no news.</summary>
    [Theory]
    [InlineData("another template")]
    [InlineData("a question")]
    [InlineData("an exercise")]
    [InlineData("a situation")]
    public void WordsThatComeBehindTheQuestionWhetherToDeleteAreUnseen(string inWhat)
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
        game.WaitFor(() => field.textA == "La loutre", "the colleague's words");
        game.Pass(0.6f);
        game.Tap("Yes");
        game.WaitFor(() => game.Sees(EditorPopUpText.Unseen), "the second question");
        game.Pass(0.6f);
        game.Picture("two-authors-behind-" + inWhat);
        Assert.Equal(inWhat != "a situation", game.Sees("“La loutre”"));
        Assert.False(game.Sees("Le héron”"));
        game.Tap("No");
        Assert.True(Stored(game).ContainsKey(Name(field, "textA")));
    }

    /// <summary>The list showed it elsewhere.</summary>
    [Fact]
    public void AQuestionThatAColleagueHasMovedIntoAnExerciseIsSeenThereBeforeItGoes()
    {
        using var game = WritingTests.Open(river);
        var (exercise, moved) = (Chapter.Exercises[0], Chapter.Exercises[1].Questions[0]);
        game.Server.ElsewhereAsStaff(HttpMethod.Put, $"/v2/questions/{moved.id}", ("exerciseId", $"{exercise.id}"));
        AskToDelete(game, "an exercise");
        game.Tap("Yes");
        game.WaitFor(() => game.Sees(EditorPopUpText.MovedHere), "the second question");
        game.Pass(0.6f);
        game.Picture("two-authors-moved");
        Assert.True(game.Sees($"“{moved.mainQuestion}”"));
        Assert.False(game.Sees(EditorPopUpText.Unseen));
        Assert.Equal((moved, moved), (exercise.Questions[^1], Menu.SelectedGroupQuestion!.Holders[^1].Model));
        Assert.DoesNotContain(moved, Chapter.Exercises[1].Questions);
        game.Tap("No");
        game.Pass(0.6f);
        Assert.Equal(0, Desk.Unsaved);
        GoTo(moved);
        game.Step();
        Form.successMessage.Field.Value = "Bien !";
        WritingTests.WaitUntilSaved(game);
        Assert.Equal(("Bien !", $"{exercise.id}"), (Stored(game)[Name(moved, "successMessage")], Stored(game)[Name(moved, "exerciseId")]));
    }

    /// <summary>Nobody else has written there.</summary>
    [Theory]
    [InlineData("a new field")]
    [InlineData("a copy")]
    public void NobodyIsAskedAgainBecauseOfWhatTheyHaveMade(string inWhat)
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

    /// <summary>The author has seen all that the course holds, whatever the tool makes of it.</summary>
    [Fact]
    public void NobodyIsAskedAgainBecauseOfWhatTheCourseHolds()
    {
        using var game = WritingTests.Open(river);
        var (models, open, all, refused) = (Application.GetEditorModel()!, 0, 0, new List<int>());
        foreach (var known in Json.Read<CourseChapters>(File.ReadAllText(Path.Combine(AppContext.BaseDirectory, "course", "course.json"))).chapters)
        {
            ChapterModel? chapter = null;
            DataBaseManager.SendRequest(DataBaseManager.CreateGetRequest($"{ApiList.LevelV2()}/{known.levelId}/subjects/{known.subjectId}/chapters/{known.id}"), reply => chapter = Json.Read<ChapterModel>(reply), null, true);
            game.WaitFor(() => chapter != null, "the chapter");
            new ConvertOldDataToNew().Fix(chapter!, models.remoteConfig, static (_, _) => { });
            foreach (var question in chapter!.Exercises.SelectMany(static exercise => exercise.Questions))
            {
                (open, all) = (open + 1, all + 1);
                Records.Delete(question, () => open--, _ =>
                {
                    refused.Add(question.id);
                    open--;
                }, SeenContent.Of([question]));
            }
            game.WaitFor(() => open == 0, "the end of its questions");
        }
        Assert.Empty(refused);
        Assert.True(all > 700);
    }

    sealed class CourseChapters
    {
        public List<ChapterModel> chapters = [];
    }

    /// <summary>What a colleague has written can't be loaded.</summary>
    [Theory]
    [InlineData("another template")]
    [InlineData("a question")]
    [InlineData("a situation")]
    public void WhoeverIsNotAskedAgainHearsThatNothingWasDeleted(string inWhat)
    {
        using var game = WritingTests.Open(river);
        var question = Menu.QuestionHolder!.Model;
        // Nothing is written, but another answer is right.
        game.Server.ElsewhereAsStaff(HttpMethod.Put, $"/v2/fields/{question.Fields.Find(static field => !field.toggleA)!.id}", ("toggleA", "True"));
        game.Server.ElsewhereAsStaff(HttpMethod.Post, $"/v2/situations/{question.situation!.id}/update", ("title", "À la ferme"));
        AskToDelete(game, inWhat);
        if (inWhat == "another template") game.Server.Fault("/v2/questions/*", "pass", inMethod: "PUT");
        game.Server.Fault("/v2/questions/*", inTimes: -1, inMethod: "PUT");
        game.Tap("Yes");
        game.WaitFor(() => game.Sees("Nothing was deleted or changed."), "the message");
        Assert.Contains(question, Chapter.Exercises[0].Questions);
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

    /// <summary>It was held up, the colleague wrote after that, and by now its author is elsewhere.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ALateDeletionTakesNothingNewAlong(bool inIsTemplate)
    {
        using var game = WritingTests.Open(river);
        var question = Menu.QuestionHolder!.Model;
        game.Server.Fault("/v2/questions/*", "pass", inDelayMs: 60000, inMethod: inIsTemplate ? "PUT" : "DELETE");
        if (inIsTemplate)
        {
            game.Tap("Template");
            WritingTests.Choose(game, "Other", "Résumé");
        }
        else game.Tap("Delete question");
        game.Tap("Yes");
        game.Pass(0.6f);
        // That stays with another template.
        if (inIsTemplate) Form.successMessage.Field.Value = "Bravo !";
        GoTo(Chapter.Exercises[0].Questions[1]);
        game.Server.ElsewhereAsStaff(HttpMethod.Post, "/v2/fields", ("questionId", $"{question.id}"), ("templateId", $"{question.templateId}"), ("index", "3"), ("type", question.Fields[2].type), ("textA", "L’âne"));
        game.Server.EndFaults();
        game.WaitFor(() => game.Sees(EditorPopUpText.Unseen), "the second question");
        game.Pass(0.6f);
        game.Picture("two-authors-late-" + inIsTemplate);
        Assert.True(game.Sees($"“{question.mainQuestion}”") && game.Sees("“L’âne”") && !game.Sees("“Bravo !”"));
        game.Tap("No");
        game.Pass(0.6f);
        GoTo(question);
        game.Step();
        Assert.Equal("L’âne", Application.GetSystem<QuizFieldContainerSystem>()!.AllFields[3].Object.GetAll<EditedText>().First().Field.Value);
        Assert.False(Desk.IsGoing(question));
    }

    [Fact]
    public void ASituationDoesNotGoWithWordsThatNobodyHereHasSeen()
    {
        using var game = WritingTests.Open(river);
        var question = Menu.QuestionHolder!.Model;
        game.Server.ElsewhereAsStaff(HttpMethod.Post, $"/v2/situations/{question.situation!.id}/update", ("title", "À la ferme"));
        game.Tap("Situation");
        var view = Application.GetPanel<SituationView>()!;
        game.WaitFor(() => view.IsOpen, "the dialog");
        game.Pass(0.6f);
        game.Tap(view.deleteSituationBtn);
        game.Tap("Yes");
        game.WaitFor(() => game.Sees(EditorPopUpText.Unseen), "the second question");
        Assert.Equal("À la ferme", view.situationTitle.Field.Value);
        game.Tap("Yes");
        game.WaitFor(() => !view.IsOpen, "its end");
        Assert.False(question.HasSituation);
    }

    /// <summary>Else the author would delete what a colleague has made, and never have seen it.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void WhoeverIsChoosingATemplateLeavesTheOneThatAColleagueHasGivenMeanwhile(bool inIsChosen)
    {
        using var game = WritingTests.Open(river);
        var question = Menu.QuestionHolder!.Model;
        game.Server.ElsewhereAsStaff(HttpMethod.Put, $"/v2/questions/{question.id}", ("templateId", "129"));
        game.Server.Fault("/v2/fields/*", "pass", inDelayMs: 60000, inTimes: -1, inMethod: "PUT");
        Application.GetSystem<QuizFieldContainerSystem>()!.AllFields[0].Object.GetAll<EditedText>().First().Field.Value = "Son cheval";
        game.Tap("Template");
        if (inIsChosen) WritingTests.Choose(game, "Sorting", "Ordonner des phrases");
        game.Pass(0.6f);
        game.Server.EndFaults();
        game.WaitFor(() => question.templateId == 129, "the colleague's template");
        game.Pass(0.6f);
        if (inIsChosen) game.Tap("Yes");
        game.WaitFor(() => game.Sees(EditorPopUpText.OtherTemplate), "the word about it");
        Assert.Empty(Open());
        WritingTests.WaitUntilSaved(game);
        Assert.Equal("129", Stored(game)[Name(question, "templateId")]);
    }

    /// <summary>Nobody has written in it yet.</summary>
    [Fact]
    public void AnOpenSituationShowsWhatAColleagueHasWrittenMeanwhile()
    {
        using var game = WritingTests.Open(river);
        var question = Menu.QuestionHolder!.Model;
        game.Server.ElsewhereAsStaff(HttpMethod.Put, $"/v2/questions/{question.id}", ("successMessage", "Bien !"));
        game.Server.ElsewhereAsStaff(HttpMethod.Post, $"/v2/situations/{question.situation!.id}/update", ("title", "À la ferme"));
        game.Server.Fault("/v2/questions/*", "pass", inDelayMs: 60000, inMethod: "PUT");
        Form.successMessage.Field.Value = "Bravo, Lina !";
        game.Tap("Situation");
        game.Pass(0.6f);
        game.Server.EndFaults();
        game.Tap("Yes");
        game.Pass(0.6f);
        var view = Application.GetPanel<SituationView>()!;
        Assert.Equal(("À la ferme", false), (view.situationTitle.Field.Value, view.saveButton.IsInteractable));
        view.situationTitle.Field.Value += " !";
        game.Tap("Save situation");
        game.WaitFor(() => !view.IsOpen, "the save");
        Assert.Equal("À la ferme !", Stored(game)[Name(question.situation!, "title")]);
    }

    /// <summary>It takes a moment, and the button is there meanwhile.</summary>
    [Theory]
    [InlineData("Add a field")]
    [InlineData("Add inside")]
    public void AnAnswerCanBeAddedWhileAnOvertakenQuestionIsLoadedAgain(string inButton)
    {
        using var game = WritingTests.Open("Year 5", "English", "Picture games", "The picture box");
        var question = QuestionFieldTests.OfKind(60);
        GoTo(question);
        game.Step();
        var before = question.Fields.Count;
        game.Server.ElsewhereAsStaff(HttpMethod.Put, $"/v2/questions/{question.id}", ("successMessage", "Bien !"));
        // The save is refused at once, and what the question is asked for then takes long.
        game.Server.Fault("/v2/questions/*", "pass", inMethod: "PUT");
        game.Server.Fault("/v2/questions/*", "pass", inDelayMs: 60000, inMethod: "PUT");
        Form.successMessage.Field.Value = "Bravo, Lina !";
        game.WaitFor(() => game.Server.HasFaulted, "the question's way");
        game.Tap(inButton);
        game.Pass(0.3f);
        game.Picture("two-authors-" + inButton);
        game.Server.EndFaults();
        game.Tap("Yes");
        game.WaitFor(() => question.Fields.Count > before, "the answer");
        game.Pass(0.6f);
        Assert.Equal(before + 1, question.Fields.Count);
    }

    /// <summary>Both wrote a first one. Nobody is told that a colleague was there when it was only the answer that got lost.</summary>
    [Fact]
    public void TheSituationOfAColleagueStaysAndTheOwnWordsCanBeTakenAlong()
    {
        using var first = WritingTests.Open(river);
        using var second = StaffSignInTests.AtTree(first);
        WritingTests.GoIn(second, river, inIsInUse: true);
        var icon = Application.GetEditorModel()!.chapterIconsHolder.Icons[0];
        first.Server.Fault("/v2/situations/*/update", "lose", inTimes: 5, inMethod: "POST");
        WriteSituation(second, "Le héron");
        second.Pass(2);
        // The author writes on, and what was written first doesn't come last.
        var view = Application.GetPanel<SituationView>()!;
        second.Tap(view.Object.Find("Close")!.Get<Button>()!);
        second.WaitFor(() => !view.IsOpen, "the end of the dialog");
        second.Tap("Situation");
        second.Pass(0.6f);
        view.inputField.Field.Value = "Il pêche.";
        view.SubmitIcon(icon);
        second.Tap("Save situation");
        second.WaitFor(() => !view.IsOpen, "the save", 60);
        WritingTests.WaitUntilSaved(second);
        second.Pass(1);
        Assert.Null(second.Find("Ok") ?? second.Find("Yes"));

        WriteSituation(first, "La loutre");
        first.WaitFor(() => first.Sees(EditorPopUpText.ChangedSituation), "the offer");
        first.Pass(0.5f);
        first.Picture("two-authors-situations");
        first.Tap("Yes");
        first.WaitFor(() => first.Host.ReadClipboard().Contains("La loutre", StringComparison.Ordinal), "the words");
        view = Application.GetPanel<SituationView>()!;
        Assert.Equal(("Le héron", "Il pêche.", icon.id), (view.situationTitle.Field.Value, view.inputField.Field.Value, view.GetCurrentIcon));
        // From now on each writes in the same one.
        view.situationTitle.Field.Value = "Au bord de l’eau";
        first.Tap("Save situation");
        first.WaitFor(() => !view.IsOpen, "the save");
        var stored = Stored(first);
        var situation = Menu.QuestionHolder!.Model.situation!;
        Assert.Equal(("Au bord de l’eau", "Il pêche.", $"{icon.id}"), (stored[Name(situation, "title")], stored[Name(situation, "text")], stored[Name(situation, "iconId")]));
    }

    [Fact]
    public void TwoToolsOfOneAccountLeaveEachOthersSituation()
    {
        using var first = WritingTests.Open(river);
        using var second = new GameSession(inSection: AppSection.Editor, inBeside: first);
        StaffSignInTests.SignIn(second, "1234");
        second.WaitForScene("MainEditor");
        second.Pass(0.5f);
        WritingTests.GoIn(second, river);
        WriteSituation(second, "Le héron");
        second.WaitFor(static () => !Application.GetPanel<SituationView>()!.IsOpen, "the save");
        WriteSituation(first, "La loutre");
        first.WaitFor(() => first.Sees(EditorPopUpText.ChangedSituation), "the word about it");
    }

    /// <summary>For the first question that has none.</summary>
    static void WriteSituation(GameSession inGame, string inTitle)
    {
        Switch(inGame);
        GoTo(Chapter.Exercises.SelectMany(static exercise => exercise.Questions).First(static question => !question.HasSituation));
        inGame.Step();
        inGame.Tap("Situation");
        var view = Application.GetPanel<SituationView>()!;
        inGame.WaitFor(() => view.IsOpen, "the dialog");
        inGame.Pass(0.6f);
        (view.situationTitle.Field.Value, view.inputField.Field.Value) = (inTitle, "Au matin.");
        inGame.Tap("Save situation");
    }

    [Theory]
    [InlineData(false, false)]
    [InlineData(true, false)]
    [InlineData(true, true)]
    public void AnExerciseThatAColleagueHasDeletedTakesNoNewQuestionOrOrder(bool inIsMove, bool inLivesOn)
    {
        using var game = WritingTests.Open(river);
        var exercise = Menu.SelectedGroupQuestion!.Model;
        if (inLivesOn) game.Server.ElsewhereAsStaff(HttpMethod.Put, $"/v2/questions/{exercise.Questions[0].id}", ("exerciseId", $"{Chapter.Exercises[1].id}"));
        game.Server.ElsewhereAsStaff(HttpMethod.Delete, $"/v2/exercises/{exercise.id}");
        if (inIsMove) game.Tap("Move down");
        else
        {
            game.Tap("New question");
            WritingTests.Choose(game, "Other", "Résumé");
        }
        game.WaitFor(() => !Chapter.Exercises.Contains(exercise) && game.Sees(EditorPopUpText.Deleted), "its end");
        game.Pass(0.5f);
        game.Tap("Ok");
        WritingTests.WaitUntilSaved(game);
        Assert.Equal(Chapter.Exercises[0], Menu.SelectedGroupQuestion!.Model);
    }

    static string RecordOf(string inKey) => inKey[..inKey.LastIndexOf(' ')];

    sealed record Errand(string Name, int Author, string Method, Action<GameSession, Action> Do, bool Deletes = false);

    /// <summary>What changes more than a value. Each happens once, in an order of its own, while both go on writing.</summary>
    static List<Errand> Errands(SortedDictionary<string, string> inExpected)
    {
        // Each tool has records of its own.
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
            // One frame puts the form in its place.
            inGame.Step();
            inGame.Tap("Situation");
            var view = Application.GetPanel<SituationView>()!;
            inGame.WaitFor(() => view.IsOpen, "the dialog");
            (inKey == "title" ? view.situationTitle : view.inputField).Field.Value = inExpected[Name(question.situation!, inKey)] = "Le vent " + inKey;
            inGame.Tap("Save situation");
            inGame.WaitFor(() => !view.IsOpen, "its end");
            inDone();
        }
        // The colleague may have written there, and then the author is asked again.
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
                Forget(question, question);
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
            // One writes the title of a situation, the other one its text.
            new("a situation gets another title", 0, "POST", (game, done) => ChangeSituation(game, "title", done)),
            new("a situation gets another text", 1, "POST", (game, done) => ChangeSituation(game, "text", done)),
            new("the exercises get another order", 1, "POST", (_, done) =>
            {
                List<ExerciseModel> order = [Exercise(0), Exercise(1), Exercise(2), Exercise(4), Exercise(3)];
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
