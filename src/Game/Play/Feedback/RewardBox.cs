using System.Numerics;
using Norvel.App;
using Norvel.Presentation;
using Norvel.Pupil.Counters;
using Norvel.Ui;
using SkiaSharp;

namespace Norvel.Play.Feedback;

/// <summary>Shows the reward for an exercise. When the pupil collects it, it flies to its counter.</summary>
public sealed class RewardBox : SceneBehaviour
{
    const float PopSeconds = 0.5f;

    static readonly SKColor ground = new(0xFFFFF2D3);

    readonly Dictionary<RewardTypes, Counter> counters = [];
    RewardAnimation flying = null!;
    RewardTypes rewardType;
    // The amount that the pupil already owns, but that the counter doesn't include until the reward has reached it.
    int onItsWay;

    public Button collectButton = null!;
    public Image rewardIcon = null!, tick = null!;
    public Text rewardAmount = null!;

    public static RewardBox Build(Builder inCard)
    {
        var box = inCard.Box("Reward", ground, 36).Size(742, 192).Untouchable();
        var reward = box.Object.Add<RewardBox>();
        var (inside, reading) = (box.Inside(), Reading.Chapter);
        var plate = inside.Box("Plate", Look.Paper, 68).Size(136, 136).At(reading, Anchor.Left, 36).Untouchable();
        reward.rewardIcon = plate.Inside().Image("Picture").Size(92, 92).Untouchable();
        reward.rewardAmount = inside.Text("Amount", "", 64, 800, Look.Ink, reading.Start).Size(180, 90).At(reading, Anchor.Left, 196);
        reward.collectButton = inside.Push("Collect", PlayLanguage.Text("FeedbackCollect"), Look.Right, Look.Large).Size(280, 104).At(reading, Anchor.Right, -40);
        reward.collectButton.OnClick += reward.CollectReward;
        reward.tick = inside.Image("Collected", inside.Host.Pictures.Glyph("check", Look.Leaf)).Size(88, 88).At(reading, Anchor.Right, -136).Untouchable();
        return reward;
    }

    /// <summary>Adds the counters in the corner, and the rewards that fly there, which are drawn above the counters.</summary>
    public void BuildCounters(Builder inScreen)
    {
        foreach (var (type, picture) in PlayerParameters.RewardPictures) counters[type] = inScreen.Counter(type.ToString(), picture);
        flying = RewardAnimation.Build(inScreen);
    }

    void ShowCounters()
    {
        var store = (Application.GetDataModel() as Data.PlayerModels)?.achievements;
        foreach (var counter in counters.Values) counter.Object.Active = store != null;
        if (store is not { } owned) return;
        foreach (var (type, counter) in counters) counter.Amount = owned.CountOf(type)!.Value - (type == rewardType ? onItsWay : 0);
        // The counters have the same order from left to right in every language.
        var reading = Reading.Chapter;
        var place = 48f;
        foreach (var counter in reading.FromRight ? counters.Values : counters.Values.Reverse())
        {
            counter.At(reading, Anchor.UpperRight, -place, -40);
            place += counter.Rect.Width + 16;
        }
    }

    /// <summary>Hides the counters, because this exercise pays nothing.</summary>
    public void HideCounters()
    {
        foreach (var counter in counters.Values) counter.Object.Active = false;
    }

    /// <summary>Sets the reward, and hides the box until <see cref="PlayAnimation"/> is called.</summary>
    public void SetReward(RewardTypes inType, int inAmount)
    {
        Host.Tweens.Kill(Rect);
        Rect.Scale = Vector2.Zero;
        flying.Clear();
        (rewardType, onItsWay) = (inType, inAmount);
        rewardIcon.Picture = Application.Parameters.player.RewardsMap.GetValueOrDefault(inType);
        rewardAmount.Value = "×" + Counter.Format(inAmount);
        ShowCollected(false);
        ShowCounters();
    }

    public void PlayAnimation() => Rect.ScaleTo(1, PopSeconds).Ease(EaseType.BackEaseOut);

    void ShowCollected(bool inIsCollected) => (collectButton.Object.Active, tick.Object.Active) = (!inIsCollected, inIsCollected);

    public void CollectReward()
    {
        ShowCollected(true);
        AudioSystem.Play(AudioList.MajorButtonClick);
        var target = counters[rewardType];
        flying.Fly([rewardType], rewardIcon.Rect.Position, _ => target.Picture.Rect.Position, _ => Land(target));
    }

    void Land(Counter inCounter)
    {
        onItsWay = 0;
        AudioSystem.Play(AudioList.MoneyPayment);
        ShowCounters();
        inCounter.Rect.ScaleTo(1.25f, 0.25f).Loop(2, true);
    }

    public override void ReleaseReferences() => counters.Clear();
}
