using Norvel.Accounts.SignUp;
using Norvel.App;
using Norvel.Engine;

namespace Norvel.Tests;

public class YearTests
{
    /// <summary>
    /// The child's school year no longer exists. The child has to choose another one before the hub opens, also when a notification leads there.
    /// </summary>
    [Theory]
    [InlineData("ar", false, false)]
    [InlineData("en", true, false)]
    [InlineData("fr", false, true)]
    public void AChildWhoseYearIsGoneChoosesOneAndKeepsIt(string inLanguage, bool inByMessage, bool inSinceTheStart)
    {
        const int Pupil = 1002;
        using var game = new GameSession(inParent: "20000001", inLanguage: inLanguage);
        if (!inSinceTheStart) game.Server.EndYear(Pupil);
        game.LeaveIntro();
        game.WaitForScene(PlayerSceneName.ParentHome);
        if (inSinceTheStart) game.Server.EndYear(Pupil);
        if (inByMessage) MessageTests.Accept(game, Pupil, "12");
        else game.Tap(game.Models.parentChildren!.Find(static child => child.id == Pupil)!.fullName);
        game.WaitForScene(PlayerSceneName.SelectLevel);
        game.WaitFor(() => game.Find("Level") != null, "the years");
        var submit = game.Find("Go on")!.Get<Button>()!;
        Assert.False(submit.IsInteractable);
        var cards = game.Host.Scenes.Active.GetAll<LevelCardButton>().ToList();
        game.Tap(cards[0]);
        game.Tap(cards[^1]);
        game.Pass(0.5f);
        game.Picture("year-" + inLanguage);
        game.Server.Fault($"/v3/students/{Pupil}", inStatus: 503, inMethod: "POST");
        game.Tap("Go on");
        game.Tap("Later");
        game.Pass(1);
        // The user already knows that the server is overloaded, so no second message appears.
        Assert.Null(game.Find("Ok"));
        game.Server.Fault($"/v3/students/{Pupil}", inStatus: 500, inMethod: "POST");
        game.Tap("Go on");
        game.Tap("Ok");
        game.Tap("Go on");
        game.WaitForScene(PlayerSceneName.MainApp);
        Assert.NotEmpty(game.WaitForSubjects());
        Assert.Equal(cards[^1].Data!.id, game.Models.selectedLevel!.id);

        game.Restart();
        game.LeaveIntro();
        game.WaitForScene(PlayerSceneName.ParentHome);
        game.Tap(game.Models.parentChildren!.Find(static child => child.id == Pupil)!.fullName);
        game.WaitForScene(PlayerSceneName.MainApp);
    }
}
