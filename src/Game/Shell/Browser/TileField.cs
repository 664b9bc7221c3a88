using System.Numerics;
using Norvel.Ui;

namespace Norvel.Shell.Browser;

/// <summary>Shows tiles in rows, usually four in each. They scroll if they don't all fit.</summary>
public sealed class TileField : Component
{
    /// <summary>The distance from the sides of the screen to the tiles.</summary>
    public const float Side = 168;
    /// <summary>Free space in the scroll view: around the tiles, for their frames and stars; below centred tiles; and for the scroll bar.</summary>
    const float Around = 38, Below = 87, BarRoom = 30;

    const int UsualInRow = 4;
    /// <summary>At this size, three tiles are as wide as the usual four.</summary>
    const float Large = 1.34f;

    ScrollView view = null!;
    CustomGridLayout grid = null!;
    float top;

    /// <summary>True to show a few tiles in the middle of the screen, false to let them begin at its top.</summary>
    public bool IsCentred { get; init; }
    /// <summary>True to enlarge the tiles if there are fewer than usual in a row.</summary>
    public bool GrowsFewTiles { get; init; }
    public SceneObject Holder => grid.Object;
    public PopIn Entrance { get; private set; } = null!;

    /// <summary>The distance from the top of the screen to the first row.</summary>
    public float Top
    {
        get => top;
        set
        {
            top = value;
            view.Fill(Reading.Program, Side - Around, top - Around, Side - Around - BarRoom, 0);
        }
    }

    internal static TileField Build(Builder inInside, string inName, float inTop, bool inIsCentred = false, bool inGrowsFewTiles = false)
    {
        var view = inInside.Scroll(inName, Reading.Program.FromRight);
        var field = view.Object.Add(new TileField { view = view, IsCentred = inIsCentred, GrowsFewTiles = inGrowsFewTiles });
        field.grid = view.Content.Object.Inside().Add<CustomGridLayout>("Tiles");
        field.Entrance = field.Holder.Add<PopIn>();
        field.grid.spacing = new Vector2(32, 36);
        field.Top = inTop;
        return field;
    }

    /// <summary>Arranges the tiles in the reading direction of their texts, and scrolls to the top.</summary>
    public void Arrange(Reading inReading)
    {
        grid.layout = inReading.Layout;
        grid.alignment = IsCentred ? Alignment.UpperCenter : inReading.Of(Alignment.UpperLeft);
        Arrange();
        view.VerticalPosition = 1;
    }

    /// <summary>Lets the visible tiles pop in one after the other. All others are there at once, because the last of many would come seconds later.</summary>
    /// <param name="inSought">The tile to scroll to. The row above it is visible, too, as the first one.</param>
    /// <param name="inWhen">The visible tiles wait until this returns true.</param>
    public void Enter(List<RectTransform> inTiles, RectTransform? inSought, Func<bool> inWhen)
    {
        foreach (var tile in inTiles)
        {
            Host.Tweens.Kill(tile);
            tile.Scale = Vector2.One;
        }
        if (inSought != null)
        {
            view.VerticalPosition = 0;
            view.Reveal(inTiles.FindLast(tile => tile.AnchoredPosition.Y > inSought.AnchoredPosition.Y + 1) ?? inSought, grid.spacing.Y - 6);
        }
        Entrance.Play(inTiles.FindAll(IsVisible), inWhen);
    }

    /// <summary>The scrolled position of the tiles.</summary>
    public Vector2 Position
    {
        get => view.Content.AnchoredPosition;
        set
        {
            view.Content.AnchoredPosition = value;
            view.StayInside();
        }
    }

    /// <summary>False also for a tile of which only the lower half is visible, because the pupil looks at the rows below it.</summary>
    bool IsVisible(RectTransform inTile)
    {
        var middle = view.Rect.ToLocal(inTile.ToWorld(inTile.Center)).Y;
        return middle < view.Rect.Max.Y && middle > view.Rect.Min.Y - inTile.Height / 2;
    }

    bool HasFew => GrowsFewTiles && Holder.Children.Count < UsualInRow;

    /// <summary>Returns how many tiles are in a full row, if there is room for this many.</summary>
    int TilesInRow(int inMost)
    {
        var count = Holder.Children.Count;
        if (HasFew) return Math.Min(inMost, count);
        // On a wide screen the tiles are spread over the rows, so that none stands alone in the last one.
        return IsCentred && inMost > UsualInRow ? Math.Max(UsualInRow, DivideUp(count, DivideUp(count, inMost))) : inMost;
    }

    static int DivideUp(int inNumber, int inBy) => (inNumber + inBy - 1) / inBy;

    public void Arrange()
    {
        if (Holder.Children.Count == 0)
        {
            // Otherwise the scroll bar would still show the length of the earlier content.
            view.Content.Height = 0;
            return;
        }
        var tile = Holder.Children[0].Rect.Size;
        var scale = HasFew ? Large : 1;
        var width = (view.Rect.Width - BarRoom - 2 * Around) / scale;
        var inRow = TilesInRow(Math.Max(1, (int)((width + grid.spacing.X) / (tile.X + grid.spacing.X))));
        var side = IsCentred || HasFew ? Math.Max(0, (width - inRow * (tile.X + grid.spacing.X) + grid.spacing.X - 1) / 2) : 0;
        var height = grid.CalculateScrollHeight(DivideUp(Holder.Children.Count, inRow), tile.Y);
        var free = IsCentred ? Math.Max(0, (view.Rect.Height - height - Around - Below) / 2) : 0;
        view.Content.Height = height * scale + 2 * (Around + free);
        // The grid is scaled around its middle.
        var (wider, higher) = (width * (scale - 1) / 2, height * (scale - 1) / 2);
        grid.Edge(Anchor.Top, height, Around + side + wider, Around + side + wider, Around + free + higher).Scaled(scale);
        grid.UpdateLayout();
    }

    protected override void OnEnabled() => Host.Display.OnResized += Arrange;
    protected override void OnDisabled() => Host.Display.OnResized -= Arrange;
}
