using System.Numerics;

namespace Norvel.Engine;

/// <summary>One press or move, in units of the logical screen. The same instance serves a whole press; copy what you need later.</summary>
public sealed class PointerEvent
{
    public Vector2 Position { get; internal set; }
    public Vector2 Delta { get; internal set; }
    public Vector2 PressPosition { get; internal set; }
    public PointerButton Button { get; internal set; }
    public bool IsDragging { get; internal set; }
    /// <summary>What lay under the pointer when it was pressed.</summary>
    public SceneObject? Pressed { get; internal set; }
}

public interface IPointerDown { void OnPointerDown(PointerEvent inEvent); }
/// <summary>Goes to the object that got the press, wherever the pointer is by then.</summary>
public interface IPointerUp { void OnPointerUp(PointerEvent inEvent); }
public interface IPointerClick { void OnPointerClick(PointerEvent inEvent); }
public interface IPointerHover
{
    void OnPointerEnter();
    void OnPointerExit();
}
public interface IDragged
{
    void OnDragBegin(PointerEvent inEvent) { }
    void OnDrag(PointerEvent inEvent);
    void OnDragEnd(PointerEvent inEvent) { }
}
public interface IScrolled { void OnScroll(Vector2 inSteps); }

/// <summary>A control that can have the keyboard.</summary>
public interface IFocusable
{
    bool CanFocus { get; }
    /// <param name="inByKeyboard">Reached with the Tab key: show where the focus is.</param>
    void OnFocus(bool inByKeyboard);
    void OnBlur();
    /// <returns>Whether the key did something here.</returns>
    bool OnKey(InputEvent inEvent);
    void OnText(string inText) { }
    void OnComposition(string inText) { }
    /// <summary>Where typed text appears, in window pixels; null for controls that take none.</summary>
    SkiaSharp.SKRectI? TextArea => null;
}
