using Norvel.App;
using Norvel.Data;
using Norvel.Messages.Notifications;
using Norvel.Pet.Shop;
using Norvel.Pupil.Counters;
using Norvel.Pupil.Pet;
using Norvel.Pupil.Unsent;
using Norvel.Rewards;
using Norvel.Server;

namespace Norvel.Tests;

/// <summary>A child earns and spends on two devices, while responses get lost or arrive late and the programs are killed.</summary>
public class LossTests
{
    const int Ends = 40, Cakes = 100, Trophy = 41, Glasses = 201, Price = 30;

    static readonly int[] chapters = [302, 303, 304, 305, 309, 312, 322, 323, 324, 326, 342, 344, 345, 361, 371, 372, 373, 376, 381];

    readonly int seed = ChanceAttribute.Seed;
    // The most stars that were earned in each exercise.
    readonly Dictionary<int, int> solved = [];
    readonly HashSet<(string, int coins)> collected = [];
    Random random = null!;
    int meals;

    [Fact]
    public void NothingIsLostOrDoubled()
    {
        random = new Random(seed);
        using var one = new PlaySession();
        // Deletes the results that the sample data contain.
        foreach (var chapter in chapters) one.Game.Server.Elsewhere(HttpMethod.Post, $"/v2/students/{one.Models.currentStudent!.id}/scores/chapters/{chapter}/reset");
        var before = one.Game.Booked();
        // Enough cakes that the two devices never spend the same one.
        one.Game.Server.EarnElsewhere(one.Models.currentStudent!.id, Cakes, Price);
        using var game = new GameSession(inParent: "20000001", inBeside: one.Game);
        var other = new PlaySession(game);
        one.KillAndReturn();
        for (var end = 0; end < Ends; end++)
        {
            var play = random.Next(2) == 0 ? one : other;
            play.Game.Step();
            Break(play.Game.Server);
            for (var i = random.Next(1, 6); i > 0; i--)
            {
                Act(play);
                // Sometimes the next action follows before any response.
                play.Game.Pass(random.Next(3) * 0.1f);
            }
            play.KillAndReturn();
        }
        one.Game.Server.EndFaults();
        // In the first round, both devices send what they have stored. In the second, each loads what the other one has sent.
        foreach (var play in (PlaySession[])[one, other, one, other])
        {
            play.Game.Step();
            play.KillAndReturn();
            // A child who saw no payment presses the button again.
            CollectTrophy(play.Models);
            Buy(play.Models);
            play.Game.Pass(1);
        }
        foreach (var play in (PlaySession[])[one, other])
        {
            play.Game.Step();
            var (shown, known) = (play.Models.achievements!, play.Game.Booked());
            Assert.True((known.cakes, known.coins) == (before.cakes + Cakes + solved.Values.Sum() - meals, before.coins + Price + collected.Sum(static one => one.coins)),
                $"Seed {seed}: {known.cakes - before.cakes - Cakes} cakes more for {string.Join(", ", solved)} and {meals} meals, {known.coins - before.coins} coins more for {string.Join(", ", collected)}");
            Assert.True(known.stars == before.stars + solved.Values.Sum(), $"Seed {seed}: {known.stars - before.stars} stars more for {string.Join(", ", solved)}");
            Assert.Equal((known.cakes, known.coins, known.stars, known.finishedChapters), (shown.cakes, shown.coins, shown.stars, shown.finishedChapters));
        }
    }

    void CollectTrophy(PlayerModels inModels)
    {
        collected.Add(("trophy", 10));
        DataBaseManager.SendRequest(DataBaseManager.CreatePostRequest(ApiList.CollectReward(inModels.currentStudent!.id, Trophy)),
            reply => Application.GetSystem<UserProgressTracker>()!.Replace(inModels, Json.Read<UserAchievementsSystem.AchievementRequestResult>(reply).achievement!), null, skipLock: true);
    }

    void Buy(PlayerModels inModels)
    {
        collected.Add(("glasses", -Price));
        DataBaseManager.SendRequest(DataBaseManager.CreatePostRequest(ApiList.BuyTumboItems(inModels.currentStudent!.id, Glasses)),
            reply => Application.GetSystem<UserProgressTracker>()!.Replace(inModels, Json.Read<TumboShopSystem.AchievementItemRequestResult>(reply).achievement!), null, skipLock: true);
    }

    void Break(GameServer inServer)
    {
        inServer.EndFaults();
        string[] paths = ["/v2/students/*/achievements", "/v3/students/*/scores", "/v2/students/*/tumbo", "/v2/students/*/reward/*/collect", "/v2/students/*/tumbo-item/*/attach", "/v2/students/*/in-app-notifications/*/seen"];
        string[] ways = ["lose", "cut", "status", "pass"];
        for (var i = 0; i < 2; i++)
            inServer.Fault(paths[random.Next(paths.Length)], ways[random.Next(ways.Length)], random.Next(2) == 0 ? 500 : 503, random.Next(1, 4), random.Next(300), "POST");
    }

    void Act(PlaySession inPlay)
    {
        var (models, tracker) = (inPlay.Models, Application.GetSystem<UserProgressTracker>()!);
        switch (random.Next(8))
        {
            case 0:
            case 1:
                var exercise = 100 * chapters[random.Next(chapters.Length)] + random.Next(1, 3);
                var stars = random.Next(1, 4);
                solved[exercise] = Math.Max(stars, solved.GetValueOrDefault(exercise));
                var (pupil, payment) = (models.PupilId, Guid.NewGuid().ToString("N"));
                inPlay.Game.Host.Settings.WriteAtomically(() =>
                {
                    PendingScores.Write(pupil, [.. PendingScores.Read(pupil), new ScoreModel { exerciseId = exercise, isDone = true, stars = stars, canUpdate = false, payment = payment }]);
                    tracker.Earn(RewardTypes.Cakes, stars, payment);
                });
                break;
            case 2:
                models.achievements!.cakes--;
                models.spending.cakes++;
                meals++;
                Application.GetSystem<TumboManager>()!.UpdateTumboLocalData();
                break;
            case 3:
                CollectTrophy(models);
                break;
            case 4 when models.notifications.Find(static message => message is { ActionType: NotificationAction.CollectReward, isSeen: false }) is { } present:
                collected.Add(("present", present.amount));
                Application.GetSystem<InAppNotificationSystem>()!.Collect(present, static _ => { });
                break;
            case 5: Buy(models); break;
            case 6: Application.GetSystem<TumboManager>()!.UpdateTumboServerData(); break;
            default: tracker.UpdateAchievements(); break;
        }
    }
}
