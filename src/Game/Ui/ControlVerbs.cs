using Norvel.Engine;
using SkiaSharp;

namespace Norvel.Ui;

/// <summary>Switches, sliders and inputs in the program's look.</summary>
public static class ControlVerbs
{
    /// <summary>On is green with the knob at the end.</summary>
    public static Toggle Switch(this Builder inInside, string inName, bool inIsOn = false)
    {
        var toggle = inInside.Toggle(inName, Look.UnlitStar, 31).Size(108, 62);
        var track = toggle.Get<Box>()!;
        var knob = toggle.Inside().Box("Knob", Look.Paper, 25).Size(50, 50).Untouchable();
        void Show(bool inOn)
        {
            track.Color = inOn ? Look.Leaf : new SKColor(0xFFC9CEDD);
            knob.At(inOn ? Anchor.Right : Anchor.Left, inOn ? -6 : 6);
        }
        toggle.OnShown += Show;
        toggle.SetSilently(inIsOn);
        Show(inIsOn);
        return toggle;
    }

    /// <summary>A slider with a white knob; its fill is the grown-up's colour.</summary>
    public static Slider Knob(this Builder inInside, string inName, float inMin, float inMax)
    {
        var slider = inInside.Slider(inName, inMin, inMax, 20).Size(570, 60);
        if (slider.Fill?.Object.Get<Box>() is { } fill) fill.Color = Look.Lagoon;
        if (slider.Handle?.Object.Get<Box>() is { } knob)
        {
            knob.Size(56, 56);
            knob.Corner = 28;
            knob.Color = Look.Paper;
            knob.Border = 5;
            knob.BorderColor = Look.Lagoon;
        }
        return slider;
    }

    /// <summary>A field to type into.</summary>
    public static InputDress Entry(this Builder inInside, string inName, string inPlaceholder, float inTextSize = 34)
    {
        var field = inInside.Input(inName, inPlaceholder, new TextStyle(inTextSize, 600) { Color = Look.Ink, Anchor = TextAnchor.MiddleLeft }, 32).Size(420, 88);
        var frame = field.Get<Box>()!;
        frame.Color = Look.Paper;
        frame.Corner = 24;
        frame.Border = 4;
        var halo = field.Inside().Box("Halo", SKColors.Transparent, 32).Fill(-8, -8, -8, -8).Untouchable().Hidden();
        halo.Border = 8;
        halo.BorderColor = Look.LagoonPale;
        return field.Object.Add(new InputDress { Field = field, Frame = frame, Halo = halo });
    }
}
