using System.Numerics;
using Norvel.Ui;
using SkiaSharp;

namespace Norvel.Exercises.Pieces;

/// <summary>The free end of the line that a pupil draws, under the finger. All pieces share it, because only one line is drawn at a time.</summary>
public sealed class LineHeader : Component
{
    const float Side = 60, LandSeconds = 0.18f;
    /// <summary>A finger that is at most this far outside a piece still counts as on it.</summary>
    const float Reach = 20;

    /// <summary>The piece where the line would end now; null outside all pieces.</summary>
    public JoinableBlock? TargetBlock { get; private set; }

    public static LineHeader Build(Builder inInside)
    {
        var dot = inInside.Box("Line end", Look.Sun, Side / 2).Size(Side, Side).Untouchable().Hidden();
        dot.Border = 6;
        dot.BorderColor = SKColors.White;
        dot.Shadow = Look.Lifted;
        return dot.Object.Add<LineHeader>();
    }

    public void StartDrag(Vector2 inPlace)
    {
        Finish();
        Rect.Position = inPlace;
        Object.Active = true;
    }

    public void OnDrag(Vector2 inPlace, IReadOnlyList<JoinableBlock> inTargets)
    {
        Rect.Position = inPlace;
        JoinableBlock? nearest = null;
        var least = Reach;
        for (var i = 0; i < inTargets.Count; i++)
        {
            var rect = inTargets[i].Rect;
            var point = rect.ToLocal(inPlace);
            var way = Vector2.Distance(point, Vector2.Clamp(point, rect.Min, rect.Max));
            if (way > least) continue;
            (nearest, least) = (inTargets[i], way);
        }
        Aim(nearest);
    }

    void Aim(JoinableBlock? inTarget)
    {
        if (inTarget == TargetBlock) return;
        TargetBlock?.ShowTarget(false);
        TargetBlock = inTarget;
        inTarget?.ShowTarget(true);
    }

    /// <summary>Ends the drawing: the free end glides to the given position and disappears there.</summary>
    public void Land(RectTransform inPlace, Action inLanded, float inSeconds = LandSeconds)
    {
        Aim(null);
        Host.Tweens.To(this, () => Rect.Position, place => Rect.Position = place, inPlace.Position, inSeconds).Ease(EaseType.SineEaseInOut).OnComplete(() =>
        {
            Object.Active = false;
            inLanded();
        });
    }

    /// <summary>Completes a glide at once that is still under way.</summary>
    public void Finish()
    {
        Aim(null);
        Host.Tweens.Kill(this, inComplete: true);
        Object.Active = false;
    }
}
