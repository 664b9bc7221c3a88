/*
 * Builds Tumbo's home and fills the fields on which the rest of the class works. Initialize then
 * connects the buttons, and AssignTumbo later brings the pet and starts the opening animation, so
 * both need a finished Build.
 */
using Norvel.Pet.Shop;
using Norvel.Pupil.Counters;
using Norvel.Pupil.Pet;
using Norvel.Ui;
using Norvel.Ui.Scenery;
using SkiaSharp;

namespace Norvel.Pet.Home;

partial class TumboMainPanel
{
    static readonly SKColor joy = new(0xFFF48AB1);

    public static TumboMainPanel Build(Builder inScene)
    {
        var panel = inScene.Add<TumboMainPanel>("Tumbo's home").Fill();
        var (inside, reading) = (panel.Inside(), Reading.Program);
        panel.room = inside.PetRoom(reading.FromRight);
        panel.tumboHolder = panel.room.Place(panel.room.Stand.Pet("Tumbo"), 545, 572);
        panel.tumboHolder.Figure.TakesTaps = true;
        panel.lightsAnimationController = TumboPanelAnimationsController.Build(panel.room);

        // The buttons are anchored to the lower edge of the screen, like the room.
        panel.buttonsHolder = inside.Group("Buttons").Fill();
        // The feed and shop buttons share this group because AnimateHolders slides it in and
        // MakeRoom fades it out as one.
        var buttons = panel.buttonsHolder.Inside();
        panel.feedEnergyBtn = FeedButton.Build(buttons, "Feed energy", UiTexts.Get("PetEnergy"), RewardTypes.Donuts, Look.Leaf).At(reading, Anchor.LowerLeft, 60, 466);
        panel.feedHappinessBtn = FeedButton.Build(buttons, "Feed joy", UiTexts.Get("PetJoy"), RewardTypes.Cakes, joy).At(reading, Anchor.LowerLeft, 60, 156);
        panel.shopBtn = buttons.Button("Shop", Look.Paper, 40).Size(222, 250).At(reading, Anchor.LowerRight, -66, 368);
        var tile = LookVerbs.Dress(panel.shopBtn, Look.White, 8).Content.Inside();
        tile.Box("Plate", new SKColor(0xFFFFEFC4), 28).At(Anchor.Top, 0, -14).Size(194, 150).Untouchable().Inside().Image("Picture", inScene.Host.Pictures.Get("top-hat")).Size(108, 108).Untouchable();
        tile.Text("Name", UiTexts.Get("PetShop"), 34, 800, Look.Ink).At(Anchor.Bottom, 0, 8).Size(194, 62).Overflow = TextOverflow.Shrink;

        // Kept out of the buttons group, which fades while the shop is open: this button then
        // closes the shop.
        panel.returnButton = inside.Tool("Back", reading.Back).LeadsOut().At(reading, Anchor.UpperLeft, 48, -40);
        panel.changeTumboButton = inside.Tool("Exchange", "swap").At(reading, Anchor.UpperLeft, 156, -40);
        panel.tumboShop = TumboShop.Build(inside);
        panel.lesson = Lesson.Build(inside, Look.Scrim.WithAlpha(87), 3);
        // This is the place of the back button, so EndTutorial makes that one ignore presses for a
        // second.
        panel.lesson.Understood.At(reading, Anchor.UpperLeft, 48, -40);
        // PlaceSpeech reads this width to stay on the screen: if that is 1600 wide, the bubble
        // moves at most (1600 - 660) / 2 - 40 = 430 aside.
        panel.speech = SpeechBubble.Build(panel.lesson.Front, "Speech", reading.FromRight).Size(660, 220);
        panel.flying = RewardAnimation.Build(inside);
        // The coins must fly above the counters, which are in another panel.
        panel.flying.Object.Add<Canvas>().Order = 2;
        return panel;
    }
}
