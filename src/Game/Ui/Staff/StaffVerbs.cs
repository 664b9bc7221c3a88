namespace Norvel.Ui.Staff;

/// <summary>Creates the controls of the authoring tool, in the sizes of its denser grid.</summary>
public static class StaffVerbs
{
    /// <summary>Creates a white box with a thin border, for columns, rows and forms.</summary>
    public static Box StaffPanel(this Builder inInside, string inName, float inCorner = StaffLook.PanelCorner)
    {
        var panel = inInside.Box(inName, Look.Paper, inCorner);
        panel.Border = 2;
        panel.BorderColor = StaffLook.Line;
        return panel;
    }

    /// <summary>Creates a button with a label, and with a glyph before it if one is named. It is as wide as they need.</summary>
    /// <param name="inLeadsOn">Whether the glyph comes after the label.</param>
    public static Button StaffPush(this Builder inInside, string inName, string inText, ButtonLook? inLook = null, string? inGlyph = null, bool inLeadsOn = false)
    {
        const float Side = 34, Gap = 12, Edge = 22;
        var button = inInside.Push(inName, inText, inLook ?? StaffLook.White, StaffLook.Size());
        var dress = button.Dress();
        var word = dress.Label!.PreferredWidth + 2;
        button.Size(word + 2 * Edge + (inGlyph == null ? 0 : Side + Gap), StaffLook.Control);
        dress.Label.Fill(Edge, 0, Edge, 0);
        if (inGlyph != null) dress.ShowGlyph(inGlyph, inLeadsOn, Side, inReading: new(FromRight: false));
        return button;
    }

    /// <summary>Shows whether this is the chosen one of several buttons. That one is dark and has a tick.</summary>
    /// <param name="inOthers">The look of the buttons that are not chosen.</param>
    public static void ShowChosen(this Button inButton, bool inIsChosen, ButtonLook? inOthers = null)
    {
        var dress = inButton.Dress();
        dress.Face.Border = 0;
        dress.Colours = inIsChosen ? StaffLook.Chosen : inOthers ?? StaffLook.Quiet;
        if (inIsChosen) dress.ShowGlyph("check", inSize: 28, inReading: new(FromRight: false));
        else dress.HideGlyph();
    }

    /// <summary>Creates a square button with one glyph.</summary>
    public static Button StaffTool(this Builder inInside, string inName, string inGlyph, ButtonLook? inLook = null, float inSide = StaffLook.Control)
    {
        var button = inInside.Tool(inName, inGlyph, inLook ?? StaffLook.White, inSide);
        button.Get<Box>()!.Corner = StaffLook.Corner;
        button.Dress().Lip = 0;
        return button;
    }

    /// <summary>Creates a text field.</summary>
    public static InputDress StaffEntry(this Builder inInside, string inName, string inPlaceholder = "")
    {
        var entry = inInside.Entry(inName, inPlaceholder, StaffLook.TextSize, 20).Size(420, StaffLook.Control);
        entry.Frame.Corner = StaffLook.Corner;
        entry.Frame.Border = 2;
        entry.Halo.Corner = StaffLook.Corner + 5;
        entry.Halo.Border = 5;
        entry.Halo.Fill(-5, -5, -5, -5);
        entry.Plain = StaffLook.Frame;
        entry.ShowsTick = false;
        entry.Field.Limit = StaffLook.MostLetters;
        return entry;
    }

    /// <summary>Adds a small label above the control, 30 units high.</summary>
    public static T Labelled<T>(this T inControl, string inLabel) where T : Component
    {
        inControl.Inside().Text("Caption", inLabel, StaffLook.CaptionSize, 600, Look.InkSoft, TextAnchor.MiddleLeft).Edge(Anchor.Top, 30, inDistance: -32);
        return inControl;
    }

    /// <summary>Creates a switch, which is green when it is on.</summary>
    public static Toggle StaffSwitch(this Builder inInside, string inName, bool inIsOn = false) => inInside.Switch(inName, inIsOn, 40, StaffLook.Frame);

    /// <summary>Creates a thin slider. If its values can be negative and positive, it is filled from 0.</summary>
    public static Slider StaffSlider(this Builder inInside, string inName, float inMin, float inMax)
    {
        var slider = inInside.Knob(inName, inMin, inMax, 8, 34).Size(400, 40);
        if (slider.Object.Find("track")?.Get<Box>() is { } track) track.Color = StaffLook.Line;
        if (inMin < 0 && inMax > 0) slider.Origin = 0;
        return slider;
    }

    /// <summary>
    /// Creates a column of objects, which scrolls if there are many. Add them to
    /// <see cref="ScrollView.Content"/>, each with <c>.Edge(Anchor.Top, height)</c>.
    /// </summary>
    /// <param name="inEnd">The free space beside the objects, for the scroll bar.</param>
    public static ScrollView StaffColumn(this Builder inInside, string inName, float inEnd, float inSpacing = 0)
    {
        var view = inInside.Scroll(inName);
        view.Content.Object.Get<CanvasGroup>()!.Edge(Anchor.Top, 0, 0, inEnd).Pivot(0, 1);
        view.Content.Object.Add<ColumnGroup>().Spacing = inSpacing;
        view.Content.Object.Add<SizeFitter>().FitsWidth = false;
        view.VerticalBar!.StaffBar(3);
        return view;
    }

    /// <summary>Makes a scroll bar thin and pale.</summary>
    public static void StaffBar(this ScrollBar inBar, float inFromEdge)
    {
        inBar.Edge(Anchor.Right, 8, 4, 4, inFromEdge).Get<Box>()!.Color = StaffLook.Page;
        inBar.Handle.Object.Get<Box>()!.Color = StaffLook.Frame;
    }
}
