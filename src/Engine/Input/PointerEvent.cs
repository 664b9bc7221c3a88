using System.Numerics;

namespace Norvel.Engine;

/// <summary>
/// A press or a move of the pointer, in units of the logical screen. All events use the same instance, so copy the values that you need later.
/// </summary>
public sealed class PointerEvent
{
    public Vector2 Position { get; internal set; }
    public Vector2 Delta { get; internal set; }
    public Vector2 PressPosition { get; internal set; }
    public PointerButton Button { get; internal set; }
    public bool IsDragging { get; internal set; }
    /// <summary>The object that was under the pointer when it was pressed.</summary>
    public SceneObject? Pressed { get; internal set; }
    /// <summary>True when the press was on something that takes clicks, within the object that takes drags.</summary>
    internal bool IsOnButton { get; set; }

    /// <summary>
    /// Returns the distance at which this press becomes a drag of an object with buttons on it. It is larger on a button, so that the press of a
    /// trembling hand still counts as a click.
    /// </summary>
    /// <param name="inCanMove">False when the object can't move at present: then the press never becomes a drag.</param>
    public float DragDistanceWithButtons(bool inCanMove) => !inCanMove ? float.PositiveInfinity : IsOnButton ? Input.Tremble : Input.DragDistance;
}

public interface IPointerDown { void OnPointerDown(PointerEvent inEvent); }
/// <summary>Called on the pressed object when the pointer is released, wherever that is, or when another object takes the drag.</summary>
public interface IPointerUp { void OnPointerUp(PointerEvent inEvent); }
public interface IPointerClick { void OnPointerClick(PointerEvent inEvent); }
public interface IPointerHover
{
    void OnPointerEnter();
    void OnPointerExit();
}
public interface IDragged
{
    /// <summary>Returns the distance at which a press becomes a drag. Objects with buttons on them return <see cref="PointerEvent.DragDistanceWithButtons"/>.</summary>
    float DragDistance(PointerEvent inEvent) => Input.DragDistance;
    void OnDragBegin(PointerEvent inEvent) { }
    void OnDrag(PointerEvent inEvent);
    void OnDragEnd(PointerEvent inEvent) { }
}
public interface IScrolled { void OnScroll(Vector2 inSteps); }

/// <summary>A control that can have the keyboard focus.</summary>
public interface IFocusable
{
    bool CanFocus { get; }
    /// <param name="inByKeyboard">True when the focus came with the Tab key: the control then shows it.</param>
    void OnFocus(bool inByKeyboard);
    void OnBlur();
    /// <returns>Whether the control used the key.</returns>
    bool OnKey(InputEvent inEvent);
    void OnText(string inText) { }
    void OnComposition(string inText) { }
    /// <summary>The area where typed text appears, in window pixels; null for controls that take no text.</summary>
    SkiaSharp.SKRectI? TextArea => null;
}
