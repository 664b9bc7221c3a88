using Norvel.App;
using Norvel.Engine;

namespace Norvel.Tests;

public class StaffSignInTests
{
    [Fact]
    public void AWrongPasswordIsRefusedInWords()
    {
        using var game = new GameSession(inSection: AppSection.Editor);
        game.WaitFor(() => game.Find("Sign in") != null, "the form");
        game.Pass(0.5f);
        game.Type("editor");
        game.Press(Key.Enter);
        game.Type("4321");
        game.Picture("editor-sign-in");
        game.Tap("Sign in");
        game.WaitFor(() => game.Sees("do not belong together"), "the reason");
        game.Pass(0.5f);
        game.Picture("editor-sign-in-refused");
    }
}
