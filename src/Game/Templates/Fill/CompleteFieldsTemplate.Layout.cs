using System.Numerics;
using Norvel.Exercises;
using Norvel.Exercises.Pieces;
using Norvel.Exercises.Stage;
using Norvel.Ui;

namespace Norvel.Templates;

// The layout of the exercise, and how it uses the values that authors can change.
partial class CompleteFieldsTemplate
{
    const float PictureHeight = 500, LabelHeight = 80, CharacterSize = 8, LabelEdge = 165, LeastHeight = 70, LeastFont = 34, Gap = 32, TrayEdge = 24, BetweenLabels = 28;
    const int MostInOneColumn = 5;

    public static CompleteFieldsTemplate Build(Builder inParent)
    {
        var template = inParent.Template<CompleteFieldsTemplate>();
        var area = template.Area.Inside();
        template.stage = PictureStage.Build(area, template.layout);
        template.stage.OnFitted += template.FollowStage;
        // The tray is drawn above the picture, so that labels on their way out of the tray stay visible.
        template.options = PieceTray.Build(area);
        template.options.isBeside = true;
        return template;
    }

    public override void GenerateCompleted()
    {
        Arrange();
        options.Shuffle();
    }

    bool IsCrowded => zones.Count > MostInOneColumn;
    float FontSize => MathF.Max(LeastFont, (layout.Values.fontSize - 10) * stage.Scale);
    static Vector2 LabelFrame => 2 * new Vector2(DraggableParagraphBlock.Side, DraggableParagraphBlock.Edge);

    // Returns the largest width of a label. Longer names take two lines; with many labels, the limit is lower.
    static float Widest(int inLabels) => inLabels > MostInOneColumn ? 230 : 340;

    void Arrange()
    {
        var values = layout.Values;
        // With the default values, the picture lies in the middle of the stage. Only differences from them move it.
        var usual = Exercises.Settings.CompleteTemplateSettingsData.Default;
        stage.SizePicture(PictureHeight * values.height, new Vector2(values.Xposition - usual.Xposition, values.Yposition - usual.Yposition));
        var label = new Vector2(values.width > 0 ? values.width + LabelEdge : MathF.Min(longestLabel * CharacterSize + LabelEdge, Widest(zones.Count)),
            values.blockHeight > 0 ? values.blockHeight : LabelHeight)
            + LabelFrame;
        var least = new Vector2(MathF.Min(Widest(zones.Count), zones.Max(static zone => zone.DraggableBlock.WidthFor(LeastFont))), LeastHeight + LabelFrame.Y);
        foreach (var zone in zones) zone.Resize(label, least);
        PlaceTray(MathF.Max(label.X, least.X));
        stage.Fit();
        options.RowHeight = zones[0].FixedZone.Rect.Height;
        options.Fit();
    }

    void PlaceTray(float inLabel)
    {
        var reading = Reading.Chapter;
        var columns = IsCrowded ? 2 : 1;
        var width = columns * inLabel + (columns - 1) * BetweenLabels + 2 * TrayEdge + 1;
        options.Edge(reading.Of(Anchor.Right), width);
        options.Turn(reading);
        stage.Fill(reading, 0, 0, width + Gap, 0);
    }

    void FollowStage()
    {
        foreach (var zone in zones)
        {
            zone.DraggableBlock.Resize(zone.FixedZone.Rect.Size, FontSize);
            zone.DrawLine();
        }
    }
}
