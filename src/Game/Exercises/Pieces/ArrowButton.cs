/*
 * Builds a push button for one ArrowType and raises an event on each click that passes the button
 * itself, so a listener can read Type to tell which step was chosen.
 */
using Norvel.Ui;

namespace Norvel.Exercises.Pieces;

/// <summary>A button that adds an arrow to the path, or deletes one.</summary>
public sealed class ArrowButton : Component
{
    const float Height = 124;

    public ArrowType Type { get; private init; }
    public event Action<ArrowButton>? OnClickInspectorButton;

    public static ArrowButton Build(Builder inInside, ArrowType inType)
    {
        var isDelete = inType == ArrowType.Delete;
        var button = inInside.Push(inType.ToString(), "", isDelete ? Look.White with { Frame = Look.Line, FrameWidth = 5 } : Look.White, new ButtonSize(Height, 32, 9, 0)).Size(isDelete ? 172 : 149, Height);
        var glyph = button.Dress().Content.Inside().Image("Glyph", inInside.Host.Pictures.Glyph(isDelete ? "erase" : "arrow", isDelete ? Look.Ink : Look.Paper));
        // The direction's number times 90 gives the angle, so Down (3) turns the arrow by 270
        // degrees. Delete has a number too but no direction, so its eraser stays upright.
        glyph.Size(72, 72).Turned(isDelete ? 0 : 90 * (int)inType).Untouchable();
        var arrow = button.Object.Add(new ArrowButton { Type = inType });
        button.OnClick += arrow.Click;
        return arrow;
    }

    public void Click() => OnClickInspectorButton?.Invoke(this);

    /// <summary>Gives the buttons for directions the colour of the subject.</summary>
    public void Colour()
    {
        // Delete is left out and keeps the white face from Build.
        if (Type != ArrowType.Delete) this.Dress().Colours = new(PlayLanguage.Subject.Face, PlayLanguage.Subject.Lip, Look.Paper);
    }
}
