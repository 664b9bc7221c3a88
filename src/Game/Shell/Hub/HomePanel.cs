using System.Collections;
using System.Numerics;
using Norvel.App;
using Norvel.Pupil.Counters;
using Norvel.Pupil.Pet;
using Norvel.Rewards.Contests;
using Norvel.Rewards.Trophies;
using Norvel.Shell.Transition;
using Norvel.Ui;

namespace Norvel.Shell.Hub;

/// <summary>The pupil's first screen: the pet, a button to the lessons, and buttons to all other screens.</summary>
public sealed partial class HomePanel : AppPanel, IShowsCounts
{
    Badge? rewardsBadge;

    public PetView Pet { get; private set; } = null!;
    /// <summary>The buttons that pop in when the hub opens. The last one leads to the lessons.</summary>
    public List<RectTransform> animationButtons = [];

    /// <summary>True when all buttons have popped in and that to the lessons can be pressed, because nothing covers the hub.</summary>
    public bool IsUncovered => animationButtons.TrueForAll(static button => button.Scale == Vector2.One) && Host.Keyboard.IsReachable(animationButtons[^1].Object.Get<Button>()!);

    public override void Initialize(Application app)
    {
        base.Initialize(app);
        Need<UserProgressTracker>().OnTrophiesChecked += CheckRewards;
    }

    public override void OpenPanelImmediately()
    {
        CheckRewards();
        base.OpenPanelImmediately();
        this.LetScriptGoOn([.. Object.GetAll<NavigationButton>()]);
    }

    public override void OpenPanel(Action? callback = null)
    {
        CheckRewards();
        base.OpenPanel(callback);
    }

    /// <summary>Shows how many rewards the pupil can collect.</summary>
    public void CheckRewards()
    {
        if (rewardsBadge == null) return;
        rewardsBadge.Count = TrophyShelf.CountUnclaimed(Application.GetPlayerModel()?.rewardCategories ?? []);
    }

    void IShowsCounts.ShowCounts() => CheckRewards();

    public void LoadSubMainAppScene(PlayerSceneName inTarget)
    {
        if (inTarget != PlayerSceneName.None) Need<MainAppTransitionSystem>().LeadTo(inTarget);
    }

    public static void OpenContests() => Need<MainAppTransitionSystem>().LeadTo(AddressableScenesList.Competition,
        static then => AddressableScenesSystem.OpenScene(AddressableScenesList.Competition, () =>
    {
        Need<EventsPanel>().OpenPanel();
        then?.Invoke();
    }));

    public void AnimateMainButton(Action inOnCompleteCallback)
    {
        foreach (var button in animationButtons) button.Scale = Vector2.Zero;
        animationButtons[^1].ScaleTo(1, 0.25f).Ease(EaseType.BackEaseOut).OnComplete(inOnCompleteCallback);
    }

    /// <summary>Lets the other buttons pop in after the main one, from this index of the list down to the first.</summary>
    public void AnimateSubButtons(int inCounter) => StartRoutine(PopIn(Math.Min(inCounter, animationButtons.Count - 2)));

    IEnumerator PopIn(int inCounter)
    {
        for (var i = inCounter; i >= 0; i--)
        {
            animationButtons[i].ScaleTo(1, 0.2f).Ease(EaseType.BackEaseOut);
            yield return Wait.Seconds(0.1f);
        }
    }

    public override void ReleaseReferences()
    {
        base.ReleaseReferences();
        // The tracker exists longer than this screen.
        if (Application.GetSystem<UserProgressTracker>() is { } tracker) tracker.OnTrophiesChecked -= CheckRewards;
    }
}
