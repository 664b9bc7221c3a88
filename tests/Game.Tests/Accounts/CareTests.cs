using Norvel.Accounts.Care;
using Norvel.App;
using Norvel.Data;
using Norvel.Engine;

namespace Norvel.Tests;

public class CareTests
{
    const string Parent = "20000001", Password = "1234";

    static void Agree(GameSession inGame, string inPassword = Password)
    {
        inGame.Tap("Digit 0");
        inGame.Type(inPassword);
        inGame.Pass(0.3f);
        inGame.Tap("Box");
    }

    static void ComeBack(GameSession inGame)
    {
        inGame.Restart();
        inGame.LeaveIntro();
    }

    [Theory]
    [InlineData("en")]
    [InlineData("ar")]
    public void AChildMovesToTheNextYearWithTheParentsPassword(string inLanguage)
    {
        using var game = HubGame.Open(inLanguage, 1);
        var child = game.Models.currentStudent!;
        game.Pass(2);
        game.Picture("next-year-hub-" + inLanguage);
        game.Tap("Ready");
        game.Pass(0.5f);
        Agree(game, "9999");
        game.Tap("Change class");
        game.WaitFor(() => game.Sees(inLanguage == "en" ? "This is not your password." : "كلمة السر غير صحيحة."), "the refusal");
        game.Picture("next-year-refused-" + inLanguage);
        game.Tap("Digit 0");
        game.Type(Password);
        game.Tap("Change class");
        game.Tap("Ok");
        game.WaitForScene(PlayerSceneName.MainApp);
        game.Pass(1);
        Assert.Null(game.Find("Ready"));

        ComeBack(game);
        game.WaitForScene(PlayerSceneName.ParentHome);
        Assert.Equal(child.levelId + 2, game.Models.parentChildren!.Find(known => known.id == child.id)!.levelId);
    }

    /// <summary>After five wrong tries only a new password helps, and what else was asked is still there.</summary>
    [Fact]
    public void TooManyWrongPasswordsLeadToANewOne()
    {
        using var game = HubGame.Open("fr", 1);
        game.Tap("Ready");
        game.Pass(0.5f);
        Agree(game, "9999");
        for (var tries = 0; tries < 6; tries++)
        {
            game.Tap("Change class");
            game.Pass(0.3f);
        }
        game.WaitFor(() => game.Find("Other password") != null, "the way out");
        game.Picture("next-year-too-many");
        game.Tap("Other password");
        game.Tap("Yes");
        var code = SignUpTests.CodeOnTelephone(game);
        game.WaitFor(() => game.Find("New password") != null, "the question for the code");
        game.Pass(0.5f);
        game.Type(code);
        game.Tap("Save");
        game.Tap("Ok");
        game.WaitFor(() => game.Find("New password") == null, "the question about the year");
        game.Tap("Digit 0");
        game.Type(code);
        game.Tap("Change class");
        game.WaitFor(() => game.Find("Ok") != null, "the change");
    }

    [Fact]
    public void NothingIsLeftOfADeletedChild()
    {
        using var game = HubGame.Open("en");
        var child = game.Models.currentStudent!;
        game.Pass(35);
        Assert.Contains(PlayerPrefKeys.Of(child.id), game.Host.Settings.Has);
        Application.Need<AddressableObjectsSystem>().GetAsset(AddressableObjectsList.DeleteProfilDialog, static asset => ((DeleteAccountDialog)asset).Initialize(false), Application.GetPanel<Shell.Hub.HomePanel>()!.Object);
        game.Pass(1);
        Agree(game);
        game.Picture("delete-child");
        game.Tap("Delete it");
        game.Pass(0.5f);
        game.Picture("delete-child-question");
        game.Tap("Yes");
        game.Pass(0.5f);
        game.Picture("delete-child-done");
        game.Tap("Ok");
        game.WaitForScene(PlayerSceneName.ParentHome);
        game.Pass(35);
        Assert.DoesNotContain(game.Models.parentChildren!, known => known.id == child.id);
        Assert.DoesNotContain(PlayerPrefKeys.Of(child.id), game.Host.Settings.Has);

        ComeBack(game);
        game.WaitForScene(PlayerSceneName.ParentHome);
        Assert.DoesNotContain(game.Models.parentChildren!, known => known.id == child.id);
    }
}
