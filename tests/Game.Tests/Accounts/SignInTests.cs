using Norvel.App;
using Norvel.Engine;

namespace Norvel.Tests;

public class SignInTests
{
    const string Known = "20000001";

    internal static GameSession AtSignIn(string inLanguage = "fr")
    {
        var game = new GameSession(inLanguage: inLanguage);
        StartTests.Stub(game, PlayerSceneName.MainApp);
        game.LeaveIntro();
        game.WaitForScene(PlayerSceneName.Authentication);
        game.Pass(0.5f);
        return game;
    }

    internal static void EnterPhone(GameSession inGame, string inPhone = Known)
    {
        inGame.Type(inPhone);
        inGame.Press(Key.Enter);
        inGame.WaitFor(() => inGame.Find("Digits") != null, "the four digits");
        inGame.Pass(0.5f);
    }

    [Fact]
    public void AFamilySignsInPressesAChildAndSignsOut()
    {
        using var game = AtSignIn();
        foreach (var digit in Known) game.Tap("Key " + digit);
        game.Tap("Next");
        game.WaitFor(() => game.Find("Digits") != null, "the four digits");
        game.Pass(0.5f);
        foreach (var digit in "1234") game.Tap("Key " + digit);
        game.Tap("Sign in");
        game.WaitForScene(PlayerSceneName.ParentHome);
        game.WaitFor(() => game.Sees("Adam Haddad") && game.Sees("Lina Haddad"), "both children");

        game.Restart();
        game.LeaveIntro();
        game.WaitForScene(PlayerSceneName.ParentHome);
        game.Tap("Sign out");
        game.Tap("Yes");
        game.WaitForScene(PlayerSceneName.Authentication);

        game.Restart();
        game.LeaveIntro();
        Assert.Equal("Authentication", game.Scene);
        Assert.DoesNotContain(game.Lines, static line => line.Contains(Known, StringComparison.Ordinal) || line.Contains("1234", StringComparison.Ordinal));
    }

    [Fact]
    public void WhoeverTapsBesideTheFieldTypesOn()
    {
        using var game = AtSignIn();
        game.Tap("Country");
        game.Press(Key.Escape);
        EnterPhone(game);
    }

    [Fact]
    public void TheFirstStartSpeaksOneLanguage()
    {
        using var game = AtSignIn("");
        game.Tap("Country");
        Assert.True(game.Sees("Phone number") && game.Sees("Tunisia"));
    }

    [Theory]
    [InlineData("2000000", "", "8 chiffres", null)]
    [InlineData("29999999", "", "Aucun compte", "Ok")]
    [InlineData(Known, "4321", "Le numéro est-il juste", "Yes")]
    [InlineData(Known, "4321", "Le numéro est-il juste", "No")]
    [InlineData(Known, "4321 4321 4321 4321 4321 1234", "La connexion fait une pause", "Ok")]
    public void AWrongEntrySaysWhatToDoAndCanBeMended(string inPhone, string inPasswords, string inAdvice, string? inButton)
    {
        using var game = AtSignIn();
        game.Type(inPhone);
        if (inButton == null) game.Press(Key.Tab);
        else game.Press(Key.Enter);
        foreach (var password in inPasswords.Split(' ', StringSplitOptions.RemoveEmptyEntries))
        {
            if (game.Find("Yes") != null) game.Tap("Yes");
            game.WaitFor(() => game.Find("Digits") != null && game.Find("Yes") == null, "the four digits");
            game.Pass(0.5f);
            game.Type(password);
            game.Press(Key.Enter);
            game.WaitFor(() => game.Find("Yes") != null || game.Find("Ok") != null, "an answer");
        }
        game.WaitFor(() => game.Sees(inAdvice), inAdvice);
        if (inButton == null) return;
        game.Tap(inButton);
        game.WaitFor(() => game.Find(inButton) == null, "the end of the message");
        game.Pass(0.5f);
        Assert.IsType<InputField>(game.Host.Input.Focused);
    }
}
