using System.Numerics;
using SkiaSharp;

namespace Norvel.Ui;

/// <summary>Shows what has the keyboard to those who walk with the Tab key, around all controls alike. Fields have their halo and a caret.</summary>
public static class FocusRing
{
    const float Line = 4, Pale = 8;

    public static void Follow(GameHost inHost)
    {
        SceneObject? ring = null;
        inHost.Input.OnFocus += () =>
        {
            ring?.Destroy();
            ring = inHost.Input.Focused is Control { Face: { } face } control && control.State.HasFlag(ControlState.Focused) ? LayAround(face) : null;
        };
    }

    /// <summary>Outside of every frame that there is just then, but within the face where a list would cut it. The pale part keeps the line apart from a coloured face.</summary>
    static SceneObject LayAround(Box inFace)
    {
        var frame = inFace.Object.Children.Where(static child => child.Active && child.Get<Box>() is { Border: > 0 })
            .Select(static child => child.Rect).Where(static rect => rect.AnchorMin == Vector2.Zero && rect.AnchorMax == Vector2.One)
            .Select(static rect => -rect.OffsetMin.X).Append(0).Max();
        var reach = frame + Pale + Line;
        var isCut = IsCut(inFace, reach);
        if (isCut) reach = 0;
        var ring = inFace.Host.Build(inFace.Object, b => b.Box("Focus", SKColors.Transparent, inFace.Corner + reach).Fill(-reach, -reach, -reach, -reach).Untouchable());
        (ring.Border, ring.BorderColor) = (Line, Look.Lagoon);
        var pale = ring.Inside().Box("Pale", SKColors.Transparent, ring.Corner - Line).Fill(Line, Line, Line, Line).Untouchable();
        (pale.Border, pale.BorderColor) = (Pale, Look.LagoonPale);
        // A badge on the corner stays whole. Within the face, pictures and colours would hide the ring.
        if (!isCut) ring.Object.SiblingIndex = 0;
        return ring.Object;
    }

    static bool IsCut(Box inFace, float inReach)
    {
        var (low, high) = (inFace.Rect.ToWorld(inFace.Rect.Min - new Vector2(inReach)), inFace.Rect.ToWorld(inFace.Rect.Max + new Vector2(inReach)));
        for (var o = inFace.Object.Parent; o != null && o.Get<Canvas>()?.Order == null; o = o.Parent)
            if (o.Get<ClipArea>() is { Enabled: true } && !(o.Rect.Contains(low) && o.Rect.Contains(high))) return true;
        return false;
    }
}
