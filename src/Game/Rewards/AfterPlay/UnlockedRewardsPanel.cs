using Norvel.App;
using Norvel.Figure;
using Norvel.Presentation;
using Norvel.Pupil.Counters;
using Norvel.Ui;

namespace Norvel.Rewards.AfterPlay;

/// <summary>
/// Shows what a pupil has won in an exercise, to be collected before the next one. What isn't collected can be found among the trophies.
/// </summary>
public sealed partial class UnlockedRewardsPanel : AppPanel, IShowsTrophies
{
    readonly List<RewardModel> unlockedRewards = [];
    RewardModel? currentReward;
    TumboFigure tumbo = null!;
    Button continuePlayingButton = null!;
    CanvasGroup front = null!;
    Text title = null!;

    /// <summary>Raised when the pupil leaves this panel.</summary>
    public event Action? OnViewerClose;

    public UnlockedRewardsViewer unlockedRewardsViewer = null!;
    public Text collectedRewardDescription = null!;

    public override void Initialize(Application app)
    {
        base.Initialize(app);
        continuePlayingButton.OnClick += OnExitPanel;
        unlockedRewardsViewer.OnCompletedCollection += ReCheckForRewards;
    }

    /// <summary>Adds treasures to the row. The last one in the list comes first.</summary>
    public void AssignRewards(IReadOnlyList<RewardModel> inRewards)
    {
        foreach (var reward in inRewards)
        {
            unlockedRewardsViewer.AddChild(reward).OnCollectItem += CollectReward;
            unlockedRewards.Insert(0, reward);
        }
        unlockedRewardsViewer.UpdateLayout();
    }

    /// <param name="inCallback">Called when the pupil leaves, or at once if there is nothing to show.</param>
    public void ShowRewards(Action inCallback)
    {
        if (unlockedRewards.Count == 0)
        {
            inCallback();
            return;
        }
        OnViewerClose = inCallback;
        title.Value = UiTexts.Get(unlockedRewards.Count == 1 ? "TreasureTitle" : "TreasuresTitle");
        tumbo.LookLikePet();
        tumbo.Play(TumboState.Happy);
        unlockedRewardsViewer.OpenViewer();
        Choose(unlockedRewards[0]);
        AudioSystem.Play(AudioList.ChapterAccomplishment);
        OpenPanel();
        front.LetPressSoon();
        CallLater(nameof(FocusNext), FocusNext, Pressing.DoubleClick + 0.05f);
    }

    /// <summary>Moves the focus, so that the Enter key collects one treasure after the other and then goes on.</summary>
    void FocusNext()
    {
        if (!IsOpen) return;
        if (unlockedRewardsViewer.RewardItems.FirstOrDefault(item => item.Data == currentReward && !item.IsCollected) is { } item) item.Focus();
        else continuePlayingButton.Focus();
    }

    /// <summary>Puts a frame around one of the treasures, and shows its description and the counter for its reward.</summary>
    void Choose(RewardModel inReward)
    {
        currentReward = inReward;
        foreach (var item in unlockedRewardsViewer.RewardItems) item.AnimateButton(item.Data == inReward);
        unlockedRewardsViewer.SetReward(inReward.RewardType);
        collectedRewardDescription.Value = inReward.isUnlocked ? inReward.secondDescription : inReward.description;
    }

    public void CollectReward(UnlockedRewardItem inItem)
    {
        var reward = inItem.Data;
        this.LeaveTrace("inGame Collect Reward");
        Choose(reward);
        inItem.IsBusy = true;
        Need<UserAchievementsSystem>().Collect([reward], isPaid =>
        {
            // The pupil may have left the chapter meanwhile.
            if (IsDestroyed || !unlockedRewards.Contains(reward)) return;
            if (!isPaid)
            {
                inItem.IsBusy = false;
                return;
            }
            unlockedRewards.Remove(reward);
            inItem.SetAsCollectedReward();
            if (!IsOpen)
            {
                unlockedRewardsViewer.HideReward(inItem);
                return;
            }
            unlockedRewardsViewer.RewardsAnimation(inItem);
            if (unlockedRewards.Count == 0) FocusNext();
        });
    }

    /// <summary>Removes a collected treasure from the row. The last one stays, so that the pupil sees what it was.</summary>
    void ReCheckForRewards(UnlockedRewardItem inCollected)
    {
        AudioSystem.Play(AudioList.MoneyPayment);
        if (unlockedRewardsViewer.IsLastReward || unlockedRewards.Count == 0) return;
        unlockedRewardsViewer.HideReward(inCollected);
        if (currentReward != inCollected.Data) return;
        Choose(unlockedRewards[0]);
        unlockedRewardsViewer.Slide();
        FocusNext();
    }

    public void OnExitPanel()
    {
        if (!IsOpen) return;
        this.LeaveTrace("inGame OnExit rewards Panel");
        front.LetPress(false);
        unlockedRewardsViewer.DisableAnimations();
        foreach (var item in unlockedRewardsViewer.RewardItems.Where(static item => item.IsCollected).ToList()) unlockedRewardsViewer.HideReward(item);
        var goOn = OnViewerClose;
        OnViewerClose = null;
        goOn?.Invoke();
        ClosePanel();
    }

    public override void ReleaseReferences()
    {
        base.ReleaseReferences();
        OnViewerClose = null;
        unlockedRewards.Clear();
    }
}
