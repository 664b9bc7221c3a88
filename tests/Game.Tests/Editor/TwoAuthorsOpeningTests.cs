using Norvel.App;
using Norvel.Data;
using Norvel.Editor;
using Norvel.Editor.Chapter;
using Norvel.Editor.Fields;
using Norvel.Editor.Pickers;
using Norvel.Editor.Situations;
using Norvel.Engine;
using Norvel.Server;
using Norvel.Ui;

namespace Norvel.Tests;

/// <summary>How two authors open a chapter and leave it.</summary>
public class TwoAuthorsOpeningTests : TwoAuthors
{
    /// <summary>The question whether to open a chapter in use may stay on the screen for long.</summary>
    [Fact]
    public void AnAuthorWhoEntersLateSeesTheLatestChapter()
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

    /// <summary>
    /// The list of chapters may have been loaded long before the colleague opened the chapter. An author who then decides not to open it must not
    /// mark it as in use.
    /// </summary>
    [Fact]
    public void OpeningAChapterInUseAsksFirstAndCanBeCancelled()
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

        // This works only if the tool doesn't ask whether to open a chapter in use.
        static void GoInAgain(GameSession inGame)
        {
            inGame.Tap("Leave chapter");
            inGame.WaitForScene("MainEditor");
            inGame.WaitFor(static () => Application.GetEditorModel()!.selectedChapter != null, "the place of the last time");
            WritingTests.GoIn(inGame);
        }
    }

    /// <summary>The back-end releases the chapter, but its responses get lost. If leaving fails, the chapter is marked as in use again.</summary>
    [Theory]
    [InlineData(1, false)]
    [InlineData(3, true)]
    public void LeavingOverABadConnectionReleasesTheChapterOrStaysInIt(int inLost, bool inStays)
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

    [Fact]
    public void ALateLockDoesNotKeepColleaguesOut()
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
}
