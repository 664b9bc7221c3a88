/*
 * Builds the object tree of the panel with the won treasures and hands its parts to the fields
 * that the rest of the class and the viewer work with. The treasures and the button to go on lie
 * in the group stored as front, so ShowRewards and OnExitPanel can hold back presses on them with
 * one call. Build has to come before Initialize, which hooks its handlers to the button and the
 * viewer made here.
 */
using Norvel.Figure;
using Norvel.Play.Hud;
using Norvel.Pupil.Counters;
using Norvel.Ui;
using Norvel.Ui.Scenery;
using SkiaSharp;

namespace Norvel.Rewards.AfterPlay;

partial class UnlockedRewardsPanel
{
    const int Order = 13;

    public static UnlockedRewardsPanel Build(Builder inScene)
    {
        // The scenery takes no taps. This transparent box keeps them from the screen behind.
        var ground = inScene.Box("Treasures", SKColors.Transparent).Fill();
        var panel = ground.Object.Add<UnlockedRewardsPanel>();
        panel.Canvas.Order = Order;
        var reading = Reading.Program;
        // In the picture, there is room for Tumbo between the lamps on the left. It is mirrored for languages that are read from the right.
        panel.Inside().Scenery(SceneryKind.Evening).Rect.Scale = new(reading.Way, 1);
        panel.front = panel.Inside().Group("Front").Fill();
        var inside = panel.front.Inside();
        inside.Confetti();
        panel.tumbo = inside.Tumbo("Tumbo").Size(286, 300).At(reading, Anchor.LowerLeft, 112, 208);

        var viewer = inside.Add<UnlockedRewardsViewer>("Viewer").Fill();
        panel.unlockedRewardsViewer = viewer;
        viewer.achievementsBanner = viewer.Inside().Add<Banner>("Banner").Size(840, 124).At(Anchor.Top, 0, -84);
        panel.title = viewer.achievementsBanner.Inside().Text("Title", "", 60, 800, Look.Ink).Fill(30, 0, 30, 0);
        panel.title.Overflow = TextOverflow.Shrink;
        // Three treasures have two gaps between them, and the other two gaps leave one at each
        // end. The three match Shown in the viewer. Slide ends at x = 0, so the row has to rest
        // there.
        viewer.holder = viewer.Inside().Add<CustomGridLayout>("Row").Size(3 * UnlockedRewardItem.Width + 4 * UnlockedRewardItem.Gap, UnlockedRewardItem.Height).At(Anchor.Center, 0, 40);
        (viewer.holder.alignment, viewer.holder.spacing, viewer.holder.layout) = (Alignment.MiddleCenter, new(UnlockedRewardItem.Gap), reading.Layout);
        panel.collectedRewardDescription = inside.Text("Description", "", 44, 800, Look.Paper).Size(1100, 76).At(Anchor.Center, 0, -236);
        panel.collectedRewardDescription.Overflow = TextOverflow.Shrink;

        // The pivot lies on the outer side, so the counter grows towards the middle of the screen.
        viewer.rewardTarget = RewardCoins.Build(inside, "Counter").Pivot(reading.FromRight ? 0 : 1, 0.5f).At(reading, Anchor.UpperRight, -48, -40);
        panel.continuePlayingButton = inside.Push("Go on", UiTexts.Get("FeedbackContinue"), Look.Primary, new ButtonSize(124, 40, 9, 52)).LeadsOut().Size(540, 124).At(Anchor.Bottom, 0, 60);
        ValidationButton.AddArrow(panel.continuePlayingButton, inReading: reading);
        viewer.rewardAnimation = RewardAnimation.Build(inside);
        return panel;
    }
}
