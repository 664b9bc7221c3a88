using Norvel.Engine;
using Norvel.Ui;

namespace Norvel.Exercises.Settings;

partial class SelectableTemplatesSettings
{
    // The authoring tool shows the pupil's screen a little smaller: its own sizes become larger here.
    const float Width = 596, RowHeight = 123, Inner = 32, Top = 136, Bottom = 128;

    Box body = null!;
    float end = Top;

    /// <summary>Stands beside the question card; closed, only its gear is seen. Add the rows that the kind of exercise uses.</summary>
    public static SelectableTemplatesSettings Build(Builder inTemplate)
    {
        var root = inTemplate.Group("Settings").Size(Width, 704);
        root.Pivot(0, 0.5f).At(Anchor.Right, 211 - 350 + Width);
        var panel = root.Object.Add<SelectableTemplatesSettings>();
        panel.body = root.Inside().Box("Body", Look.Paper, 28).Edge(Anchor.Top, Top + Bottom).Hidden();
        panel.body.Border = 3;
        panel.body.BorderColor = new SkiaSharp.SKColor(0xFFD5DCE5);
        var inside = panel.body.Inside();
        inside.Text("Title", UiTexts.Get("SettingsPage"), 44, 800, Look.Ink, TextAnchor.MiddleLeft).Edge(Anchor.Top, 88, Inner, 120, 24);
        panel.saveButton = inside.Push("Save", UiTexts.Get("SettingsSave"), Look.White, Look.Medium).At(Anchor.LowerRight, -Inner, 24);
        panel.saveMessage = inside.Text("Saved", "", 36, 700, Look.LeafLip, TextAnchor.MiddleLeft).Size(280, 88).At(Anchor.LowerLeft, Inner, 24).Hidden();
        panel.settingsButton = root.Inside().Tool("Gear", "gear").At(Anchor.UpperRight, -24, -24);
        panel.settingIcon = panel.settingsButton.Dress().Picture!.Rect;
        return panel;
    }

    /// <summary>The ends must hold every stored value, 0 included: a slider cuts off what lies beyond.</summary>
    public SettingsSlider AddSlider(string inTextId, float inMin, float inMax)
    {
        var row = Row(inTextId);
        var slider = row.Inside().Knob("Slider", inMin, inMax).Edge(Anchor.Bottom, 60);
        var number = row.Inside().Text("Number", "", 38, 700, Look.Ink, TextAnchor.MiddleRight).Edge(Anchor.Top, 56);
        return row.Object.Add(new SettingsSlider { slider = slider, number = number });
    }

    public SettingsToggle AddToggle(string inTextId)
    {
        var row = Row(inTextId);
        return row.Object.Add(new SettingsToggle { toggle = row.Inside().Switch("Switch").At(Anchor.UpperRight) });
    }

    CanvasGroup Row(string inTextId)
    {
        var row = body.Inside().Group(inTextId).Edge(Anchor.Top, RowHeight - 8, Inner, Inner, end);
        row.Inside().Text("Name", UiTexts.Get(inTextId), 38, 500, Look.Ink, TextAnchor.MiddleLeft).Edge(Anchor.Top, 56, 0, 110);
        end += RowHeight;
        body.Edge(Anchor.Top, end + Bottom);
        return row;
    }
}
