using SkiaSharp;

namespace Norvel.Ui;

/// <summary>Creates switches, sliders and text fields in the program's look.</summary>
public static class ControlVerbs
{
    /// <summary>Creates a switch. When it is on, it is green, and the knob is on the right.</summary>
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

    /// <summary>Creates a slider with a white knob. Its filled part has the colour for parents.</summary>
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

    /// <summary>Creates a text field.</summary>
    public static InputDress Entry(this Builder inInside, string inName, string inPlaceholder, float inTextSize = 34, float inMargin = 32)
    {
        var field = inInside.Input(inName, inPlaceholder, new TextStyle(inTextSize, 600) { Color = Look.Ink, Anchor = TextAnchor.MiddleLeft }, inMargin).Size(420, 88);
        var frame = field.Get<Box>()!;
        frame.Color = Look.Paper;
        frame.Corner = 24;
        frame.Border = 4;
        return field.Object.Add(new InputDress { Field = field, Frame = frame, Halo = Halo(frame), Margin = inMargin });
    }

    /// <summary>Creates the halo around a field's frame. It is hidden until the field has the keyboard focus.</summary>
    public static Box Halo(Box inFrame)
    {
        const float Wide = 8;
        var halo = inFrame.Inside().Box("Halo", SKColors.Transparent, inFrame.Corner + Wide).Fill(-Wide, -Wide, -Wide, -Wide).Untouchable().Hidden();
        halo.Border = Wide;
        halo.BorderColor = Look.LagoonPale;
        return halo;
    }
}
