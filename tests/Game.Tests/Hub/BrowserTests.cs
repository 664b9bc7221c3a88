using System.Numerics;
using Norvel.App;
using Norvel.Data;
using Norvel.Engine;
using Norvel.Figure;
using Norvel.PopUps;
using Norvel.Pupil.Unsent;
using Norvel.Shell.Browser;
using Norvel.Shell.Transition;
using Norvel.Ui;

namespace Norvel.Tests;

public class BrowserTests
{
    static GameSession AtSubjects(int inChild = 1, string inLanguage = "fr")
    {
        var game = HubGame.Open(inLanguage, inChild);
        game.Tap("Learn");
        game.WaitForScene(PlayerSceneName.SubjectChapterSelection);
        return game;
    }

    [Fact]
    public void APupilOpensAChapterAndReturnsToTheSamePlace()
    {
        using var game = AtSubjects();
        game.Tap("Sciences");
        game.Pass(0.6f);
        game.Press(Key.Enter);
        game.Tap("La matière");
        var chapter = game.Models.selectedSubject!.ChapterTypes[1].chapters[0];
        game.Tap(chapter.title);
        game.Pass(0.6f);
        game.Press(Key.Enter);
        game.WaitForScene(PlayerSceneName.GameLoading);
        game.WaitForScene(PlayerSceneName.InGame);
        var played = game.Models.selectedChapter!;
        Assert.Equal(chapter.id, played.id);
        Assert.Contains(game.Server.Requests(), static r => r.StartsWith("POST", StringComparison.Ordinal) && r.Contains("/achievements", StringComparison.Ordinal));
        foreach (var exercise in played.Exercises) (exercise.score!.stars, exercise.score.isDone) = (3, true);

        Application.LoadPlayerScene(PlayerSceneName.GameLoading);
        game.WaitForScene(PlayerSceneName.SubjectChapterSelection);
        bool ShowsAllStars(SceneObject? inPlace) => inPlace?.GetAll<Text>().Any(text => text.Value == $"{chapter.totalStars}/{chapter.totalStars}") == true;
        game.WaitFor(() => ShowsAllStars(game.Find(chapter.title)), "the new stars on the tile");
        game.Tap(chapter.title);
        game.WaitFor(() => ShowsAllStars(game.Find("Details")), "the new stars on the card");
        game.Tap("Close");
        game.Tap("Back");
        game.WaitFor(() => game.Find("Maths") != null, "the subjects");
        game.Tap("Back");
        game.WaitForScene(PlayerSceneName.MainApp);
    }

    /// <summary>The hub has loaded the subjects before a teacher writes the first lesson of one.</summary>
    [Fact]
    public void ASubjectOpensWithItsFirstLesson()
    {
        using var game = HubGame.Open();
        var subject = game.WaitForSubjects().First(static subject => subject.title == "Sciences");
        subject.isComingSoon = true;
        game.Tap("Learn");
        game.WaitForScene(PlayerSceneName.SubjectChapterSelection);
        game.WaitFor(() => !subject.isComingSoon, "the open subject");
        game.Tap("Sciences");
        game.Tap("Go");
        game.WaitFor(static () => Application.GetPanel<ChaptersPanel>() is { IsOpen: true }, "the chapters");
    }

    [Fact]
    public void TheCurtainUncoversTheChapters()
    {
        using var game = AtSubjects();
        game.Tap("Sciences");
        game.Tap("Go");
        game.WaitFor(static () => Application.GetPanel<ChaptersPanel>() != null && !Application.Need<MainAppTransitionSystem>().transitionPanel.IsOpen, "the open curtain");
        Assert.Equal(Vector2.One, Application.GetPanel<ChaptersPanel>()!.Object.GetAll<ChapterButton>().First().Rect.Scale);
    }

    [Fact]
    public void AmongManyChaptersTheOneThatWasPlayedIsShown()
    {
        using var game = AtSubjects();
        OpenEnglish(game);
        game.Pass(2);
        var chapters = game.Models.selectedSubject!.ChapterTypes[0].chapters;
        Assert.True(game.Find("Now")!.IsWithin(game.Find(chapters[0].title)!));
        chapters.AddRange(Enumerable.Range(1, 60).Select(static i => new ChapterModel(i) { title = "Chapter " + i, isUnlocked = true }));
        game.Models.selectedChapter = new ChapterModel(50);
        Application.GetPanel<ChaptersPanel>()!.GenerateChapters();
        // A tile above the visible rows doesn't delay those that the pupil sees.
        game.Pass(2);
        game.Picture("chapters-many");
        Assert.All(Application.GetPanel<ChaptersPanel>()!.Object.GetAll<ChapterButton>(), static tile => Assert.Equal(Vector2.One, tile.Rect.Scale));
        Assert.True(IsVisible(game, "Chapter 50"));
    }

    static bool IsVisible(GameSession inGame, string inChapter)
    {
        var tile = inGame.Find(inChapter)!.Rect;
        return inGame.Host.Display.Hit(tile.ToWorld(tile.Center))?.Object.IsWithin(tile.Object) == true;
    }

    [Fact]
    public void ASubjectOpensWhereThePupilGoesOn()
    {
        using var game = AtSubjects();
        OpenEnglish(game);
        var groups = game.Models.selectedSubject!.ChapterTypes;
        foreach (var chapter in groups[0].chapters) chapter.progress = 100;
        groups[1].chapters = [.. Enumerable.Range(1, 30).Select(static i => new ChapterModel(i) { title = "Chapter " + i, isUnlocked = true, totalExercises = 1, progress = i <= 20 ? 100 : 0 })];
        Application.GetPanel<ChaptersPanel>()!.GenerateChapterGroups();
        game.Pass(2);
        game.Picture("chapters-next");
        Assert.True(game.Find("Now")!.IsWithin(game.Find("Chapter 21")!));
        Assert.True(IsVisible(game, "Chapter 21"));
        // After play, the chapter that was played is visible, too. Chapter 20 ends the row above.
        game.Models.selectedChapter = new ChapterModel(20);
        Application.GetPanel<ChaptersPanel>()!.GenerateChapters();
        game.Pass(2);
        Assert.Equal((true, true), (IsVisible(game, "Chapter 20"), IsVisible(game, "Chapter 21")));
        // In a finished group, the tab that leads on stands out.
        ButtonLook ColoursOf(ChapterTypeModel inGroup) => game.Find(inGroup.name)!.Get<Button>()!.Dress().Colours;
        Assert.NotEqual(Look.Primary, ColoursOf(groups[0]));
        game.Tap(groups[0].name);
        game.Picture("chapters-finished");
        Assert.Equal(Look.Primary, ColoursOf(groups[1]));
    }

    [Fact]
    public void AChapterThatArrivesLateMovesNoOther()
    {
        using var game = AtSubjects();
        void Write(string inName) => game.Server.ElsewhereAsStaff(HttpMethod.Post, "/v2/chapters", ("name", inName), ("levelId", "3"), ("subjectId", "10"), ("chapterTypeId", "31"));
        for (var i = 1; i <= 20; i++) Write("Story " + i);
        OpenEnglish(game);
        game.WaitFor(() => game.Find("Story 20") != null, "the chapters");
        game.Pass(2);
        Application.GetPanel<ChaptersPanel>()!.Object.GetAll<ScrollView>().First().VerticalPosition = 0.2f;
        var tile = game.Find("Story 15")!;
        var place = tile.Rect.Position;
        Write("Story 21");
        Application.GetPanel<ChaptersPanel>()!.Refresh();
        game.WaitFor(() => game.Find("Story 21") != null, "the new chapter");
        // If the pupil is pressing the tile, the same chapter opens.
        Assert.Same(tile, game.Find("Story 15"));
        Assert.Equal((place, Vector2.One), (tile.Rect.Position, tile.Rect.Scale));
    }

    /// <summary>An author has created a chapter, but no exercise in it yet.</summary>
    [Fact]
    public void AChapterWithoutExercisesIsNotTheNextOne()
    {
        using var game = AtSubjects();
        OpenEnglish(game);
        game.Models.selectedSubject!.ChapterTypes[0].chapters.Insert(0, new ChapterModel(900) { title = "Empty", isUnlocked = true });
        Application.GetPanel<ChaptersPanel>()!.GenerateChapters();
        Assert.Equal([false, true], Application.GetPanel<ChaptersPanel>()!.Object.GetAll<ChapterButton>().Take(2).Select(static tile => tile.Object.Find("Now")!.Active));
    }

    [Fact]
    public void InAWideWindowEverythingStandsInLine()
    {
        using var game = AtSubjects();
        game.WaitFor(() => game.Find("Maths") != null, "the subjects");
        game.Host.Resize(1900, 600);
        game.Pass(1);
        game.Picture("subjects-wide");
        static float Right(Component inThing) => inThing.Rect.ToWorld(inThing.Rect.Max).X;
        var tiles = Application.GetPanel<SubjectsPanel>()!.Object.GetAll<SubjectButton>().ToList();
        Assert.DoesNotContain(1, tiles.GroupBy(static tile => MathF.Round(tile.Rect.Position.Y)).Select(static row => row.Count()));
        game.Host.Resize(1280, 720);
        // Only Arabic has enough chapters for a full row.
        game.Tap("اللغة العربية");
        game.Tap("Go");
        game.WaitFor(() => game.Find("القراءة") != null, "the chapters");
        game.Pass(2);
        game.Host.Resize(1900, 600);
        game.Pass(1);
        game.Picture("chapters-wide");
        var panel = Application.GetPanel<ChaptersPanel>()!.Object;
        Assert.Equal(panel.GetAll<ChapterButton>().Max(Right), panel.GetAll<ChapterGroupButton>().Max(Right), 2f);
    }

    [Theory]
    [InlineData(0.05f)]
    [InlineData(0.25f)]
    [InlineData(0.45f)]
    public void ADoubleClickOpensACardAndDoesNotCloseItAgain(float inApart)
    {
        using var game = AtSubjects();
        // The second time, the card is already loaded.
        for (var time = 0; time < 2; time++)
        {
            game.Tap("Sciences", 2, inApart);
            game.Pass(1);
            game.Tap("Close");
            game.Pass(1);
        }
    }

    [Fact]
    public void ASubjectSpeaksAsTheProgramDoesUnlessItIsALanguage()
    {
        using var game = AtSubjects();
        game.Tap("Sciences");
        game.WaitFor(() => game.Sees("C’est parti"), "the French word");
        game.Pass(1);
        game.Tap("Close");
        game.Tap("English");
        game.WaitFor(() => game.Sees("Let’s go!"), "the English word");
    }

    /// <summary>Chapters of a language subject are arranged in that language's direction, all others in the program's.</summary>
    [Theory]
    [InlineData("الرياضيات", true)]
    [InlineData("English", false)]
    public void ThePageOfASubjectRunsAsTheProgramDoesUnlessItIsALanguage(string inSubject, bool inFromRight)
    {
        using var game = AtSubjects(inLanguage: "ar");
        game.Tap(inSubject);
        game.Tap("Go");
        game.WaitFor(() => Application.GetPanel<ChaptersPanel>()?.Object.GetAll<ChapterButton>().Any() == true, "the chapters");
        game.Pass(2);
        game.Picture($"chapters-ar-{(inFromRight ? "right" : "left")}");
        var panel = Application.GetPanel<ChaptersPanel>()!.Object;
        foreach (var row in (Component[][])[[.. panel.GetAll<ChapterGroupButton>()], [.. panel.GetAll<ChapterButton>()]])
            Assert.Equal(inFromRight, row[0].Rect.Position.X > row[1].Rect.Position.X);
    }

    /// <summary>A title such as "10 - 4 = 6" has no letters that show its reading direction, so it is read like the chapter's language.</summary>
    [Theory]
    [InlineData("Maths", false)]
    [InlineData("اللغة العربية", true)]
    public void ASumAsAChaptersTitleIsReadAsTheChapterIs(string inSubject, bool inFromRight)
    {
        using var game = AtSubjects();
        game.Tap(inSubject);
        game.Tap("Go");
        game.WaitFor(() => Application.GetPanel<ChaptersPanel>()?.Object.GetAll<ChapterButton>().Any() == true, "the chapters");
        var tile = Application.GetPanel<ChaptersPanel>()!.Object.GetAll<ChapterButton>().First();
        tile.Data.title = "10 - 4 = 6";
        tile.BindData(tile.Data, Ui.Look.Subjects[0]);
        game.Tap(tile.Data.title);
        game.Pass(1);
        game.Picture($"chapter-sum-{(inFromRight ? "right" : "left")}");
        var titles = new[] { tile.Object, Application.GetPanel<SubjectChapterDetailsView>()!.Object }.Select(place => place.GetAll<Text>().First(text => text.Value == tile.Data.title));
        Assert.Equal([inFromRight, inFromRight], titles.Select(static text => text.Layout.RightToLeft));
    }

    [Theory]
    [InlineData("pass", 1, 60000)]
    [InlineData("status", 1, 0)]
    [InlineData("page", 2, 0)]
    public void WaitingForChaptersIsShownAndAFailureCanBeRetried(string inFault, int inTimes, int inDelayMs)
    {
        using var game = AtSubjects();
        game.Server.Fault("/v3/students/*/subjects/*/chapter-types", inFault, inStatus: 500, inTimes: inTimes, inDelayMs: inDelayMs);
        game.Tap("Maths");
        game.Tap("Go");
        if (inFault == "pass")
        {
            game.WaitFor(() => game.Sees("On prépare les leçons"), "a word about the wait");
            Assert.Null(Application.GetPanel<ChaptersPanel>());
            game.Server.EndFaults();
        }
        else game.Tap("On");
        game.WaitFor(() => game.Find("shape") == null, "the closed curtain");
        game.WaitFor(() => game.Find("shape") != null, "the curtain to open");
        Assert.Equal((true, false), (game.Find("Nombres") != null, game.Find("Maths") != null));
        game.Tap("Calcul");
        if (inFault != "pass") Assert.Equal(inTimes + 1, game.Server.Requests().Count(static r => r.Contains("chapter-types", StringComparison.Ordinal)));
    }

    static void OpenEnglish(GameSession inGame)
    {
        inGame.Tap("English");
        inGame.Tap("Go");
        inGame.WaitFor(static () => Application.GetPanel<ChaptersPanel>()?.Object.GetAll<ChapterButton>().Any() == true, "the chapters");
    }

    [Fact]
    public void ASubjectThatIsOpenedAgainGetsItsNewChapters()
    {
        using var game = AtSubjects();
        OpenEnglish(game);
        game.Tap("Back");
        var subject = game.Models.selectedSubject!;
        var (group, chapter) = (subject.ChapterTypes[1], subject.ChapterTypes[0].chapters[0]);
        // No other chapter of the year has this picture.
        var icon = Enumerable.Range(1000, 99).First(id => !game.Models.levelIconsHolder.Icons.Exists(known => known.id == id));
        game.Server.ElsewhereAsStaff(HttpMethod.Post, "/v2/chapters", ("name", "The moon"), ("levelId", "3"), ("subjectId", $"{subject.id}"), ("chapterTypeId", $"{group.id}"), ("index", "99"), ("iconId", $"{icon}"));
        // The back-end answers before it gets the pupil's latest stars, and the response takes long.
        game.Server.Fault("/v3/students/*/subjects/*/chapter-types", "late", inDelayMs: 60000);
        OpenEnglish(game);
        Assert.False(game.Sees("On prépare les leçons"));
        game.WaitFor(() => game.Server.HasFaulted, "the request for the chapters");
        var (pupil, stars) = (game.Models.PupilId, chapter.collectedStars + 3);
        PendingScores.Write(pupil, [new ScoreModel { exerciseId = chapter.id * 100 + 1, isDone = true, stars = 3, canUpdate = false }]);
        chapter.collectedStars = stars;
        Outbox.Send(game.Models.currentStudent!.id);
        game.WaitFor(() => PendingScores.Read(pupil).Count == 0, "the upload of the stars");
        game.Tap(group.name);
        game.Server.EndFaults();
        game.WaitFor(() => game.Find("The moon") != null, "the new chapter");
        Assert.Equal((stars, true), (subject.ChapterTypes[0].chapters[0].collectedStars, game.Models.levelIconsHolder.HasIcon(icon)));
    }

    [Theory]
    [InlineData("pass")]
    [InlineData("status")]
    [InlineData("cut")]
    public void ASubjectThatIsOpenedAgainStaysAsItIsWithoutNews(string inFault)
    {
        using var game = AtSubjects();
        OpenEnglish(game);
        game.Tap("Back");
        game.Server.Fault("/v3/students/*/subjects/*/chapter-types", inFault);
        OpenEnglish(game);
        var chapters = game.Models.selectedSubject!.ChapterTypes;
        game.WaitFor(() => game.Server.HasFaulted, "the request for the chapters");
        game.Pass(3);
        Assert.Equal((true, false), (game.Models.selectedSubject!.ChapterTypes == chapters, Application.Need<ServerMessages>().IsOpen));
    }

    [Fact]
    public void AChildDeletedOnAnotherDeviceIsLedBackToTheParentsHome()
    {
        using var game = AtSubjects();
        game.Server.Delete(game.Models.currentStudent!.id);
        game.Tap("Maths");
        game.Tap("Go");
        game.WaitFor(() => game.Sees("n’est plus dans votre compte"), "the reason");
        game.Pass(0.5f);
        game.Picture("deleted-elsewhere");
        game.Tap("Ok");
        game.WaitForScene(PlayerSceneName.ParentHome);
        Assert.Single(game.Models.parentChildren!);
    }

    [Fact]
    public void APupilWhoStopsWaitingReturnsToTheSubjects()
    {
        using var game = AtSubjects();
        game.Server.Fault("/v3/students/*/subjects/*/chapter-types", "pass", inDelayMs: 60000);
        game.Tap("Maths");
        game.Tap("Go");
        game.Tap("Cancel");
        game.Tap("Yes");
        game.Tap("Sciences");
        game.Tap("Go");
        game.Server.EndFaults();
        game.WaitFor(() => game.Find("Le vivant") != null, "the chapters", 90);
        Assert.Null(game.Find("Nombres"));
    }

    [Fact]
    public void SubjectsThatFailedToLoadCanBeRequestedAgain()
    {
        using var game = HubGame.Open();
        game.Models.selectedLevel!.Clear();
        game.Tap("Learn");
        game.WaitForScene(PlayerSceneName.SubjectChapterSelection);
        game.Pass(3);
        Assert.Equal(TumboState.Sad, game.Find("Note")!.Find("Tumbo")!.Get<TumboFigure>()!.State);
        game.Tap("On");
        game.WaitForScene(PlayerSceneName.MainLoading);
        game.WaitForScene(PlayerSceneName.MainApp);
        game.Tap("Learn");
        game.Tap("Maths");
    }

    [Fact]
    public void AYearWithoutSubjectsIsNoFailure()
    {
        using var game = HubGame.Open();
        (game.Models.selectedLevel!.subjects, game.Models.levelIconsHolder.Icons) = ([], []);
        game.Server.Fault("/v3/students/*/subjects", "status", 500);
        game.Tap("Learn");
        game.WaitForScene(PlayerSceneName.SubjectChapterSelection);
        game.WaitFor(() => game.Sees("encore rien à apprendre"), "a kind word");
        Assert.False(game.Sees("petit problème"));
        game.Picture("subjects-none");
        game.Tap("On");
        game.WaitForScene(PlayerSceneName.MainApp);
        // Meanwhile, teachers have written lessons.
        game.Server.EndFaults();
        game.Tap("Learn");
        game.Tap("Sciences");
        Assert.All(game.Models.selectedLevel.subjects, subject => Assert.True(game.Models.levelIconsHolder.HasIcon(subject.iconId)));
    }

    [Fact]
    public void LockedChaptersSaySoAndCannotBeOpened()
    {
        using var game = HubGame.Open(inChild: 1);
        // A teacher begins the first chapter of a subject, after the hub has loaded all others.
        game.Server.ElsewhereAsStaff(HttpMethod.Post, "/v2/chapters", ("name", "Colours"), ("levelId", "3"), ("subjectId", "50"), ("chapterTypeId", "61"));
        game.Tap("Learn");
        game.Tap("Arts");
        game.WaitFor(() => game.Sees("Couleurs"), "the card");
        Assert.True(game.Sees("Les leçons sont en anglais."));
        game.Pass(1);
        game.Tap("Go");
        game.Tap("Close");
        game.Tap("English");
        game.Tap("Go");
        game.WaitFor(() => game.Models.selectedSubject is { ChapterTypes.Count: > 0 }, "the chapters");
        var chapter = game.Models.selectedSubject!.ChapterTypes[0].chapters[0];
        chapter.isUnlocked = false;
        game.Tap(chapter.title);
        game.WaitFor(() => game.Sees("Locked"), "the lock");
        game.Pass(1);
        game.Tap("Go");
        game.Pass(1);
        Assert.Equal("SubjectChapterSelection", game.Scene);
        Assert.Null(game.Models.selectedChapter);
    }
}
