using System.Numerics;
using Norvel.App;
using Norvel.Pet.Choice;
using Norvel.Pet.Shop;
using Norvel.Presentation;
using Norvel.Pupil.Counters;
using Norvel.Pupil.Pet;
using Norvel.Ui;
using Norvel.Ui.Scenery;

namespace Norvel.Pet.Home;

/// <summary>Tumbo's home, in which the pupil feeds, tickles and dresses him.</summary>
public sealed partial class TumboMainPanel : AppPanel, IShowsCounts
{
    PetRoom room = null!;
    PetView tumboHolder = null!;
    CanvasGroup buttonsHolder = null!;
    FeedButton feedEnergyBtn = null!, feedHappinessBtn = null!;
    Button returnButton = null!, changeTumboButton = null!, shopBtn = null!;
    TumboPanelAnimationsController lightsAnimationController = null!;
    TumboShop tumboShop = null!;
    RewardAnimation flying = null!;
    Tumbo? tumbo;
    TumboManager? tumboManager;
    // Until this time the back button ignores presses: they were meant for "Got it", which was in the same place, or for closing the shop.
    double deafUntil;

    /// <summary>The length of the opening animation in seconds.</summary>
    public float holderTransitionDuration = 0.5f;

    public TumboShop TumboShop => tumboShop;
    public PetView TumboHolder => tumboHolder;
    static PlayerPopUpsSystem PopupSystem => Need<PlayerPopUpsSystem>();
    static LobbyHUDPanel TopView => Need<LobbyHUDPanel>();

    public override void Initialize(Application app)
    {
        base.Initialize(app);
        returnButton.OnClick += ReturnToPreviousScene;
        changeTumboButton.OnClick += AskToChange;
        shopBtn.OnClick += OpenShop;
        feedEnergyBtn.Initialize(ClickEnergyButton, Tumbo.MaxEnergy);
        feedHappinessBtn.Initialize(ClickHappinessButton, Tumbo.MaxHappiness);
        lesson.OnUnderstood += EndTutorial;
    }

    public void AssignTumbo(Tumbo inTumbo, TumboManager inManager)
    {
        (tumbo, tumboManager) = (inTumbo, inManager);
        tumboManager.OnStatsUpdate += UpdateVisuals;
        tumbo.OnTickled += CountTickles;
        tumbo.SetTumboState();
        TopView.PickUpsAnimation();
        UpdateVisuals();
        tumboShop.Initialise(this, tumbo);
        AnimateHolders();
        this.LetScriptGoOn();
        if (IScriptRunner.Current is { SkipsTutorials: true }) return;
        if (Host.Settings.Get(Models.playerPrefKeys.tumboTutorialKey).Length > 0) return;
        lesson.IgnorePresses(holderTransitionDuration + 0.2f);
        CallLater(nameof(StartTutorial), StartTutorial, holderTransitionDuration + 0.1f);
    }

    /// <summary>Tumbo slides in from one side, the buttons from the other.</summary>
    void AnimateHolders()
    {
        var way = Reading.Program.Way * Host.Display.ScreenSize.X;
        foreach (var (holder, start) in ((RectTransform, float)[])[(tumboHolder.Rect, -way), (buttonsHolder.Rect, way)])
        {
            holder.AnchoredPosition = new Vector2(start, 0);
            holder.MoveToX(0, holderTransitionDuration).Ease(EaseType.BackEaseOut);
        }
    }

    public void UpdateVisuals() => Show();

    void IShowsCounts.ShowCounts() => UpdateVisuals();

    void Show(FeedButton? inClicked = null)
    {
        if (Models.tumbo is not { } pet || Counts is not { } owned) return;
        // A lesson uses a copy, often with more food than the pupil owns. The amounts are hidden: their drop after the lesson would look like a loss.
        feedEnergyBtn.UpdateProgression(pet.energy, shown == null ? owned.donuts : null, inClicked == feedEnergyBtn);
        feedHappinessBtn.UpdateProgression(pet.happiness, shown == null ? owned.cakes : null, inClicked == feedHappinessBtn);
        feedHappinessBtn.AnimateButton(!pet.IsHappy && owned.cakes > 0);
        lightsAnimationController.UpdateLightsState(pet.IsHappy);
        TopView.UpdateVisuals();
        if (tumboShop.IsOpen) tumboShop.ShowCards();
    }

    static void SayNone(string inTextId, RewardTypes inFood) =>
        PopupSystem.Toast(UiTexts.Get(inTextId) + " " + Earning.Where(inFood), Application.Parameters.player.RewardsMap.GetValueOrDefault(inFood));

    void ClickEnergyButton()
    {
        if (tumbo == null || Models is not { tumbo: { } pet, achievements: { } owned }) return;
        if (owned.donuts < 1) SayNone("PetNoDoughnut", RewardTypes.Donuts);
        else if (pet.energy >= Tumbo.MaxEnergy) PopupSystem.Toast(UiTexts.Get("PetFull"), Host.Pictures.Get("red-heart"));
        else
        {
            tumbo.IncreaseEnergy(pet.gainedEnergy, feedEnergyBtn.Food);
            owned.donuts--;
            Models.spending.donuts++;
            Fed(feedEnergyBtn);
        }
    }

    void ClickHappinessButton()
    {
        if (lesson.IsRunning)
        {
            FeedHappinessCakesTutorial();
            return;
        }
        if (tumbo == null || Models is not { tumbo: { } pet, achievements: { } owned }) return;
        if (owned.cakes < 1) SayNone("PetNoCake", RewardTypes.Cakes);
        else if (pet.happiness >= Tumbo.MaxHappiness) PopupSystem.Toast(UiTexts.Get("PetFull"), Host.Pictures.Get("red-heart"));
        else FeedHappinessCakes();
    }

    void FeedHappinessCakes()
    {
        tumbo!.IncreaseHappiness(Models.tumbo!.gainedHappiness, feedHappinessBtn.Food);
        Counts!.cakes--;
        if (shown == null) Models.spending.cakes++;
        Fed(feedHappinessBtn);
    }

    void Fed(FeedButton inButton)
    {
        UiSounds.Play(AudioList.CakeMachine);
        Show(inButton);
        StorePet();
        Need<UserProgressTracker>().isOwing = true;
    }

    /// <summary>Stores the pet's state on this device, so that eaten food stays eaten even if the program is killed.</summary>
    public void StorePet() => tumboManager?.UpdateTumboLocalData();

    /// <summary>Lets coins fly from the counter to the item that they have paid for.</summary>
    public void Pay(RectTransform inTo)
    {
        var coins = TopView.GetTarget(RewardTypes.Coins);
        flying.Fly([RewardTypes.Coins], coins.IconPosition, _ => inTo.Position, static _ => UiSounds.Play(AudioList.MoneyPayment));
        coins.TweenAnimation();
    }

    /// <summary>
    /// Opens the shop. If the lesson of this screen is still pointing at the shop's button, it ends first: two lessons at once would mix up copies
    /// and real records.
    /// </summary>
    void OpenShop()
    {
        EndTutorial();
        tumboShop.LoadShopAndOpen();
    }

    void AskToChange() => PopupSystem.QuickChoice(UiTexts.Get("PetChangeQuestion"), () =>
    {
        // Closes the shop and ends its lesson, which may have begun while the question was open.
        tumboShop.OpenFeed();
        Need<TumboSelectorSystem>().LoadRenderer(Models.currentStudent!);
    }, null);

    /// <summary>Closes the shop if it is open, or else returns to the hub.</summary>
    public void ReturnToPreviousScene()
    {
        if (Host.Clock.Seconds < deafUntil) return;
        Log("Tumbo-BenchMark: Return To Previous Scene");
        if (tumboShop.IsOpen)
        {
            tumboShop.OpenFeed();
            deafUntil = Host.Clock.Seconds + Pressing.DoubleClick;
        }
        else Application.LoadPlayerScene(PlayerSceneName.MainApp);
    }

    /// <summary>Moves the room aside for the shop, or back.</summary>
    public void MakeRoom(bool inForShop)
    {
        room.SlideAside(inForShop);
        buttonsHolder.LetPress(!inForShop);
        buttonsHolder.FadeTo(inForShop ? 0 : 1, 0.3f);
    }

    public override void ReleaseReferences()
    {
        base.ReleaseReferences();
        Host.Display.OnResized -= PlaceSpeech;
        if (tumboManager.IsAlive()) tumboManager.OnStatsUpdate -= UpdateVisuals;
        if (tumbo.IsAlive()) tumbo.OnTickled -= CountTickles;
        tumboManager = null;
        tumbo = null;
    }
}
