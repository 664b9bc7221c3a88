using Norvel.App;
using Norvel.Figure;
using Norvel.Pet.Choice;
using Norvel.Pupil.Pet;

namespace Norvel.Tests;

public class ChoiceTests
{
    static SelectTumboDialog Row(GameSession inGame) => inGame.Find("Pets")!.Get<SelectTumboDialog>()!;

    static GameSession Open(string inLanguage = "fr")
    {
        var game = HubGame.WithNewChild(inLanguage);
        StartTests.Stub(game, PlayerSceneName.InGame);
        game.LeaveIntro();
        game.WaitForScene(PlayerSceneName.ParentHome);
        game.Tap(HubGame.New);
        game.WaitFor(() => game.Find("Pets") != null, "the choice");
        return game;
    }

    [Theory]
    [InlineData("fr")]
    [InlineData("ar")]
    public void AChildWithoutAPetChoosesOneBeforeAnythingElse(string inLanguage)
    {
        using var game = Open(inLanguage);
        Assert.Equal(nameof(PlayerSceneName.ParentHome), game.Scene);
        game.Pass(1.5f);
        game.Picture($"choice-shown-{inLanguage}");
        game.Pass(4);
        game.Picture($"choice-shown2-{inLanguage}");
        game.Tap("Understood");
        game.Pass(0.5f);
        game.Picture($"choice-{inLanguage}");
        // Pet 6 stands in the middle at first, and pet 4 at the right end.
        game.Tap("Right");
        game.Pass(0.5f);
        Assert.Equal(2, Row(game).Selected.TumboId);
        game.Tap("Pet 3");
        game.Pass(0.5f);
        game.Tap("Right");
        game.Pass(0.5f);
        Assert.Equal((4, false), (Row(game).Selected.TumboId, Row(game).MoveRightButton.Interactable));
        game.Picture($"choice-end-{inLanguage}");
        game.Tap("Choose");
        game.WaitForScene(PlayerSceneName.MainApp);
        game.WaitFor(static () => Application.GetSystem<TumboManager>()!.Pet?.Variant == 4, "the chosen pet");
        Assert.Equal(4, game.Find("Tumbo")!.Get<TumboFigure>()!.Variant);

        game.Restart();
        game.LeaveIntro();
        game.WaitForScene(PlayerSceneName.ParentHome);
        Assert.DoesNotContain(game.Models.parentChildren!, static child => child.tumboId == 0);
    }

    /// <summary>A pupil who opens the choice of a pet for a brother or sister and goes back remains the current pupil.</summary>
    [Fact]
    public void ABrotherOrSisterWithoutAPetIsAskedFromTheHubToo()
    {
        using var game = HubGame.WithNewChild();
        game.LeaveIntro();
        game.WaitForScene(PlayerSceneName.ParentHome);
        var (first, other) = (game.Models.parentChildren![0], game.Models.parentChildren[^1]);
        game.Tap(first.fullName);
        game.WaitForScene(PlayerSceneName.MainApp);
        void Ask()
        {
            game.Tap("My card");
            game.Tap(HubGame.New);
            game.WaitFor(() => game.Find("Pets") != null, "the choice");
            game.Pass(0.6f);
        }
        Ask();
        game.Tap("Scrim");
        game.Tap("Back");
        game.WaitFor(() => game.Find("Pets") == null, "the hub");
        Assert.Equal((first.id, first.tumboId), (game.Models.currentStudent!.id, game.Models.tumbo!.id));
        game.Tap("Close card");
        Ask();
        // The hand explains the choice only the first time.
        Assert.Null(game.Find("Understood"));
        // After a swipe to the left, the row stops with a pet in the middle.
        game.Drag("Pet 3", "Pet 6");
        game.Pass(2);
        Assert.Equal((4, 1), (Row(game).Selected.TumboId, Row(game).Row.HorizontalPosition));
        game.Tap("Pet 3");
        game.Server.Fault("/v2/students/*/tumbo/*", inStatus: 500);
        game.Tap("Choose");
        game.Tap("Ok");
        game.Tap("Choose");
        game.WaitForScene(PlayerSceneName.MainLoading);
        game.WaitForScene(PlayerSceneName.MainApp);
        Assert.Equal((other.id, 3), (game.Models.currentStudent!.id, game.Models.tumbo!.id));
    }
}
