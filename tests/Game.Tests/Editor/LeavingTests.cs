using Norvel.App;
using Norvel.Editor.Arrange;
using Norvel.Editor.Chapter;
using Norvel.Editor.SignIn;
using Norvel.Editor.Situations;
using Norvel.Engine;
using Norvel.Server;

namespace Norvel.Tests;

/// <summary>Changes that the back-end has not carried out yet count like texts that aren't saved.</summary>
public class LeavingTests
{
    internal static void Ask(GameSession inGame, string inFor)
    {
        switch (inFor)
        {
            case "a new exercise": inGame.Tap("New exercise"); break;
            case "a new answer": inGame.Tap("Add a field"); break;
            case "a new tag" or "no tag" or "another order":
                inGame.Tap("Arrange");
                inGame.Pass(0.5f);
                if (inFor == "a new tag")
                {
                    inGame.Tap(Application.GetPanel<MenuElementEditor>()!.tags.newTagText);
                    inGame.Type("lecture");
                    inGame.Press(Key.Enter);
                    break;
                }
                if (inFor == "another order") inGame.Tap("Exercise down");
                inGame.Tap(inFor == "no tag" ? "Delete tag" : "Save order");
                inGame.Tap("Yes");
                break;
            default: AwaitedTests.Ask(inGame, inFor); break;
        }
        inGame.Pass(1);
    }

    static void CloseWindow(GameSession inGame) => inGame.Host.Post(new InputEvent(InputKind.CloseRequested));

    /// <summary>The author is told that there is no connection and writes on, so the chapter must not close when the connection is back.</summary>
    [Fact]
    public void AChapterThatCouldNotBeLeftStaysOpen()
    {
        using var game = AwaitedTests.Open(out _);
        game.Server.Stop();
        game.Tap("Leave chapter");
        game.WaitFor(() => game.Find("Ok") != null, "the word about it", 60);
        game.Tap("Ok");
        game.Server.Start();
        game.Pass(20);
        Assert.Equal("InEditor", game.Scene);
    }

    [Theory]
    [InlineData("no question")]
    [InlineData("no exercise")]
    [InlineData("no answer")]
    [InlineData("another template")]
    [InlineData("a new exercise")]
    [InlineData("a new answer")]
    [InlineData("a new tag")]
    [InlineData("no tag")]
    [InlineData("another order")]
    public void ClosingTheWindowAsksAboutUnsavedChanges(string inFor)
    {
        using var game = AwaitedTests.Open(out _);
        game.Server.Stop();
        Ask(game, inFor);
        game.WaitFor(() => game.Sees("No connection. 1 change waits"), "the word about it", 60);
        CloseWindow(game);
        game.WaitFor(() => game.Sees("1 change is not saved yet and may get lost. Leave anyway?"), "the question");
        game.Pass(0.5f);
        game.Picture("leaving-" + inFor);
        game.Tap("No");
        game.Pass(5);
        Assert.False(game.Host.CloseRequested);
        CloseWindow(game);
        game.WaitFor(() => game.Sees("Leave anyway?"), "the question");
        game.Server.Start();
        game.WaitFor(() => game.Host.CloseRequested, "the window's end, with the answer", 60);
    }

    /// <summary>Once the form is closed, nothing on the screen shows that the new level isn't saved.</summary>
    [Fact]
    public void SigningOutAsksAboutUnsavedChangesToTheContentTree()
    {
        using var game = StaffSignInTests.AtTree();
        game.Server.Stop();
        game.Tap("New Level");
        game.WaitFor(() => game.Host.Keyboard.Focused is InputField, "the form");
        game.Type("Year 9");
        game.Tap("Create it");
        game.WaitFor(() => game.Sees("Waiting for the connection"), "a word about it", 60);
        game.Tap("Close");
        game.Pass(0.5f);
        game.Tap("Log out");
        game.WaitFor(() => game.Sees("1 change is not saved yet and may get lost. Leave anyway?"), "the question");
        game.Pass(0.5f);
        game.Tap("No");
        game.Pass(0.5f);
        CloseWindow(game);
        game.WaitFor(() => game.Sees("1 change is not saved yet and may get lost. Leave anyway?"), "the question");
        game.Pass(5);
        Assert.False(game.Host.CloseRequested);
        game.Server.Start();
        game.WaitFor(() => game.Host.CloseRequested, "the window's end, with the answer", 60);
        Assert.Contains(Application.GetEditorModel()!.levels, static level => level.name == "Year 9");
    }

    /// <summary>The back-end has refused the typed words, and the device can't store them either.</summary>
    [Fact]
    public void LeavingAsksAboutDataThatAFullDiskCouldNotStore()
    {
        using var game = WritingTests.Open("Year 3", "Français", "Lecture", "Au bord de la rivière");
        var inTheWay = Path.Combine(game.Host.Options.DataFolder, "settings.json.new");
        game.Host.Settings.Flush();
        Directory.CreateDirectory(inTheWay);
        game.Server.Fault("/v2/questions/**", inStatus: 500, inMethod: "PUT");
        game.Tap("Success message");
        game.Type("Bravo");
        game.WaitFor(() => game.Sees("1 change is not saved"), "the word about it");
        CloseWindow(game);
        game.WaitFor(() => game.Sees("the disk may be full"), "the question");
        game.Pass(0.5f);
        game.Picture("leaving-full-disk");
        game.Tap("No");
        game.Pass(0.5f);
        Assert.False(game.Host.CloseRequested);
        Application.GetSystem<EditorSignInSystem>()!.TryLeave();
        game.WaitFor(() => game.Sees("the disk may be full"), "the question before signing out");
        game.Pass(0.5f);
        game.Tap("No");
        game.Pass(0.5f);
        Directory.Delete(inTheWay);
        CloseWindow(game);
        game.WaitFor(() => game.Sees("Close now?"), "the next question");
        game.Tap("Yes");
        game.WaitFor(() => game.Host.CloseRequested, "the window's end");
    }

    /// <summary>The draft of a situation is stored on this device, like all typed words.</summary>
    [Fact]
    public void TheWindowCanBeClosedWhileASituationWaitsToBeSaved()
    {
        using var game = WritingTests.Open("Year 3", "Français", "Lecture", "Au bord de la rivière");
        game.Server.Stop();
        game.Tap("Situation");
        game.Pass(1);
        game.Tap(Application.GetPanel<SituationView>()!.inputField.Field);
        game.Type("x");
        SituationWritingTests.SaveAlone(game);
        game.WaitFor(() => game.Sees("No connection. 1 change waits"), "the word about it", 60);
        CloseWindow(game);
        game.WaitFor(() => game.Sees("Close now?"), "the question");
        game.Tap("Yes");
        game.WaitFor(() => game.Host.CloseRequested, "the window's end", 1);
    }

    /// <summary>The number of changes that “may get lost” doesn't include those that are stored on this device.</summary>
    [Fact]
    public void WordsInADeletedQuestionAreNotCountedAsAnotherChange()
    {
        using var game = AwaitedTests.Open(out _);
        game.Server.Stop();
        game.Tap("Success message");
        game.Type("Bravo");
        game.Pass(1);
        AwaitedTests.Ask(game, "no question");
        game.WaitFor(() => game.Sees("No connection. 1 change waits"), "the word about it", 60);
        var holder = Application.GetSystem<MenuSystem>()!.SelectedGroupQuestion!.Holders[1];
        var other = holder.Model;
        game.Tap(holder);
        game.Tap("Success message");
        game.Type("Bravo");
        game.WaitFor(() => game.Sees("No connection. 2 changes wait"), "the second one", 60);
        CloseWindow(game);
        game.WaitFor(() => game.Sees("1 change is not saved yet and may get lost. Leave anyway?"), "the question");
        game.Tap("Yes");
        game.WaitFor(() => game.Host.CloseRequested, "the window's end");
        Assert.Contains(KeptChanges.Of(321), change => change.path == $"/v2/questions/{other.id}");
    }

    /// <summary>The move isn't sent before the text is saved. Unlike the text, it isn't stored on this device.</summary>
    [Fact]
    public void ClosingTheWindowAsksAboutAMoveThatWaits()
    {
        using var game = WritingTests.Open("Year 3", "Français", "Lecture", "Au bord de la rivière");
        game.Tap("Arrange");
        game.Pass(0.5f);
        ArrangeTests.Choose(game, "Year 3", "Français", "Lecture", "Au bord de la rivière", "3");
        game.Server.Stop();
        Application.GetPanel<EditModePanel>()!.questionForm.successMessage.Field.Value = "Bravo";
        game.Tap("Move there");
        game.Tap("Yes");
        // The text may wait already when the author confirms the move.
        game.WaitFor(() => game.Sees("No connection. 1 change waits") && game.Sees("Waiting for the connection"), "the words about both", 60);
        CloseWindow(game);
        game.WaitFor(() => game.Sees("1 change is not saved yet and may get lost. Leave anyway?"), "the question");
        game.Pass(0.5f);
        game.Tap("No");
        game.Server.Start();
        game.WaitFor(() => game.Sees("Question moved successfully !"), "the move", 60);
        game.Pass(0.5f);
        game.Tap("Ok");
        WritingTests.WaitUntilSaved(game);
    }

    /// <summary>The screen is locked until the new exercise exists, which may take long. The question can be answered all the same.</summary>
    [Fact]
    public void TheQuestionWhetherToLeaveCanBeAnsweredOnALockedScreen()
    {
        using var game = AwaitedTests.Open(out _);
        game.Server.Fault("/v2/exercises", "pass", inDelayMs: 60000, inMethod: "POST");
        game.Tap("New exercise");
        game.Pass(1);
        CloseWindow(game);
        game.WaitFor(() => game.Sees("Leave anyway?"), "the question");
        game.Tap("Yes");
        game.WaitFor(() => game.Host.CloseRequested, "the window's end");
    }

    [Fact]
    public void LeavingTheChapterWaitsForADeletion()
    {
        using var game = AwaitedTests.Open(out _);
        game.Server.Fault("/v2/questions/*", "pass", inDelayMs: 60000, inMethod: "DELETE");
        AwaitedTests.Ask(game, "no question");
        game.Picture("leaving-deleting");
        Assert.True(game.Sees("Saving") && game.Sees("Deleting"));
        game.Tap("Leave chapter");
        game.WaitFor(() => game.Sees("1 change is not saved yet and may get lost. Leave anyway?"), "the question");
        game.Server.EndFaults();
        game.WaitForScene("MainEditor");
    }

    /// <summary>
    /// An author who left without the change makes it again. If the first request still arrived, there would be two exercises, or a question that
    /// the author has gone on with would disappear.
    /// </summary>
    [Theory]
    [InlineData("a new exercise", "POST")]
    [InlineData("no question", "DELETE")]
    [InlineData("another template", "PUT")]
    public void AChangeIsNotMadeAfterTheAuthorHasLeftWithoutIt(string inFor, string inMethod)
    {
        using var game = AwaitedTests.Open(out _);
        var before = UnheardTests.OrderOf(UnheardTests.Stored(game));
        game.Server.Fault("/v2/**", "cut", inTimes: -1, inMethod: inMethod);
        Ask(game, inFor);
        game.Tap("Leave chapter");
        game.WaitFor(() => game.Sees("1 change is not saved yet and may get lost. Leave anyway?"), "the question");
        game.Pass(0.5f);
        game.Tap("Yes");
        game.WaitForScene("MainEditor");
        game.WaitFor(static () => Application.GetEditorModel()!.selectedChapter != null, "the place of the last time");
        game.Server.EndFaults();
        WritingTests.GoIn(game);
        game.Pass(12);
        Assert.Equal(before, UnheardTests.OrderOf(UnheardTests.Stored(game)));
        Assert.Equal(before, UnheardTests.OrderOf(Application.GetEditorModel()!.selectedChapter!));
    }

    /// <summary>The first fields of the question are still being created.</summary>
    [Fact]
    public void LeavingWhileFieldsAreCreatedShowsNoError()
    {
        using var game = WritingTests.Open("Year 3", "Français", "Lecture", "Au bord de la rivière");
        game.Tap("New question");
        game.Server.Fault("/v2/fields", "lose", inTimes: 4, inMethod: "POST");
        WritingTests.Choose(game, "Selecting", "Vrai ou faux");
        game.Pass(2);
        game.Tap("Leave chapter");
        game.WaitFor(() => game.Scene == "MainEditor" || game.Sees("Leave anyway?"), "the way out");
        game.Pass(0.5f);
        if (game.Find("Yes") != null) game.Tap("Yes");
        game.WaitForScene("MainEditor");
        game.Pass(12);
        Assert.Null(game.Find("Ok"));
    }

    [Fact]
    public void ChangesAreNotSavedInTheNameOfTheNextAuthor()
    {
        using var game = WritingTests.Open("Year 3", "Français", "Lecture", "Au bord de la rivière");
        game.Server.Hire("nadia");
        var address = $"/v2/questions/{Application.GetSystem<MenuSystem>()!.QuestionHolder!.Model.id}";
        game.Server.Fault(address, "pass", inDelayMs: 60000, inMethod: "PUT");
        Application.GetPanel<EditModePanel>()!.questionForm.successMessage.Field.Value = "Bravo";
        game.Tap("Leave chapter");
        game.WaitFor(() => game.Sees("Leave anyway?"), "the question");
        game.Pass(0.5f);
        game.Tap("Yes");
        game.WaitForScene("MainEditor");
        game.WaitFor(() => Application.Interactive && game.Sees("Le zèbre sans rayures"), "the chapters");
        game.Tap("Log out");
        game.Pass(0.5f);
        game.Tap("Yes");
        game.WaitForScene("EditorAuthentication");
        StaffSignInTests.SignIn(game, "1234", "nadia");
        game.WaitForScene("MainEditor");
        game.Server.EndFaults();
        game.WaitFor(() => game.Lines.Exists(line => line.Contains($"{address} failed", StringComparison.Ordinal)), "the refusal");
        game.Pass(1);
        Assert.Single(game.Server.Requests(), request => request.StartsWith("PUT " + address, StringComparison.Ordinal));
    }
}
