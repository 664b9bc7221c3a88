using System.Numerics;
using SkiaSharp;

namespace Norvel.Ui.Scenery;

/// <summary>Lamps on an arched string around Tumbo, shown after a right answer. Every second one lights up, from both ends towards the top.</summary>
public sealed class Garland : Component
{
    const float Radius = 370;
    static readonly Vector2[] places = [new(-366, -16), new(-362, 110), new(-316, 228), new(-234, 324), new(-124, 384), new(0, 406)];

    readonly List<(Lamp lamp, float at)> lit = [];
    float time;

    internal static Garland Build(Builder inInside)
    {
        var garland = inInside.Add<Garland>("garland").Size(2 * Radius, Radius + 60);
        var middle = new Vector2(0, -(Radius + 60) / 2 + 20);
        var line = garland.Inside().Add<PolyLine>("string");
        line.Points = [.. Enumerable.Range(0, 41).Select(i => middle + Radius * new Vector2(-MathF.Cos(i / 40f * MathF.PI), MathF.Sin(i / 40f * MathF.PI)))];
        line.Thickness = 6;
        line.Color = Look.LeafLip.WithAlpha(130);
        for (var i = 0; i < places.Length; i++)
            for (var side = -1; side <= 1; side += 2)
            {
                if (side == 1 && places[i].X == 0) continue;
                var place = middle + places[i] * new Vector2(-side, 1);
                var lamp = garland.Inside().Add<Lamp>("lamp").At(Anchor.Center, place.X, place.Y).Size(56, 56);
                lamp.Style = LampLook.Garland;
                lamp.Cap = new SKColor(0xFF15502D);
                lamp.Unlit = new SKColor(255, 255, 255, 105);
                lamp.Light = 0;
                if (i % 2 == 0) garland.lit.Add((lamp, 0.15f + 0.1f * i));
            }
        return garland;
    }

    protected override void OnEnabled() => time = 0;

    protected override void OnUpdate()
    {
        if (time > 1) return;
        time += Host.Clock.Delta;
        foreach (var (lamp, at) in lit) lamp.Light = (time - at) / 0.15f;
    }
}
