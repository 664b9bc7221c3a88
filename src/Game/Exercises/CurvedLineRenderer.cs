using System.Numerics;
using Norvel.Ui;
using SkiaSharp;

namespace Norvel.Exercises;

/// <summary>The curved line between two joined pieces.</summary>
public sealed class CurvedLineRenderer : BlockBase
{
    PolyLine line = null!;

    public RectTransform? target1, target2;
    /// <summary>Whether the line follows its two ends in every frame.</summary>
    public bool updateLine = true;
    /// <summary>
    /// <see cref="Axis.Vertical"/> for lines between columns, <see cref="Axis.Horizontal"/> for lines between rows. With <see cref="Axis.Both"/> the
    /// line is straight.
    /// </summary>
    public Axis axis;
    /// <summary>The position of the bend, measured from the middle of the line's rectangle; null for half way between the ends.</summary>
    public float? midPoint;

    public static CurvedLineRenderer Build(Builder inParent)
    {
        var line = inParent.Add<PolyLine>("Line").Fill();
        line.Curved = true;
        var renderer = line.Object.Add(new CurvedLineRenderer { line = line });
        renderer.Forget();
        return renderer;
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
        var (from, to) = (Rect.ToLocal(target1.Position), Rect.ToLocal(target2.Position));
        if (midPoint == null && axis != Axis.Both)
        {
            line.Join(from, to, axis == Axis.Vertical);
            return;
        }
        Vector2[] points = [from, Bend(from), Bend(to), to];
        // Setting the points draws the line again, so unchanged points are not set.
        if (!line.Points.SequenceEqual(points)) line.Points = points;
    }

    Vector2 Bend(Vector2 inEnd) => (axis, midPoint) switch
    {
        (Axis.Vertical, { } x) => inEnd with { X = x },
        (Axis.Horizontal, { } y) => inEnd with { Y = y },
        _ => inEnd,
    };

    protected override void OnUpdate()
    {
        if (updateLine && target1.IsAlive() && target2.IsAlive()) DrawLine();
    }

    public override void ResetBlock()
    {
        Forget();
        Object.Active = false;
    }

    // Restores the defaults for the next question.
    void Forget()
    {
        target1 = target2 = null;
        updateLine = true;
        axis = Axis.Both;
        midPoint = null;
        line.Points = [];
        line.Thickness = 12;
        line.Color = Look.Sun;
    }

    public override bool IsCorrect() => true;
}
