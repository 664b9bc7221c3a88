using System.Numerics;
using Norvel.Ui;

namespace Norvel.Shell.Browser;

/// <summary>Shows tiles in rows, usually four in each. They scroll if they don't all fit.</summary>
public sealed class TileField : Component
{
    /// <summary>The distance from the sides of the screen to the tiles.</summary>
    public const float Side = 168;
    /// <summary>Free space in the scroll view: around the tiles, for their frames and stars; below centred tiles; and for the scroll bar.</summary>
    const float Around = 48, Below = 87, BarRoom = 30;

    const int UsualInRow = 4;

    ScrollView view = null!;
    CustomGridLayout grid = null!;
    float top;

    /// <summary>True to show a few tiles in the middle of the screen, false to let them begin at its top.</summary>
    public bool IsCentred { get; init; }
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

    internal static TileField Build(Builder inInside, string inName, float inTop, bool inIsCentred = false)
    {
        var view = inInside.Scroll(inName, Reading.Program.FromRight);
        var field = view.Object.Add(new TileField { view = view, IsCentred = inIsCentred });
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

    public void Arrange()
    {
        if (Holder.Children.Count == 0)
        {
            // Otherwise the scroll bar would still show the length of the earlier content.
            view.Content.Height = 0;
            return;
        }
        var tile = Holder.Children[0].Rect.Size;
        var width = view.Rect.Width - BarRoom - 2 * Around;
        var inRow = Math.Max(1, (int)((width + grid.spacing.X) / (tile.X + grid.spacing.X)));
        var rows = (Holder.Children.Count + inRow - 1) / inRow;
        // On a wide screen the tiles are spread over the rows, so that none stands alone in the last one.
        if (IsCentred && inRow > UsualInRow) inRow = Math.Max(UsualInRow, (Holder.Children.Count + rows - 1) / rows);
        var side = IsCentred ? Math.Max(0, (width - inRow * (tile.X + grid.spacing.X) + grid.spacing.X - 1) / 2) : 0;
        rows = (Holder.Children.Count + inRow - 1) / inRow;
        var height = grid.CalculateScrollHeight(rows, tile.Y);
        var free = IsCentred ? Math.Max(0, (view.Rect.Height - height - Around - Below) / 2) : 0;
        view.Content.Height = height + 2 * (Around + free);
        grid.Edge(Anchor.Top, height, Around + side, Around + side, Around + free);
        grid.UpdateLayout();
    }

    protected override void OnEnabled() => Host.Display.OnResized += Arrange;
    protected override void OnDisabled() => Host.Display.OnResized -= Arrange;
}
