/*
 * Runs the shop from opening to purchase. Initialise has to come first, for everything else uses
 * the home panel and the pet it is given. Fill makes the cards of all categories and keeps them in
 * AllItems; OpenSection shows one category of them, and ShowCards repaints them. A tap arrives in
 * AttachItemToTumbo, which either changes the clothes and stores that through Keep, or leads
 * through Offer to Buy, whose outcome decides between wearing the item, asking again and loading
 * the shop anew.
 */
using System.Globalization;
using Norvel.App;
using Norvel.App.Loading;
using Norvel.Figure;
using Norvel.Pet.Home;
using Norvel.Presentation;
using Norvel.Pupil.Pet;
using Norvel.Pupil.Unsent;
using Norvel.Rewards;
using Norvel.Shell.Loading;
using Norvel.Ui;
using Norvel.Ui.Scenery;
using SkiaSharp;

namespace Norvel.Pet.Shop;

/// <summary>The shop with hats, masks and outfits, which the pupil buys with coins and puts on the pet.</summary>
public sealed partial class TumboShop : SceneBehaviour
{
    static readonly ButtonLook unselected = new(Look.Sand, SKColors.Transparent, Look.InkSoft), selected = new(Look.Ink, SKColors.Transparent, Look.Paper);

    readonly Dictionary<ItemCategory, Button> tabs = [];
    ScrollView shelf = null!;
    BusyLamps busy = null!;
    Button backToFeedBtn = null!;
    EmptyNote failed = null!;
    TumboMainPanel home = null!;
    Tumbo tumbo = null!;
    ItemCategory open;

    /// <summary>The length of the slide in seconds.</summary>
    public float animationTime = 0.3f;

    public bool IsOpen { get; private set; }
    /// <summary>The cards of all categories, in the order in which they are shown.</summary>
    public List<ShopItem> AllItems { get; } = [];

    /// <summary>
    /// Without counts this is 0, so whatever has a price and isn't owned looks too dear.
    /// </summary>
    int Coins => home.Counts?.coins ?? 0;

    public void Initialise(TumboMainPanel inHome, Tumbo inTumbo)
    {
        (home, tumbo) = (inHome, inTumbo);
        backToFeedBtn.OnClick += OpenFeed;
        failed.Button.OnClick += Load;
        lesson.OnUnderstood += EndTutorial;
    }

    public void LoadShopAndOpen()
    {
        if (IsOpen) return;
        IsOpen = true;
        home.MakeRoom(inForShop: true);
        Object.Active = true;
        // The card comes from 742 + 160 = 902 beside its place. It slides in at once, even if the
        // items still have to be loaded.
        Slide(Reading.Program.Way * (Wide + 160), 0);
        if (Models.loadedModules.isTumboShopLoaded) Fill();
        else Load();
    }

    /// <summary>Closes the shop and shows the buttons for feeding again.</summary>
    public void OpenFeed()
    {
        if (!IsOpen) return;
        IsOpen = false;
        StopTutorial();
        home.MakeRoom(inForShop: false);
        // IsOpen is read when the slide ends, not when it starts, so a shop that is open again by
        // then isn't hidden.
        Slide(0, Reading.Program.Way * (Wide + 160)).OnComplete(() => Object.Active = IsOpen);
    }

    /// <summary>
    /// The offset at which the last slide ends, set as soon as it starts. Slide subtracts it to
    /// find the card's place in the layout.
    /// </summary>
    float place;

    Tween Slide(float inFrom, float inTo)
    {
        Host.Tweens.Kill(Rect);
        var rest = Rect.AnchoredPosition.X - place;
        Rect.AnchoredPosition = Rect.AnchoredPosition with { X = rest + inFrom };
        place = inTo;
        return Rect.MoveToX(rest + inTo, animationTime).Ease(EaseType.QuadEaseInOut);
    }

    void Load() => Load(static () => { });

    /// <summary>
    /// Fetches the shop's data and builds all cards again. The given action runs after Fill, so it
    /// can replace the category that Fill has opened.
    /// </summary>
    void Load(Action inThen)
    {
        ShowState(inIsBusy: true);
        Need<AsyncBackgroundLoader>().LoadBeforeOthers(LoadTumboShop.GetCommands(), AddressableScenesList.Tumbo, () =>
        {
            if (IsDestroyed) return;
            // Fill makes cards only when there are none, so the old ones have to go first.
            Clear();
            Fill();
            inThen();
        }, null);
    }

    /// <summary>
    /// Shows one of three things: the busy sign, the failure note or, with neither flag set, the
    /// shelf. Callers set at most one flag.
    /// </summary>
    void ShowState(bool inIsBusy = false, bool inIsMissing = false)
    {
        busy.Object.Active = inIsBusy;
        failed.Object.Active = inIsMissing;
        shelf.Object.Active = !inIsBusy && !inIsMissing;
    }

    void Clear()
    {
        foreach (var card in AllItems)
        {
            // AddCard subscribes each card it gets from the pool, so the handler comes off before
            // the card goes back.
            card.OnTapped -= AttachItemToTumbo;
            Need<PoolSystem>().Despawn(card.Object);
        }
        AllItems.Clear();
    }

    /// <summary>
    /// Also runs at each opening of a loaded shop. The cards are then kept in their old order:
    /// things put on since don't move to the front until Load builds the cards again.
    /// </summary>
    void Fill()
    {
        ShowState(inIsMissing: !Models.loadedModules.isTumboShopLoaded);
        if (AllItems.Count == 0)
            foreach (var (category, _, _) in shelves) InitialiseCategoryItems(category);
        OpenSection(Models.tumbo?.equippedItems.FirstOrDefault()?.ItemCategory ?? ItemCategory.Hats);
        // If the pupil has closed the shop before it was loaded, the lesson follows at the next visit.
        if (!IsOpen || Host.Settings.Get(Models.playerPrefKeys.tumboShopTutorialKey).Length > 0) return;
        // Presses are ignored for 0.5 seconds and the lesson starts after 0.4, so none slips in
        // between. Lesson.Begin ends the pause early; without hats it runs out by itself.
        lesson.IgnorePresses(animationTime + 0.2f);
        CallLater(nameof(PlayTutorial), PlayTutorial, animationTime + 0.1f);
    }

    /// <summary>
    /// Adds the cards of a category: the one that takes items off, then the worn items, those that the pupil owns, and those to buy.
    /// </summary>
    void InitialiseCategoryItems(ItemCategory inCategory)
    {
        var items = Models.itemCategories.SelectMany(static category => category.items).Where(item => item.ItemCategory == inCategory).ToList();
        // A category without items gets no card at all, not even the one that takes items off.
        if (items.Count == 0) return;
        // Has to be the first of its category: the lesson uses the first hat card to take the hat
        // off again.
        AddCard().BindNothing(inCategory);
        // The sort is stable, so within each of the three groups the items keep the order of the
        // data.
        foreach (var item in items.OrderBy(static item => ItemsManager.Wears(item) ? 0 : item.isUnlocked ? 1 : 2)) AddCard().BindData(item);
    }

    ShopItem AddCard()
    {
        var card = Need<PoolSystem>().Spawn<ShopItem>(nameof(ShopItem), shelf.Content.Object);
        card.OnTapped += AttachItemToTumbo;
        AllItems.Add(card);
        return card;
    }

    void OpenSection(ItemCategory inCategory)
    {
        open = inCategory;
        foreach (var (category, tab) in tabs) tab.Dress().Colours = category == open ? selected : unselected;
        var (reading, count) = (Reading.Program, 0);
        foreach (var card in AllItems)
        {
            card.Object.Active = card.ItemCategory == open;
            if (!card.Object.Active) continue;
            // Only visible cards are counted, three to a row. The fifth has count 4, which is
            // column 1 and row 1, so it lies at 232 and -234.
            card.At(reading, Anchor.UpperLeft, count % 3 * (ShopItem.Width + Gap), -(count / 3) * (ShopItem.Height + Gap));
            count++;
        }
        // Rounds up to whole rows and leaves out the last gap: 7 cards make 3 rows, 3 * 234 - 18 =
        // 684.
        shelf.Content.Height = (count + 2) / 3 * (ShopItem.Height + Gap) - Gap;
        shelf.VerticalPosition = 1;
        ShowCards();
    }

    /// <summary>Updates all cards, whose look depends on the pupil's coins and the pet's clothes.</summary>
    public void ShowCards()
    {
        foreach (var card in AllItems) card.SetItemStatus(Coins);
    }

    void AttachItemToTumbo(ShopItem inCard)
    {
        // During the lesson a tap only tries things on. It returns before Keep and Offer, so
        // nothing is stored or bought.
        if (lesson.IsRunning)
        {
            TutorialAttachItem(inCard);
            return;
        }
        if (inCard.Data is not { } item) tumbo.ItemsManager.UnEquipCategory(inCard.ItemCategory);
        else if (ItemsManager.Wears(item)) return;
        else if (!item.isUnlocked)
        {
            // Only one item can be bought at a time.
            if (!Need<TumboShopSystem>().IsBuying) Offer(inCard, item);
            return;
        }
        else PutOn(item);
        // Reached only when something was taken off or an owned item put on. A bought item gets
        // here through WearBought instead.
        Keep(inCard.ItemCategory);
    }

    /// <summary>
    /// Changes the pet and plays the reaction, but stores nothing. The lesson relies on that;
    /// elsewhere Keep has to follow.
    /// </summary>
    void PutOn(TumboItemModel inItem)
    {
        this.LeaveTrace("equip tumbo item");
        tumbo.ItemsManager.EquipItem(inItem);
        tumbo.PlayAnimation(TumboAnimationKey.Smile, 0);
        UiSounds.Play(AudioList.ChangeSkin);
    }

    /// <summary>
    /// To be called after the clothes have changed, since PendingClothes.Change records what the
    /// pet wears at that moment and marks this kind as changed now.
    /// </summary>
    void Keep(ItemCategory inKind)
    {
        ShowCards();
        home.StorePet();
        PendingClothes.Change(Models.currentStudent!.id, Models.tumbo!, inKind);
    }

    void Offer(ShopItem inCard, TumboItemModel inItem)
    {
        var popups = Need<PlayerPopUpsSystem>();
        // Both messages below show Tumbo with the item on.
        void Wear(TumboFigure inFigure)
        {
            // EquipItem uses the same With, so the picture leaves out whatever the item would push
            // off the pet.
            inFigure.Dress(ItemsManager.With(inItem));
            inFigure.Play(TumboState.Happy);
        }
        // Coins that just cover the price lead to the question. With 30 coins and a price of 45,
        // the message says that 15 are missing.
        if (inItem.price > Coins) popups.OpenPopup(new() { popupType = PopupList.QuickPopup, message = Missing(inItem.price - Coins), figure = Wear });
        else popups.OpenPopup(new()
        {
            popupType = PopupList.YesOrNoPopup, message = string.Format(CultureInfo.InvariantCulture, UiTexts.Get("ShopBuyQuestion"), Counter.Format(inItem.price)),
            figure = Wear, yesIsNextStep = true, action1 = () => Buy(inCard, inItem),
        });
    }

    static string Missing(int inCoins) =>
        string.Format(CultureInfo.InvariantCulture, UiTexts.Get(inCoins == 1 ? "ShopMissingOne" : "ShopMissing"), Counter.Format(inCoins)) + "\n" + Earning.Where(RewardTypes.Coins);

    void Buy(ShopItem inCard, TumboItemModel inItem)
    {
        inCard.IsBusy = true;
        Need<TumboShopSystem>().BuyItem(inItem, end =>
        {
            if (IsDestroyed)
            {
                // These two outcomes are certain, so the loaded data needn't be fetched again.
                if (end is PurchaseEnd.Bought or PurchaseEnd.Refused) return;
                // The item may have been bought all the same. The next visit loads the shop again to find out.
                Models.loadedModules.isTumboShopLoaded = false;
                UserAchievementsSystem.SayFailed("ShopStuck");
                return;
            }
            // From here on the shop still exists. A refused purchase needs no more than the price
            // shown again and the repainting.
            inCard.IsBusy = false;
            ShowCards();
            if (end == PurchaseEnd.Bought)
            {
                home.Pay(inCard.Rect);
                WearBought(inItem);
            }
            else if (end == PurchaseEnd.NotTried) Settle(inItem.id);
            // Only the reloaded shop shows whether the item was bought.
            else if (end == PurchaseEnd.Unknown)
                Load(() =>
                {
                    // Fill has opened the category of what the pet wears, which may be another
                    // one.
                    OpenSection(inItem.ItemCategory);
                    Settle(inItem.id);
                });
        });
    }

    /// <summary>Puts on the item that was just bought, as the question has shown it.</summary>
    void WearBought(TumboItemModel inItem)
    {
        PutOn(inItem);
        Keep(inItem.ItemCategory);
    }

    /// <summary>
    /// Decides by the item's present record what follows an unclear purchase. An owned item is put
    /// on, and one that costs more than the coins goes to Offer, which tells how many are missing.
    /// If it is affordable or no longer in the shop, the pupil is asked to tap again. It searches
    /// by id because a reload has replaced the cards.
    /// </summary>
    void Settle(int inItem)
    {
        var card = AllItems.Find(card => card.Data?.id == inItem);
        if (card?.Data is { isUnlocked: true } bought) WearBought(bought);
        else if (card?.Data is { } item && item.price > Coins) Offer(card, item);
        else Need<PlayerPopUpsSystem>().QuickError(UiTexts.Get("TapOnceMore"));
    }

    public override void ReleaseReferences() => AllItems.Clear();
}
