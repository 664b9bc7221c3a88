using System.Numerics;
using Norvel.App;
using Norvel.Data;
using Norvel.Play.Hud;
using Norvel.Pupil.Counters;
using Norvel.Rewards.AfterPlay;
using Norvel.Ui;

namespace Norvel.Tests.Rewards;

/// <summary>Treasures, which a pupil can win in an exercise in addition to its own reward.</summary>
public class TreasureTests
{
    /// <summary>Plays an exercise until the treasures appear.</summary>
    /// <param name="inInARow">Right answers that the pupil has already given in a row. Treasures are won at 5, 10 and 25.</param>
    static void Win(PlaySession inPlay, int inInARow, int inChapter = 321)
    {
        inPlay.Open(inChapter);
        WinIn("Exercise1", inPlay, inInARow);
    }

    static void WinIn(string inExercise, PlaySession inPlay, int inInARow)
    {
        var game = inPlay.Game;
        inPlay.Models.achievements!.bestQuestionCombo = inInARow;
        game.Tap(inExercise);
        while (game.Find("Treasures") == null)
        {
            if (game.Find("Continue") == null) inPlay.Answer(true);
            game.Tap("Continue");
            game.Pass(1);
        }
    }

    /// <summary>
    /// The pupil presses repeatedly, whatever happens to the response, and the program is killed while the doughnuts move to their counter.
    /// </summary>
    [Theory]
    [InlineData("pass", 0, 1)]
    [InlineData("lose", 0, 1)]
    [InlineData("lose", 0, 2)]
    [InlineData("cut", 0, 2)]
    [InlineData("status", 500, 1)]
    public void ATreasureIsPaidOnce(string inFault, int inStatus, int inTimes)
    {
        using var play = new PlaySession();
        var game = play.Game;
        Win(play, 5);
        var reward = play.Models.rewardCategories.SelectMany(static category => category.rewards).Single(static reward => reward.id == 31);
        var before = game.Booked().donuts;
        game.Server.Fault("/v2/students/*/reward/*/collect", inFault, inStatus, inTimes, inDelayMs: inFault == "pass" ? 700 : 0);
        game.Tap("Collect", 3);
        game.WaitFor(() => reward.isCollected || game.Find("Ok") != null, "an answer");
        if (game.Find("Ok") != null)
        {
            game.Tap("Ok");
            game.Tap("Collect", 2);
            game.WaitFor(() => reward.isCollected, "the payment");
        }
        game.Pass(0.3f);
        Assert.NotNull(game.Find("Reward"));
        play.KillAndReturn();
        Assert.Equal((before + 5, before + 5), (play.Models.achievements!.donuts, game.Booked().donuts));
        game.WaitFor(() => play.Models.rewardCategories.Count > 0, "the trophies");
        Assert.True(play.Models.rewardCategories.SelectMany(static category => category.rewards).Single(static reward => reward.id == 31).isCollected);
    }

    [Theory]
    [InlineData("fr", 321)]
    [InlineData("ar", 303)]
    public void ThePupilCollectsOneAfterTheOtherAndGoesOn(string inLanguage, int inChapter)
    {
        using var play = new PlaySession(inLanguage);
        var game = play.Game;
        Win(play, 25, inChapter);
        game.Pass(1);
        game.Picture("treasures-" + inLanguage);
        var panel = Application.GetPanel<UnlockedRewardsPanel>()!;
        int[] Offered() => [.. panel.unlockedRewardsViewer.RewardItems.Select(static item => item.Data.id)];
        // The treasure that was reached last comes first.
        Assert.Equal([32, 33, 31], Offered());
        // In a window with less width, too, the text stands below the cards.
        game.Host.Resize(1024, 768);
        game.Pass(0.1f);
        var (words, card) = (panel.collectedRewardDescription.Rect, panel.unlockedRewardsViewer.RewardItems[0].Rect);
        Assert.True(words.ToWorld(words.Max).Y <= card.ToWorld(card.Min).Y);
        game.Host.Resize(1920, 1080);
        // The pupil can collect any of them first.
        var (donuts, coins) = (play.Models.achievements!.donuts, play.Models.achievements.coins);
        var done = (play.Models.achievements.stars, play.Models.achievements.totalQuestions);
        void Collect(int inPlace) => game.Tap(panel.unlockedRewardsViewer.RewardItems[inPlace].Object.Find("Collect")!.Get<Engine.Button>()!);
        Collect(2);
        game.Pass(0.9f);
        game.Picture("treasures-fly-" + inLanguage);
        game.WaitFor(() => Offered() is [32, 33], "those that are left");
        Assert.Equal(donuts + 5, play.Models.achievements.donuts);
        Collect(0);
        game.WaitFor(() => Offered() is [33], "the last one");
        Collect(0);
        game.Pass(3);
        game.Picture("treasures-taken-" + inLanguage);
        Assert.True(game.Sees(UiTexts.Get("FeedbackCollected")));
        Assert.Equal((donuts + 15, coins + 20), (play.Models.achievements.donuts, play.Models.achievements.coins));
        Assert.Equal(done, (play.Models.achievements.stars, play.Models.achievements.totalQuestions));
        var exercise = Application.GetSystem<Norvel.Play.GameplaySystem>()!.CurrentExercise;
        game.Tap("Go on", 2);
        game.WaitFor(() => game.Find("Treasures") == null && Application.GetSystem<Norvel.Play.GameplaySystem>()!.Beside(-1) == exercise, "the next exercise");
        game.Pass(2);
        Assert.Equal(exercise, Application.GetSystem<Norvel.Play.GameplaySystem>()!.Beside(-1));
    }

    /// <summary>The treasure is won as in an exercise, though nothing is judged in a story.</summary>
    /// <param name="inButton">
    /// The button that goes on, that leaves the chapter, or that returns to the exercise list. After leaving, the treasure waits among the trophies.
    /// </param>
    [Theory]
    [InlineData("Validate")]
    [InlineData("Leave")]
    [InlineData("List")]
    public void AStoryThatEndsAChapterWinsItsTreasure(string inButton)
    {
        using var play = new PlaySession();
        var game = play.Game;
        play.Models.achievements!.finishedChapters = 4;
        play.Open(PlaySession.Exercise(1, ExerciseApp.Question(70, (int)ContentLanguage.French, "text|Le chat", "paragraphetext|Il dort.")));
        game.WaitFor(() => play.Play.CurrentPlayableTemplate is { IsReady: true }, "the story");
        game.Pass(1);
        game.Tap(inButton);
        Assert.Equal(5, play.Models.achievements.finishedChapters);
        // The back-end doesn't know this chapter, so the counters that it sends next lack the chapter.
        if (inButton == "List") return;
        if (inButton == "Validate") game.WaitFor(() => game.Find("Treasures") != null && game.Find("Collect") != null, "the treasure");
        else
        {
            game.WaitForScene(PlayerSceneName.SubjectChapterSelection);
            Assert.Contains(play.Models.rewardCategories.SelectMany(static category => category.rewards), static reward => reward is { id: 12, isUnlocked: true });
        }
    }

    /// <summary>
    /// The first reading of a page counts for the chapter's time. Also in an exam, no time passes while a treasure is open.
    /// </summary>
    [Theory]
    [InlineData(ChapterCategories.Normal)]
    [InlineData(ChapterCategories.Exam)]
    public void TheTimeOfAChapterIsThatOfItsPages(ChapterCategories inCategory)
    {
        using var play = new PlaySession();
        var game = play.Game;
        QuestionModel Page() => ExerciseApp.Question(58, (int)ContentLanguage.French, "text|La rivière", "imageStaticText|", "paragraphetext|Elle va vers la mer.");
        play.Open(PlaySession.Exercise(1, Page()), PlaySession.Exercise(2, Page()), PlaySession.Exercise(3, ExerciseApp.Question(113, (int)ContentLanguage.French, "textCheckBox|7|right", "textCheckBox|8")));
        (play.Models.selectedChapter!.ChapterCategory, play.Models.selectedChapter.chapterTime) = (inCategory, 600);
        var clock = Application.GetSystem<Norvel.Play.ScoreSubmitSystem>()!;
        clock.Assign();
        game.Tap("Exercise2");
        game.WaitFor(() => play.Play.CurrentPlayableTemplate is { IsReady: true }, "the text");
        game.Pass(60);
        play.Models.achievements!.bestQuestionCombo = 5;
        game.Tap("Validate");
        game.WaitFor(() => game.Find("Treasures") != null && game.Find("Go on") != null, "the treasure");
        game.Pass(20);
        game.Tap("Go on");
        game.WaitFor(() => game.Find("Treasures") == null, "the next exercise");
        Assert.InRange(clock.TotalChapterTime, 59, 66);
    }

    [Fact]
    public void AnUncollectedTreasureWaitsAmongTheTrophies()
    {
        using var play = new PlaySession();
        var game = play.Game;
        Win(play, 5);
        game.Tap("Go on");
        game.WaitFor(() => play.Play.CurrentPlayableTemplate is { IsReady: true }, "the next exercise");
        game.WaitFor(() => game.Server.Requests().Exists(static r => r.Contains("/reward/31/attach", StringComparison.Ordinal)), "the report");
        Application.GetPanel<InGameControlPanel>()!.ReturnToSubjects(true);
        game.WaitForScene(PlayerSceneName.SubjectChapterSelection);
        play.KillAndReturn();
        game.WaitFor(() => play.Models.rewardCategories.Count > 0, "the trophies");
        Assert.True(play.Models.rewardCategories.SelectMany(static category => category.rewards).Single(static reward => reward.id == 31) is { isUnlocked: true, isCollected: false });
    }

    /// <summary>The treasure was reached in a question that the pupil left. It waits among the trophies and is collected there.</summary>
    [Fact]
    public void WhatWasCollectedElsewhereIsNotOfferedAgain()
    {
        using var play = new PlaySession();
        var game = play.Game;
        play.Open(321);
        game.Tap("Exercise1");
        game.WaitFor(() => play.Play.CurrentPlayableTemplate is { IsReady: true }, "a question");
        play.Models.achievements!.bestQuestionCombo = 5;
        Application.GetSystem<UserProgressTracker>()!.CheckProgress();
        Application.GetPanel<InGameControlPanel>()!.ReturnToSubjects(true);
        game.WaitForScene(PlayerSceneName.SubjectChapterSelection);
        game.Open(PlayerSceneName.Achievements);
        game.Tap("All trophies");
        game.Tap("TrophiesWon");
        game.Tap("Collect all");
        game.WaitFor(() => !play.Models.rewardCategories.SelectMany(static category => category.rewards).Any(static reward => reward is { isUnlocked: true, isCollected: false }), "the payment");
        play.Open(321);
        game.Tap("Exercise1");
        var first = Application.GetSystem<Norvel.Play.GameplaySystem>()!.CurrentExercise;
        while (Application.GetSystem<Norvel.Play.GameplaySystem>()!.CurrentExercise == first)
        {
            Assert.Null(game.Find("Treasures"));
            if (game.Find("Continue") == null) play.Answer(true);
            game.Tap("Continue");
            game.Pass(1);
        }
    }

    [Fact]
    public void ATreasureIsPaidEvenIfThePupilDoesNotWait()
    {
        using var play = new PlaySession("ar");
        var game = play.Game;
        Win(play, 5, 303);
        var donuts = play.Models.achievements!.donuts;
        game.Server.Fault("/**", "pass", inDelayMs: 3000, inTimes: -1);
        game.Tap("Collect", 2);
        game.Pass(0.3f);
        game.Picture("treasures-late");
        game.Tap("Go on");
        game.WaitFor(() => play.Play.CurrentPlayableTemplate is { IsReady: true } && game.Find("Treasures") == null, "the next exercise", 3);
        game.WaitFor(() => play.Models.achievements.donuts == donuts + 5, "the doughnuts", 60);
        game.Server.EndFaults();
        Assert.Equal(donuts + 5, game.Booked().donuts);
        Assert.Empty(Application.GetPanel<UnlockedRewardsPanel>()!.unlockedRewardsViewer.RewardItems);
    }

    [Fact]
    public void TheNextTreasureIsShownInTheNewLanguage()
    {
        using var play = new PlaySession();
        var game = play.Game;
        Win(play, 5);
        game.Tap("Go on");
        game.Tap("List");
        game.Tap("Settings");
        game.Tap("ar");
        game.Tap("Yes");
        game.WaitFor(() => game.Sees(UiTexts.In("ar", "SettingsTitle")) && game.Find("Music") != null, "the new language");
        game.Tap("Close");
        WinIn("Exercise2", play, 10);
        Assert.True(game.Sees(UiTexts.In("ar", "FeedbackContinue")));
    }

    [Fact]
    public void TheEnterKeyCollectsEverythingAndGoesOn()
    {
        using var play = new PlaySession();
        var game = play.Game;
        Win(play, 25);
        for (var left = 3; left > 0; left--)
        {
            game.WaitFor(() => Application.GetPanel<UnlockedRewardsPanel>()!.unlockedRewardsViewer.RewardItems.Count == left, "the treasures that are left");
            game.Pass(1);
            game.Press(Engine.Key.Enter);
            game.Pass(3);
        }
        game.WaitFor(() => game.Server.Requests().Count(static r => r.Contains("/collect", StringComparison.Ordinal)) == 3, "the last treasure");
        game.Pass(3);
        game.Picture("treasures-keys");
        game.Press(Engine.Key.Enter);
        game.WaitFor(() => game.Find("Treasures") == null, "the next exercise");
        Assert.Equal(3, game.Server.Requests().Count(static r => r.Contains("/collect", StringComparison.Ordinal)));
    }

    [Fact]
    public void IconsPopUpInRowsThatAreShifted()
    {
        var animation = new RewardAnimation { rewardsNumber = 5, rewardsPerLine = 3 };
        Assert.Equal([new(0, 50), new(50, 50), new(100, 50), new(-50, 0), new(0, 0)], animation.GetPositions(Vector2.Zero, new Vector2(50)));
    }
}
