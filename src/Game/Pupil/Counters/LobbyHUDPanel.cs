using System.Numerics;
using Norvel.App;
using Norvel.Ui;

namespace Norvel.Pupil.Counters;

/// <summary>The counters at the top of the pupil's screens. Code that changes the counts calls <see cref="IShowsCounts.Update"/>, which updates all open screens.</summary>
public sealed class LobbyHUDPanel : AppPanel
{
    const float PopSeconds = 0.2f;

    readonly Dictionary<RewardTypes, MainReward> targets = [];
    PupilCounters counters = null!;

    public static LobbyHUDPanel Build(Builder inScene) => Build(inScene, 164);

    /// <param name="inEdge">The distance from the side of the screen. It leaves room for the buttons there.</param>
    public static LobbyHUDPanel Build(Builder inScene, float inEdge)
    {
        var panel = inScene.Add<LobbyHUDPanel>("Counters").Fill();
        panel.counters = PupilCounters.Build(panel.Inside(), inEdge, 48);
        foreach (var type in PlayerParameters.RewardPictures.Keys) panel.targets[type] = MainReward.Of(panel.counters.All[(int)type - 1], type);
        return panel;
    }

    public override void Initialize(Application app)
    {
        base.Initialize(app);
        UpdateVisuals();
    }

    /// <summary>Returns the counter of a reward, for icons that fly to it or start from it.</summary>
    public MainReward GetTarget(RewardTypes inReward) => targets[inReward];

    /// <summary>Moves the counters when buttons beside them appear or disappear.</summary>
    public void KeepFromSide(float inEdge) => counters.Rect.AnchoredPosition = counters.Rect.AnchoredPosition with { X = -Reading.Program.Way * inEdge };

    public void UpdateVisuals() => counters.Refresh();

    /// <summary>Updates only the counts that have become lower. That happens when this device and the back-end had both counted the same reward.</summary>
    public void ShowLower() => counters.Refresh(inOnlyLower: true);

    /// <summary>Lets the counters pop in one after the other.</summary>
    public void PickUpsAnimation()
    {
        foreach (var counter in counters.All) counter.Rect.Scale = Vector2.Zero;
        OpenPanelImmediately();
        ButtonTweenAnimation(0);
    }

    void ButtonTweenAnimation(int inCounter)
    {
        if (inCounter < counters.All.Count) Pop(inCounter, Vector2.One, () => ButtonTweenAnimation(inCounter + 1));
    }

    /// <summary>Hides the counters one after the other, beginning with the last. The first one disappears with the panel.</summary>
    public void PickUpCloseAnimation()
    {
        foreach (var counter in counters.All) counter.Rect.Scale = Vector2.One;
        ButtonCloseTweenAnimation(counters.All.Count - 1);
    }

    void ButtonCloseTweenAnimation(int inCounter)
    {
        if (inCounter < 1) ClosePanelImmediately();
        else Pop(inCounter, Vector2.Zero, () => ButtonCloseTweenAnimation(inCounter - 1));
    }

    void Pop(int inCounter, Vector2 inScale, Action inThen)
    {
        var rect = counters.All[inCounter].Rect;
        // The tween belongs to the panel. A reward that lands stops the tweens of its counter, and the next counters would never appear.
        Host.Tweens.To(this, () => rect.Scale, scale => rect.Scale = scale, inScale, PopSeconds).Ease(EaseType.BackEaseOut).OnComplete(inThen);
    }
}
