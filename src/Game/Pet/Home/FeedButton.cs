using System.Numerics;
using Norvel.App;
using Norvel.Ui;
using SkiaSharp;

namespace Norvel.Pet.Home;

/// <summary>
/// The button that feeds the pet. The ring around the food shows how much energy or joy the pet has, the number how much food is left.
/// </summary>
public sealed class FeedButton : SceneBehaviour
{
    const float Side = 200, PulseSeconds = 0.75f;

    Image food = null!;
    Text foodAmount = null!;
    CustomRoundedFillImage progression = null!;
    Tween? pulse;
    float maximum;

    public Button Button { get; private set; } = null!;
    public Picture Food => food.Picture!;

    internal static FeedButton Build(Builder inInside, string inName, string inText, RewardTypes inFood, SKColor inColour)
    {
        var button = inInside.Button(inName, Look.Paper, Side / 2).Size(Side, Side);
        var feed = button.Object.Add<FeedButton>();
        feed.Button = button;
        var inside = button.Inside();
        feed.progression = inside.Add<CustomRoundedFillImage>("Ring").Fill(4, 4, 4, 4);
        feed.progression.Color = inColour;
        feed.food = inside.Image("Food", Application.Parameters.player.RewardsMap[inFood]).Size(104, 104).Untouchable();
        var count = inside.Box("Count", Look.Ink, 28).At(Anchor.LowerRight, 12, 22).Size(68, 56).Untouchable();
        count.Border = 5;
        count.BorderColor = Look.Paper;
        feed.foodAmount = count.Inside().Text("Amount", "", 32, 800, Look.Paper).Fill(8, 0, 8, 0);
        feed.foodAmount.Overflow = TextOverflow.Shrink;
        var name = inside.Chip("Name", inText, Look.Paper);
        name.Style = name.Style with { Size = 32, Weight = 800 };
        name.Rect.Parent!.Object.Get<Box>()!.At(Anchor.Bottom, 0, -62).Width(name.PreferredWidth + 44);
        return feed;
    }

    public void Initialize(Action inClick, float inMaximum)
    {
        maximum = inMaximum;
        Button.OnClick += inClick;
    }

    /// <param name="inLeft">The amount of food that is left; null to hide the number.</param>
    /// <param name="inClicked">Whether the pupil has just fed the pet. The ring then changes at once, without an animation.</param>
    public void UpdateProgression(float inValue, int? inLeft, bool inClicked = false)
    {
        if (inClicked) progression.UpdateUi(inValue / maximum);
        else progression.UpdateProgression(inValue / maximum);
        foodAmount.Rect.Parent!.Object.Active = inLeft != null;
        foodAmount.Value = Counter.Format(inLeft ?? 0);
        foodAmount.Rect.Parent!.Width = MathF.Max(68, foodAmount.PreferredWidth + 30);
    }

    /// <summary>Lets the food pulse while the pet is sad and needs it.</summary>
    public void AnimateButton(bool inIsWanted)
    {
        if (inIsWanted == pulse is { IsRunning: true }) return;
        pulse?.Kill();
        food.Rect.Scale = Vector2.One;
        pulse = inIsWanted ? food.Rect.ScaleTo(1.12f, PulseSeconds).Ease(EaseType.SineEaseInOut).Loop(-1, true).Decoration() : null;
    }

    public override void ReleaseReferences() => pulse = null;
}
