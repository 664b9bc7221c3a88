using Norvel.Presentation;

namespace Norvel.Ui;

/// <summary>
/// Gives a control the face, the lip (the edge below the face) and the states of the program's
/// buttons. Its content lies on the face, and moves down with it when the control is pressed.
/// </summary>
public sealed class ButtonDress : Component
{
    ButtonLook look = Look.White;
    bool isSelected;

    public Control Control { get; internal set; } = null!;
    public Box Face { get; internal set; } = null!;
    /// <summary>Contains label and picture, and covers the face without the edge below it.</summary>
    public SceneObject Content { get; internal set; } = null!;
    public Text? Label { get; internal set; }
    public Image? Picture { get; internal set; }
    internal string? Glyph { get; set; }
    internal float Lip
    {
        get;
        set
        {
            field = value;
            Show(Control.State);
        }
    }

    public ButtonLook Colours
    {
        get => look;
        set { look = value; Show(Control.State); }
    }

    /// <summary>True for the selected one of several buttons, which is drawn flat.</summary>
    public bool IsSelected
    {
        get => isSelected;
        set { isSelected = value; Show(Control.State); }
    }

    /// <summary>
    /// Returns the sound of a press. The primary button sounds fuller than the others, and a button that closes or leaves sounds lower.
    /// </summary>
    AudioList Sound(Button inButton) => inButton.IsWayOut ? AudioList.BackClick : look == Look.Primary ? AudioList.MajorButtonClick : AudioList.NormalClick;

    public void SetGlyph(string inGlyph)
    {
        Glyph = inGlyph;
        Show(Control.State);
    }

    protected override void OnCreated()
    {
        Control.OnStateChanged += Show;
        if (Control is Button button) button.OnClick += () => UiSounds.Play(Sound(button));
        Show(Control.State);
    }

    void Show(ControlState inState)
    {
        var off = inState.HasFlag(ControlState.Disabled);
        var flat = off || isSelected;
        Face.Color = off ? look.OffFace : inState.HasFlag(ControlState.Hovered) ? Look.Lighter(look.Face) : look.Face;
        Face.LipColor = look.Lip;
        Face.Lip = flat ? 0 : Lip;
        // A pressed control moves down, but two units of the edge below its face stay visible.
        Face.Press = !flat && inState.HasFlag(ControlState.Pressed) ? MathF.Max(0, Lip - 2) : 0;
        Content.Rect.OffsetMin = new(0, Face.Lip - Face.Press);
        Content.Rect.OffsetMax = new(0, -Face.Press);
        if (look.Frame.Alpha > 0)
        {
            Face.Border = off ? 0 : look.FrameWidth;
            Face.BorderColor = look.Frame;
        }
        var ink = off ? look.OffText : look.Text;
        if (Label != null) Label.Color = ink;
        if (Glyph != null && Picture != null) Picture.Picture = Host.Pictures.Glyph(Glyph, ink);
    }

    protected override void OnDestroyed() => Control.OnStateChanged -= Show;
}
