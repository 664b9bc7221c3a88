using SkiaSharp;

namespace Norvel.Ui.Keyboard;

partial class VirtualKeyboardDialog
{
    /// <summary>The drawing order: above the exercise and everything around it, but below what appears after an answer.</summary>
    public const int Order = 7;
    const float Side = 88, Gap = 16, Margin = 32, Width = 1360, OneRow = 2 * Margin + Side + 10, Behind = Margin + 10 * (Side + Gap);

    Key? delete;

    static readonly ButtonLook tool = new(new SKColor(0xFFE6DAC0), new SKColor(0xFFCDBE9E), Look.Ink);
    static readonly ButtonSize keySize = new(Side, 24, 7, 40);

    /// <summary>Takes presses between the keys, so that the field keeps the focus.</summary>
    sealed class KeyGround : Control;

    /// <summary>Creates the floating keyboard: digits, signs, and keys to close it and to delete.</summary>
    public static VirtualKeyboardDialog Build(Builder inParent)
    {
        var dialog = Begin(inParent, "VirtualKeyboard");
        dialog.canvas.Order = Order;
        var ground = dialog.Inside().Box("Keyboard", Look.Sand, 40).Size(Width, OneRow + Side + Gap);
        ground.Shadow = Look.Lifted;
        ground.Object.Add<KeyGround>().TakesFocus = false;
        dialog.keyboard = ground.Rect;
        // A square turned by 45 degrees, of which only the upper half is visible beyond the edge.
        var pointer = dialog.Inside().Group("Indicator").Size(2, 2);
        pointer.Inside().Box("Tip", Look.Sand, 8).Size(44, 44).Turned(45).Untouchable();
        pointer.Object.SiblingIndex = 0;
        dialog.indicator = pointer.Rect;

        var left = Margin;
        foreach (var digit in "1234567890")
        {
            dialog.tutorialKeys.Add(dialog.AddKey(digit.ToString(), left, Margin, Side));
            left += Side + Gap;
        }
        var blank = dialog.AddKey(" ", left, Margin, Side);
        blank.button.Dress().Content.Inside().Image("Glyph", inParent.Host.Pictures.Glyph("space", Look.Ink)).Size(48, 48).Untouchable();
        dialog.disabledKeys.Add(blank);
        left += Side + Gap;
        dialog.AddTool(KeyType.Close, "Close", "down", left, Margin, Width - Margin - left).button.IsWayOut = true;
        left = Margin;
        foreach (var sign in "+−×:/=<>.,")
        {
            dialog.disabledKeys.Add(dialog.AddKey(sign.ToString(), left, Margin + Side + Gap, Side));
            left += Side + Gap;
        }
        dialog.delete = dialog.AddTool(KeyType.Delete, "Delete", "erase", Behind, 0, Side);
        dialog.deleteLabels = UiTexts.InAllLanguages("PlayDelete");
        dialog.deleteButtonText = dialog.delete.button.Dress().Content.Inside().Text("Label", dialog.deleteLabels[0].label, 30, 700, Look.Ink, TextAnchor.MiddleLeft).Fill(88, 0, 12, 0);
        dialog.deleteButtonText.Overflow = TextOverflow.Shrink;
        dialog.Arrange(false);
        return dialog;
    }

    /// <summary>Arranges the keyboard. For digits only, one row is enough, and the delete key takes the place of the space key.</summary>
    void Arrange(bool inIsOneRow)
    {
        if (delete == null) return;
        keyboard.Height = inIsOneRow ? OneRow : OneRow + Side + Gap;
        delete.At(Anchor.UpperLeft, Behind, inIsOneRow ? -Margin : -Margin - Side - Gap).Width(inIsOneRow ? Side : Width - Margin - Behind);
        deleteButtonText!.Object.Active = !inIsOneRow;
        delete.button.Dress().Picture!.At(inIsOneRow ? Anchor.Center : Anchor.Left, inIsOneRow ? 0 : 28);
    }

    /// <summary>Creates a keypad with ten digits and a delete key, as a fixed part of a screen, such as the sign-in. It is never mirrored.</summary>
    public static VirtualKeyboardDialog BuildKeypad(Builder inParent, float inWidth = 632, float inKeyHeight = 92)
    {
        var dialog = Begin(inParent, "Keypad");
        dialog.isPlaced = true;
        dialog.Size(inWidth, 4 * inKeyHeight + 3 * Gap);
        var ground = dialog.Inside().Box("Keyboard", SKColors.Transparent).Fill();
        ground.Object.Add<KeyGround>().TakesFocus = false;
        dialog.keyboard = ground.Rect;
        dialog.indicator = dialog.Inside().Group("Indicator").Hidden().Rect;
        var width = (inWidth - 2 * Gap) / 3;
        for (var i = 0; i < 10; i++)
        {
            // The zero is in the middle of the last row.
            var place = i < 9 ? i : 10;
            dialog.AddKey(((i + 1) % 10).ToString(), place % 3 * (width + Gap), place / 3 * (inKeyHeight + Gap), width, inKeyHeight);
        }
        var erase = dialog.AddTool(KeyType.Delete, "Delete", "erase", 2 * (width + Gap), 3 * (inKeyHeight + Gap), width, inKeyHeight);
        erase.button.Dress().Colours = new ButtonLook(Look.Sand, Look.PaperLip, Look.Ink);
        return dialog;
    }

    /// <summary>Adds a button of the screen to the free corner of a keypad, in the size of its keys.</summary>
    public Button TakeCorner(string inName, string inGlyph)
    {
        var key = keyboard.Object.Find("Key 1")!.Rect;
        var button = keyboard.Object.Inside().Tool(inName, inGlyph, Look.Adult).At(Anchor.LowerLeft).Size(key.Width, key.Height);
        button.Dress().Picture!.Size(48, 48);
        button.TakesFocus = false;
        return button;
    }

    static VirtualKeyboardDialog Begin(Builder inParent, string inName)
    {
        var dialog = inParent.Add<VirtualKeyboardDialog>(inName);
        dialog.canvas = dialog.Object.Add<Canvas>();
        return dialog;
    }

    Key AddKey(string inCaption, float inLeft, float inTop, float inWidth, float inHeight = Side)
    {
        var key = Finish(keyboard.Object.Inside().Push("Key " + inCaption, inCaption, Look.White, keySize), KeyType.Add, inLeft, inTop, inWidth, inHeight);
        key.text = key.button.Dress().Label!;
        // A sign such as "<" must not be mirrored for Arabic.
        key.text.RightToLeft = false;
        key.text.Fill();
        return key;
    }

    Key AddTool(KeyType inType, string inName, string inGlyph, float inLeft, float inTop, float inWidth, float inHeight = Side)
    {
        var button = keyboard.Object.Inside().Tool("Key " + inName, inGlyph, tool);
        button.Dress().Picture!.Size(48, 48);
        return Finish(button, inType, inLeft, inTop, inWidth, inHeight);
    }

    static Key Finish(Button inButton, KeyType inType, float inLeft, float inTop, float inWidth, float inHeight)
    {
        inButton.At(Anchor.UpperLeft, inLeft, -inTop).Size(inWidth, inHeight);
        inButton.TakesFocus = false;
        return inButton.Object.Add(new Key { keyType = inType, button = inButton });
    }
}
