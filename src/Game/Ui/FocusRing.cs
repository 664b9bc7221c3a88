using System.Numerics;
using SkiaSharp;

namespace Norvel.Ui;

/// <summary>Lies outside of every frame that its control has just then. The pale part keeps the line apart from a coloured face.</summary>
sealed class FocusRing : Component
{
    const float Line = 4, Pale = 8;

    Box face = null!, outer = null!, inner = null!;

    internal static Box Build(Box inFace)
    {
        var ring = inFace.Inside().Box("Focus", SKColors.Transparent).Untouchable().Hidden();
        ring.Border = Line;
        ring.BorderColor = Look.Lagoon;
        var pale = ring.Inside().Box("Pale", SKColors.Transparent).Fill(Line, Line, Line, Line).Untouchable();
        pale.Border = Pale;
        pale.BorderColor = Look.LagoonPale;
        ring.Object.Add(new FocusRing { face = inFace, outer = ring, inner = pale });
        return ring;
    }

    protected override void OnEnabled()
    {
        var frame = face.Object.Children.Where(child => child.Active && child != Object && child.Get<Box>() is { Border: > 0 })
            .Select(static child => child.Rect).Where(static rect => rect.AnchorMin == Vector2.Zero && rect.AnchorMax == Vector2.One)
            .Select(static rect => -rect.OffsetMin.X).Append(0).Max();
        var reach = frame + Pale + Line;
        this.Fill(-reach, -reach, -reach, -reach);
        outer.Corner = face.Corner + reach;
        inner.Corner = outer.Corner - Line;
    }
}
