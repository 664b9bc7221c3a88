using System.Numerics;
using SkiaSharp;

namespace Norvel.Ui;

/// <summary>
/// Draws a ring around the control that has the keyboard focus, for users of the Tab key. Text fields have a halo and a caret instead.
/// </summary>
public static class FocusRing
{
    const float Line = 4, Pale = 8;

    public static void Install(GameHost inHost)
    {
        SceneObject? ring = null;
        inHost.Keyboard.OnFocus += () =>
        {
            ring?.Destroy();
            ring = inHost.Keyboard.Focused is Control { Face: { } face } control && control.State.HasFlag(ControlState.Focused) ? LayAround(face) : null;
        };
    }

    /// <summary>
    /// Draws the ring outside the control's frames, or inside its face if a scrolled
    /// list would cut it off. The pale part separates the line from a coloured face.
    /// </summary>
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
        // In a narrow face, such as a scroll bar, the pale part would cover everything.
        if (isCut && MathF.Min(inFace.Rect.Width, inFace.Rect.Height) <= 2 * (Line + Pale)) return ring.Object;
        var pale = ring.Inside().Box("Pale", SKColors.Transparent, ring.Corner - Line).Fill(Line, Line, Line, Line).Untouchable();
        (pale.Border, pale.BorderColor) = (Pale, Look.LagoonPale);
        // A ring around the face is drawn below the face's other parts, so that it doesn't cover a badge
        // on the corner. A ring inside the face is drawn above them, or pictures and colours would hide it.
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
