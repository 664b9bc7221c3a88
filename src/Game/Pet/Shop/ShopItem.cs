/*
 * Makes, fills and paints one card on the shop's shelf. Build creates the button and its parts
 * once, then BindData or BindNothing decides what the card stands for, and SetItemStatus paints it
 * from the item's record, the clothes worn now and the pupil's coins. The card doesn't watch any
 * of these, so whoever changes them has to call SetItemStatus again. A tap only raises OnTapped;
 * the shop decides what it means.
 */
using Norvel.App;
using Norvel.Pupil.Pet;
using Norvel.Ui;
using Norvel.Ui.Scenery;
using SkiaSharp;

namespace Norvel.Pet.Shop;

/// <summary>An item in the shop, with its price or, if the pupil owns it, whether it is worn. One card in each category takes items off.</summary>
public sealed class ShopItem : SceneBehaviour
{
    public const float Width = 214, Height = 216;

    static readonly ButtonLook worn = new(Look.LagoonPale, Look.LagoonPaleLip, Look.Lagoon) { Frame = Look.Lagoon, FrameWidth = 5 };
    static readonly ButtonLook plain = Look.White with { Frame = Look.Line, FrameWidth = 5 };
    /// <summary>
    /// Has to stay below plain, because static fields are filled in the order in which they are
    /// written.
    /// </summary>
    static readonly ButtonLook dear = plain with { Face = new SKColor(0xFFF7F1E6), Text = Look.OffText };

    Button button = null!;
    Text valueText = null!;
    Image valueImage = null!, sign = null!;
    BusyLamps busy = null!;

    public event Action<ShopItem>? OnTapped;

    /// <summary>Null on the card that takes items off.</summary>
    public TumboItemModel? Data { get; private set; }
    public ItemCategory ItemCategory { get; private set; }

    /// <summary>True while the item is being bought. A busy indicator then replaces the price.</summary>
    public bool IsBusy
    {
        get => busy.Object.Active;
        set
        {
            busy.Object.Active = value;
            // Enabled is a different switch from the sign's Object.Active, which SetItemStatus
            // sets, so repainting a card during a purchase doesn't bring the coin back.
            valueText.Enabled = sign.Enabled = !value;
        }
    }

    internal static ShopItem Build(Builder inInside)
    {
        var button = inInside.Button("Item", Look.Paper, 32).Size(Width, Height);
        var inside = LookVerbs.Dress(button, plain, 8).Content.Inside();
        var item = button.Object.Add(new ShopItem
        {
            button = button,
            valueImage = inside.Image("Picture").At(Anchor.Top, 0, -28).Size(104, 104).Untouchable(),
            valueText = inside.Text("Value", "", 28, 700, Look.InkSoft).At(Anchor.Bottom, 0, 18).Size(Width - 24, 48),
            sign = inside.Image("Sign").Size(34, 34).Untouchable(),
            busy = inside.BusyLamps(inRadius: 8).At(Anchor.Bottom, 0, 30).Hidden()
        });
        item.valueText.Overflow = TextOverflow.Shrink;
        button.OnClick += () => item.OnTapped?.Invoke(item);
        return item;
    }

    /// <summary>
    /// Also ends a busy state left on a reused card. Price, colours and sign stay as they were
    /// until SetItemStatus runs.
    /// </summary>
    public void BindData(TumboItemModel inItem)
    {
        (Data, ItemCategory, IsBusy) = (inItem, inItem.ItemCategory, false);
        Object.Name = inItem.name;
        valueImage.Picture = Application.GetTumboItemIcon(inItem.iconId);
    }

    public void BindNothing(ItemCategory inCategory)
    {
        (Data, ItemCategory, IsBusy) = (null, inCategory, false);
        Object.Name = "Nothing";
        valueImage.Picture = Host.Pictures.Glyph("close", Look.UnlitStar);
    }

    /// <param name="inCoins">The pupil's coins. Items that cost more are shown paler.</param>
    public void SetItemStatus(int inCoins)
    {
        var isLocked = Data is { isUnlocked: false };
        var isWorn = Data != null && ItemsManager.Wears(Data);
        // A price equal to the coins isn't dear: with 50 coins an item for 50 looks plain, one for
        // 51 pale.
        var isDear = isLocked && !isWorn && Data!.price > inCoins;
        button.Dress().Colours = isWorn ? worn : isDear ? dear : plain;
        valueImage.Color = SKColors.White.WithAlpha((byte)(isDear ? 115 : 255));
        sign.Color = SKColors.White.WithAlpha((byte)(isDear ? 140 : 255));
        sign.Object.Active = isLocked || isWorn;
        sign.Picture = isWorn ? Host.Pictures.Glyph("check", Look.Lagoon) : Host.Pictures.Get("coin");
        valueText.Value = Data == null ? UiTexts.Get("ShopNothing") : isWorn ? UiTexts.Get("ShopItemEquippedId")
            : isLocked ? Counter.Format(Data.price) : UiTexts.Get("ShopItemReadyToEquipId");
        valueText.Color = isWorn ? Look.Lagoon : isDear ? Look.OffText : isLocked ? Look.Ink : Look.InkSoft;
        // Text and size are set before PreferredWidth is read below, since the width depends on
        // both.
        valueText.Style = valueText.Style with { Size = isLocked && !isWorn ? 34 : 28 };
        if (!sign.Object.Active)
        {
            // An earlier status may have moved the text aside to make room for the sign.
            valueText.At(Anchor.Bottom, 0, 18);
            return;
        }
        // Text and sign are centred together. A coin stands to the left of its price in every language.
        var reading = isWorn ? Reading.Program : default;
        // The 42 is the sign's 34 and a gap of 8. For words 100 wide, half is 71: the sign's
        // centre goes to 17 - 71 = -54, so it reaches from -71 to -37, and the words, centred at
        // 21, from -29 to 71.
        var half = (MathF.Min(valueText.PreferredWidth, valueText.Rect.Width) + 42) / 2;
        sign.At(reading, Anchor.Bottom, 17 - half, 25);
        valueText.At(reading, Anchor.Bottom, 21, 18);
    }

    public override void ReleaseReferences() => OnTapped = null;
}
