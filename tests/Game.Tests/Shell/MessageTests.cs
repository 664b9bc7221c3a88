using System.Text;
using Norvel.App;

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
        game.WaitFor(() => game.Lines.Exists(static line => line.Contains("Registered User Token", StringComparison.Ordinal)), "the registration of the device");
        var pupil = game.Models.parentChildren![1];
        var message = $$"""
            {"parentId":{{game.Models.parentUser!.id}},"action":"1","redirectTo":"{{inRedirectTo}}","studentId":"{{pupil.id}}","pushNotificationTitle":"Lina a gagné !"}
            """;
        game.WaitFor(() =>
        {
            // The socket may still be opening. Content can be sent only once.
            if (game.Host.Clock.Frame % 60 == 0)
            {
                using var content = new StringContent(message, Encoding.UTF8);
                game.Server.Send(HttpMethod.Post, "/dev/push", content);
            }
            return game.Sees("Lina a gagné !");
        }, "the message");
        game.Tap("Yes");
        game.WaitForScene(inScene);
        Assert.Equal(pupil.id, game.Models.currentStudent!.id);
        Assert.NotEmpty(game.Models.selectedLevel!.Subjects);
    }
}
