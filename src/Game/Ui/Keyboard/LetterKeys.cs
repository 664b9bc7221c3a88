using SkiaSharp;

namespace Norvel.Ui.Keyboard;

public enum Script { Arabic, Latin }

/// <summary>
/// Letters to tap, for pupils whose keyboard writes another script than their answer needs, or lacks French accents. They lie at the upper edge of the
/// screen, over the question's lanterns.
/// </summary>
public sealed class LetterKeys : Control
{
    const float Side = 76, Gap = 10, Edge = 15, Top = 6, Corner = 24;
    const int InRow = 21;

    static readonly ButtonLook tool = new(new SKColor(0xFFE6DAC0), new SKColor(0xFFCDBE9E), Look.Ink);
    static readonly ButtonSize keySize = new(Side, 20, 6, 38);

    /// <summary>The letters of the alphabet, then the other letters that answers contain. Vowel marks are missing, because pupils needn't type them.</summary>
    static string LettersOf(Script inScript) =>
        inScript == Script.Arabic ? "ابتثجحخدذرزسشصضطظعغفقكلمنهويءأإآؤئةى" : "abcdefghijklmnopqrstuvwxyzéèêëàâçîïôùû'";

    int count;

    public Script Script { get; private init; }
    /// <summary>The field that gets the letters. When it loses the focus, they disappear.</summary>
    public InputField Field { get; set; } = null!;

    public static LetterKeys Build(Builder inParent, Script inScript, InputField inField)
    {
        var ground = inParent.Box("Letters", Look.Sand, Corner).Size(2 * Edge + InRow * (Side + Gap) - Gap, Corner + Top + 2 * (Side + Gap) - Gap + Edge);
        ground.Shadow = Look.Lifted;
        ground.Object.Add<Canvas>().Order = VirtualKeyboardDialog.Order;
        // A press between the keys leaves the focus in the field, too.
        var keys = ground.Object.Add(new LetterKeys { Script = inScript, Field = inField, TakesFocus = false });
        foreach (var letter in LettersOf(inScript).Select(static letter => letter.ToString()))
            keys.Add(ground.Inside().Push("Key " + letter, letter, Look.White, keySize).With(static key => key.Dress().Label!.Fill()), () => keys.Field.Type(letter));
        keys.AddTool("Blank", "space", () => keys.Field.Type(" "));
        keys.AddTool("Delete", "erase", () => keys.Field.OnKey(new InputEvent(InputKind.KeyDown) { Key = Engine.Key.Backspace }));
        keys.AddTool("Close", "down", () => keys.Host.Keyboard.Focus(null)).IsWayOut = true;
        return keys;
    }

    Button AddTool(string inName, string inGlyph, Action inPress) => Add(this.Inside().Tool("Key " + inName, inGlyph, tool, Side), inPress);

    Button Add(Button inKey, Action inPress)
    {
        inKey.At(new Reading(Script == Script.Arabic), Anchor.UpperLeft, Edge + count % InRow * (Side + Gap), -Corner - Top - count / InRow * (Side + Gap)).Size(Side, Side);
        inKey.TakesFocus = false;
        inKey.OnClick += inPress;
        count++;
        return inKey;
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        Host.Display.OnResized += Place;
        Host.Keyboard.OnFocus += CloseWhenLeft;
        Place();
    }

    protected override void OnDisabled()
    {
        Host.Display.OnResized -= Place;
        Host.Keyboard.OnFocus -= CloseWhenLeft;
        base.OnDisabled();
    }

    // The upper corners lie outside the screen.
    void Place()
    {
        var screen = Host.Display.ScreenOf(Object);
        Rect.Position = screen.ToWorld(new(screen.Size.X / 2, screen.Size.Y + Corner - Rect.Height / 2));
    }

    void CloseWhenLeft()
    {
        if (!Field.HasFocus) Object.Destroy();
    }
}
