/*
 * Builds the panel of the trophy history: the row of tabs, the button that collects all rewards,
 * the note for an empty tab and the animation of rewards. It stores them in the fields of the
 * panel and connects their presses, while the methods that react are in the rest of the class.
 */
using Norvel.Figure;
using Norvel.Pupil.Counters;
using Norvel.Shell.Browser;
using Norvel.Ui;

namespace Norvel.Rewards.Trophies;

partial class AchievementHistoryPanel
{
    const float TabGap = 20;

    public static AchievementHistoryPanel Build(Builder inScene)
    {
        var panel = inScene.Add<AchievementHistoryPanel>("History").Fill();
        var (inside, reading) = (panel.Inside(), Reading.Program);
        panel.field = TileField.Build(inside, "Cards", AchievementCategoriesPanel.TilesTop);
        panel.header = BrowserHeader.Build(inside, inHasCounters: false);
        panel.header.Back.OnClick += panel.Leave;
        // Where the next tab starts. After a tab 200 wide it moves on by 220, so the tabs keep
        // their distance whatever the length of their texts.
        var place = TileField.Side;
        foreach (var (section, text) in ((AchievementSectionType, string)[])
            [(AchievementSectionType.CurrentAchievements, "TrophiesNow"), (AchievementSectionType.NextAchievements, "TrophiesNext"), (AchievementSectionType.CompletedAchievements, "TrophiesWon")])
        {
            var tab = inside.ViewTab(text, UiTexts.Get(text)).At(reading, Anchor.UpperLeft, place, -AchievementCategoriesPanel.RowTop);
            tab.OnClick += () => panel.OpenSelectedSection(section);
            place += tab.Rect.Width + TabGap;
            panel.tabs[section] = tab;
        }
        // Needs the finished dictionary, so it follows the loop. The badge sits on the tab of the
        // trophies already won.
        panel.unclaimedRewardsBubble = panel.tabs[AchievementSectionType.CompletedAchievements].Badge();
        panel.claimAllBtn = inside.Push("Collect all", UiTexts.Get("TrophiesCollectAll"), Look.Right, new ButtonSize(100, 34, 8, 42));
        // The width follows the translated text, with 150 to spare for the glyph and the edges.
        // The button stands at the opposite end of the row from the tabs.
        panel.claimAllBtn.Width(panel.claimAllBtn.Dress().Label!.PreferredWidth + 150).At(reading, Anchor.UpperRight, -TileField.Side, -168);
        panel.claimAllBtn.Dress().ShowGlyph("check");
        panel.claimAllBtn.OnClick += panel.ClaimAllRewards;
        panel.note = EmptyNote.Build(inside, "Note", TumboState.Idle, "", "", UiTexts.Get("TrophiesShow")).At(Anchor.Center, 0, -110);
        // Leads from an empty tab to the trophies that the pupil is working on.
        panel.note.Button.OnClick += () => panel.OpenSelectedSection(AchievementSectionType.CurrentAchievements);
        panel.rewardAnimation = RewardAnimation.Build(inside);
        // The rewards must fly above the counters, which are in another panel.
        panel.rewardAnimation.Object.Add<Canvas>().Order = 11;
        return panel;
    }
}
