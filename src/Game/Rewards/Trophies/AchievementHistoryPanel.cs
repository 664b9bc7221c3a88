/*
 * Lists trophies as pooled cards and lets the pupil collect them singly or together. A Bind method
 * sets the categories first, because OpenPanel chooses the opening tab by them.
 * OpenSelectedSection then replaces the cards with what TrophyShelf returns for the tab. A click
 * on a card and the button for all end in the same Collect, which hands the rewards to
 * UserAchievementsSystem and waits for its callback. The tab may have changed by then, so the
 * callback finds its cards by their rewards.
 */
using System.Globalization;
using System.Numerics;
using Norvel.App;
using Norvel.Figure;
using Norvel.Presentation;
using Norvel.Pupil.Counters;
using Norvel.Shell.Browser;
using Norvel.Ui;

namespace Norvel.Rewards.Trophies;

/// <summary>The trophies of one category or of all, in three tabs: current ones, next ones, and those that were won.</summary>
public sealed partial class AchievementHistoryPanel : AppPanel
{
    /// <summary>
    /// Holds the cards of the open tab only. Whatever is added here must go back to the pool
    /// through Clear.
    /// </summary>
    readonly List<RewardButton> cards = [];
    readonly Dictionary<AchievementSectionType, Button> tabs = [];
    BrowserHeader header = null!;
    TileField field = null!;
    EmptyNote note = null!;
    Badge unclaimedRewardsBubble = null!;
    Button claimAllBtn = null!;
    RewardAnimation rewardAnimation = null!;
    List<RewardCategoryModel> categories = [];

    public AchievementSectionType CurrentSection { get; private set; }
    public IReadOnlyList<RewardButton> Cards => cards;

    static PoolSystem Pool => Need<PoolSystem>();
    static LobbyHUDPanel TopView => Need<LobbyHUDPanel>();
    /// <summary>
    /// Evaluated anew at each use, so a card drops out as soon as it is busy. The pattern also
    /// passes over a card without data.
    /// </summary>
    IEnumerable<RewardButton> Unclaimed => cards.Where(static card => card.Data is { isUnlocked: true, isCollected: false } && !card.IsBusy);

    public void BindAllAchievements()
    {
        categories = Models.rewardCategories;
        header.Show(UiTexts.Get("TrophiesTitle"), Host.Pictures.Get("trophy"));
    }

    public void BindSelectedCategory()
    {
        // Requires that a category was selected before.
        var category = Models.selectedRewardCategory!;
        categories = [category];
        header.Show(category.title, Models.rewardIconsHolder.GetIcon(category.iconId));
    }

    /// <summary>Opens with the trophies that were won if one of them can be collected, otherwise with the current ones.</summary>
    public override void OpenPanel(Action? callback = null)
    {
        OpenSelectedSection(TrophyShelf.CountUnclaimed(categories) > 0 ? AchievementSectionType.CompletedAchievements : AchievementSectionType.CurrentAchievements);
        base.OpenPanel(callback);
    }

    /// <summary>Returns to the categories of trophies.</summary>
    public void Leave()
    {
        rewardAnimation.Clear();
        // Land updates the counters when a reward arrives. The animation has just been cleared, so
        // they are brought up to date here.
        TopView.UpdateVisuals();
        ClosePanel(Clear);
        Need<AchievementCategoriesPanel>().OpenPanel();
    }

    /// <summary>Opens a tab and reads the progress again, because some trophies depend on the time that has passed.</summary>
    public void OpenSelectedSection(AchievementSectionType inSection)
    {
        CurrentSection = inSection;
        foreach (var (section, tab) in tabs) tab.ShowOpen(section == inSection);
        Clear();
        foreach (var reward in TrophyShelf.Get(inSection, categories))
        {
            var card = Pool.Spawn<RewardButton>(nameof(RewardButton), field.Holder);
            card.OnCollect += Collect;
            card.BindData(reward, inSection == AchievementSectionType.NextAchievements);
            // Must follow BindData, which sets IsBusy to false. A reward whose request is still
            // running gets its lamps back here and can't be collected again meanwhile.
            card.IsBusy = Need<UserAchievementsSystem>().IsPending(reward);
            cards.Add(card);
        }
        field.Arrange(Reading.Program);
        ShowNote();
        // Comes last, because reading the progress above can unlock trophies and so change the
        // count.
        UpdateNotification();
    }

    /// <summary>
    /// Undoes what OpenSelectedSection set up. A card that is spawned again must not keep its old
    /// handler beside the new one, nor follow the progress of its former reward.
    /// </summary>
    void Clear()
    {
        foreach (var card in cards)
        {
            card.OnCollect -= Collect;
            card.RemoveEvents();
            Pool.Despawn(card.Object);
        }
        cards.Clear();
    }

    /// <summary>Shows a note if the tab is empty. A pupil who hasn't won anything yet reads what to do for the nearest trophy.</summary>
    void ShowNote()
    {
        note.Object.Active = cards.Count == 0;
        if (cards.Count > 0) return;
        note.Tumbo.LookLikePet();
        // Null in the other two tabs, and also when no trophy is left to win. The message is then
        // empty and the button hidden.
        var nearest = CurrentSection == AchievementSectionType.CompletedAchievements ? TrophyShelf.GetNearest(categories) : null;
        note.Title.Value = UiTexts.Get(CurrentSection switch
        {
            AchievementSectionType.CurrentAchievements => "TrophiesNoneNow",
            AchievementSectionType.NextAchievements => "TrophiesNoneNext",
            _ => "TrophiesNoneWon"
        });
        note.Message.Value = nearest == null ? "" : string.Format(CultureInfo.InvariantCulture, UiTexts.Get("TrophiesNearest"), nearest.title, nearest.description);
        note.Button.Object.Active = nearest != null;
    }

    void UpdateNotification()
    {
        unclaimedRewardsBubble.Count = TrophyShelf.CountUnclaimed(categories);
        // The badge counts all bound categories in every tab, but this button needs at least two
        // uncollected cards in the tab of won trophies. Busy cards count here and not in
        // Unclaimed: with two cards that are both being paid, the button stays visible but can't
        // be pressed.
        claimAllBtn.Object.Active = CurrentSection == AchievementSectionType.CompletedAchievements && cards.Count(static card => !card.Data.isCollected) > 1;
        claimAllBtn.Interactable = Unclaimed.Any();
    }

    void Collect(RewardButton inCard) => Collect([inCard], inCard.AnimationStartPosition);

    void ClaimAllRewards() => Collect([.. Unclaimed], claimAllBtn.Rect.Position);

    void Collect(List<RewardButton> inCards, Vector2 inFrom)
    {
        if (inCards.Count == 0) return;
        // Taken now, because a pooled card may be bound to another reward before the response
        // comes.
        var rewards = inCards.ConvertAll(static card => card.Data);
        foreach (var card in inCards) card.IsBusy = true;
        UpdateNotification();
        Need<UserAchievementsSystem>().Collect(rewards, isPaid =>
        {
            // By now, the tab may show other trophies than those that were collected.
            foreach (var card in cards.Where(card => rewards.Contains(card.Data)).ToList())
            {
                // The setter also refreshes the card. After payment the reward is already marked
                // as collected, so the tick appears; otherwise the button to collect returns.
                card.IsBusy = false;
                // Moves the paid card to the end, in keeping with TrophyShelf.Get, which puts
                // collected trophies last.
                if (isPaid) card.Object.SiblingIndex = int.MaxValue;
            }
            if (isPaid && cards.Count > 0) field.Arrange();
            UpdateNotification();
            if (!isPaid) return;
            // One flight for each type: three rewards of two types make two. The start was read at
            // the click, so it holds even if the card has moved since.
            if (IsOpen) rewardAnimation.Fly([.. rewards.Select(static reward => reward.RewardType).Distinct()], inFrom, static type => TopView.GetTarget(type).IconPosition, Land);
            else TopView.UpdateVisuals();
        });
    }

    /// <summary>
    /// Runs as a reward arrives. While the panel is open, Collect leaves the counters to this
    /// method, so that the numbers change with the landing.
    /// </summary>
    static void Land(RewardTypes inType)
    {
        TopView.GetTarget(inType).TweenAnimation();
        TopView.UpdateVisuals();
        UiSounds.Play(AudioList.MoneyPayment);
    }

    /// <summary>
    /// Only forgets the cards; unlike Clear, it returns none to the pool.
    /// </summary>
    public override void ReleaseReferences()
    {
        base.ReleaseReferences();
        cards.Clear();
    }
}
