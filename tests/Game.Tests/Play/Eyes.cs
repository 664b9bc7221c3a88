using Norvel.Exercises.Pieces;
namespace Norvel.Tests;
public class Eyes
{
    [Theory]
    [InlineData(321, "fr")]
    [InlineData(301, "ar")]
    public void Look(int chapter, string lang)
    {
        using var play = new PlaySession(chapter, lang);
        var game = play.Game;
        try {
        game.Pass(1);
        game.Picture(lang + "-list");
        game.Tap("Exercise1");
        game.Pass(1);
        game.Picture(lang + "-question");
        play.Answer(false);
        game.Picture(lang + "-question2");
        game.Tap("Validate");
        game.Pass(1.2f);
        game.Picture(lang + "-wrong");
        game.Tap("TryAgain");
        game.Pass(1.2f);
        play.Answer(false);
        game.Tap("Validate");
        game.Pass(1.5f);
        game.Picture(lang + "-correction");
        game.Tap("ShowAnswer");
        game.Pass(1f);
        game.Picture(lang + "-corrected");
        game.Tap("Validate");
        game.Pass(1f);
        play.Answer(true);
        game.Tap("Validate");
        game.Pass(1.2f);
        game.Picture(lang + "-right");
        game.Tap("Continue");
        game.Pass(1.2f);
        game.Picture(lang + "-next");
        for (var i = 0; i < 6; i++)
        {
            if (game.Find("Replay") != null) break;
            if (game.Find("Validate") != null) {
            if (!Norvel.App.Application.GetPanel<Norvel.Play.Hud.InGameHUDPanel>()!.validate.IsSkip) play.Answer(true);
            game.Tap("Validate"); }
            game.Pass(1.6f);
            game.Picture(lang + "-a" + i);
            game.Pass(1.6f);
            game.Picture(lang + "-b" + i);
            if (game.Find("Replay") != null) break;
            if (game.Find("Continue") != null) game.Tap("Continue");
            game.Pass(1.5f);
        }
        game.Pass(2);
        game.Picture(lang + "-result");
        if (game.Find("Collect") != null) { game.Tap("Collect"); game.Pass(0.35f); game.Picture(lang + "-flying"); game.Pass(1.2f);  game.Picture(lang + "-collected");}
        game.Tap("Continue");
        game.Pass(1.5f);
        game.Tap("List");
        game.Pass(1.5f);
        game.Picture(lang + "-list2");
        game.Tap("Back");
        game.Pass(1);
        game.Picture(lang + "-leave");
        } finally {
        System.IO.File.WriteAllLines("/tmp/play-pics/" + lang + ".log", game.Lines); }
    }
}
