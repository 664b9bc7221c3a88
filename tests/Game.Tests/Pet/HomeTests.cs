using System.Numerics;
using Norvel.Accounts;
using Norvel.App;
using Norvel.Data;
using Norvel.Engine;
using Norvel.Figure;
using Norvel.Pet.Home;
using Norvel.Pet.Shop;
using Norvel.Play.List;
using Norvel.Pupil.Counters;
using Norvel.Pupil.Pet;
using Norvel.Pupil.Unsent;
using Norvel.Server;
using Norvel.Ui;

namespace Norvel.Tests;

public class HomeTests
{
    const int TopHat = 101, Cap = 102, Sunglasses = 202, Bell = 304;
    const string Equip = "/v2/students/*/tumbo/items/equip", Shelves = "/v2/students/*/item-categories";

    static TumboFigure Figure(GameSession inGame) => inGame.Find("Tumbo")!.Get<TumboFigure>()!;

    /// <param name="inKnowsAll">True to skip the explanations by the hand.</param>
    static void VisitTumbo(GameSession inGame, bool inKnowsAll = true)
    {
        var keys = inGame.Models.playerPrefKeys;
        if (inKnowsAll)
            foreach (var key in (string[])[keys.tumboTutorialKey, keys.tumboShopTutorialKey]) inGame.Host.Settings.Set(key, "true");
        inGame.Tap(inGame.Host.Scenes.Active.GetAll<NavigationButton>().Single(static door => door.scene == PlayerSceneName.Tumbo));
        inGame.WaitForScene(PlayerSceneName.Tumbo);
        inGame.WaitFor(() => inGame.Find("Feed joy") != null, "Tumbo");
        inGame.Pass(0.6f);
    }

    /// <summary>Buys these items on another device, and takes them off the pet, which wears every new item at once.</summary>
    static void Give(GameSession inGame, params int[] inItems)
    {
        var pupil = inGame.Models.currentStudent!.id;
        inGame.Server.EarnElsewhere(pupil, inCoins: 500);
        foreach (var item in inItems) inGame.Server.Elsewhere(HttpMethod.Post, $"/v2/students/{pupil}/tumbo-item/{item}/attach");
        inGame.Server.WearElsewhere(pupil, inGame.Models.currentStudent.tumboId);
    }

    static void OpenShop(GameSession inGame)
    {
        inGame.Tap("Shop");
        inGame.WaitFor(() => inGame.Find("Cap") != null, "the shop");
        inGame.Pass(0.4f);
    }

    static (int cakes, int coins, List<int> worn, float happiness) Known(GameSession inGame)
    {
        var (pupil, counts, pet) = (inGame.Models.currentStudent!.id, (AchievementsModel?)null, (TumboModel?)null);
        DataBaseManager.SendRequestGeneric<AchievementsModel>(DataBaseManager.CreateGetRequest(ApiList.GetAchievements(pupil)), reply => counts = reply.data, null);
        DataBaseManager.SendRequestGeneric<TumboModel>(DataBaseManager.CreateGetRequest(ApiList.GetTumbo(pupil, -1, -1)), reply => pet = reply.data, null);
        inGame.WaitFor(() => counts != null && pet != null, "the back-end's word");
        return (counts!.cakes, counts.coins, [.. pet!.equippedItems.Select(static item => item.id)], pet.happiness);
    }

    /// <summary>
    /// The child feeds Tumbo and buys a cap with cakes and coins that have not been reported to the back-end yet. Then the program is restarted.
    /// </summary>
    /// <param name="inWay">
    /// "Back": the child first returns to the hub. "the end": the program is closed in the shop. "killed": it is killed there. "unheard": it is
    /// killed there, and the back-end has refused the request that puts on the cap.
    /// </param>
    [Theory]
    [InlineData("Back")]
    [InlineData("the end")]
    [InlineData("killed")]
    [InlineData("unheard")]
    public void TheHomeOfANewChildIsTheSameAfterARestart(string inWay)
    {
        using var game = HubGame.WithNewChild();
        game.EnterNewChild();
        game.Models.achievements!.AddCollectables(RewardTypes.Coins, 40);
        game.Models.achievements.AddCollectables(RewardTypes.Cakes, 2);

        var happiness = game.Models.tumbo!.happiness;
        VisitTumbo(game, inKnowsAll: false);
        // Some children press every button twice.
        game.Tap("Understood", inTimes: 2, inApart: 0.2f);
        game.Tap("Feed joy");
        OpenShop(game);
        game.Tap("Understood", inTimes: 2, inApart: 0.2f);
        game.Tap("Cap");
        if (inWay == "unheard") game.Server.Fault(Equip, inStatus: 500, inTimes: 20);
        game.Tap("Yes");
        game.WaitFor(() => game.Models.achievements!.coins == 0, "the purchase");
        // Tumbo puts on a bought item without another press.
        game.WaitFor(() => Figure(game).Hat.Picture.IsAlive(), "the cap on Tumbo's head");
        game.Pass(0.5f);
        game.Picture("shop-worn");
        game.Pass(0.5f);
        if (inWay == "Back")
        {
            // Leaves the shop first, then the home.
            game.Tap("Back");
            game.Pass(0.5f);
            game.Tap("Back");
            game.WaitForScene(PlayerSceneName.MainApp);
            Assert.True(Figure(game).Hat.Picture.IsAlive());
            game.Pass(1);
        }
        game.Server.EndFaults();
        game.Restart(inIsKilled: inWay is "killed" or "unheard");
        game.EnterNewChild();
        Assert.True(Figure(game).Hat.Picture.IsAlive());
        Assert.Equal((1, 0, happiness + 10), (game.Models.achievements!.cakes, game.Models.achievements.coins, game.Models.tumbo!.happiness));
        var (cakes, coins, worn, known) = Known(game);
        Assert.Equal((1, 0, happiness + 10), (cakes, coins, known));
        Assert.Equal([Cap], worn);
    }

    /// <summary>The speech bubble and the hand are in the same place whether the window is resized before or during the explanation.</summary>
    [Theory]
    [InlineData(1600, 1200)]
    [InlineData(1920, 800)]
    public void TheFirstLessonFollowsTheWindow(int inWidth, int inHeight)
    {
        (Vector2 speech, Vector2 hand) Lesson(bool inIsResized)
        {
            using var game = HubGame.Open("fr");
            if (!inIsResized) game.Host.Resize(inWidth, inHeight);
            VisitTumbo(game, inKnowsAll: false);
            game.WaitFor(() => game.Find("Understood") != null, "the hand");
            game.Pass(1);
            if (inIsResized) game.Host.Resize(inWidth, inHeight);
            game.Pass(1.8f);
            game.Picture($"lesson-{inWidth}-{inIsResized}");
            return (game.Find("Speech")!.Rect.Position, game.Find("Hand")!.Find("Picture")!.Rect.Position);
        }
        Assert.Equal(Lesson(false), Lesson(true));
    }

    /// <summary>
    /// The hand demonstrates how to feed and tickle Tumbo and how to try on a hat. The child keeps every cake and coin, and nothing changes
    /// at the back-end.
    /// </summary>
    [Theory]
    [InlineData("fr")]
    [InlineData("ar")]
    public void TheDemonstrationByTheHandChangesNothing(string inLanguage)
    {
        using var game = HubGame.Open(inLanguage);
        var (models, before) = (game.Models, Known(game));
        VisitTumbo(game, inKnowsAll: false);
        game.WaitFor(() => game.Find("Understood") != null, "the hand");
        game.Pass(1.2f);
        game.Picture($"lesson-feed-{inLanguage}");
        Assert.Equal((23, 18), (Application.GetPanel<TumboMainPanel>()!.Counts!.cakes, models.tumbo!.happiness));
        // The cakes that are lent for the demonstration never appear as the child's own.
        Assert.Equal((false, true), (game.Sees("23"), game.Sees(before.cakes.ToString())));
        game.WaitFor(() => Application.GetSystem<TumboManager>()!.Pet!.CurrentKey == TumboAnimationKey.HappyInteraction, "a Tumbo who laughs", 60);
        game.Pass(0.3f);
        game.Picture($"lesson-tickle-{inLanguage}");
        // Tumbo laughs twice at each touch, so the test counts the touches. The first one has just happened.
        var touches = 1;
        Application.GetSystem<TumboManager>()!.Pet!.OnTickled += () => touches++;
        game.WaitFor(() => game.Sees(UiTexts.Get("PetTutorialShop")), "the way to the shop", 60);
        Assert.Equal(2, touches);
        // The text stays long enough to be read.
        game.Pass(4);
        Assert.True(game.Sees(UiTexts.Get("PetTutorialShop")));
        game.WaitFor(() => game.Find("Understood") == null, "the end", 60);
        // The child was about to press "Understood", where the back button has appeared since.
        game.Pass(0.7f);
        game.Tap("Back");
        game.Pass(1);
        Assert.Equal(nameof(PlayerSceneName.Tumbo), game.Scene);
        Assert.Equal((before.cakes, before.happiness), (models.achievements!.cakes, models.tumbo!.happiness));

        game.Tap("Shop");
        game.WaitFor(() => Figure(game).Hat.Picture.IsAlive(), "a hat to try");
        game.Pass(0.4f);
        game.Picture($"lesson-hat-{inLanguage}");
        // The card of the hat stays highlighted while the hand moves to and fro.
        for (var i = 0; i < 200; i++, game.Step()) Assert.True(game.Find("Cap")!.Get<Canvas>()?.Order > 0);
        // A child that leaves during the demonstration doesn't keep the hat either.
        if (inLanguage == "fr") game.Tap("Understood");
        game.Open(PlayerSceneName.MainApp);
        game.Pass(1);
        Assert.False(Figure(game).Hat.Picture.IsAlive());
        Assert.Equal((before.cakes, before.coins), (models.achievements.cakes, models.achievements.coins));
        Assert.Equivalent(before, Known(game));
    }

    [Theory]
    [InlineData("fr")]
    [InlineData("ar")]
    public void InATallWindowAllThatTumboSaysCanBeRead(string inLanguage)
    {
        using var game = HubGame.Open(inLanguage);
        game.Host.Resize(560, 760);
        VisitTumbo(game, inKnowsAll: false);
        game.WaitFor(() => game.Find("Speech") != null, "what he says");
        game.Pass(1.2f);
        game.Picture($"lesson-tall-{inLanguage}");
        var speech = game.Find("Speech")!.Rect;
        Assert.InRange(speech.ToWorld(speech.Min).X, 0, game.Host.Display.ScreenSize.X);
        Assert.InRange(speech.ToWorld(speech.Max).X, 0, game.Host.Display.ScreenSize.X);
    }

    /// <summary>What is lent for the demonstration must neither pay for a purchase nor move to another pet.</summary>
    [Fact]
    public void NothingCanBePressedJustBeforeTheHandBegins()
    {
        using var game = HubGame.Open();
        bool CanPress(string inName) => game.Find(inName) is { Rect: var rect } thing && game.Host.Display.Hit(rect.ToWorld(rect.Center))?.Object.IsWithin(thing) == true;
        game.Open(PlayerSceneName.Tumbo);
        game.WaitFor(() => game.Find("Exchange") != null, "Tumbo");
        for (; game.Find("Understood") == null; game.Step()) Assert.False(CanPress("Exchange"));
        game.Tap("Understood");
        OpenShop(game);
        for (; game.Find("Understood") == null; game.Step()) Assert.False(CanPress("Cap"));
        game.Tap("Understood");
        game.Tap("Cap");
        game.WaitFor(() => game.Find("Yes") != null, "the question");
    }

    /// <summary>The shop loads slowly, and the child has left before the hand could explain it.</summary>
    [Fact]
    public void AChildThatHasLeftTheShopGetsNoExplanationOfIt()
    {
        using var game = HubGame.Open();
        VisitTumbo(game);
        game.Host.Settings.Delete(game.Models.playerPrefKeys.tumboShopTutorialKey);
        game.Server.Fault(Shelves, "pass", inDelayMs: 60_000);
        game.Tap("Shop");
        game.WaitFor(() => game.Server.HasFaulted, "the request");
        game.Tap("Back");
        game.Pass(0.5f);
        game.Server.EndFaults();
        game.WaitFor(() => game.Models.loadedModules.isTumboShopLoaded, "the shop");
        game.Pass(1.5f);
        Assert.Null(game.Find("Understood"));
        game.Tap("Shop");
        game.Tap("Understood");
    }

    /// <summary>The question about another pet opens before the hand begins.</summary>
    [Fact]
    public void ANewPetStaysWhenItIsChosenDuringTheExplanation()
    {
        using var game = HubGame.Open();
        VisitTumbo(game);
        game.Host.Settings.Delete(game.Models.playerPrefKeys.tumboShopTutorialKey);
        game.Host.Settings.Set(game.Models.playerPrefKeys.tumboSelectorTutorialKey, "true");
        game.Server.Fault(Shelves, "pass", inDelayMs: 60_000);
        var (old, happiness) = (game.Models.tumbo!.id, game.Models.tumbo.happiness);
        game.Tap("Shop");
        game.WaitFor(() => game.Server.HasFaulted, "the request");
        game.Tap("Exchange");
        game.WaitFor(() => game.Find("Yes") != null, "the question");
        game.Server.EndFaults();
        game.WaitFor(() => Figure(game).Hat.Picture.IsAlive(), "a hat to try");
        game.Tap("Yes");
        game.Tap("Right");
        game.Pass(0.5f);
        // The hand would dress the new pet, so its explanation is stopped and comes again later.
        Assert.Null(game.Find("Understood"));
        Assert.False(game.Host.Settings.Has(game.Models.playerPrefKeys.tumboShopTutorialKey));
        game.Tap("Choose");
        game.WaitFor(() => game.Find("Pets") == null && game.Find("Feed joy") != null, "the new pet at home");
        game.Pass(1);
        Assert.NotEqual(old, game.Models.tumbo!.id);
        Assert.Equal((game.Models.currentStudent!.tumboId, happiness), (game.Models.tumbo.id, game.Models.tumbo.happiness));
        Assert.Equal(game.Models.tumbo.id, Figure(game).Variant);
        Assert.False(Figure(game).Hat.Picture.IsAlive());
    }

    /// <summary>The hand points at the shop, and the child opens it before the hand does.</summary>
    [Fact]
    public void AHatFromTheExplanationIsNotKept()
    {
        using var game = HubGame.Open();
        var before = Known(game);
        VisitTumbo(game, inKnowsAll: false);
        game.WaitFor(() => game.Sees(UiTexts.Get("PetTutorialShop")), "the way to the shop", 60);
        game.WaitFor(() => game.Find("Shop")!.Get<Canvas>()?.Order > 0, "the shop in the light", 5);
        game.Tap("Shop");
        game.WaitFor(() => Figure(game).Hat.Picture.IsAlive(), "a hat to try");
        game.Tap("Understood");
        game.Pass(1);
        Assert.False(Figure(game).Hat.Picture.IsAlive());
        Assert.Empty(game.Models.tumbo!.equippedItems);
        Assert.Equal((before.cakes, before.coins, before.happiness), (game.Models.achievements!.cakes, game.Models.achievements.coins, game.Models.tumbo.happiness));
        Assert.Equivalent(before, Known(game));
    }

    /// <summary>
    /// Whatever happens to the response, and however often the child presses, the cap is paid exactly once and then belongs to the child.
    /// </summary>
    [Theory]
    [InlineData("pass", 0, 1)]
    [InlineData("lose", 0, 1)]
    [InlineData("lose", 0, 2)]
    [InlineData("cut", 0, 2)]
    [InlineData("status", 500, 1)]
    public void ACapIsPaidOnce(string inFault, int inStatus, int inTimes)
    {
        using var game = HubGame.Open();
        var coins = game.Models.achievements!.coins;
        VisitTumbo(game);
        OpenShop(game);
        game.Server.Fault("/v2/students/*/tumbo-item/**", inFault, inStatus, inTimes, inDelayMs: inFault == "pass" ? 700 : 0);
        game.Tap("Cap", inTimes: 2);
        game.Tap("Yes", inTimes: 2);
        game.WaitFor(() => game.Find("Ok") != null || game.Models.achievements!.coins < coins && !Application.GetSystem<TumboShopSystem>()!.IsBuying, "an answer");
        if (game.Find("Ok") != null)
        {
            // The child tries again, unless the shop knows by then that the cap was bought.
            game.Tap("Ok");
            game.Pass(0.5f);
            game.Tap("Cap");
            game.Pass(1);
            if (game.Find("Yes") != null) game.Tap("Yes");
        }
        game.WaitFor(() => game.Sees(UiTexts.Get("ShopItemEquippedId")), "the cap");
        Assert.Equal((coins - 40, coins - 40), (game.Models.achievements!.coins, Known(game).coins));
    }

    [Fact]
    public void ARefusedResultDoesNotBlockTheShop()
    {
        using var game = HubGame.Open();
        PendingScores.Write(game.Models.PupilId, [new ScoreModel { exerciseId = 32101, isDone = true, stars = 3 }]);
        game.Server.Fault("/v3/students/*/scores", inStatus: 422, inTimes: -1);
        VisitTumbo(game);
        OpenShop(game);
        game.Tap("Cap");
        game.Tap("Yes");
        game.WaitFor(() => game.Sees(UiTexts.Get("ShopItemEquippedId")), "the cap");
    }

    /// <summary>The request to buy the cap is delayed. When the back-end carries it out, the child has left the shop, or the program was killed.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ACapIsWornEvenIfTheChildLeavesBeforeThePayment(bool inIsKilled)
    {
        using var game = HubGame.Open();
        game.Models.achievements!.AddCollectables(RewardTypes.Coins, 40);
        VisitTumbo(game);
        OpenShop(game);
        game.Server.Fault("/v2/students/*/tumbo-item/**", "pass", inDelayMs: 60_000);
        game.Tap("Cap");
        game.Tap("Yes");
        game.WaitFor(() => game.Server.HasFaulted, "the purchase");
        if (inIsKilled)
        {
            game.Restart(inIsKilled: true);
            game.Server.EndFaults();
            game.LeaveIntro();
            game.WaitForScene(PlayerSceneName.ParentHome);
            game.Tap(game.Models.parentChildren![0].fullName);
            game.WaitForScene(PlayerSceneName.MainApp);
        }
        else
        {
            game.Open(PlayerSceneName.MainApp);
            game.Server.EndFaults();
        }
        game.WaitFor(() => game.Models.tumbo!.equippedItems.Exists(static item => item.id == Cap), "the cap");
        game.Pass(0.5f);
        Assert.True(Figure(game).Hat.Picture.IsAlive());
        Assert.Equal([Cap], Known(game).worn);
    }

    [Theory]
    [InlineData(PlayerSceneName.MainApp)]
    [InlineData(PlayerSceneName.SubjectChapterSelection)]
    public void TheCountersFollowAPurchaseWhereverTheChildIs(PlayerSceneName inScene)
    {
        using var game = HubGame.Open();
        var coins = game.Models.achievements!.coins;
        VisitTumbo(game);
        OpenShop(game);
        game.Server.Fault("/v2/students/*/tumbo-item/**", "pass", inDelayMs: 60_000);
        game.Tap("Cap");
        game.Tap("Yes");
        game.WaitFor(() => game.Server.HasFaulted, "the purchase");
        game.Open(inScene);
        game.WaitFor(() => game.Find("Coins") != null, "the counters");
        // The hub first loads the counters by itself.
        game.Pass(1);
        string Shown() => game.Find("Coins")!.Find("Number")!.Get<Text>()!.Value;
        Assert.Equal($"{coins}", Shown());
        game.Server.EndFaults();
        game.WaitFor(() => game.Models.achievements!.coins == coins - 40, "the purchase");
        game.Pass(0.5f);
        Assert.Equal($"{coins - 40}", Shown());
    }

    /// <summary>No response arrives to the report of what the child has earned, which is sent first, or to the purchase itself.</summary>
    [Theory]
    [InlineData("/v2/students/*/achievements")]
    [InlineData("/v2/students/*/tumbo-item/**")]
    public void WhoHasLeftTheShopIsToldThatAPurchaseFailed(string inSilent)
    {
        using var game = HubGame.Open();
        VisitTumbo(game);
        OpenShop(game);
        game.Server.Fault(inSilent, "lose", inTimes: -1, inDelayMs: 60_000, inMethod: "POST");
        game.Tap("Cap");
        game.Tap("Yes");
        game.WaitFor(static () => Application.GetSystem<TumboShopSystem>()!.IsBuying, "the purchase");
        game.Open(PlayerSceneName.MainApp);
        game.Server.Fault(inSilent, "lose", inTimes: -1, inMethod: "POST", inIsOnly: true);
        game.WaitFor(() => game.Sees(UiTexts.Get("ShopStuck").Split('\n')[^1]), "a word");
        game.Server.EndFaults();
        game.Picture("shop-stuck");
        game.Tap("Ok");
        // In the shop the child sees whether the purchase succeeded.
        VisitTumbo(game);
        OpenShop(game);
        game.Tap("Cap");
        if (inSilent.Contains("tumbo-item", StringComparison.Ordinal)) game.WaitFor(() => game.Sees(UiTexts.Get("ShopItemEquippedId")), "the cap");
        else game.WaitFor(() => game.Find("Yes") != null, "the question");
    }

    [Fact]
    public void AFailedPurchaseIsNotReportedToTheParent()
    {
        using var game = HubGame.Open();
        VisitTumbo(game);
        OpenShop(game);
        game.Server.Fault("/v2/students/*/tumbo-item/**", "lose", inTimes: -1, inDelayMs: 60_000);
        game.Tap("Cap");
        game.Tap("Yes");
        game.WaitFor(static () => Application.GetSystem<TumboShopSystem>()!.IsBuying, "the purchase");
        game.Open(PlayerSceneName.ParentHome);
        game.Server.Fault("/v2/students/*/tumbo-item/**", "lose", inTimes: -1, inIsOnly: true);
        game.WaitFor(() => !game.Models.loadedModules.isTumboShopLoaded, "its end");
        game.Pass(1);
        Assert.Null(game.Find("Ok"));
    }

    /// <summary>A purchase that fails without a connection isn't retried later, because the child may want something else by then.</summary>
    /// <param name="inIsBehindOthers">True when the report of what the child has earned already waits for the connection.</param>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void WithoutAConnectionNothingIsBoughtLater(bool inIsBehindOthers)
    {
        using var game = HubGame.Open("en");
        VisitTumbo(game);
        OpenShop(game);
        game.Tap("Cap");
        game.WaitFor(() => game.Find("Yes") != null, "the question");
        game.Pass(0.5f);
        game.Server.Stop();
        if (inIsBehindOthers) Application.GetSystem<UserProgressTracker>()!.UpdateAchievements();
        // Presses the button directly, because the message about the connection may already cover it.
        game.Find("Yes")!.Get<Button>()!.Click();
        game.WaitFor(() => game.Sees("Tap once more."), "a word about it", 15);
        game.Picture("shop-no-connection");
        game.Server.Start();
        game.WaitFor(static () => Application.GetSystem<InternetCheckSystem>() is { Status: ConnectionStatus.Connected }, "the connection");
        game.Pass(2);
        Assert.DoesNotContain(game.Server.Requests(), static request => request.Contains("/tumbo-item/", StringComparison.Ordinal));
    }

    /// <summary>The same child has bought a cap on another device, for 40 of 45 coins.</summary>
    [Fact]
    public void CoinsSpentElsewhereAreGoneHereToo()
    {
        using var game = HubGame.Open("en");
        VisitTumbo(game);
        OpenShop(game);
        game.Server.Elsewhere(HttpMethod.Post, $"/v2/students/{game.Models.currentStudent!.id}/tumbo-item/{Cap}/attach");
        game.Tap(nameof(ItemCategory.SpecialOutfit));
        game.Models.itemCategories[^1].items.Find(static item => item.name == "Bell")!.price = 45;
        game.Tap("Bell");
        game.Tap("Yes");
        game.WaitFor(() => game.Sees("55 more coins"), "the truth");
        Assert.Equal(5, game.Models.achievements!.coins);
        game.Tap("Ok");
        game.Tap("Bell");
        game.Tap("Ok");
        game.Tap(nameof(ItemCategory.Hats));
        game.WaitFor(() => game.Sees(UiTexts.Get("ShopItemReadyToEquipId")), "the cap");
    }

    /// <summary>Tumbo eats although the back-end is slow to store his state. Leaving the shop's question with Escape or Enter buys nothing.</summary>
    [Fact]
    public void TumboEatsWhileTheBackEndIsSlowAndHastyKeysBuyNothing()
    {
        using var game = HubGame.Open();
        var (coins, cakes) = (game.Models.achievements!.coins, game.Models.achievements.cakes);
        Application.GetSystem<TumboManager>()!.UpdateTumboLocalData();
        game.Server.Fault("/v2/**", "pass", 0, inTimes: 3, inDelayMs: 4000, inMethod: "POST");
        VisitTumbo(game);
        Assert.True(Application.Interactive);
        game.Tap("Feed joy");
        game.WaitFor(() => game.Models.achievements.cakes == cakes - 1, "a Tumbo who eats", 1);
        OpenShop(game);
        // A long name must touch neither the picture nor the edge.
        Assert.InRange(game.Find("Hats")!.Get<Button>()!.Dress().Label!.Rect.Width, 100, 140);
        game.Picture("shop-tabs");
        foreach (var key in (Key[])[Key.Escape, Key.Enter])
        {
            game.Tap("Cap");
            game.WaitFor(() => game.Find("Yes") != null, "the question");
            game.Pass(0.5f);
            game.Press(key);
            game.WaitFor(() => game.Find("Yes") == null, "the end of the question");
            game.Pass(0.5f);
        }
        Assert.False(Application.GetSystem<TumboShopSystem>()!.IsBuying);
        Assert.Equal(coins, Known(game).coins);
    }

    /// <summary>The busy back-end refuses only the purchase, or every request, also the report that must come before the purchase.</summary>
    [Theory]
    [InlineData("/v2/students/*/tumbo-item/**", 503)]
    [InlineData("/v2/**", 503)]
    [InlineData("/v2/**", 500)]
    public void ABusyBackEndIsReportedOnce(string inBusy, int inStatus)
    {
        using var game = HubGame.Open();
        VisitTumbo(game);
        if (inStatus == 503) game.Tap("Feed joy");
        OpenShop(game);
        game.Server.Fault(inBusy, inStatus: inStatus, inTimes: 40, inDelayMs: 200);
        game.Tap("Cap");
        game.Tap("Yes");
        var card = Application.GetPanel<TumboMainPanel>()!.TumboShop.AllItems.Find(static card => card.Data?.id == Cap)!;
        game.WaitFor(() => card.IsBusy, "the purchase");
        game.Picture("shop-buying");
        string? Word() => (game.Find("Later") ?? game.Find("Ok"))?.Name;
        game.WaitFor(() => Word() != null, "a word");
        // Without a delay, the seconds at the end include all further refusals.
        game.Server.Fault(inBusy, inStatus: inStatus, inTimes: 40, inIsOnly: true);
        game.Tap(Word()!);
        game.WaitFor(() => !card.IsBusy && Word() == null, "the end of the purchase");
        game.Pass(8);
        Assert.Null(Word());
    }

    [Fact]
    public void AChildWithTooFewCoinsIsToldHowManyAreMissing()
    {
        using var game = HubGame.Open();
        VisitTumbo(game);
        OpenShop(game);
        game.Tap("Top hat");
        game.WaitFor(() => game.Find("Ok") != null, "the message");
        game.Pass(0.5f);
        game.Picture("shop-missing");
        Assert.True(game.Sees("15") && game.Sees("اللغة العربية"));
        game.Tap("Ok");
        game.Models.achievements!.cakes = 0;
        game.Tap("Back");
        game.Pass(0.5f);
        game.Tap("Feed joy");
        game.WaitFor(() => game.Sees(UiTexts.Get("PetNoCake")), "the message");
    }

    [Fact]
    public void PricesFollowCoinsThatArriveWhileTheShopIsOpen()
    {
        using var game = HubGame.Open();
        VisitTumbo(game);
        game.Tap("Feed joy");
        OpenShop(game);
        var picture = game.Find("Top hat")!.Find("Picture")!.Get<Image>()!;
        var pale = picture.Color;
        game.Picture("shop-before-coins");
        game.Server.EarnElsewhere(game.Models.currentStudent!.id, inCoins: 500);
        game.WaitFor(() => game.Sees($"{game.Models.achievements!.coins}") && game.Models.achievements.coins > 500, "the coins", 65);
        game.Picture("shop-after-coins");
        Assert.NotEqual(pale, picture.Color);
    }

    /// <summary>The guitarist's outfit includes sunglasses, also after the next start.</summary>
    [Fact]
    public void AnOutfitIsWornWithAllItsPieces()
    {
        using var game = HubGame.Open();
        game.Models.achievements!.AddCollectables(RewardTypes.Coins, 450);
        VisitTumbo(game);
        OpenShop(game);
        game.Tap(nameof(ItemCategory.SpecialOutfit));
        game.Tap("Guitar");
        game.Tap("Yes");
        game.WaitFor(() => game.Sees(UiTexts.Get("ShopItemEquippedId")), "the purchase");
        bool IsWhole() => Figure(game) is { Hat.Picture: null, Mask.Picture: not null, Outfit.Picture: not null };
        game.WaitFor(IsWhole, "the guitarist");
        game.Pass(1);
        game.Picture("shop-pieces");
        game.Restart();
        game.LeaveIntro();
        game.WaitForScene(PlayerSceneName.ParentHome);
        game.Tap(game.Models.parentChildren![0].fullName);
        game.WaitForScene(PlayerSceneName.MainApp);
        Assert.True(IsWhole());
    }

    /// <summary>The shop's button is still sliding in and moves on while the finger rests on it.</summary>
    [Fact]
    public void TheShopOpensFromTheFirstMomentOn()
    {
        using var game = HubGame.Open();
        var keys = game.Models.playerPrefKeys;
        foreach (var key in (string[])[keys.tumboTutorialKey, keys.tumboShopTutorialKey]) game.Host.Settings.Set(key, "true");
        Application.LoadPlayerScene(PlayerSceneName.Tumbo);
        game.WaitForScene(PlayerSceneName.Tumbo);
        game.Tap("Shop");
        Assert.True(Application.GetPanel<TumboMainPanel>()!.TumboShop.IsOpen);
    }

    [Fact]
    public void ClothesThatThePupilDoesNotOwnAreNotSentAgain()
    {
        using var game = HubGame.Open();
        game.Host.Settings.Set(game.Models.playerPrefKeys.wornKey, $$"""{"pet":{{game.Models.currentStudent!.tumboId}},"worn":[{"id":{{Cap}}}],"changedAt":[1]}""");
        Application.LoadPlayerScene(PlayerSceneName.MainLoading);
        game.WaitForScene(PlayerSceneName.MainLoading);
        game.WaitForScene(PlayerSceneName.MainApp);
        Assert.Empty(game.Host.Settings.Get(game.Models.playerPrefKeys.wornKey));
    }

    [Fact]
    public void AnInvalidChildIdDoesNotBlockTheHub()
    {
        using var game = HubGame.Open();
        game.Host.Settings.Set(PlayerPrefKeys.Pupils + game.Models.parentUser!.id, "1002,99999999999");
        game.Restart();
        game.LeaveIntro();
        game.WaitForScene(PlayerSceneName.ParentHome);
        game.Tap(game.Models.parentChildren![0].fullName);
        game.WaitForScene(PlayerSceneName.MainApp);
    }

    /// <summary>A newer back-end may send pets and items for which this program has no pictures.</summary>
    [Fact]
    public void UnknownPetsAndItemsDoNotBreakTheHome()
    {
        using var game = HubGame.Open();
        game.Models.tumbo!.id = 7;
        // The response to an upload would contain the pet that the back-end knows, and replace this one. So the test interrupts every upload.
        game.Server.Fault("/v2/students/*/tumbo", "cut", inTimes: -1, inMethod: "POST");
        VisitTumbo(game);
        game.Tap("Feed joy");
        game.Pass(0.5f);
        Assert.Equal((1, TumboState.Eating), (Figure(game).Variant, Figure(game).State));
        OpenShop(game);
        var card = Application.GetPanel<TumboMainPanel>()!.TumboShop.AllItems.Find(static card => card.Data?.id == Cap)!;
        card.Data!.isUnlocked = true;
        card.Data.iconId = 99;
        card.Data.equipments.Clear();
        (card.Data.tumboScale, card.Data.tumboCharactersPositionY) = (0.8f, 30);
        card.BindData(card.Data);
        game.Tap("Cap");
        game.Pass(1);
        game.Picture("shop-strange");
        Assert.Equal((false, 0.8f, 30), (Figure(game).Hat.Picture.IsAlive(), Figure(game).Growth, Figure(game).Raise));
        game.Tap("Nothing");
        game.WaitFor(() => !ItemsManager.Wears(card.Data), "a bare head");
        Assert.Equal((1, 0), (Figure(game).Growth, Figure(game).Raise));
    }

    [Fact]
    public void AnotherPetMovesInAsHungryAsTheOldOneWas()
    {
        using var game = HubGame.Open();
        VisitTumbo(game);
        game.Host.Settings.Set(game.Models.playerPrefKeys.tumboSelectorTutorialKey, "true");
        (game.Models.tumbo!.happiness, game.Models.tumbo.energy) = (20, 35);
        Give(game, Cap);
        // The request that puts the cap on the old pet is delayed until the new pet is at home.
        game.Server.Fault(Equip, "pass", inDelayMs: 60_000);
        OpenShop(game);
        game.Tap("Cap");
        game.Pass(0.5f);
        game.Tap("Back");
        game.Pass(0.5f);
        game.Tap("Exchange");
        game.Tap("Yes");
        game.Tap("Left");
        game.Pass(0.5f);
        game.Tap("Choose");
        game.WaitFor(() => game.Find("Pets") == null && game.Find("Feed joy") != null && Figure(game).Variant == 2, "the new pet at home");
        game.Pass(1);
        game.Picture("home-sad");
        Assert.Equal((2, 20, 35, TumboState.Sad), (game.Models.tumbo!.id, game.Models.tumbo.happiness, game.Models.tumbo.energy, Figure(game).State));
        game.Server.EndFaults();
        game.WaitFor(() => Known(game).happiness == 20 && !game.Host.Settings.Has(game.Models.playerPrefKeys.wornKey), "the back-end's word");
        Assert.Empty(Known(game).worn);
    }

    /// <summary>
    /// The password was changed on another device. What the child did here stays stored for that child and reaches no other family.
    /// </summary>
    [Fact]
    public void TheNextFamilyHereGetsNothingOfTheLastPet()
    {
        using var game = HubGame.Open("en");
        VisitTumbo(game);
        game.Tap("Feed joy");
        game.Pass(0.5f);
        var (first, joy) = (game.Models.currentStudent!.id, game.Models.tumbo!.happiness);
        game.Server.ChoosePassword("20000001");
        game.Tap("Back");
        game.WaitForScene(PlayerSceneName.Authentication);
        game.Tap("Ok");
        game.Pass(0.5f);
        SignUpTests.AskForCode(game);
        game.Type(SignUpTests.CodeOnTelephone(game));
        SignUpTests.GoOnToYears(game);
        game.Tap("Level");
        game.Tap("Scrim");
        game.Tap("Choose");
        game.WaitForScene(PlayerSceneName.MainApp);
        game.Pass(2);
        var second = game.Models.currentStudent!.id;
        Assert.DoesNotContain(game.Server.Requests(), request => request.StartsWith($"POST /v2/students/{second}/tumbo ", StringComparison.Ordinal));
        Assert.Equal(joy, TumboManager.Stored(PlayerPrefKeys.For(first).tumboKey)?.happiness);
    }

    [Fact]
    public void APetChosenElsewhereComesHereToo()
    {
        using var game = HubGame.Open();
        game.Models.tumbo!.equippedItems = [new() { id = Cap }];
        game.Server.Elsewhere(HttpMethod.Post, $"/v2/students/{game.Models.currentStudent!.id}/tumbo/5");
        VisitTumbo(game);
        game.Tap("Feed joy");
        game.Open(PlayerSceneName.MainApp);
        game.WaitFor(() => Figure(game).Variant == 5, "the new pet");
        Assert.Equal((5, 0), (game.Models.currentStudent.tumboId, game.Models.tumbo!.equippedItems.Count));
    }

    /// <summary>Tumbo's home is open on both devices, and neither learns of the other's changes before it sends its own.</summary>
    [Fact]
    public void ChangesToTumboOnTwoDevicesAreKept()
    {
        using var tablet = HubGame.Open("en");
        Give(tablet, Cap, Sunglasses);
        using var computer = HubGame.Open("en", inBeside: tablet);
        var before = Known(computer).happiness;
        foreach (var (device, shelf, clothes) in new[] { (tablet, "Hats", "Cap"), (computer, "Glasses", "Sunglasses") })
        {
            device.Host.Step(0);
            VisitTumbo(device);
            device.Tap("Feed joy");
            OpenShop(device);
            device.Tap(shelf);
            device.Tap(clothes);
            device.Pass(1);
        }
        foreach (var device in (GameSession[])[tablet, computer])
        {
            device.Host.Step(0);
            device.Open(PlayerSceneName.MainApp);
            device.Pass(1);
        }
        Assert.Equal(before + 20, computer.Models.tumbo!.happiness);
        var now = Known(computer);
        Assert.Equal((before + 20, $"{Cap} {Sunglasses}"), (now.happiness, string.Join(' ', now.worn)));
    }

    /// <summary>
    /// A child has two devices, A and B. Of two changes to the same kind of clothing the later one counts, whatever happened to requests and
    /// responses.
    /// </summary>
    /// <param name="inSteps">
    /// The device, the chosen piece and the fault for the next request, such as "A:Cap:lose"; "slow" delays the request. In place of a piece:
    /// "killed" restarts the program. With a fault, the back-end accepts no clothes during the restart, and the pet must still wear the same ones.
    /// "waits" waits for the back-end's response, "offline" and "online" stop and start the server, "family" lets another family use the device
    /// for a while, "pet" chooses another pet on a third device.
    /// </param>
    [Theory]
    [InlineData("A:Cap:lose A:Nothing", "")]
    [InlineData("A:Cap:lose A:Nothing:status", "")]
    [InlineData("A:Cap:lose A:Top_hat:status", "101")]
    [InlineData("A:Cap A:Nothing:lose A:Cap", "102")]
    [InlineData("A:Cap A:Nothing:lose A:Cap:status", "102")]
    [InlineData("A:Cap:lose A:Nothing:lose A:Top_hat:lose A:Nothing:status", "")]
    [InlineData("A:Cap:lose B:Cap B:Nothing", "")]
    [InlineData("A:Cap:lose B:Cap:lose B:Nothing", "")]
    [InlineData("A:Cap:lose B:Cap B:Nothing:lose", "")]
    [InlineData("A:Cap:lose B:Cap B:Nothing:status", "")]
    [InlineData("A:Cap:lose A:killed B:Cap B:Nothing A:killed", "")]
    [InlineData("A:Cap:lose B:Top_hat", "101")]
    [InlineData("A:Cap:status B:Top_hat", "101")]
    [InlineData("A:Cap:status A:killed", "102")]
    [InlineData("A:Cap A:Nothing:lose B:Cap", "102")]
    [InlineData("A:Cap A:Nothing:lose B:Cap:lose", "102")]
    [InlineData("A:Cap:lose B:Top_hat A:Sunglasses", "101 202")]
    [InlineData("A:Cap:lose B:Top_hat A:Sunglasses:lose B:Nothing", "202")]
    [InlineData("B:Top_hat A:Cap:status", "102")]
    [InlineData("B:Top_hat A:Cap:cut", "102")]
    [InlineData("A:Cap A:Nothing:status B:Cap", "102")]
    [InlineData("A:Cap A:Top_hat:status B:Cap", "102")]
    [InlineData("A:Cap:slow A:Nothing A:Top_hat A:waits", "101")]
    [InlineData("A:Cap:status A:killed:status A:Sunglasses", "102 202")]
    [InlineData("A:Bell:status B:Sunglasses B:Cap", "102 202")]
    [InlineData("B:Sunglasses A:Bell:status", "304")]
    [InlineData("B:Top_hat A:Sunglasses A:offline A:Cap A:online A:waits", "102 202")]
    [InlineData("A:Sunglasses A:offline A:Cap A:online B:Top_hat A:waits", "101 202")]
    [InlineData("A:Cap:slow A:Sunglasses A:family", "102 202")]
    [InlineData("A:Cap:status B:pet", "")]
    public void TumboWearsTheClothesThatWereChosenLast(string inSteps, string inWorn)
    {
        using var first = HubGame.Open("en");
        var server = first.Server;
        Give(first, TopHat, Cap, Sunglasses, Bell);
        using var second = HubGame.Open("en", inBeside: first);
        var open = new HashSet<GameSession>();
        foreach (var step in inSteps.Split(' ').Select(static step => step.Split(':')))
        {
            var device = step[0] == "A" ? first : second;
            device.Host.Step(0);
            if (step.Length > 2) server.Fault(Equip, step[2] == "slow" ? "pass" : step[2], 500, step[1] == "killed" ? -1 : 1, step[2] == "slow" ? 60_000 : 0);
            switch (step[1])
            {
                case "offline": server.Stop(); break;
                case "online": server.Start(); break;
                case "pet": server.Elsewhere(HttpMethod.Post, $"/v2/students/{device.Models.currentStudent!.id}/tumbo/5"); break;
                case "waits":
                    server.EndFaults();
                    device.WaitFor(() => !device.Host.Settings.Has(device.Models.playerPrefKeys.wornKey), "the back-end's answer");
                    break;
                case "killed":
                    var worn = Worn(device);
                    Return(device, inIsKilled: true);
                    if (step.Length > 2) Assert.Equal(worn, Worn(device));
                    server.EndFaults();
                    open.Remove(device);
                    break;
                case "family":
                    device.Models.ForgetParent();
                    device.Models.GoToSignIn();
                    device.WaitForScene(PlayerSceneName.Authentication);
                    device.Pass(1);
                    device.Type("20000002");
                    device.Press(Key.Enter);
                    device.WaitFor(() => device.Find("Digits") != null, "the password");
                    device.Pass(0.5f);
                    device.Type("1234");
                    device.Tap("Sign in");
                    device.WaitForScene(PlayerSceneName.ParentHome);
                    server.EndFaults();
                    device.Pass(35);
                    device.Host.Settings.SetSecret(device.Models.playerPrefKeys.accessToken, server.SignIn());
                    break;
                default:
                    if (open.Add(device))
                    {
                        VisitTumbo(device);
                        OpenShop(device);
                    }
                    device.Tap(step[1] switch { "Sunglasses" => "Glasses", "Bell" => nameof(ItemCategory.SpecialOutfit), _ => "Hats" });
                    device.Tap(step[1].Replace('_', ' '));
                    device.Pass(1);
                    break;
            }
        }
        server.EndFaults();
        // The first device starts again at the end to load what the second one has sent.
        foreach (var device in (GameSession[])[first, second, first])
        {
            device.Host.Step(0);
            Return(device);
        }
        Assert.Equal((inWorn, inWorn), (Worn(first), Worn(second)));

        static string Worn(GameSession inGame) => string.Join(' ', inGame.Models.tumbo!.equippedItems.Select(static item => item.id).Order());

        static void Return(GameSession inGame, bool inIsKilled = false)
        {
            inGame.Restart(inIsKilled);
            inGame.LeaveIntro();
            inGame.WaitForScene(PlayerSceneName.ParentHome);
            inGame.Tap(inGame.Models.parentChildren![0].fullName);
            inGame.WaitForScene(PlayerSceneName.MainApp);
        }
    }

    [Fact]
    public void TumboWearsHisClothesInTheChapterToo()
    {
        using var play = new PlaySession();
        var game = play.Game;
        play.Models.achievements!.AddCollectables(RewardTypes.Coins, 40);
        VisitTumbo(game);
        OpenShop(game);
        game.Tap("Cap");
        game.Tap("Yes");
        game.WaitFor(() => game.Sees(UiTexts.Get("ShopItemEquippedId")), "the purchase");
        game.Open(PlayerSceneName.MainApp);
        play.Open(321);
        game.Pass(1);
        Assert.True(Application.GetPanel<SelectExercisePanel>()!.tumbo.Hat.Picture.IsAlive());
        game.Tap("Exercise1");
        play.Answer(inRight: true);
        game.WaitFor(() => game.Find("Celebration") != null, "the feedback");
        game.Pass(0.5f);
        game.Picture("cap-in-play");
        Assert.True(game.Find("AnswersTransition")!.GetAll<TumboFigure>().First().Hat.Picture.IsAlive());
    }
}
