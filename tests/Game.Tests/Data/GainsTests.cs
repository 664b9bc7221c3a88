using System.Globalization;
using Norvel.App;
using Norvel.Data;
using Norvel.Engine;
using Norvel.Pupil;
using Norvel.Pupil.Counters;
using Norvel.Pupil.Pet;
using Norvel.Pupil.Unsent;

namespace Norvel.Tests;

public class GainsTests
{
    static void Report(GameSession inGame)
    {
        var before = Reports(inGame).Count;
        Application.GetSystem<UserProgressTracker>()!.UpdateAchievements();
        inGame.WaitFor(() => Reports(inGame).Count > before, "the report");
        inGame.Pass(1);
    }

    static List<string> Reports(GameSession inGame) => inGame.Server.Requests().FindAll(static r => r.Contains("/achievements", StringComparison.Ordinal));

    /// <summary>The game reports gains until the back-end has confirmed them, and not again after that.</summary>
    [Theory]
    [InlineData("status", 500, 3, 5)]
    [InlineData("cut", 0, 3, 5)]
    [InlineData("status", 503, 3, 5)]
    [InlineData("status", 200, 3, 5)]
    [InlineData("pass", 200, 0, 2)]
    public void GainsThatDidNotArriveAreReportedTheNextTime(string inAnswer, int inStatus, int inLeft, int inNext)
    {
        using var game = new GameSession(inParent: "20000001");
        game.WaitForScene(PlayerSceneName.Intro);
        game.WaitFor(() => game.Models.parentUser != null, "the parent");
        game.Models.currentStudent = new UserModel(1002);
        game.Models.playerPrefKeys.SetKeys(1002);
        Application.GetSystem<UserProgressTracker>()!.InitializeSystem();
        var cakes = (game.Models.achievements = game.Booked()).cakes;
        game.Models.achievements.AddCollectables(RewardTypes.Cakes, 3);

        game.Server.Fault("/v2/students/*/achievements", inAnswer, inStatus);
        Report(game);
        Assert.Equal((cakes + 3, inLeft), (game.Models.achievements.cakes, Left()));

        game.Models.achievements.AddCollectables(RewardTypes.Cakes, 2);
        Report(game);
        Assert.Equal((cakes + 5, 0), (game.Models.achievements.cakes, Left()));
        Assert.Contains($"cakes={inNext}&", Reports(game)[^1]);

        int Left() => PendingGains.Read(game.Models.PupilId).gains.Sum(static gain => gain.cakes);
    }

    static (int donuts, int cakes, int coins) Shown(GameSession inGame)
    {
        int Number(string inCounter) => int.Parse(inGame.Find(inCounter)!.Find("Number")!.Get<Engine.Text>()!.Value, CultureInfo.InvariantCulture);
        return (Number("Donuts"), Number("Cakes"), Number("Coins"));
    }

    static (int donuts, int cakes, int coins) Booked(GameSession inGame) => inGame.Booked() is var known ? (known.donuts, known.cakes, known.coins) : default;

    /// <summary>Every second counts once, however the pupil leaves the hub, and whether or not the responses arrive.</summary>
    [Theory]
    [InlineData("All children", "pass")]
    [InlineData("All children", "lose")]
    [InlineData("the end", "pass")]
    [InlineData("killed", "pass")]
    [InlineData("killed", "lose")]
    public void TimeInTheHubIsLearningTime(string inWay, string inFault)
    {
        using var play = new PlaySession();
        var game = play.Game;
        var (pupil, before) = (play.Models.currentStudent!, game.Booked().totalTime);
        var tracker = Application.GetSystem<UserProgressTracker>()!;
        // Seconds until the time is stored again. A killed program loses the time that was not stored yet; a pupil who leaves normally loses none.
        tracker.timeMark = inWay == "killed" ? 2 : 100;
        game.Server.Fault("/v2/students/*/achievements", inFault, inTimes: 2, inMethod: "POST");
        double Now() => game.Host.Clock.Seconds;
        var start = Now();
        game.Pass(12);
        tracker.UpdateAchievements();
        game.Pass(9);
        var played = Now() - start;
        // Loading time counts as well and is long on a busy computer, so the upper limit is the time that really passed.
        double passed = 0, away = 0;
        if (inWay == "All children")
        {
            Application.GetPanel<Shell.Hub.MyProfilePanel>()!.GoToStudentList();
            game.WaitForScene(PlayerSceneName.ParentHome);
            away = Now();
            game.Pass(5);
            away = Now() - away;
            play.Models.Enter(pupil);
            game.Open(PlayerSceneName.MainLoading);
            game.WaitForScene(PlayerSceneName.MainApp);
        }
        else
        {
            passed = Now();
            game.Restart(inIsKilled: inWay == "killed");
            play.Enter();
        }
        game.Pass(1);
        passed += Now();
        // If the response to the last report was lost, the next start reports the same time again.
        play.KillAndReturn();
        game.Pass(1);
        Assert.InRange(game.Booked().totalTime - before, played - (inWay == "killed" ? 3 : 1), passed + Now() - away + 1);
    }

    /// <summary>Whatever happens to a report and to the report of the next start, each cake counts once for the child and for the back-end.</summary>
    [Theory]
    [InlineData("lose", 0, 1)]
    [InlineData("cut", 0, 1)]
    [InlineData("status", 500, 1)]
    [InlineData("status", 503, 1)]
    [InlineData("status", 503, 2)]
    // The program is killed while its request is delayed. The back-end carries out this request after the report of the next start.
    [InlineData("pass", 0, 1)]
    // The report of the next start fails, too. A later one sends everything.
    [InlineData("lose", 0, 3)]
    [InlineData("cut", 0, 3)]
    public void WhatWasEarnedIsThereOnceAfterTheNextStart(string inFault, int inStatus, int inTimes)
    {
        using var play = new PlaySession();
        var game = play.Game;
        var (donuts, cakes, coins) = Booked(game);
        var tracker = Application.GetSystem<UserProgressTracker>()!;
        game.Server.Fault("/v2/students/*/achievements", inFault, inStatus, inTimes, inFault == "pass" ? 600_000 : 0, "POST");
        play.Models.achievements!.AddCollectables(RewardTypes.Cakes, 3);
        play.Models.achievements.AddCollectables(RewardTypes.Coins, 7);
        tracker.UpdateAchievements();
        game.Pass(2);
        play.Models.achievements.AddCollectables(RewardTypes.Cakes, 2);
        play.Models.achievements.AddCollectables(RewardTypes.Donuts, 1);
        tracker.SaveLocalData();
        if (inTimes > 1)
        {
            tracker.UpdateAchievements();
            game.Pass(2);
        }

        play.KillAndReturn();
        if (inTimes > 1)
        {
            game.Pass(2);
            var isDone = false;
            play.Models.achievements!.AddCollectables(RewardTypes.Cakes, 1);
            cakes++;
            Application.GetSystem<UserProgressTracker>()!.UpdateAchievements(known => isDone = known);
            game.WaitFor(() => isDone, "the report");
            play.KillAndReturn();
        }
        WaitForReports(game, 1);
        game.Server.EndFaults();
        WaitForReports(game, 2);
        game.Pass(1);
        Assert.Equal((donuts + 1, cakes + 5, coins + 7), Booked(game));
        Assert.Equal((donuts + 1, cakes + 5, coins + 7), Shown(game));
    }

    [Fact]
    public void TheTimeThatAComputerSleepsIsNoLearningTime()
    {
        using var play = new PlaySession();
        var (game, counters) = (play.Game, play.Models.achievements!);
        var tracker = Application.GetSystem<UserProgressTracker>()!;
        tracker.UpdateTime();
        var before = counters.totalTime;
        game.Pass(2);
        game.Host.Step(8 * 3600);
        game.Press(Key.Unknown);
        game.Pass(2);
        tracker.UpdateTime();
        Assert.InRange(counters.totalTime - before, 3, 5);
    }

    /// <summary>The program stays open for three hours, and then the pupil returns for a minute.</summary>
    [Fact]
    public void NothingIsLearntAndThePetStaysWellWhileNobodyUsesTheProgram()
    {
        using var play = new PlaySession();
        var game = play.Game;
        game.WaitFor(static () => Application.GetSystem<TumboManager>()!.IsLoaded, "the pet");
        var pet = play.Models.tumbo!;
        (pet.energy, pet.pointPerMinute) = (100, 1);
        game.Press(Key.Unknown);
        var before = Learnt();
        for (var i = 0; i < 3 * 3600 / 4; i++) game.Host.Step(4);
        Assert.InRange(Learnt() - before, 895, 905);
        Assert.InRange(pet.energy, 84, 86);

        game.Press(Key.Unknown);
        game.Pass(60);
        Assert.InRange(Learnt() - before, 955, 965);

        int Learnt()
        {
            Application.GetSystem<UserProgressTracker>()!.UpdateTime();
            return play.Models.achievements!.totalTime;
        }
    }

    /// <summary>The child returns before the back-end has received what was sent when the child left.</summary>
    [Theory]
    [InlineData("tumbo")]
    [InlineData("achievements")]
    public void RequestsThatArriveAfterTheReturnNeitherTakeNorDoubleAnything(string inLate)
    {
        using var play = new PlaySession();
        var game = play.Game;
        var (pupil, before) = (play.Models.currentStudent!, game.Booked());
        var tracker = Application.GetSystem<UserProgressTracker>()!;
        game.WaitFor(static () => Application.GetSystem<TumboManager>()!.IsLoaded, "the pet");
        game.Pass(60);
        game.Server.EarnElsewhere(pupil.id, 5);
        game.Server.Fault("/v2/students/*/" + inLate, "pass", inDelayMs: 60_000, inMethod: "POST");
        tracker.UpdateAchievements();
        if (inLate == "tumbo") game.Pass(1);
        Application.GetPanel<Shell.Hub.MyProfilePanel>()!.GoToStudentList();
        game.WaitForScene(PlayerSceneName.ParentHome);
        play.Models.Enter(pupil);
        game.Open(PlayerSceneName.MainLoading);
        game.WaitForScene(PlayerSceneName.MainApp);
        int Arrived() => game.Server.Requests().Count(r => r.StartsWith($"POST /v2/students/{pupil.id}/{inLate}", StringComparison.Ordinal));
        var early = Arrived();
        game.Server.EndFaults();
        // A request is counted once the back-end has handled it, so this waits for the delayed one.
        if (inLate == "tumbo") game.WaitFor(() => Arrived() > early, "what is late");
        game.Pass(1);
        // This report is only sent after the response to the delayed request.
        var isKnown = false;
        tracker.UpdateAchievements(known => isKnown = known);
        game.WaitFor(() => isKnown, "the last report");
        var now = game.Booked();
        Assert.Equal(before.cakes + 5, now.cakes);
        Assert.InRange(now.totalTime - before.totalTime, 60, game.Host.Clock.Seconds + 1);
    }

    /// <summary>
    /// What a child has done without a connection is uploaded as soon as the parent's home opens, because the child may continue on another device.
    /// Everything is counted once.
    /// </summary>
    [Theory]
    [InlineData("pass")]
    [InlineData("lose")]
    public void StoredChangesAreUploadedBeforeTheChildReturns(string inFault)
    {
        using var play = new PlaySession();
        var game = play.Game;
        var before = game.Booked();
        var (pupil, earned) = (play.Models.currentStudent!, play.Models.achievements!);
        earned.AddCollectables(RewardTypes.Cakes, 3);
        earned.cakes--;
        play.Models.spending.cakes++;
        Application.GetSystem<TumboManager>()!.UpdateTumboLocalData();
        Application.GetSystem<UserProgressTracker>()!.SaveLocalData();
        PendingScores.Write(pupil.id, [new ScoreModel { exerciseId = 32101, isDone = true, stars = 3, time = 60 }]);
        game.Restart(inIsKilled: true);
        game.Server.Fault("/v2/students/*/achievements", inFault, inMethod: "POST");
        game.LeaveIntro();
        game.WaitForScene(PlayerSceneName.ParentHome);
        game.Pass(2);
        if (inFault == "pass")
        {
            play.Models.currentStudent = pupil;
            var there = game.Booked();
            play.Models.currentStudent = null;
            Assert.Equal((before.cakes + 2, before.stars + 3), (there.cakes, there.stars));
        }
        play.KillAndReturn();
        var now = game.Booked();
        Assert.Equal((before.cakes + 2, before.cakes + 2, before.stars + 3), (now.cakes, play.Models.achievements!.cakes, now.stars));
    }

    /// <summary>Purchases and trophies wait for the end of their call of <see cref="Outbox.Send"/>, which may come during an upload.</summary>
    [Fact]
    public void AResultThatIsEarnedDuringAnUploadIsUploadedNext()
    {
        using var play = new PlaySession();
        var game = play.Game;
        var (pupil, stars) = (play.Models.PupilId, game.Booked().stars);
        game.Server.Fault("/v3/students/*/scores", "pass", inDelayMs: 60_000);
        Earn(32101);
        Outbox.Send(pupil);
        game.WaitFor(() => game.Server.HasFaulted, "the upload of the first result");
        Earn(32102);
        var isKnown = false;
        Outbox.Send(pupil, known => isKnown = known);
        game.Server.EndFaults();
        game.WaitFor(() => isKnown, "the upload of the second result", 5);
        Assert.Equal(stars + 6, game.Booked().stars);

        void Earn(int inExercise) => PendingScores.Write(pupil, [.. PendingScores.Read(pupil), new ScoreModel { exerciseId = inExercise, isDone = true, stars = 3, time = 60 }]);
    }

    [Fact]
    public void WhatAnotherDeviceHasEarnedShowsWhenTheHubOpens()
    {
        using var play = new PlaySession();
        var game = play.Game;
        game.WaitFor(() => game.Find("Cakes") != null, "the hub");
        var (donuts, cakes, coins) = Shown(game);
        game.Open(PlayerSceneName.Achievements);
        game.Server.EarnElsewhere(play.Models.currentStudent!.id, 5);
        game.Open(PlayerSceneName.MainApp);
        game.WaitFor(() => game.Find("Cakes") != null && Shown(game) == (donuts, cakes + 5, coins), "the cakes");
    }

    /// <summary>
    /// The back-end has counted the cakes, but its response was lost, so the hub first shows them twice. The correction must not show coins that were
    /// won meanwhile: they appear only when their animation ends.
    /// </summary>
    [Fact]
    public void GainsThatWereCountedTwiceAreCorrectedInTheHub()
    {
        using var play = new PlaySession();
        var game = play.Game;
        var (donuts, cakes, coins) = Booked(game);
        game.Server.Fault("/v2/students/*/achievements", "lose", inTimes: -1, inMethod: "POST");
        play.Models.achievements!.AddCollectables(RewardTypes.Cakes, 3);
        Application.GetSystem<UserProgressTracker>()!.UpdateAchievements();
        game.Pass(2);
        play.KillAndReturn();
        game.WaitFor(() => game.Find("Cakes") != null, "the hub");
        Assert.Equal((donuts, cakes + 6, coins), Shown(game));
        game.Server.EndFaults();
        Application.GetSystem<UserProgressTracker>()!.Earn(RewardTypes.Coins, 5, "flies");
        Application.GetSystem<UserProgressTracker>()!.UpdateAchievements();
        game.WaitFor(() => Shown(game).cakes < cakes + 6, "the right count");
        Assert.Equal((donuts, cakes + 3, coins), Shown(game));
    }

    static void WaitForReports(GameSession inGame, int inCount) => inGame.WaitFor(() => Reports(inGame).Count(static r => r.StartsWith("POST", StringComparison.Ordinal)) >= inCount, "the reports");

    [Fact]
    public void ALateAnswerChangesNothingForABrotherOrSister()
    {
        using var play = new PlaySession();
        var game = play.Game;
        var (first, other) = (play.Models.currentStudent!, play.Models.parentChildren!.First(pupil => pupil.id != play.Models.currentStudent!.id));
        var earned = Booked(game);
        earned.cakes += 3;
        game.Server.Fault("/v2/students/*/achievements", "pass", inDelayMs: 2000, inMethod: "POST");
        play.Models.achievements!.AddCollectables(RewardTypes.Cakes, 3);
        Application.GetSystem<UserProgressTracker>()!.UpdateAchievements();
        game.Pass(0.2f);

        Enter(other);
        var others = Shown(game);
        WaitForReports(game, 1);
        game.Server.EndFaults();
        game.Pass(1);
        Assert.Equal((others, others), (Booked(game), Shown(game)));
        Enter(first);
        game.Pass(1);
        Assert.Equal((earned, earned), (Booked(game), Shown(game)));

        void Enter(UserModel inPupil)
        {
            play.Models.Enter(inPupil);
            game.Open(PlayerSceneName.MainLoading);
            game.WaitForScene(PlayerSceneName.MainApp);
            game.WaitFor(() => game.Find("Cakes") != null, "the hub");
        }
    }
}
