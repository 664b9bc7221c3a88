using System.Text;
using Norvel.App;
using Norvel.Engine;

namespace Norvel.Tests;

public class MessageTests
{
    [Theory]
    [InlineData("5", "MainApp")]
    [InlineData("0", "MainApp")]
    [InlineData("7", "MainApp")]
    [InlineData("8", "MainApp")]
    [InlineData("12", "Achievements")]
    public void AMessageLeadsToThePupilsScreenOnceTheParentAgrees(string inRedirectTo, string inScene)
    {
        using var game = new GameSession(inParent: "20000001");
        StartTests.Stub(game, PlayerSceneName.MainApp, PlayerSceneName.Achievements, PlayerSceneName.InGame);
        game.LeaveIntro();
        game.WaitForScene(PlayerSceneName.ParentHome);
        var pupil = game.Models.parentChildren![1];
        Hear(game, "Lina a gagné !", inRedirectTo, pupil.id);
        game.Tap("Yes");
        game.WaitForScene(inScene);
        Assert.Equal(pupil.id, game.Models.currentStudent!.id);
        Assert.NotEmpty(game.Models.selectedLevel!.Subjects);
    }

    [Fact]
    public void WhoeverHasSignedOutHearsNothing()
    {
        using var game = new GameSession(inParent: "20000001");
        game.LeaveIntro();
        game.WaitForScene(PlayerSceneName.ParentHome);
        Hear(game, "Avant");
        game.Tap("No");
        game.Tap("Sign out");
        game.Tap("Yes");
        game.WaitForScene(PlayerSceneName.Authentication);
        Push(game, "Trop tard");
        game.Pass(0.5f);
        SignInTests.EnterPhone(game);
        game.Type("1234");
        game.Press(Key.Enter);
        game.WaitForScene(PlayerSceneName.ParentHome);
        Hear(game, "De retour");
        Assert.DoesNotContain("Trop tard", game.Texts);
    }

    /// <summary>Sends a message to the parent's devices until this one shows it.</summary>
    static void Hear(GameSession inGame, string inTitle, string inRedirectTo = "", int inPupil = 0) => inGame.WaitFor(() =>
    {
        // Device and socket may still be on their way to the back-end.
        if (inGame.Host.Clock.Frame % 60 == 0) Push(inGame, inTitle, inRedirectTo, inPupil);
        return inGame.Sees(inTitle);
    }, "the message");

    static void Push(GameSession inGame, string inTitle, string inRedirectTo = "", int inPupil = 0)
    {
        using var message = new StringContent($$"""
            {"parentId":1001,"action":"1","redirectTo":"{{inRedirectTo}}","studentId":"{{inPupil}}","pushNotificationTitle":"{{inTitle}}"}
            """, Encoding.UTF8);
        inGame.Server.Send(HttpMethod.Post, "/dev/push", message);
    }
}
