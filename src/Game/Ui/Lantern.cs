/*
 * Draws a lamp from a halo, a cap and a round glass with a number. Build creates these parts
 * before it sets Number and State, because both setters write straight into them. State takes its
 * colours from one table and shows the halo for Now alone.
 */
using System.Globalization;
using SkiaSharp;

namespace Norvel.Ui;

public enum LanternState { ToCome, Now, Right, Wrong }

/// <summary>A lamp that stands for one question of an exercise. Its colour marks the current question, and those that were answered right or wrong.</summary>
public sealed class Lantern : Component
{
    /// <summary>
    /// Each state needs an entry here, or the State setter throws.
    /// </summary>
    static readonly Dictionary<LanternState, (SKColor glass, SKColor rim, SKColor text)> looks = new()
    {
        [LanternState.ToCome] = (Look.Paper, new(0xFFD3DBEA), Look.InkSoft),
        [LanternState.Now] = (Look.Sun, Look.SunLip, Look.Ink),
        [LanternState.Right] = (Look.Leaf, Look.LeafLip, Look.Paper),
        [LanternState.Wrong] = (Look.CoralPale, new(0xFFEBA79B), Look.CoralLip)
    };

    LanternState state;
    Box glass = null!, halo = null!;
    Text number = null!;

    public LanternState State
    {
        get => state;
        set
        {
            state = value;
            var look = looks[value];
            glass.Color = look.glass;
            glass.BorderColor = look.rim;
            number.Color = look.text;
            halo.Object.Active = value == LanternState.Now;
        }
    }

    public int Number { set => number.Value = value.ToString(CultureInfo.InvariantCulture); }

    public static Lantern Build(Builder inInside, string inName, int inNumber)
    {
        var lantern = inInside.Add<Lantern>(inName).Size(80, 96);
        var inside = lantern.Inside();
        // A corner of 52 is half of 104, which makes a circle. It is 24 wider than the glass and
        // starts 12 lower, so a ring of 12 surrounds it.
        lantern.halo = inside.Box("Halo", new SKColor(0xFF, 0xE7, 0xAE), 52).At(Anchor.Bottom, 0, -12).Size(104, 104).Untouchable();
        inside.Box("Cap", Look.Ink, 8).At(Anchor.Top).Size(30, 24).Untouchable();
        lantern.glass = inside.Box("Glass", Look.Paper, 40).At(Anchor.Bottom).Size(80, 80);
        lantern.glass.Border = 5;
        lantern.number = lantern.glass.Inside().Text("Number", "", 36, 800, Look.Ink).Fill();
        lantern.Number = inNumber;
        // ToCome is already the field's default, but only the setter colours the parts and hides
        // the halo.
        lantern.State = LanternState.ToCome;
        return lantern;
    }
}
