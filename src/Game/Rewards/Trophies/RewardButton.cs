using System.Numerics;
using System.Text.RegularExpressions;
using Norvel.App;
using Norvel.Ui;
using Norvel.Ui.Scenery;
using SkiaSharp;

namespace Norvel.Rewards.Trophies;

/// <summary>The card of a trophy: what the pupil has to do for it, the progress so far, and the reward.</summary>
public sealed partial class RewardButton : SceneBehaviour
{
    Text title = null!, description = null!, rewardAmount = null!, progressText = null!;
    Image icon = null!, rewardIcon = null!;
    Box frame = null!, plate = null!, gift = null!, tick = null!, locked = null!, progressTextHolder = null!;
    Button claimButton = null!;
    BusyLamps busy = null!;
    Progress progression = null!;

    /// <summary>Seconds in which the progress bar grows.</summary>
    public float duration = 0.75f;

    public event Action<RewardButton>? OnCollect;

    public RewardModel Data { get; private set; } = null!;
    public Vector2 AnimationStartPosition => claimButton.Rect.Position;

    protected override void OnCreated() => claimButton.OnClick += () => OnCollect?.Invoke(this);

    /// <param name="inIsNext">Whether the pupil has to win another trophy first.</param>
    public void BindData(RewardModel inReward, bool inIsNext)
    {
        RemoveEvents();
        Data = inReward;
        Data.OnUpdateReward += SetProgress;
        Object.Name = title.Value = inReward.title;
        // A no-break space keeps each number on one line with the word after it.
        description.Value = Numbers().Replace(inReward.isUnlocked ? inReward.secondDescription : inReward.description, "<color=#faad1b>$0</color>")
            .Replace("</color> ", "</color>\u00A0", StringComparison.Ordinal);
        description.PreferLines();
        icon.Picture = Application.GetPlayerModel()!.rewardIconsHolder.GetIcon(inReward.iconId);
        icon.Color = SKColors.White.WithAlpha((byte)(inIsNext ? 89 : 255));
        locked.Object.Active = inIsNext;
        rewardAmount.Value = "×" + Counter.Format(inReward.rewardValue);
        if (Application.Parameters.player.RewardsMap.TryGetValue(inReward.RewardType, out var kind)) rewardIcon.Picture = kind;
        IsBusy = false;
        SetProgress();
    }

    /// <summary>True while the back-end is asked to pay. Lamps then replace the button's text.</summary>
    public bool IsBusy
    {
        get => busy.Object.Active;
        set
        {
            busy.Object.Active = value;
            claimButton.Dress().Content.Active = !value;
            SetCollectionButton();
            claimButton.Interactable = !value;
        }
    }

    public void SetCollectionButton()
    {
        var isWaiting = Data is { isUnlocked: true, isCollected: false };
        claimButton.Object.Active = frame.Object.Active = isWaiting;
        tick.Object.Active = Data.isCollected;
        plate.Color = Data.isUnlocked ? wonPlate : darkPlate;
        // Above the button, the reward needs no background.
        gift.Color = isWaiting ? SKColors.Transparent : darkPlate;
        gift.At(Reading.Program, Anchor.Right, -24, isWaiting ? 48 : 0);
    }

    /// <summary>Shows the progress. The number moves along with the end of the bar.</summary>
    public void SetProgress()
    {
        var progress = Data.isUnlocked ? 1 : Math.Clamp(Data.progress, 0, 1);
        // The number is rounded, but only a trophy that was won shows 100.
        var percent = progress < 1 ? Math.Min(99, (int)MathF.Round(progress * 100, MidpointRounding.ToEven)) : 100;
        progressText.Value = Reading.Program.FromRight ? $"%{percent}" : $"{percent}%";
        Host.Tweens.Kill(progression);
        Host.Tweens.To(progression, () => progression.Value, ShowPart, progress, duration).Ease(EaseType.CubicEaseIn);
    }

    void ShowPart(float inPart)
    {
        progression.Value = inPart;
        var (whole, half) = (progression.Rect.Width, progressTextHolder.Rect.Width / 2);
        progressTextHolder.At(Reading.Program, Anchor.Left, Math.Clamp(whole * inPart, half, whole - half) - half);
    }

    public void RemoveEvents()
    {
        if (Data != null) Data.OnUpdateReward -= SetProgress;
    }

    [GeneratedRegex(@"\d+")]
    private static partial Regex Numbers();

    public override void ReleaseReferences()
    {
        RemoveEvents();
        OnCollect = null;
    }
}
