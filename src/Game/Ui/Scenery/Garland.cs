using System.Numerics;
using SkiaSharp;

namespace Norvel.Ui.Scenery;

/// <summary>Lamps on an arched string around Tumbo, shown after a right answer. They light up one after the other, in reading direction.</summary>
public sealed class Garland : Component
{
    const float Radius = 370, SecondsApart = 0.09f, GlowSeconds = 0.1f;
    /// <summary>The first half of the string, from its lower end to the lamp at the top.</summary>
    static readonly Vector2[] places = [new(-366, -16), new(-362, 110), new(-316, 228), new(-234, 324), new(-124, 384), new(0, 406)];

    readonly List<Lamp> lamps = [];
    float time;

    internal static Garland Build(Builder inInside)
    {
        var garland = inInside.Add<Garland>("garland").Size(2 * Radius, Radius + 60);
        var middle = new Vector2(0, -(Radius + 60) / 2 + 20);
        var line = garland.Inside().Add<PolyLine>("string");
        line.Points = [.. Enumerable.Range(0, 41).Select(i => middle + Radius * new Vector2(-MathF.Cos(i / 40f * MathF.PI), MathF.Sin(i / 40f * MathF.PI)))];
        line.Thickness = 6;
        line.Color = Look.LeafLip.WithAlpha(130);
        var (way, top) = (Reading.Chapter.Way, places.Length - 1);
        for (var i = 0; i <= 2 * top; i++)
        {
            var place = middle + places[top - Math.Abs(top - i)] * new Vector2(i > top ? -way : way, 1);
            var lamp = garland.Inside().Add<Lamp>("lamp").At(Anchor.Center, place.X, place.Y).Size(56, 56);
            lamp.Style = LampLook.Garland;
            lamp.Cap = new SKColor(0xFF15502D);
            lamp.Unlit = new SKColor(255, 255, 255, 105);
            garland.lamps.Add(lamp);
        }
        return garland;
    }

    protected override void OnEnabled()
    {
        time = 0;
        Show();
    }

    protected override void OnUpdate()
    {
        if (lamps[^1].Light >= 1) return;
        time += Host.Clock.Delta;
        Show();
    }

    void Show()
    {
        for (var i = 0; i < lamps.Count; i++) lamps[i].Light = (time - SecondsApart * i) / GlowSeconds;
    }
}
