using SkiaSharp;

namespace Norvel.Ui;

/// <summary>Switches, sliders and inputs in the program's look.</summary>
public static class ControlVerbs
{
    /// <summary>On is green with the knob at the end.</summary>
    public static Toggle Switch(this Builder inInside, string inName, bool inIsOn = false, float inHeight = 62, SKColor? inOff = null)
    {
        const float Edge = 6;
        var toggle = inInside.Toggle(inName, Look.UnlitStar, inHeight / 2).Size(inHeight * 1.75f, inHeight);
        var track = toggle.Get<Box>()!;
        var knob = toggle.Inside().Box("Knob", Look.Paper, inHeight / 2 - Edge).Size(inHeight - 2 * Edge, inHeight - 2 * Edge).Untouchable();
        void Show(bool inOn)
        {
            track.Color = inOn ? Look.Leaf : inOff ?? new SKColor(0xFFC9CEDD);
            knob.At(inOn ? Anchor.Right : Anchor.Left, inOn ? -Edge : Edge);
        }
        toggle.OnShown += Show;
        toggle.SetSilently(inIsOn);
        Show(inIsOn);
        return toggle;
    }

    /// <summary>A slider with a white knob; its fill is the grown-up's colour.</summary>
    public static Slider Knob(this Builder inInside, string inName, float inMin, float inMax, float inThickness = 20, float inKnob = 56)
    {
        var slider = inInside.Slider(inName, inMin, inMax, inThickness).Size(570, 60);
        if (slider.Fill?.Object.Get<Box>() is { } fill) fill.Color = Look.Lagoon;
        if (slider.Handle?.Object.Get<Box>() is { } knob)
        {
            knob.Rect.SizeDelta = new(inKnob);
            knob.Corner = inKnob / 2;
            knob.Color = Look.Paper;
            knob.Border = 5;
            knob.BorderColor = Look.Lagoon;
        }
        return slider;
    }

    /// <summary>A field to type into.</summary>
    public static InputDress Entry(this Builder inInside, string inName, string inPlaceholder, float inTextSize = 34, float inMargin = 32)
    {
        var field = inInside.Input(inName, inPlaceholder, new TextStyle(inTextSize, 600) { Color = Look.Ink, Anchor = TextAnchor.MiddleLeft }, inMargin).Size(420, 88);
        var frame = field.Get<Box>()!;
        frame.Color = Look.Paper;
        frame.Corner = 24;
        frame.Border = 4;
        return field.Object.Add(new InputDress { Field = field, Frame = frame, Halo = Halo(frame), Margin = inMargin });
    }

    /// <summary>Lies around the frame of the field that has the keyboard. Hidden until somebody activates it.</summary>
    public static Box Halo(Box inFrame)
    {
        const float Wide = 8;
        var halo = inFrame.Inside().Box("Halo", SKColors.Transparent, inFrame.Corner + Wide).Fill(-Wide, -Wide, -Wide, -Wide).Untouchable().Hidden();
        halo.Border = Wide;
        halo.BorderColor = Look.LagoonPale;
        return halo;
    }
}
