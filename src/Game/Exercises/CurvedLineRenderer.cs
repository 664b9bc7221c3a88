using System.Numerics;
using Norvel.Engine;
using Norvel.Ui;
using SkiaSharp;

namespace Norvel.Exercises;

/// <summary>The line between two joined pieces. It bends where it crosses a fixed coordinate.</summary>
public sealed class CurvedLineRenderer : BlockBase
{
    PolyLine line = null!;

    public RectTransform? target1, target2;
    /// <summary>Follows its ends in every frame.</summary>
    public bool updateLine = true;
    /// <summary>The second end lies inside another piece, as the first does.</summary>
    public bool targetIsChild = true;
    public Axis axis;
    public float midPoint = -90;

    public static CurvedLineRenderer Build(Builder inParent)
    {
        var line = inParent.Add<PolyLine>("Line").Fill();
        line.Curved = true;
        line.Thickness = 12;
        line.Color = Look.Sun;
        return line.Object.Add(new CurvedLineRenderer { line = line });
    }

    public void SetTarget1(RectTransform inTarget) => target1 = inTarget;
    public void SetTarget2(RectTransform inTarget) => target2 = inTarget;
    public void SetTargets(RectTransform t1, RectTransform t2) => (target1, target2) = (t1, t2);
    public void SetVisibility(bool inVisible) => Object.Active = inVisible;
    public void SetLineColor(SKColor inColor) => line.Color = inColor;
    public void SetThickness(float inThickness) => line.Thickness = inThickness;

    public void DrawLine()
    {
        if (!target1.IsAlive() || !target2.IsAlive())
        {
            Host.Log.Warning("target1 or target2 must be not null !");
            return;
        }
        var from = target1.AnchoredPosition + (target1.Parent?.AnchoredPosition ?? Vector2.Zero);
        var to = target2.AnchoredPosition;
        if (targetIsChild) to += target2.Parent?.AnchoredPosition ?? Vector2.Zero;
        Vector2[] points = [from, Bend(from), Bend(to), to];
        // A line that stands still is not drawn again.
        if (!line.Points.SequenceEqual(points)) line.Points = points;
    }

    Vector2 Bend(Vector2 inEnd) => axis switch
    {
        Axis.Vertical => inEnd with { X = midPoint },
        Axis.Horizontal => inEnd with { Y = midPoint },
        _ => inEnd,
    };

    protected override void OnUpdate()
    {
        if (updateLine && target1.IsAlive() && target2.IsAlive()) DrawLine();
    }

    public void Remove()
    {
        targetIsChild = false;
        Object.Destroy();
    }

    public override void ResetBlock()
    {
        target1 = target2 = null;
        Object.Active = false;
    }

    public override bool IsCorrect() => true;
}
