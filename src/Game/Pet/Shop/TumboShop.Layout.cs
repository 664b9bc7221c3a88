/*
 * Creates and places the parts of the shop: the card with its tabs and its scrolling shelf, the
 * signs for loading and failure, and the lesson. The tabs call OpenSection from here on, while the
 * other buttons do nothing until Initialise has connected them. The lesson is built beside the
 * shop, not inside it, so hiding the shop doesn't hide the lesson.
 */
using Norvel.Presentation;
using Norvel.Ui;
using Norvel.Ui.Scenery;

namespace Norvel.Pet.Shop;

partial class TumboShop
{
    /// <summary>
    /// Three cards and two gaps fill the width between the edges: 3 * 214 + 2 * 18 = 678 = 742 - 2
    /// * 32.
    /// </summary>
    const float Wide = 742, High = 880, Edge = 32, Gap = 18;

    /// <summary>
    /// Fill adds the cards in this order, too.
    /// </summary>
    static readonly (ItemCategory category, string text, string picture)[] shelves =
        [(ItemCategory.Hats, "ShopHats", "top-hat"), (ItemCategory.Glasses, "ShopMasks", "sunglasses"), (ItemCategory.SpecialOutfit, "ShopOutfits", "scarf")];

    internal static TumboShop Build(Builder inInside)
    {
        var reading = Reading.Program;
        var shop = inInside.Add<TumboShop>("Shop card").Size(Wide, High).At(reading, Anchor.Right, -48, -52).Hidden();
        shop.backToFeedBtn = shop.Inside().Tool("Close shop", reading.Onward).At(reading, Anchor.Left, -74);
        var card = shop.Inside().Card("Card", 48, inFloats: true).Fill();
        var inside = card.Inside();
        foreach (var (category, text, picture) in shelves)
        {
            var tab = inside.Push(category.ToString(), UiTexts.Get(text), unselected, new ButtonSize(96, 28, 0, 32), picture).Width(ShopItem.Width);
            // The category's number is its column, 232 apart, so that each tab stands over a
            // column of cards: number 1 begins at 32 + 232 = 264.
            tab.At(reading, Anchor.UpperLeft, Edge + (int)category * (ShopItem.Width + Gap), -Edge);
            var (label, image) = (tab.Dress().Label!, tab.Dress().Picture!);
            const float Plate = 52, Apart = 8;
            // Plate and words are centred as one. Words of 102 give 52 + 8 + 102 = 162 in all: the
            // plate's centre lies at -55, that of the words at 30.
            var words = MathF.Min(label.PreferredWidth + 2, ShopItem.Width - Plate - Apart - 28);
            // Most of these pictures are too dark for the colour of a selected tab.
            var plate = tab.Dress().Content.Inside().Box("Plate", Look.Paper, 16).Size(Plate, Plate).At(reading, Anchor.Center, -(words + Apart) / 2).Untouchable();
            // First among its siblings, the plate lies behind the picture, which has the same
            // centre.
            plate.Object.SiblingIndex = 0;
            image.Size(44, 44).At(reading, Anchor.Center, -(words + Apart) / 2);
            label.At(reading, Anchor.Center, (Plate + Apart) / 2).Size(words, 80);
            tab.OnClick += () => shop.OpenSection(category);
            shop.tabs[category] = tab;
        }
        shop.shelf = inside.Scroll("Shelf", reading.FromRight).Fill(Edge, 160, Edge, 24);
        shop.shelf.Content.SetLeft(0);
        shop.shelf.Content.SetRight(0);
        shop.busy = inside.BusyLamps().At(Anchor.Center);
        shop.failed = EmptyNote.BuildFailure(inside).Scaled(0.66f).At(Anchor.Center, 0, 80).Hidden();
        // Tumbo already stands beside the shop.
        shop.failed.Tumbo.Object.Active = false;
        // The lesson takes the orders 3 to 5: dark layer, bright parts, and texts with the hand.
        shop.lesson = Lesson.Build(inInside, Look.Scrim.WithAlpha(87), 3);
        shop.lesson.Understood.At(reading, Anchor.UpperLeft, 48, -40);
        shop.speech = SpeechBubble.Build(shop.lesson.Front, "Speech", !reading.FromRight).Size(560, 180).At(reading, Anchor.UpperLeft, 60, -190);
        return shop;
    }
}
