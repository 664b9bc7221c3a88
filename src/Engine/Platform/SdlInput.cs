/*
 * Turns one SDL event into at most one engine event and keeps no state between calls. SdlWindow
 * passes in the events that it hasn't handled itself, with the window's current pixel density, and
 * posts each result that isn't null to the host. The event's type selects the case, and two
 * private overloads convert key codes and modifier bits for the key events.
 */
using SDL;

namespace Norvel.Engine;

/// <summary>Converts SDL's events to those of the engine.</summary>
static unsafe class SdlInput
{
    /// <summary>Returns null for events that the program doesn't use. The density converts window units to pixels.</summary>
    public static InputEvent? Translate(in SDL_Event inEvent, float inDensity)
    {
        // SDL_Event is a union, so each case may read only the member that belongs to its type.
        switch (inEvent.Type)
        {
            case SDL_EventType.SDL_EVENT_MOUSE_MOTION:
                return Pointer(InputKind.PointerMove, inEvent.motion.x, inEvent.motion.y);
            case SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN or SDL_EventType.SDL_EVENT_MOUSE_BUTTON_UP:
                // Side buttons are dropped for press and release alike, so the host gets no half
                // of a click. Below, the default arm can therefore only mean button 1.
                if (inEvent.button.button is < 1 or > 3) return null;
                var kind = inEvent.Type == SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN ? InputKind.PointerDown : InputKind.PointerUp;
                return Pointer(kind, inEvent.button.x, inEvent.button.y) with
                {
                    Button = inEvent.button.button switch { 2 => PointerButton.Middle, 3 => PointerButton.Secondary, _ => PointerButton.Primary }
                };
            case SDL_EventType.SDL_EVENT_MOUSE_WHEEL:
                // Only the pointer's position is scaled. The wheel's movement isn't a place in the
                // window.
                return Pointer(InputKind.Wheel, inEvent.wheel.mouse_x, inEvent.wheel.mouse_y) with { WheelX = inEvent.wheel.x, WheelY = inEvent.wheel.y };
            case SDL_EventType.SDL_EVENT_WINDOW_MOUSE_LEAVE:
                return new InputEvent(InputKind.PointerLeave);
            case SDL_EventType.SDL_EVENT_KEY_DOWN or SDL_EventType.SDL_EVENT_KEY_UP:
                // A key without a counterpart in the engine is still reported, as Key.Unknown.
                return new InputEvent(inEvent.key.down ? InputKind.KeyDown : InputKind.KeyUp)
                {
                    Key = Translate(inEvent.key.key),
                    Mods = Translate(inEvent.key.mod),
                    Repeat = inEvent.key.repeat
                };
            case SDL_EventType.SDL_EVENT_TEXT_INPUT:
                return new InputEvent(InputKind.Text) { Text = inEvent.text.GetText() };
            case SDL_EventType.SDL_EVENT_TEXT_EDITING:
                return new InputEvent(InputKind.Composition) { Text = inEvent.edit.GetText() };
            case SDL_EventType.SDL_EVENT_WINDOW_FOCUS_LOST:
                return new InputEvent(InputKind.FocusLost);
            case SDL_EventType.SDL_EVENT_WINDOW_FOCUS_GAINED:
                return new InputEvent(InputKind.FocusGained);
            case SDL_EventType.SDL_EVENT_QUIT:
                return new InputEvent(InputKind.CloseRequested);
            default:
                return null;
        }

        // With a density of 2, the point (100, 50) becomes (200, 100), in the same pixels as the
        // size that the host is given.
        InputEvent Pointer(InputKind inKind, float inX, float inY) => new(inKind) { X = inX * inDensity, Y = inY * inDensity };
    }

    /// <summary>
    /// SdlWindow uses the first press of F11 for full screen, so only its repeats and its release
    /// get here.
    /// </summary>
    static Key Translate(SDL_Keycode inKey) => inKey switch
    {
        SDL_Keycode.SDLK_RETURN or SDL_Keycode.SDLK_KP_ENTER => Key.Enter,
        SDL_Keycode.SDLK_ESCAPE => Key.Escape,
        SDL_Keycode.SDLK_TAB => Key.Tab,
        SDL_Keycode.SDLK_SPACE => Key.Space,
        SDL_Keycode.SDLK_BACKSPACE => Key.Backspace,
        SDL_Keycode.SDLK_DELETE => Key.Delete,
        SDL_Keycode.SDLK_LEFT => Key.Left,
        SDL_Keycode.SDLK_RIGHT => Key.Right,
        SDL_Keycode.SDLK_UP => Key.Up,
        SDL_Keycode.SDLK_DOWN => Key.Down,
        SDL_Keycode.SDLK_HOME => Key.Home,
        SDL_Keycode.SDLK_END => Key.End,
        SDL_Keycode.SDLK_PAGEUP => Key.PageUp,
        SDL_Keycode.SDLK_PAGEDOWN => Key.PageDown,
        SDL_Keycode.SDLK_A => Key.A,
        SDL_Keycode.SDLK_C => Key.C,
        SDL_Keycode.SDLK_V => Key.V,
        SDL_Keycode.SDLK_X => Key.X,
        SDL_Keycode.SDLK_Y => Key.Y,
        SDL_Keycode.SDLK_Z => Key.Z,
        SDL_Keycode.SDLK_F5 => Key.F5,
        SDL_Keycode.SDLK_F11 => Key.F11,
        _ => Key.Unknown
    };

    /// <summary>
    /// Each SDL mask covers the left and the right key, so one set bit is enough: left Shift with
    /// right Ctrl gives Shift | Control.
    /// </summary>
    static KeyMods Translate(SDL_Keymod inMods) =>
        ((inMods & SDL_Keymod.SDL_KMOD_SHIFT) != 0 ? KeyMods.Shift : 0) |
        ((inMods & SDL_Keymod.SDL_KMOD_CTRL) != 0 ? KeyMods.Control : 0) |
        ((inMods & SDL_Keymod.SDL_KMOD_ALT) != 0 ? KeyMods.Alt : 0) |
        ((inMods & SDL_Keymod.SDL_KMOD_GUI) != 0 ? KeyMods.Command : 0);
}
