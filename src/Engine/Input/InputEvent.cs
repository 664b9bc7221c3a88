namespace Norvel.Engine;

public enum InputKind { PointerMove, PointerDown, PointerUp, PointerLeave, Wheel, KeyDown, KeyUp, Text, Composition, FocusLost, FocusGained, CloseRequested }

public enum PointerButton { Primary, Secondary, Middle }

[Flags]
public enum KeyMods { None = 0, Shift = 1, Control = 2, Alt = 4, Command = 8 }

/// <summary>The keys that the program distinguishes. Typed characters arrive as <see cref="InputKind.Text"/>.</summary>
public enum Key
{
    Unknown, Enter, Escape, Tab, Space, Backspace, Delete, Left, Right, Up, Down, Home, End, PageUp, PageDown,
    A, C, V, X, Y, Z, F5, F11
}

/// <summary>
/// One event from the window. Positions are window pixels, counted from the upper left corner. <see cref="Text"/> is set for typed and composed text.
/// </summary>
public readonly record struct InputEvent(InputKind Kind)
{
    public float X { get; init; }
    public float Y { get; init; }
    public float WheelX { get; init; }
    public float WheelY { get; init; }
    public PointerButton Button { get; init; }
    public Key Key { get; init; }
    public KeyMods Mods { get; init; }
    public bool Repeat { get; init; }
    public string? Text { get; init; }
}
