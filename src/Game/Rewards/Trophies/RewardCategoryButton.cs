/*
 * Builds the tile of a category and reports a click together with the category that is bound at
 * that moment. BindData has to follow Build, since Data is null until then. The badge is counted
 * only while binding, so a tile must be bound again to show what was collected since.
 */
using Norvel.App;
using Norvel.Ui;
using SkiaSharp;

namespace Norvel.Rewards.Trophies;

/// <summary>The tile of a category of trophies. Its badge shows how many can be collected.</summary>
public sealed class RewardCategoryButton : SceneBehaviour
{
    static readonly SKColor plate = new(0xFFFFF1D3);

    Button innerButton = null!;
    Image categoryIcon = null!;
    Text categoryTitle = null!;
    Badge notificationsBubble = null!;

    public event Action<RewardCategoryModel>? OnSelectCategory;

    public RewardCategoryModel Data { get; private set; } = null!;
    public RectTransform RectTransform => Rect;

    internal static RewardCategoryButton Build(Builder inInside)
    {
        var button = inInside.Button("Category", Look.Paper, 44).Size(372, 330);
        var inside = LookVerbs.Dress(button, Look.White, 10).Content.Inside();
        var tile = button.Object.Add(new RewardCategoryButton
        {
            innerButton = button,
            categoryIcon = inside.Box("Plate", plate, 30).Edge(Anchor.Top, 198, 18, 18, 18).Untouchable().Inside().Image("Picture").Size(126, 126).Untouchable(),
            categoryTitle = inside.Text("Title", "", 40, 800, Look.Ink).Edge(Anchor.Bottom, 92, 16, 16, 6),
            notificationsBubble = button.Badge()
        });
        tile.categoryTitle.Overflow = TextOverflow.Shrink;
        // Reads Data at the click, so binding another category needs no new handler.
        button.OnClick += () => tile.OnSelectCategory?.Invoke(tile.Data);
        return tile;
    }

    public void BindData(RewardCategoryModel inCategory)
    {
        Data = inCategory;
        Object.Name = categoryTitle.Value = inCategory.title;
        categoryIcon.Picture = Application.GetPlayerModel()!.rewardIconsHolder.GetIcon(inCategory.iconId);
        // Rewards whose payment is still pending are included, because they aren't marked as
        // collected yet.
        notificationsBubble.Count = TrophyShelf.CountUnclaimed([inCategory]);
        // A category without trophies can't be opened.
        innerButton.Interactable = inCategory.rewards.Count > 0;
    }

    /// <summary>
    /// Drops the tile's listeners but keeps its own click handler. Whoever uses the tile again has
    /// to subscribe again.
    /// </summary>
    public void RemoveEvents() => OnSelectCategory = null;

    public override void ReleaseReferences() => RemoveEvents();
}
