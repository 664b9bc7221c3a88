using Norvel.App;
using Norvel.Data;
using Norvel.Editor.Loading;
using Norvel.Editor.Tree;
using Norvel.Engine;
using Norvel.Server;

namespace Norvel.Tests;

public class TreeTests
{
    internal static MainButton Entry(GameSession inGame, string inName)
    {
        MainButton? Find() => inGame.Host.Scenes.Active.GetAll<MainButton>().FirstOrDefault(entry => entry.Object.ActiveInTree && entry.LabelText.Value == inName);
        inGame.WaitFor(() => Find() != null, inName);
        return Find()!;
    }

    static void Walk(GameSession inGame, params string[] inNames)
    {
        foreach (var name in inNames) inGame.Tap(Entry(inGame, name));
    }

    [Fact]
    public void AnAuthorCreatesAChapterOpensItAndFindsThePlaceAgain()
    {
        using var game = StaffSignInTests.AtTree();
        Walk(game, "Year 3", "Français", "Lecture");
        Entry(game, "Au bord de la rivière");
        game.Tap("New Chapter");
        game.WaitFor(() => game.Host.Keyboard.Focused is InputField, "the form");
        var create = game.Find("Create it")!.Get<Button>()!;
        Assert.False(create.IsInteractable);
        game.Type("Les oiseaux");
        game.Picture("editor-new-chapter");
        game.WaitFor(() => create.IsInteractable, "the chapter types");
        game.Tap("Create it");
        game.WaitFor(() => game.Find("Create it") == null && Application.GetEditorModel()!.selectedChapter?.title == "Les oiseaux", "the new chapter in the tree");
        game.Pass(0.5f);
        game.Picture("editor-tree-chapter");
        game.Tap("Edit chapter");
        game.WaitForScene("MainEditorLoading");
        game.Pass(0.1f);
        game.Picture("editor-chapter-loading");
        game.WaitForScene("InEditor");
        Assert.True(game.Sees("Les oiseaux"));

        game.Restart();
        game.WaitFor(() => game.Scene == "MainEditor" && Application.GetEditorModel()!.selectedChapter?.title == "Les oiseaux", "the place of the last time");
        // The program ended while the chapter was open, so the chapter is only now released for colleagues.
        game.WaitFor(() => game.Server.Requests().Exists(static request => request.Contains("/unlock", StringComparison.Ordinal)), "the end of the mark");
        game.Pass(0.5f);
        game.Picture("editor-tree-again");
    }

    /// <summary>
    /// The author gives the new chapter another type than the one that is open in the tree. The chapters of each type are numbered separately.
    /// </summary>
    [Fact]
    public void AChapterOfAnotherTypeComesLastThere()
    {
        using var game = StaffSignInTests.AtTree();
        Walk(game, "Year 3", "Français");
        game.WaitFor(() => game.Sees("Choose a chapter type first"), "what comes next");
        Walk(game, "Numbers");
        game.Tap("New Chapter");
        var panel = Application.GetPanel<CreateDataPanel>()!;
        game.WaitFor(() => game.Host.Keyboard.Focused is InputField && panel.chapterTypeDropDown.SelectedItem != null, "the form");
        game.Type("Les oiseaux");
        game.Tap(panel.chapterTypeDropDown.mainButton);
        game.Pass(0.2f);
        game.Tap(panel.chapterTypeDropDown.Items.First(static item => item.Label == "Lecture"));
        game.WaitFor(() => panel.indexField.Value != "1", "its place");
        game.Tap("Create it");
        game.WaitFor(() => game.Find("Create it") == null && Application.GetEditorModel()!.selectedChapter?.title == "Les oiseaux", "the new chapter");
        var chapters = Application.GetEditorModel()!.selectedChapterType!.chapters;
        Assert.Equal("Les oiseaux", chapters.MaxBy(static chapter => chapter.index)!.title);
        Assert.InRange(chapters.Count, 2, 100);
    }

    [Fact]
    public void AListThatFailedIsTriedAgainAndAColleaguesChapterIsAskedFor()
    {
        using var game = StaffSignInTests.AtTree();
        game.Server.OpenElsewhere(304);
        game.Server.Fault("/v2/levels/3/subjects/1/chapter-types/*/chapters", inStatus: 500);
        Walk(game, "Year 3", "اللغة العربية", "القراءة");
        game.WaitFor(() => game.Sees("This list did not load"), "the failure");
        game.Pass(0.5f);
        game.Tap("Ok");
        game.Pass(0.5f);
        game.Picture("editor-tree-failed");
        game.Tap("Note button");
        game.WaitFor(() => game.Sees("in use"), "the colleague's mark");
        var taken = game.Host.Scenes.Active.GetAll<MainButton>().First(static entry => entry.GetModel<ChapterModel>()?.id == 304);
        game.Tap(taken);
        game.Tap("Edit chapter");
        game.WaitFor(() => game.Sees("Somebody else is working on this chapter"), "the question");
        game.Tap("No");
        game.Pass(0.5f);
        game.Picture("editor-tree-arabic");
        // The author opened the chapter second and leaves first. The colleague's mark "in use" must remain.
        game.Tap("Edit chapter");
        game.Tap("Yes");
        game.WaitForScene("InEditor");
        game.Tap("Leave chapter");
        game.WaitForScene("MainEditor");
        game.WaitFor(() => game.Sees("in use"), "the colleague's mark again");
    }

    /// <summary>The new entry appears in the tree late. By then the author has selected a chapter and is being asked whether to open it.</summary>
    [Theory]
    [InlineData("New Level", "Yes")]
    [InlineData("New Chapter", "Yes")]
    [InlineData("New Chapter", "No")]
    public void ALateEntryDoesNotLeadAwayFromTheSelectedChapter(string inNew, string inAnswer)
    {
        using var game = StaffSignInTests.AtTree();
        game.Server.OpenElsewhere(321);
        Walk(game, "Year 3", "Français", "Lecture");
        Entry(game, "Au bord de la rivière");
        game.Server.Fault(inNew == "New Level" ? "/v3/levels" : "/v2/chapters", "cut", inTimes: -1, inMethod: "POST");
        game.Tap(inNew);
        game.WaitFor(() => game.Host.Keyboard.Focused is InputField, "the form");
        game.Type("Les oiseaux");
        game.Tap("Create it");
        game.Pass(1);
        game.Tap("Close");
        game.Pass(0.5f);
        Walk(game, "Au bord de la rivière");
        game.Tap("Edit chapter");
        game.WaitFor(() => game.Sees("Somebody else is working on this chapter"), "the question");
        game.Server.EndFaults();
        game.WaitFor(static () => Application.GetSystem<SavingDesk>()!.Unsaved == 0, "what is new");
        game.Pass(1);
        game.Tap(inAnswer);
        if (inAnswer == "Yes")
        {
            game.WaitForScene("InEditor");
            game.Picture("tree-late");
            Assert.True(game.Sees("Year 3") && game.Sees("Au bord de la rivière"));
            return;
        }
        Entry(game, "Les oiseaux");
        game.WaitFor(static () => Application.GetEditorModel()!.selectedChapter?.id == 321, "the chapter that was chosen");
    }

    [Fact]
    public void ARefusedSubjectKeepsWhatWasTyped()
    {
        using var game = StaffSignInTests.AtTree();
        Walk(game, "Year 5");
        Entry(game, "Français");
        game.Tap("New Subject");
        game.WaitFor(() => game.Host.Keyboard.Focused is InputField, "the form");
        game.Type("Informatique");
        game.Tap("Français");
        game.Server.Fault("/v3/subjects", inStatus: 500);
        game.Tap("Create it");
        game.Tap("Ok");
        game.Pass(0.5f);
        game.Tap("Create it");
        game.WaitFor(() => game.Find("Create it") == null && Application.GetEditorModel()!.selectedSubject?.title == "Informatique", "the new subject in the tree");
        Assert.Equal(ContentLanguage.French, Application.GetEditorModel()!.selectedSubject!.Language);
    }

    /// <summary>Requests wait for the connection. Each response belongs to the level that was requested, whichever is selected by then.</summary>
    [Fact]
    public void LateAnswersGoToTheirOwnLevel()
    {
        using var game = StaffSignInTests.AtTree();
        game.Server.Stop();
        Walk(game, "Year 3", "Year 5");
        game.WaitFor(() => game.Sees("Waiting for the connection"), "a word about it");
        game.Picture("editor-tree-offline");
        game.Server.Start();
        game.WaitFor(() => !game.Sees("Waiting for the connection") && !game.Sees("One moment"), "the subjects");
        var levels = Application.GetEditorModel()!.levels;
        game.WaitFor(() => levels.Take(2).All(static level => level.subjects.Count > 0), "both answers");
        Assert.All(levels.Take(2), static level => Assert.All(level.subjects, subject => Assert.Equal(level.id, subject.levelId)));
        Assert.Equal("Year 5", Application.GetEditorModel()!.selectedLevel!.name);
    }

    [Fact]
    public void WithoutAConnectionAnAuthorLeavesTheChapterThatLoads()
    {
        using var game = StaffSignInTests.AtTree();
        Walk(game, "Year 3", "Français", "Lecture", "Au bord de la rivière");
        game.Server.Fault("/v2/getConfig", "pass", inDelayMs: 60000);
        game.Tap("Edit chapter");
        game.WaitForScene("MainEditorLoading");
        game.WaitFor(() => game.Server.Requests().Exists(static r => r.Contains("chapter-types ", StringComparison.Ordinal) || r.EndsWith("/v2/chapter-types", StringComparison.Ordinal)), "the first list");
        // While the lists are loading, the chapter keeps the picture that it has in the tree.
        game.WaitFor(static () => Application.GetEditorModel()!.levelIconsHolder.Icons.Count == 1, "the chapter's own picture");
        Assert.True(Application.GetPanel<LoadingView>()!.Object.Find("Image")!.Get<Image>()!.Picture.IsAlive());
        game.Server.Stop();
        // Requests that have not been sent wait for the connection. The one that was under way has failed.
        game.WaitFor(() => game.Sees("Waiting for the connection") || game.Sees("did not load completely"), "a word about it");
        game.Picture("editor-loading-offline");
        // The failed request may show a message first.
        game.WaitFor(() =>
        {
            game.Press(Key.Escape);
            return game.Scene == "MainEditor";
        }, "the way back");
        game.Server.Start();
        game.WaitFor(() => Application.GetEditorModel()!.selectedChapter != null, "the chapter in the tree");
    }

    [Fact]
    public void AnAuthorCanLeaveAChapterThatIsStillLoading()
    {
        using var game = StaffSignInTests.AtTree();
        Walk(game, "Year 3", "Français", "Lecture", "Au bord de la rivière");
        game.Server.Fault("/v2/chapters/*/vocals", "pass", inDelayMs: 600_000);
        game.Tap("Edit chapter");
        game.WaitForScene("MainEditorLoading");
        game.Pass(1);
        Assert.Null(game.Find("Back"));
        game.Pass(1.5f);
        game.Picture("editor-loading-long");
        game.Tap("Back");
        game.WaitForScene("MainEditor");
        game.Server.EndFaults();
        game.WaitFor(() => game.Find("Edit chapter") != null, "the chapter in the tree");
    }

    [Fact]
    public void AChapterWithoutItsSettingsIsNotOpened()
    {
        using var game = StaffSignInTests.AtTree();
        Walk(game, "Year 3", "Français", "Lecture", "Au bord de la rivière");
        game.Server.Fault("/v2/getConfig", inStatus: 500, inTimes: 2);
        game.Tap("Edit chapter");
        game.WaitFor(() => game.Sees("did not load completely"), "the failure");
        game.Pass(0.5f);
        game.Tap("Ok");
        game.Pass(0.5f);
        game.Picture("editor-loading-failed");
        game.Tap("Again");
        game.WaitFor(() => game.Find("Ok") != null, "the second failure");
        game.Tap("Ok");
        game.Tap("Back");
        game.WaitForScene("MainEditor");
        game.WaitFor(() => game.Find("Edit chapter") != null && Application.GetEditorModel()!.selectedChapter != null, "the chapter in the tree");
        game.Tap("Edit chapter");
        game.WaitForScene("InEditor");
    }
}
