using Norvel.App;
using Norvel.Data;
using Norvel.Shell.Transition;

namespace Norvel.Tests;

public class CurtainTests
{
    [Fact]
    public void TheCurtainCoversTheChangeOfScenesAndOpensWhenItIsAskedToEarly()
    {
        using var game = new GameSession();
        StartTests.Stub(game, PlayerSceneName.Authentication, PlayerSceneName.MainApp);
        game.LeaveIntro();
        game.Models.tumbo = new TumboModel { id = 3 };
        var curtain = Application.GetSystem<MainAppTransitionSystem>()!;
        var isCovered = false;
        curtain.PlayLoadTransition(() => isCovered = true);
        game.Pass(0.3f);
        game.Picture("curtain-closing");
        Assert.False(isCovered || curtain.transitionPanel.isLoadingCompleted);
        curtain.PlayResetTransition();
        game.WaitFor(() => isCovered, "the covered screen", 2);
        game.Picture("curtain-closed");
        game.Open(PlayerSceneName.MainApp);
        game.WaitFor(() => !curtain.transitionPanel.IsOpen, "the free screen", 2);
        Assert.True(curtain.transitionPanel.isLoadingCompleted);
    }

    [Fact]
    public void TheQuestionWhetherToGoBackGoesWithTheCurtain()
    {
        using var game = HubGame.Open();
        var curtain = Application.GetSystem<MainAppTransitionSystem>()!;
        curtain.PlayLoadTransition();
        game.Tap("Cancel");
        game.WaitFor(() => game.Find("Yes") != null, "the question");
        curtain.PlayResetTransition();
        game.WaitFor(() => game.Find("Yes") == null && !curtain.transitionPanel.IsOpen, "the free screen", 3);
        game.Tap("Learn");
        game.WaitForScene(PlayerSceneName.SubjectChapterSelection);
    }
}
