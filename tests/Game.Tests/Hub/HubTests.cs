using Norvel.App;
using Norvel.Data;
using Norvel.Engine;
using Norvel.Figure;
using Norvel.Pupil.Counters;
using Norvel.Pupil.Pet;
using Norvel.Server;
using Norvel.Ui;

namespace Norvel.Tests;

public class HubTests
{
    [Fact]
    public void TheHubShowsTheCountersAndTumboReactsToATap()
    {
        using var game = HubGame.Open();
        AchievementsModel? counted = null;
        DataBaseManager.SendRequestGeneric<AchievementsModel>(DataBaseManager.CreateGetRequest(ApiList.GetAchievements(game.Models.currentStudent!.id)), reply => counted = reply.data, null);
        game.WaitFor(() => counted != null, "the back-end's counters");
        game.Pass(2);
        string Shown(string inCounter) => game.Find(inCounter)!.Find("Number")!.Get<Engine.Text>()!.Value;
        Assert.Equal($"{counted!.donuts} {counted.cakes} {counted.coins} {counted.stars}", $"{Shown("Donuts")} {Shown("Cakes")} {Shown("Coins")} {Shown("Stars")}");

        var tumbo = game.Find("Tumbo")!.Get<TumboFigure>()!;
        Assert.Equal((TumboState.Idle, game.Models.tumbo!.id), (tumbo.State, tumbo.Variant));
        game.Tap("body");
        game.Pass(1);
        Assert.Equal(TumboState.Happy, tumbo.State);
        game.WaitFor(() => tumbo.State == TumboState.Idle, "a calm Tumbo");
    }

    [Fact]
    public void AllCountersAppearEvenIfARewardLandsMeanwhile()
    {
        using var game = HubGame.Open();
        // The hub lets them pop in once by itself.
        game.Pass(2);
        var panel = Application.GetPanel<LobbyHUDPanel>()!;
        panel.PickUpsAnimation();
        game.Pass(0.1f);
        panel.GetTarget(RewardTypes.Donuts).TweenAnimation();
        game.Pass(2);
        Assert.All(panel.Object.GetAll<Counter>(), static counter => Assert.Equal(System.Numerics.Vector2.One, counter.Rect.Scale));
    }

    /// <summary>Texts that the back-end writes change their language, too, so that no text in the old one remains.</summary>
    [Fact]
    public void NoTextStaysInTheOldLanguageAfterAChange()
    {
        using var game = HubGame.Open("fr", inChild: 1);
        List<string> Foreign() => game.Texts.FindAll(text => text != game.Models.currentStudent!.fullName && text.Any(char.IsAsciiLetter));
        game.Tap("Settings");
        game.Tap("ar");
        game.Tap("Yes");
        game.WaitFor(() => game.Sees("هيّا نتعلّم") && game.Find("Download") == null, "the hub in the new language");
        // Exercises show these texts with vowel marks, the program's own screens without.
        Assert.Equal("نعم نحضّر الدروس", UiTexts.Get("ButtonYes") + " " + UiTexts.Get("LoadingLessons"));
        game.Pass(1);
        Assert.Empty(Foreign());
        game.Tap("Achievements");
        game.WaitForScene(PlayerSceneName.Achievements);
        Assert.Empty(Foreign());
        game.Open(PlayerSceneName.MainApp);
        game.Open(PlayerSceneName.Tumbo);
        game.WaitFor(() => game.Find("Understood") != null, "his first words");
        game.Pass(1);
        Assert.Empty(Foreign());
    }

    [Fact]
    public void EachChildHasItsOwnHubAndPet()
    {
        using var game = HubGame.Open();
        var (first, other) = (game.Models.currentStudent!.id, game.Models.parentChildren![1]);
        var year = other.levelId == 3 ? 5 : 3;
        game.Server.Elsewhere(HttpMethod.Post, $"/v3/students/{other.id}/update-level", ("newLevelId", $"{year}"), ("password", "1234"));
        game.Models.tumbo!.happiness = 61.9f;
        // The upload of the first pupil's pet is delayed until the other pupil enters.
        game.Server.Fault($"/v2/students/{first}/tumbo", "pass", inDelayMs: 60000);
        game.Tap("My card");
        // With a long name, this button appears where the card's arrow was: the second half of a double click must not press it.
        var close = game.Find("Close card")!;
        bool CanBePressed() => game.Host.Display.Hit(close.Rect.ToWorld(close.Rect.Center))!.Object == close;
        Assert.False(CanBePressed());
        game.Pass(0.6f);
        Assert.True(CanBePressed());
        // Keeps the loading screen open long enough to see whose pet it shows.
        game.Server.Fault("/v3/students/*/achievements", "pass", inDelayMs: 60000, inTimes: 1, inMethod: "GET");
        game.Tap(other.fullName);
        game.WaitForScene(PlayerSceneName.MainLoading);
        Assert.Equal(other.tumboId, game.Find("Tumbo")!.Get<TumboFigure>()!.Variant);
        game.Server.EndFaults();
        game.WaitForScene(PlayerSceneName.MainApp);
        game.WaitFor(() => Application.GetSystem<TumboManager>()!.Pet?.Variant == other.tumboId, "the pet of " + other.fullName);
        Assert.True(game.Sees(other.fullName));
        game.WaitFor(() => game.Host.Settings.Get("tumbo" + first).Length == 0, "the end of the upload", 60);
        Assert.Equal(other.tumboId, game.Models.tumbo!.id);
        game.Tap("My card");
        game.Tap("All children");
        game.WaitForScene(PlayerSceneName.ParentHome);
        Assert.Equal(year, game.Models.parentChildren![1].levelId);
        Assert.Contains(game.Server.Requests(), r => r.StartsWith($"POST /v2/students/{first}/tumbo", StringComparison.Ordinal) && r.Contains("happiness=61", StringComparison.Ordinal));
    }

    [Fact]
    public void PicturesThatArriveLateAppearOnTheCardOfTheChild()
    {
        using var game = HubGame.Open();
        var avatars = game.Models.avatarIconHolder;
        var loaded = avatars.Icons;
        avatars.Icons = [];
        game.Tap("My card");
        game.Tap("Close card");
        avatars.Icons = loaded;
        game.Tap("My card");
        game.Pass(0.5f);
        game.Picture("hub-card");
        Assert.DoesNotContain(game.Host.Pictures.Get("hatching-chick"), game.Find("Side")!.GetAll<Image>().Select(static image => image.Picture));
    }

    [Fact]
    public void AStateThatDidNotArriveIsSentAgain()
    {
        using var game = HubGame.Open();
        var pets = Application.GetSystem<TumboManager>()!;
        var key = game.Models.playerPrefKeys.tumboKey;
        game.WaitFor(() => pets.IsLoaded, "the pet");
        game.Server.Fault("/v2/students/*/tumbo", inStatus: 500, inMethod: "POST");
        pets.UpdateTumboLocalData();
        pets.UpdateTumboServerData();
        game.WaitFor(() => game.Tells("500") || game.Server.Requests().Exists(static r => r.StartsWith("POST", StringComparison.Ordinal) && r.Contains("/tumbo", StringComparison.Ordinal)), "the refusal");
        game.Pass(1);
        Assert.NotEqual("", game.Host.Settings.Get(key));
        pets.UpdateTumboServerData();
        game.WaitFor(() => game.Host.Settings.Get(key).Length == 0, "the upload");
    }

    [Fact]
    public void AnUnreadableStateOfThePetDoesNotBlockTheHub()
    {
        using var game = HubGame.Open();
        game.Open(PlayerSceneName.ParentHome);
        game.Host.Settings.Set(game.Models.playerPrefKeys.tumboKey, "{\"id\":");
        game.Open(PlayerSceneName.MainLoading);
        game.WaitForScene(PlayerSceneName.MainApp);
    }

    /// <summary>The pupil spends cakes that the back-end doesn't know of yet, so both the earned and the spent cakes have to be reported.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void GainsThatWereSpentAtOnceAreCountedAsSpent(bool inIsReportOut)
    {
        using var game = HubGame.Open();
        var pets = Application.GetSystem<TumboManager>()!;
        game.WaitFor(() => pets.IsLoaded, "the pet");
        var counts = game.Models.achievements!;
        counts.AddCollectables(RewardTypes.Cakes, 3);
        if (inIsReportOut)
        {
            game.Server.Fault("/v2/students/*/achievements", "pass", inDelayMs: 500);
            Application.GetSystem<UserProgressTracker>()!.UpdateAchievements();
        }
        game.Models.spending.cakes += counts.cakes - 1;
        counts.cakes = 1;
        pets.UpdateTumboLocalData();
        pets.UpdateTumboServerData();
        game.WaitFor(() => game.Host.Settings.Get(game.Models.playerPrefKeys.tumboKey).Length == 0, "the upload");
        game.WaitFor(() => game.Server.Requests().Exists(static r => r.StartsWith("POST", StringComparison.Ordinal) && r.Contains("/achievements", StringComparison.Ordinal)), "the report");
        AchievementsModel? known = null;
        DataBaseManager.SendRequestGeneric<AchievementsModel>(DataBaseManager.CreateGetRequest(ApiList.GetAchievements(game.Models.currentStudent!.id)), reply => known = reply.data, null);
        game.WaitFor(() => known != null, "the back-end's counters");
        Assert.Equal((1, 0), (known!.cakes, counts.gainedCakes));
    }

    [Fact]
    public void APetEatsInBitesAndASadOneIsLeftAlone()
    {
        using var game = HubGame.Open();
        var pets = Application.GetSystem<TumboManager>()!;
        game.WaitFor(() => pets.IsLoaded, "the pet");
        game.Pass(0.1f);
        var (pet, record, played) = (pets.Pet!, game.Models.tumbo!, new List<TumboAnimationKey>());
        pet.OnAnimationStarted += () => played.Add(pet.CurrentKey);

        record.happiness = 95;
        pet.IncreaseHappiness(10, null);
        game.Pass(0.5f);
        record.energy = 20;
        pet.IncreaseEnergy(10, null);
        pet.Interact();
        game.Pass(6);
        Assert.Equal((100, 30), (record.happiness, record.energy));
        Assert.Equal([TumboAnimationKey.Bite, TumboAnimationKey.Chew, TumboAnimationKey.Chew, TumboAnimationKey.Idle], played);

        record.happiness = record.sadnessLevel;
        pet.SetTumboState();
        pet.Interact();
        game.Pass(1);
        Assert.Equal(TumboAnimationKey.SadIdle, pet.CurrentKey);
    }

    /// <summary>The device may hold data that another version of the program has stored.</summary>
    [Fact]
    public void UnreadableDataOnTheDeviceDoNotBlockTheHub()
    {
        using var game = new GameSession(inParent: "20000001");
        game.Server.Elsewhere(HttpMethod.Post, "/v2/students/1002/tumbo-item/201/attach");
        game.Server.WearElsewhere(1002, 3, 201);
        foreach (var key in PlayerPrefKeys.Of(1002)) game.Host.Settings.Set(key, "{");
        game.LeaveIntro();
        game.Tap("Adam Haddad");
        game.WaitForScene(PlayerSceneName.MainApp);
        game.Tap("Chat");
        game.WaitFor(() => game.Find("Greeting") != null, "the chat");
        // The unreadable data don't take off the pet's clothes either.
        Assert.Equal([201], Application.GetPlayerModel()!.tumbo!.equippedItems.Select(static item => item.id));
    }
}
