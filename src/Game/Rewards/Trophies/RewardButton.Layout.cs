/*
 * Builds the card of a trophy and hands its parts to a RewardButton, whose BindData later fills in
 * texts, pictures and state. The plate stands at the start of the reading direction, the texts and
 * the progress bar in the middle, and the reward with its button at the end.
 */
using Norvel.Ui;
using Norvel.Ui.Scenery;
using SkiaSharp;

namespace Norvel.Rewards.Trophies;

partial class RewardButton
{
    public const float Width = 776, Height = 208;
    /// <summary>
    /// The widths depend on each other. The text starts at 24 + 152 + 24 = 200 and ends at 572; the
    /// gift starts at 776 - 24 - 164 = 588, which leaves a gap of 16.
    /// </summary>
    const float Inset = 24, Plate = 152, TextStart = 200, TextWidth = 372, Gift = 164;

    static readonly SKColor darkPlate = new(0xFF3E4A73), track = new(0xFF4A5680), wonPlate = new(0xFFFFF3D4), soft = new(0xFFDCE1EF);

    internal static RewardButton Build(Builder inInside)
    {
        var card = inInside.Box("Trophy", Look.Ink, 40).Size(Width, Height).Untouchable();
        var (inside, reading) = (card.Inside(), Reading.Program);
        // Reaches 8 beyond the card on each side. The corner of 48 is the card's 40 plus these 8,
        // so both curves run parallel.
        var frame = inside.Box("Frame", SKColors.Transparent, 48).Fill(-8, -8, -8, -8).Untouchable();
        frame.Border = 9;
        frame.BorderColor = Look.Sun;
        var plate = inside.Box("Plate", darkPlate, 30).Size(Plate, Plate).At(reading, Anchor.Left, Inset).Untouchable();
        var icon = plate.Inside().Image("Picture").Size(100, 100).Untouchable();
        var locked = plate.Inside().Box("Locked", new SKColor(0xFF8C96B4), 32).Size(64, 64).Untouchable();
        locked.Inside().Image("Glyph", inInside.Host.Pictures.Glyph("lock", Look.Paper)).Size(34, 34).Untouchable();
        var tick = plate.Inside().Box("Tick", Look.Leaf, 27).Size(54, 54).At(reading, Anchor.UpperRight, 14, 14).Untouchable();
        tick.Border = 5;
        tick.BorderColor = Look.Ink;
        tick.Inside().Image("Glyph", inInside.Host.Pictures.Glyph("check", Look.Paper)).Size(30, 30).Untouchable();

        var bar = inside.Progress("Progress", Look.Sun, track).Size(TextWidth, 18).At(reading, Anchor.LowerLeft, TextStart, 30);
        bar.FromRight = reading.FromRight;
        // ShowPart moves this along the bar and keeps it inside: its left edge goes from 0 to 372
        // - 92 = 280, and at half progress it is at 186 - 46 = 140.
        var pill = bar.Inside().Box("Percent", Look.Paper, 21).Size(92, 42).Untouchable();
        // Gets its place from SetCollectionButton, which raises it by 48 when the button below is
        // shown.
        var gift = inside.Box("Gift", darkPlate, 30).Size(Gift, 76).Untouchable();
        var button = inside.Push("Collect", UiTexts.Get("TrophiesCollect"), Look.Right, new ButtonSize(80, 26, 7, 30)).Size(Gift, 80).At(reading, Anchor.LowerRight, -Inset, 22);
        button.Dress().Label!.Fill(20, 0, 20, 0);
        // The initializer fills the fields before Add receives the component; OnCreated needs
        // claimButton.
        var trophy = card.Object.Add(new RewardButton
        {
            frame = frame, plate = plate, icon = icon, locked = locked, tick = tick, gift = gift, claimButton = button, progression = bar, progressTextHolder = pill,
            title = inside.Text("Title", "", 38, 800, Look.Paper, reading.Start).Size(TextWidth, 50).At(reading, Anchor.UpperLeft, TextStart, -16),
            description = inside.Text("Description", "", 30, 600, soft, reading.Of(TextAnchor.UpperLeft)).Size(TextWidth, 76).At(reading, Anchor.UpperLeft, TextStart, -66),
            progressText = pill.Inside().Text("Number", "", 28, 800, Look.Ink).Fill(),
            rewardIcon = gift.Inside().Image("Kind").Size(46, 46).At(reading, Anchor.Left, 20).Untouchable(),
            rewardAmount = gift.Inside().Text("Amount", "", 36, 800, Look.Paper, reading.Start).Fill(reading, 76, 0, 6, 0),
            busy = button.Inside().BusyLamps(inRadius: 10).At(Anchor.Center).Hidden()
        });
        trophy.title.Overflow = trophy.description.Overflow = trophy.rewardAmount.Overflow = TextOverflow.Shrink;
        // BindData puts colour tags around the numbers, which only rich text can show as colours.
        trophy.description.Mode = TextMode.Rich;
        return trophy;
    }
}
