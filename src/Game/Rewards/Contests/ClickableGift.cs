/*
 * Shows contest prizes as tiles, alone or in a row. A ClickableGift is built once, as a full tile
 * or as a small tool button; Initialize then fills it from a CompetitionReward and keeps that for
 * the tap that opens the details. CompetitionGiftsSection keeps its tiles and fills them anew at
 * each call. A prize with an index below 1 stands for none and hides its tile.
 */
using System.Globalization;
using Norvel.App;
using Norvel.Ui;

namespace Norvel.Rewards.Contests;

/// <summary>A prize of a contest. A tap opens its details.</summary>
public sealed class ClickableGift : SceneBehaviour
{
    /// <summary>
    /// Counted in text elements, so a letter isn't separated from its accents. A name of 10 stays
    /// whole; one of 11 is cut to 10 and gets three dots.
    /// </summary>
    const int LongestName = 10;

    Image picture = null!;
    /// <summary>
    /// Null in the small form, which has only a picture.
    /// </summary>
    Text? labelText, giftOrderText;
    CompetitionReward data;

    /// <summary>Builds a prize with its name and the rank that it is for.</summary>
    internal static ClickableGift Build(Builder inInside)
    {
        var button = inInside.Button("Gift", Look.Paper, 36).Framed().Size(196, 236);
        var inside = LookVerbs.Dress(button, Look.White, 8).Content.Inside();
        var order = inside.Box("Order", Look.Ink, 22).Size(52, 44).At(Reading.Program, Anchor.UpperLeft, -8, 12).Untouchable();
        var gift = button.Object.Add(new ClickableGift
        {
            picture = inside.Box("Plate", Look.SunPale, 26).Edge(Anchor.Top, 160, 16, 16, 16).Untouchable().Inside().Image("Picture").Size(112, 112).Untouchable(),
            labelText = inside.Text("Name", "", 28, 700, Look.Ink).Edge(Anchor.Bottom, 52, 10, 10, 6),
            giftOrderText = order.Inside().Text("Number", "", 28, 800, Look.Paper).Fill(4, 0, 4, 0)
        });
        order.Object.SiblingIndex = int.MaxValue;
        gift.labelText!.Overflow = gift.giftOrderText!.Overflow = TextOverflow.Shrink;
        button.OnClick += gift.OpenGift;
        return gift;
    }

    internal static ClickableGift BuildSmall(Builder inInside)
    {
        var button = inInside.Tool("Gift", "check", inSide: 80).Framed();
        var gift = button.Object.Add(new ClickableGift { picture = button.Dress().Picture! });
        button.OnClick += gift.OpenGift;
        return gift;
    }

    public void Initialize(CompetitionReward inGift)
    {
        data = inGift;
        Object.Active = inGift.index > 0;
        if (inGift.index < 1) return;
        picture.Picture = Application.GetPlayerModel()!.giftsIconsHolder.GetIcon(inGift.giftIconId);
        var name = new StringInfo(inGift.giftName);
        labelText?.Value = name.LengthInTextElements > LongestName ? name.SubstringByTextElements(0, LongestName) + "..." : inGift.giftName;
        giftOrderText?.Value = inGift.index.ToString(CultureInfo.InvariantCulture);
    }

    /// <summary>
    /// Passes the whole name, as the tile may show a shortened one.
    /// </summary>
    public void OpenGift() => Need<PlayerPopUpsSystem>().Details(data.giftName, data.giftOrder, Application.GetPlayerModel()!.giftsIconsHolder.GetIcon(data.giftIconId));

    public override void ReleaseReferences() { }
}

/// <summary>The prizes of a contest, side by side.</summary>
public sealed class CompetitionGiftsSection : Component
{
    const float Gap = 32;

    readonly List<ClickableGift> gifts = [];

    internal static CompetitionGiftsSection Build(Builder inInside) => inInside.Add<CompetitionGiftsSection>("Gifts").Size(3 * 196 + 2 * Gap, 236);

    /// <summary>Shows the prizes. If there are many, they get smaller, so that all are visible.</summary>
    public void Initialize(List<CompetitionReward> inGifts)
    {
        while (gifts.Count < inGifts.Count) gifts.Add(ClickableGift.Build(this.Inside()));
        // Three tiles need 3 * 228 - 32 = 652, just the width set in Build, so the scale is 1. Six
        // need 1336 and get about 0.49.
        var scale = MathF.Min(1, Rect.Width / (inGifts.Count * (196 + Gap) - Gap));
        for (var i = 0; i < gifts.Count; i++)
        {
            // Tiles left over from a longer list get default, whose index of 0 hides them.
            gifts[i].Initialize(i < inGifts.Count ? inGifts[i] : default);
            // A tile shrinks around its centre, which moves its left edge inwards by 98 * (1 -
            // scale); this is taken off again. At scale 0.5, tile 1 is placed at 114 - 49 = 65, so
            // its visible edge is at 114.
            gifts[i].Scaled(scale).At(Reading.Program, Anchor.Left, i * (196 + Gap) * scale - 98 * (1 - scale));
        }
    }
}
