/*
 * Shows one treasure as a card with its picture, kind and amount, and a button to collect it.
 * Build creates the parts; BindData then fills them and resets the state, so it must run before
 * the card is shown or used again. A click only raises OnCollectItem and changes nothing on the
 * card. Whoever listens sets IsBusy during the wait, then calls SetAsCollectedReward, or clears
 * IsBusy to let the pupil press again.
 */
using System.Numerics;
using Norvel.App;
using Norvel.Ui;
using Norvel.Ui.Scenery;
using SkiaSharp;

namespace Norvel.Rewards.AfterPlay;

/// <summary>A treasure that the pupil has just won and can collect.</summary>
public sealed class UnlockedRewardItem : SceneBehaviour
{
    public const float Width = 352, Height = 440, Gap = 36;

    static readonly SKColor plate = new(0xFFFFF1D3);

    Image icon = null!, rewardIcon = null!;
    Text rewardAmount = null!;
    Button rewardButton = null!;
    Box frame = null!;
    BusyLamps busy = null!;

    /// <summary>Half the length of a pulse in seconds, and the smallest scale of the button during it.</summary>
    public float animationDuration = 0.5f, animationScale = 0.94f;

    public event Action<UnlockedRewardItem>? OnCollectItem;

    public RewardModel Data { get; private set; } = null!;
    public bool IsCollected { get; private set; }
    public Vector2 AnimationStartPosition => rewardButton.Rect.Position;

    internal static UnlockedRewardItem Build(Builder inInside)
    {
        var card = inInside.Card("Treasure", 48).Size(Width, Height).Untouchable();
        var (inside, reading) = (card.Inside(), Reading.Program);
        var frame = inside.Box("Frame", SKColors.Transparent, 58).Fill(-10, -10, -10, -10).Untouchable();
        frame.Border = 11;
        frame.BorderColor = Look.Sun;
        var button = inside.Push("Collect", UiTexts.Get("FeedbackCollect"), Look.Right, new ButtonSize(96, 36, 8, 40)).Size(296, 96).At(Anchor.Bottom, 0, 28);
        // The offsets of the kind and the amount are provisional here, because BindData places
        // both again to suit the width of the number.
        return card.Object.Add(new UnlockedRewardItem
        {
            frame = frame, rewardButton = button,
            icon = inside.Box("Plate", plate, 30).At(Anchor.Top, 0, -20).Size(312, 190).Untouchable().Inside().Image("Picture").Size(132, 132).Untouchable(),
            rewardIcon = inside.Image("Kind").Size(58, 58).At(reading, Anchor.Top, -46, -232).Untouchable(),
            rewardAmount = inside.Text("Amount", "", 48, 800, Look.Ink).Size(130, 70).At(reading, Anchor.Top, 62, -226),
            busy = button.Inside().BusyLamps(LampLook.Waiting, 12).At(Anchor.Center).Hidden()
        });
    }

    protected override void OnCreated() => rewardButton.OnClick += () => OnCollectItem?.Invoke(this);

    public void BindData(RewardModel inData)
    {
        (Data, IsCollected) = (inData, false);
        icon.Picture = Application.GetPlayerModel()!.rewardIconsHolder.GetIcon(inData.iconId);
        if (Application.Parameters.player.RewardsMap.TryGetValue(inData.RewardType, out var kind)) rewardIcon.Picture = kind;
        rewardAmount.Value = Counter.Format(inData.rewardValue);
        // The card may have been built for another language.
        rewardAmount.Anchor = Reading.Program.Start;
        // Picture and number are centred together.
        var half = (58 + 20 + rewardAmount.PreferredWidth) / 2;
        // Both offsets are for centres. A number 62 wide makes half 70: the picture, 58 wide, is
        // centred at -41 and covers -70 to -12; the text box, 130 wide, is centred at 73 and
        // starts at 8, so the number ends at 70.
        rewardIcon.At(Reading.Program, Anchor.Top, 29 - half, -232);
        rewardAmount.At(Reading.Program, Anchor.Top, 65 + 78 - half, -226);
        IsBusy = false;
        rewardButton.Dress().Label!.Value = UiTexts.Get("FeedbackCollect");
        rewardButton.Dress().HideGlyph();
        AnimateButton(false);
    }

    /// <summary>True while the back-end is asked to pay. Lamps then replace the button's text.</summary>
    public bool IsBusy
    {
        set
        {
            busy.Object.Active = value;
            rewardButton.Dress().Content.Active = !value;
            // After collection the button stays disabled even when the wait ends, so the same
            // treasure can't be requested by another click.
            rewardButton.Interactable = !value && !IsCollected;
        }
    }

    public void SetAsCollectedReward()
    {
        // This comes before IsBusy, whose setter reads it; in the other order the button would be
        // enabled again.
        IsCollected = true;
        IsBusy = false;
        rewardButton.Dress().Label!.Value = UiTexts.Get("FeedbackCollected");
        rewardButton.Dress().ShowGlyph("check", inSize: 36, inReading: Reading.Program);
        AnimateButton(true);
    }

    /// <summary>Puts a frame around the treasure whose description is shown, and lets its button pulse until it is pressed.</summary>
    public void AnimateButton(bool inIsCurrent)
    {
        frame.Object.Active = inIsCurrent;
        // The running pulse must end before the scale is reset, or it would go on changing it, and
        // repeated calls would start several pulses on one button.
        Host.Tweens.Kill(rewardButton.Rect);
        rewardButton.Rect.Scale = Vector2.One;
        if (inIsCurrent && !IsCollected) rewardButton.Rect.ScaleTo(animationScale, animationDuration).Ease(EaseType.QuadEaseIn).Loop(-1, true).Decoration();
    }

    public void Focus() => rewardButton.Focus();

    /// <summary>
    /// Drops the listeners but not the button's own click handler, so a card that is used again
    /// only needs a new listener.
    /// </summary>
    public void RemoveEvents() => OnCollectItem = null;

    public override void ReleaseReferences() => RemoveEvents();
}
