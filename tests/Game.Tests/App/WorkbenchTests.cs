using Norvel.App;
using Norvel.Engine;
using Norvel.Server;
using Norvel.Tools.Workbench;

namespace Norvel.Tests;

public class WorkbenchTests
{
    [Fact]
    public void ItIsLeftAndEnteredAgainByHoldingTheScreen()
    {
        using var game = HubGame.Open();
        var token = DataBaseManager.GetToken();
        Application.LoadPlayerScene(PlayerSceneName.Workbench);
        game.WaitForScene(PlayerSceneName.Workbench);
        bool IsOpen() => game.Find("Other scene") != null;
        void Hold(float inSeconds)
        {
            game.Host.Post(new InputEvent(InputKind.PointerDown) { X = 2, Y = 2 });
            game.Pass(inSeconds);
            game.Host.Post(new InputEvent(InputKind.PointerUp) { X = 2, Y = 2 });
            game.Pass(0.1f);
        }
        Hold(2.8f);
        Hold(2.8f);
        Assert.False(IsOpen());
        for (var visit = 0; visit < 2; visit++)
        {
            Hold(3.2f);
            game.Tap("Other scene");
            game.WaitForScene(PlayerSceneName.MainApp);
            Assert.Equal(token, DataBaseManager.GetToken());
            game.Pass(1);
            Hold(3.2f);
            game.Tap("Other scene");
            game.WaitForScene(PlayerSceneName.Workbench);
            game.Pass(1);
        }
        game.Picture("workbench");
    }

    [Fact]
    public void OldTextsAreTurnedStepByStep()
    {
        using var game = HubGame.Open();
        Application.LoadPlayerScene(PlayerSceneName.Workbench);
        game.WaitForScene(PlayerSceneName.Workbench);
        var tools = game.Host.Scenes.Active.GetAll<DevController>().ToList();
        var phrase = tools.Single(static tool => tool.phraseSplit != null).phraseSplit;
        phrase.originalString = "#The cat@ sat&down";
        phrase.FixString();
        Assert.Equal(("The cat& sat@down&", 12), (phrase.stringIterations[^1], phrase.stringIterations.Count));
        var math = tools.Single(static tool => tool.mathText != null).mathText;
        math.input = "3 &+&_&4";
        math.FixSplitors();
        math.SplitWords();
        math.GenerateWords();
        Assert.Equal(["3", "+", "4"], math.generatedWords.Select(static word => word.Content));
    }
}
