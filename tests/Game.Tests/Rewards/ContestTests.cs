using System.Globalization;
using Norvel.App;
using Norvel.Data;
using Norvel.Engine;
using Norvel.Pupil.Unsent;
using Norvel.Rewards.Contests;
using Norvel.Server;

namespace Norvel.Tests.Rewards;

public class ContestTests
{
    static EventsPanel Panel => Application.GetPanel<EventsPanel>()!;

    static void Visit(GameSession inGame)
    {
        inGame.Tap("Contest");
        inGame.WaitFor(static () => Application.GetPanel<EventsPanel>() is { IsOpen: true }, "the contests");
        inGame.Pass(1);
    }

    /// <summary>Returns the first day of the next contest, as an English screen shows it.</summary>
    static string NextDay(GameSession inGame) => DateTime.Parse(inGame.Models.nextCompetition!.startDate, CultureInfo.InvariantCulture).ToString("d MMMM yyyy", CultureInfo.InvariantCulture);

    static int Asked(GameSession inGame) => inGame.Server.Requests().Count(static r => r.Contains("/competitions/", StringComparison.Ordinal));

    [Theory]
    [InlineData("en")]
    [InlineData("ar")]
    public void ThePupilSeesWhoTakesPartAndWhatCanBeWon(string inLanguage)
    {
        using var game = HubGame.Open(inLanguage);
        game.Server.Elsewhere(HttpMethod.Post, $"/v3/students/{game.Models.currentStudent!.id}", ("fullName", ""));
        Visit(game);
        Assert.True(game.Sees(UiTextsOf(game, "No name yet", "بلا اسم بعد")));
        game.Picture("contest-now-" + inLanguage);
        Assert.True(game.Sees(UiTextsOf(game, "31 August", "31 أوت")));
        game.Tap("Gift");
        game.Pass(0.6f);
        game.Picture("contest-gift-" + inLanguage);
        Assert.True(game.Sees(game.Models.currentCompetition!.gifts[0].giftOrder));
        game.Press(Key.Escape);
        game.Tap("ContestBefore");
        game.Pass(1);
        game.Picture("contest-before-" + inLanguage);
        Assert.True(game.Sees(game.Models.currentStudent!.previousCompetitions[0].displayedTitle) && game.Sees(game.Models.currentStudent.previousCompetitions[0].endDate[..4]));
        // The certificate opens in the computer's browser, in the pupil's language.
        var certificate = game.Models.currentStudent.previousCompetitions[0].certificateUrl;
        Assert.EndsWith("#" + inLanguage, certificate);
        Assert.Contains($"id=\"{inLanguage}\"", game.Server.Read(certificate));
        game.Tap("ContestSoon");
        game.Pass(1);
        game.Picture("contest-soon-" + inLanguage);
        Assert.True(game.Sees(game.Models.nextCompetition!.displayedTitle) && game.Sees(game.Models.nextCompetition.startDate[..4]));
        game.Press(Key.Escape);
        game.Pass(1);
        // The section that was open last is shown again, and nothing is requested without need.
        var asked = Asked(game);
        Visit(game);
        Assert.Equal((CompetitionSectionType.NextCompetition, asked), (Panel.CurrentSection, Asked(game)));
        game.Tap("Back");
        game.Tap("Learn");
        game.WaitForScene(PlayerSceneName.SubjectChapterSelection);
    }

    static string UiTextsOf(GameSession inGame, string inEnglish, string inArabic) => inGame.Models.appLanguagesData!.CurrentLanguageId == 1 ? inArabic : inEnglish;

    /// <summary>The ranking is updated while the pupil looks at it. A slow or refused request leaves the last ranking on the screen.</summary>
    [Fact]
    public void TheRankingIsUpdatedWhileItIsOpen()
    {
        using var game = HubGame.Open("en");
        var pupil = game.Models.currentStudent!.id;
        game.Server.Fault("/v2/students/*/competitions/*", "pass", inDelayMs: 3000);
        Visit(game);
        Assert.True(game.Sees(game.Models.currentCompetition!.displayedTitle));
        var before = game.Models.currentStudent!.currentCompetitionData!.score;
        var form = new Form();
        form.AddList("scores", Enumerable.Range(30_201, 5).Select(static id => Json.Write(new ScoreModel { exerciseId = id, isDone = true, canUpdate = false, payment = $"{id}", stars = 3, time = 90 })));
        var request = DataBaseManager.CreatePostRequest(ApiList.Score(pupil));
        request.form = form;
        DataBaseManager.SendRequest(request, null, null);
        game.WaitFor(() => game.Models.currentStudent!.currentCompetitionData!.score > before, "the new score", 65);
        game.Pass(0.1f);
        Assert.True(game.Sees($"{game.Models.currentStudent!.currentCompetitionData!.score}"));
        game.Server.Fault("/v2/students/*/competitions/*", inStatus: 503, inIsOnly: true);
        var asked = Asked(game);
        game.WaitFor(() => Asked(game) > asked, "the next question", 35);
        game.Pass(1);
        Assert.True(game.Sees(game.Models.currentCompetition!.displayedTitle));
        Assert.Null(game.Find("Retry"));
        game.Press(Key.Escape);
        game.WaitFor(static () => !Panel.IsOpen, "the end of the visit");
        asked = Asked(game);
        game.Pass(70);
        Assert.Equal(asked, Asked(game));
    }

    /// <summary>The list opens at the pupil's own row. Once the pupil has scrolled, updates don't move it any more.</summary>
    [Fact]
    public void TheRankingOpensWhereThePupilStands()
    {
        using var game = HubGame.Open("en");
        game.WaitFor(() => game.Models.currentCompetition?.id > 0, "the contests");
        game.Server.Fault("/v2/students/*/competitions/*", inStatus: 500, inTimes: -1);
        void Stand(int inRank) => game.Models.currentCompetition!.winners =
            [.. Enumerable.Range(1, 20).Select(rank => new StudentCompetitionData { studentId = rank == inRank ? game.Models.currentStudent!.id : 0, studentRank = rank, studentName = $"Number {rank}." })];
        bool IsSeen(int inRank)
        {
            var (list, row) = (game.Find("Pupils")!.Rect, game.Host.Scenes.Additive.SelectMany(static scene => scene.GetAll<Text>()).FirstOrDefault(text => text.Value == $"Number {inRank}." && text.Object.ActiveInTree)?.Rect);
            return row != null && list.ToWorld(list.Min).Y <= row.ToWorld(row.Min).Y && row.ToWorld(row.Max).Y <= list.ToWorld(list.Max).Y;
        }
        Stand(9);
        Visit(game);
        game.Picture("contest-ninth");
        Assert.True(IsSeen(9));
        Stand(18);
        Panel.UpdateSection();
        Assert.True(IsSeen(18));
        Stand(3);
        Panel.UpdateSection();
        Assert.True(IsSeen(1) && IsSeen(3));
        game.Find("Pupils")!.Get<ScrollView>()!.VerticalPosition = 0;
        Panel.UpdateSection();
        Assert.True(IsSeen(20));
    }

    [Fact]
    public void AfterAContestTheNextOneIsShown()
    {
        using var game = HubGame.Open("en");
        Visit(game);
        // A newer course may lack the school year of pupils who took part.
        game.Server.EndYear(game.Models.currentStudent!.id);
        var ended = game.Models.currentCompetition!.displayedTitle;
        game.Server.EndContest(ended);
        game.WaitFor(() => game.Sees(NextDay(game)), "the date of the next one", 35);
        game.Tap("ContestBefore");
        game.Pass(0.2f);
        Assert.True(game.Sees(ended));
    }

    /// <summary>A school's computer has no connection on the contest's last day, and sends the result on the next day. The winners aren't known yet.</summary>
    [Fact]
    public void WhatWasFinishedInTimeCountsAlsoWhenItArrivesLater()
    {
        using var play = new PlaySession("en");
        var (game, pupil) = (play.Game, play.Models.PupilId);
        game.Server.Stop();
        game.Server.Start(inIsCommon: true);
        game.WaitFor(() => play.Models.currentStudent!.currentCompetitionData != null, "the contests");
        var (contest, before) = (play.Models.currentCompetition!.displayedTitle, play.Models.currentStudent!.currentCompetitionData!.score);
        game.Server.Fault("/v3/students/*/scores", "cut", inTimes: 1000);
        play.Open(321);
        play.Solve();
        game.WaitFor(() => PendingScores.Read(pupil) is [{ canUpdate: false }], "the result on the device");
        game.Restart(inIsKilled: true);
        var results = PendingScores.Read(pupil);
        results[0].endedAt -= (long)TimeSpan.FromDays(1).TotalSeconds;
        PendingScores.Write(pupil, results);
        game.Server.EndContest(contest);
        game.Server.EndFaults();
        play.Enter();
        game.WaitFor(() => play.Models.currentStudent!.previousCompetitions.Exists(result => result.displayedTitle == contest && result.score > before), "the points of the last day");
        Visit(game);
        game.Tap("ContestBefore");
        game.Pass(0.2f);
        game.Picture("contest-undecided");
        Assert.True(game.Sees("We’ll know the winners on 8 September."));
    }

    [Fact]
    public void WhoHasNoContestYetSeesTheNextStep()
    {
        using var game = HubGame.WithNewChild("en");
        game.EnterNewChild();
        Visit(game);
        game.Picture("contest-not-in");
        Assert.True(game.Sees("Play an exercise"));
        game.Tap("ContestBefore");
        game.Picture("contest-none-before");
        game.Tap("On");
        game.Pass(0.2f);
        Assert.Equal(CompetitionSectionType.CurrentCompetition, Panel.CurrentSection);

        // A contest without winners and gifts, in which the pupil has no result.
        game.WaitFor(() =>
        {
            // Set again in every frame, because a response that is still under way may bring the real contest back.
            game.Models.currentCompetition = new() { id = 2, displayedTitle = "Empty" };
            game.Models.currentStudent!.currentCompetitionData = null;
            Panel.UpdateSection();
            return game.Sees("Empty") && game.Sees("No points yet");
        }, "the empty contest");
        game.Models.currentCompetition = new();
        Panel.UpdateSection();
        game.Pass(0.2f);
        game.Picture("contest-none-now");
        Assert.True(game.Sees(NextDay(game)));
        game.Tap("On");
        game.Pass(0.2f);
        Assert.True(game.Sees(game.Models.nextCompetition!.displayedTitle));
        game.Models.nextCompetition = new();
        Panel.UpdateSection();
        game.Pass(0.2f);
        game.Models.currentCompetition = null;
        Panel.UpdateSection();
        game.Tap("On");
        game.WaitForScene(PlayerSceneName.MainApp);
        game.WaitFor(() => game.Models.currentCompetition?.id > 0, "the contests");
    }
}
