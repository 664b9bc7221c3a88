/*
 * Shows one tile for each category of trophies, below a row with a button for all trophies and one
 * for the nearest. OpenPanel fills it through GenerateCategories, which returns the old tiles to
 * the pool before it takes new ones. Every way on leads through OpenHistory, which closes this
 * panel, opens the scene of the history and tells the panel there what to show.
 */
using Norvel.App;
using Norvel.Figure;
using Norvel.Shell.Browser;
using Norvel.Ui;

namespace Norvel.Rewards.Trophies;

/// <summary>The categories of trophies, and the trophy that the pupil is nearest to.</summary>
public sealed class AchievementCategoriesPanel : AppPanel
{
    /// <summary>
    /// AchievementHistoryPanel uses these too, so that its row and its cards lie at the same height
    /// as here.
    /// </summary>
    internal const float RowTop = 177, TilesTop = 308;

    /// <summary>
    /// The tiles taken from the pool and not yet returned. Clear needs them to give them back.
    /// </summary>
    readonly List<RewardCategoryButton> tiles = [];
    BrowserHeader header = null!;
    TileField field = null!;
    EmptyNote note = null!;
    Button allAchievementButton = null!, nearestButton = null!;

    static PoolSystem Pool => Need<PoolSystem>();

    public static AchievementCategoriesPanel Build(Builder inScene)
    {
        var panel = inScene.Add<AchievementCategoriesPanel>("Trophies").Fill();
        var (inside, reading) = (panel.Inside(), Reading.Program);
        panel.field = TileField.Build(inside, "Categories", TilesTop);
        panel.header = BrowserHeader.Build(inside, inHasCounters: false);
        panel.header.Back.OnClick += ReturnToPreviousScene;
        panel.allAchievementButton = inside.Push("All trophies", UiTexts.Get("TrophiesAll"), Look.White, Look.Medium, "sports-medal").At(reading, Anchor.UpperLeft, TileField.Side, -RowTop);
        panel.allAchievementButton.OnClick += panel.OpenAllAchievements;
        // Has neither text nor place yet. ShowNearest sets both, as they depend on the trophy and
        // on the width of the button before it.
        panel.nearestButton = inside.Push("Nearest trophy", "", Look.Primary, Look.Medium);
        // Opens the list of all trophies, but on the tab of the current ones.
        panel.nearestButton.OnClick += () => panel.OpenHistory(static history => history.BindAllAchievements(), AchievementSectionType.CurrentAchievements);
        // The hub opens even if its data couldn't be loaded. This note then offers to load them again.
        panel.note = EmptyNote.BuildFailure(inside).At(Anchor.Center, 0, -110).Hidden();
        panel.note.Button.OnClick += static () => Application.LoadPlayerScene(PlayerSceneName.MainLoading);
        return panel;
    }

    public override void OpenPanel(Action? callback = null)
    {
        header.Show(UiTexts.Get("TrophiesTitle"), Host.Pictures.Get("trophy"));
        // The tiles are made at each opening, before the panel appears, so they match the records
        // of that moment.
        GenerateCategories();
        base.OpenPanel(callback);
        this.LetScriptGoOn();
    }

    public void GenerateCategories()
    {
        // Without this, a second call would add another set of tiles to the first.
        Clear();
        var categories = Models.rewardCategories;
        note.Object.Active = categories.Count == 0;
        note.Tumbo.LookLikePet();
        allAchievementButton.Object.Active = categories.Count > 0;
        // Stands before the return, so that the button of the nearest trophy is brought up to date
        // without categories too.
        ShowNearest();
        if (categories.Count == 0) return;
        foreach (var category in categories)
        {
            var tile = Pool.Spawn<RewardCategoryButton>(nameof(RewardCategoryButton), field.Holder);
            // Clear takes this handler off before the tile returns to the pool. Otherwise a reused
            // tile would report one press several times.
            tile.OnSelectCategory += OnCategorySelected;
            tile.BindData(category);
            tiles.Add(tile);
        }
        // Needs all tiles in place, so it follows the loop. The entrance then plays in the order
        // of the categories.
        field.Arrange(Reading.Program);
        field.Entrance.Play(tiles.ConvertAll(static tile => tile.RectTransform));
    }

    void Clear()
    {
        foreach (var tile in tiles)
        {
            tile.RemoveEvents();
            Pool.Despawn(tile.Object);
        }
        tiles.Clear();
    }

    /// <summary>Shows what the pupil can do next: the description of the nearest trophy.</summary>
    void ShowNearest()
    {
        var reading = Reading.Program;
        // The number is the room beside the text. A label 200 wide makes this button 316 wide, and
        // the nearest trophy then starts 24 further, 340 from the side margin.
        Fit(allAchievementButton, 116);
        var nearest = TrophyShelf.GetNearest(Models.rewardCategories);
        nearestButton.Object.Active = nearest != null;
        if (nearest == null) return;
        nearestButton.Dress().Label!.Value = nearest.description;
        Fit(nearestButton, 80);
        // Fit has just put this button at the start of the row, on top of the other one, so it is
        // moved only now.
        nearestButton.At(reading, Anchor.UpperLeft, TileField.Side + allAchievementButton.Rect.Width + 24, -RowTop);
    }

    /// <summary>Fits the width of a button to its text, and places the button at the start of the row.</summary>
    static void Fit(Button inButton, float inMore)
    {
        inButton.Width(inButton.Dress().Label!.PreferredWidth + inMore);
        inButton.At(Reading.Program, Anchor.UpperLeft, TileField.Side, -RowTop);
    }

    void OnCategorySelected(RewardCategoryModel inCategory)
    {
        // Set before the history opens, because BindSelectedCategory gets no argument and the
        // choice travels in the shared models.
        Models.selectedRewardCategory = inCategory;
        OpenHistory(static history => history.BindSelectedCategory());
    }

    public void OpenAllAchievements() => OpenHistory(static history => history.BindAllAchievements());

    /// <param name="inTab">The tab to show; null for the one that <see cref="AchievementHistoryPanel.OpenPanel"/> chooses.</param>
    void OpenHistory(Action<AchievementHistoryPanel> inBind, AchievementSectionType? inTab = null)
    {
        ClosePanel();
        AddressableScenesSystem.OpenScene(AddressableScenesList.AchievementHistory, () =>
        {
            // Looked up only in the callback, as the panel belongs to the scene that is being
            // opened.
            var history = Need<AchievementHistoryPanel>();
            inBind(history);
            history.OpenPanel();
            // Comes after OpenPanel, which chooses a tab itself and would otherwise override this
            // one.
            if (inTab is { } tab) history.OpenSelectedSection(tab);
        });
    }

    public static void ReturnToPreviousScene() => Application.LoadPlayerScene(PlayerSceneName.MainApp);

    public override void ReleaseReferences()
    {
        base.ReleaseReferences();
        tiles.Clear();
    }
}
