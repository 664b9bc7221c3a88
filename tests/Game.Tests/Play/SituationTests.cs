using Norvel.App;
using Norvel.Data;
using Norvel.Engine;
using Norvel.Exercises.Pieces;
using Norvel.Play;
using Norvel.Play.Hud;
using Norvel.Play.Situation;
using Norvel.Ui;
using static Norvel.Tests.PlaySession;

namespace Norvel.Tests;

/// <summary>What belongs to a question and is read before it, and looking at both from nearby.</summary>
public class SituationTests
{
    static int Seconds => int.Parse(Application.GetPanel<InGameHUDPanel>()!.validate.timerText.Value.Split(':')[1], System.Globalization.CultureInfo.InvariantCulture);

    static float SizeOfText => Application.GetPanel<InGameSituationPanel>()!.simpleSituationViewer.description.FontSize;

    static QuestionModel Ask(SituationModel? inSituation, int inSeconds = 0)
    {
        var question = ExerciseApp.Question(1, (int)ContentLanguage.French, "textCheckBox|un chapeau|right", "textCheckBox|un parapluie");
        question.mainQuestion = "Que cherche Lina ?";
        question.situation = inSituation;
        inSituation?.CountParts();
        if (inSeconds > 0) (question.time, question.timerType) = (inSeconds, (int)QuestionTimerType.TimedAnswer);
        return question;
    }

    static void WaitForQuestion(PlaySession inPlay) =>
        inPlay.Game.WaitFor(() => inPlay.Play.CurrentPlayableTemplate is { IsReady: true } && inPlay.Game.Find("ExerciseList") == null, "the question");

    [Fact]
    public void ASituationIsReadFirstAndAgainWhileTheTimeRuns()
    {
        using var play = new PlaySession();
        var game = play.Game;
        var story = new SituationModel { title = "Au bord de la rivière", text = "Lina marche au bord de la rivière. Elle cherche son chapeau." };
        play.Open(Exercise(1, Ask(story, 30), Ask(null)));
        game.Tap("Exercise1");
        WaitForQuestion(play);
        game.WaitFor(() => game.Find("CloseSituation") != null, "the situation");
        game.Pass(5);
        game.Picture("situation-text");
        Assert.Equal(30, Seconds);

        // Larger in steps, as often as somebody presses.
        for (var i = 0; i < 5; i++) game.Tap("LargerText");
        Assert.Equal(65, SizeOfText);
        game.Picture("situation-larger");
        game.Press(Key.Escape);
        game.Pass(3);
        Assert.InRange(Seconds, 26, 28);

        // Twice in a hurry, it stays. The time goes on, and the letters are as large as before.
        game.Tap("Story", inTimes: 2, inApart: 0.1f);
        game.Pass(3);
        Assert.NotNull(game.Find("CloseSituation"));
        Assert.Equal(65, SizeOfText);
        Assert.InRange(Seconds, 22, 25);
        game.Tap("CloseSituation", inTimes: 2, inApart: 0.1f);
        game.WaitFor(() => game.Find("SituationScreen") == null, "the question");

        // At the end of the time it goes by itself, and the answer counts.
        game.Tap("Story");
        game.WaitFor(() => game.Find("TryAgain") != null, "the answer to no answer");
        Assert.Null(game.Find("SituationScreen"));
        Assert.Equal(1, play.Play.ScoreNumberOfMistakes);
    }

    /// <summary>All of it in the course as it is, by the keyboard too.</summary>
    [Theory]
    [InlineData(301)]
    [InlineData(321)]
    public void TheFirstTimeAHandLeadsThroughTheSituation(int inChapter)
    {
        using var play = new PlaySession();
        var game = play.Game;
        game.Host.Settings.Set(play.Models.playerPrefKeys.templateTutorialKey, """{"Items":[1,4,31,58]}""");
        play.Open(inChapter);
        game.Server.Fault("/**", "pass", inDelayMs: 3000, inTimes: -1);
        game.Tap("Exercise1");
        WaitForQuestion(play);
        game.WaitFor(() => game.Find("SituationScreen") != null, "the hand");
        game.Pass(1.5f);
        game.Picture($"tour-{inChapter}-begins");
        var before = Application.GetSystem<ScoreSubmitSystem>()!.TotalChapterTime;
        game.Press(Key.Escape);
        Assert.Null(game.Find("CloseSituation"));
        game.Tap("Story", inTimes: 2, inApart: 0.1f);
        game.Pass(3);
        game.Picture($"tour-{inChapter}-larger");
        // Only what the hand points at does something.
        game.Tap("SmallerText");
        game.Tap("CloseSituation");
        Assert.Equal(50, SizeOfText);
        game.Tap("LargerText");
        game.Tap("SmallerText");
        Assert.Equal(50, SizeOfText);
        game.Pass(2);
        game.Tap("TitleVoice");
        game.Pass(2);
        game.Picture($"tour-{inChapter}-close");
        game.Press(Key.Escape);
        game.Pass(1);
        Assert.Null(game.Find("SituationScreen"));
        Assert.InRange(Application.GetSystem<ScoreSubmitSystem>()!.TotalChapterTime, before, before + 2);
        game.Tap("Story");
        game.Tap("ZoomPicture", inTimes: 2, inApart: 0.1f);
        game.Pass(1);
        game.Picture($"situation-{inChapter}-picture");
        game.Press(Key.Escape);
        game.Pass(1);
        game.Picture($"situation-{inChapter}");
        game.Press(Key.Escape);
        game.Pass(1);
        play.Answer(true);
        game.Tap("Continue");
        ReadSituation(game);
        Assert.Contains("1001", game.Host.Settings.Get(play.Models.playerPrefKeys.templateTutorialKey), StringComparison.Ordinal);
    }

    [Fact]
    public void AQuestionIsAnsweredFromNearby()
    {
        using var play = new PlaySession();
        var game = play.Game;
        play.Open(Exercise(1, Ask(null, 60), Ask(null, 20), Ask(null)));
        game.Tap("Exercise1");
        WaitForQuestion(play);
        game.Pass(1);
        game.Tap("Zoom", inTimes: 2, inApart: 0.1f);
        game.Pass(1);
        game.Picture("zoom-1");
        Assert.Null(game.Find("Validate"));
        Assert.False(game.Find("ZoomOut")!.Get<Button>()!.Interactable);
        game.Tap("ZoomIn", inTimes: 2, inApart: 0.1f);
        game.Pass(1);
        game.Picture("zoom-2");
        var card = Application.GetPanel<PlayableExercisePanel>()!.card;
        Assert.Equal(1.5f, card.Rect.WorldScale.X, 2);
        game.Tap(card.Object.GetAll<SelectablePhraseBlock>().First());
        Assert.True(game.Sees("0:5"));
        game.Tap("ZoomClose", inTimes: 2, inApart: 0.1f);
        game.Pass(1);
        game.Picture("zoom-closed");
        game.Tap("Validate");
        game.Tap("Continue");
        WaitForQuestion(play);
    }
}
