using Norvel.Ui;

namespace Norvel.Exercises.Stage;

/// <summary>
/// The name of an object on a picture, for authors. A press opens the object's settings. The name stays upright even if the object is rotated.
/// </summary>
sealed class PlaceName : Component
{
    const float Height = 46, Edge = 14, Gear = 28, Widest = 320;

    Button button = null!;
    Box ground = null!;
    Text text = null!;
    Image gear = null!;

    /// <summary>False if the object has no name, so that only a gear is shown.</summary>
    internal bool HasWords => text.Value.Length > 0;

    internal static PlaceName Build(Builder inInside)
    {
        var button = inInside.Button("Name", Look.Paper, 12).Size(100, Height);
        var name = button.Object.Add(new PlaceName { button = button, ground = button.Get<Box>()! });
        name.text = button.Inside().Text("Text", "", 28, 700, Look.Ink, TextAnchor.MiddleLeft);
        name.text.Overflow = TextOverflow.Ellipsis;
        name.text.Wrap = false;
        name.gear = button.Inside().Image("Gear").Size(Gear, Gear).Untouchable();
        return name;
    }

    internal void Show(string inName, Action inChoose)
    {
        text.Value = inName;
        var width = MathF.Min(text.PreferredWidth + 1, Widest);
        this.Size(Edge + width + 8 + Gear + Edge, Height);
        text.Fill(Edge, 0, Edge + Gear + 8, 0);
        gear.At(Anchor.Right, -Edge);
        button.OnClick += inChoose;
    }

    internal void ShowChosen(bool inIsChosen)
    {
        // Names may overlap, so the chosen one is drawn above the others.
        if (inIsChosen) Object.SiblingIndex = Object.Parent!.Children.Count - 1;
        ground.Color = inIsChosen ? Look.Lagoon : Look.Paper;
        text.Color = inIsChosen ? Look.Paper : Look.Ink;
        gear.Picture = Host.Pictures.Glyph("gear", inIsChosen ? Look.Paper : Look.InkSoft);
    }
}
