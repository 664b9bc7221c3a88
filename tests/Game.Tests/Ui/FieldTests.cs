using Norvel.App;
using Norvel.Engine;
using Norvel.Presentation;
using Norvel.Ui;
using Norvel.Ui.Fields;
using Norvel.Ui.Keyboard;

namespace Norvel.Tests;

public class FieldTests
{
    sealed class Form
    {
        public CodeRow Code = null!;
        public PhoneInputField Phone = null!;
        public VirtualKeyboardDialog Keypad = null!;
    }

    static UiApp Open(out Form outForm, string inLanguage = "en")
    {
        var form = outForm = new Form();
        var app = new UiApp(inLanguage, "Authentication", (plan, scene) =>
        {
            plan.System<MLSystem>();
            var page = scene.Box("Page", Look.Cream).Fill().Inside();
            form.Phone = page.Phone("Phone").At(Anchor.UpperLeft, 1128, -306).Size(632, 88);
            form.Code = page.Code("Code").At(Anchor.UpperLeft, 160, -238);
            form.Keypad = VirtualKeyboardDialog.BuildKeypad(page).At(Anchor.UpperLeft, 160, -486);
        });
        form.Keypad.Initialize();
        form.Code.Initialize(form.Keypad);
        form.Phone.Initialize();
        return app;
    }

    [Fact]
    public void ACodeIsTypedOnTheScreenAndOnARealKeyboardAlike()
    {
        using var app = Open(out var form);
        var completed = new List<string>();
        form.Code.OnCompleted += completed.Add;
        // The first digit goes into the first box, whichever box of the empty row was tapped.
        app.Tap("Digit 2");
        app.Tap("Key 4");
        app.Type("7");
        app.Tap("Key 2");
        app.Picture("code");
        Assert.Equal("472", form.Code.Value);
        // In an empty box, Delete removes the digit before it.
        app.Tap("Key Delete");
        Assert.Equal("47", form.Code.Value);
        app.Key(Engine.Key.Backspace);
        Assert.Equal("4", form.Code.Value);
        app.Type("x٣");
        app.Tap("Key 2");
        app.Tap("Key 9");
        Assert.Equal("4329", form.Code.Value);
        // A digit that is typed into a filled box replaces the one there.
        app.Tap("Digit 0");
        app.Tap("Key 5");
        Assert.Equal("5329", form.Code.Value);
        // A tap on the left half of a box puts the caret before the digit.
        app.Tap("Digit 1");
        form.Code.fields[1].Field.Caret = 0;
        app.Type("7");
        Assert.Equal("5729", form.Code.Value);
        // The event is raised when the last digit is typed. If replacing an earlier digit repeated it, the keys would close under the finger.
        Assert.Equal(["4329"], completed);
        app.Picture("code-full");
        form.Code.Clear();
        form.Code.Focus();
        app.Host.WriteClipboard("81 26");
        app.Key(Engine.Key.V, KeyMods.Control);
        Assert.Equal("8126", form.Code.Value);
        form.Code.SetAsWrong();
        app.Picture("code-wrong");
        app.Host.WriteClipboard("4729");
        app.Key(Engine.Key.V, KeyMods.Control);
        Assert.Equal("4729", form.Code.Value);
        // A complete code replaces the whole row, whichever box it is pasted into.
        app.Tap("Digit 2");
        app.Host.WriteClipboard("9876");
        app.Key(Engine.Key.V, KeyMods.Control);
        Assert.Equal("9876", form.Code.Value);
        Assert.Empty(app.Problems);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void EachDigitCanBeReplaced(bool inOnScreen)
    {
        using var app = Open(out var form);
        var completed = 0;
        form.Code.OnCompleted += _ => completed++;
        void Press(string inDigits)
        {
            foreach (var digit in inDigits)
                if (inOnScreen) app.Tap("Key " + digit);
                else app.Type(digit.ToString());
        }
        // Replaces each digit in rows of one, two, three and four digits.
        for (var length = 1; length <= 4; length++)
        {
            for (var place = 0; place < length; place++)
            {
                form.Code.Clear();
                app.Tap("Digit 0");
                Press("5555"[..length]);
                completed = 0;
                app.Tap("Digit " + place);
                Press("7");
                Assert.Equal("5555"[..place] + "7" + "5555"[(place + 1)..length], form.Code.Value);
                // Replacing the last digit completes the code. After any other digit, the rest may still be wrong.
                Assert.Equal(place == 3 ? 1 : 0, completed);
            }
        }
    }

    [Fact]
    public void APhoneNumberIsShownInGroupsAndReadAsDigits()
    {
        using var app = Open(out var form);
        app.Tap("Phone");
        form.Keypad.OpenKeyboard(form.Phone.Field);
        app.Type("+20-12");
        foreach (var key in "3456") app.Tap("Key " + key);
        Assert.Equal("20 123 456", form.Phone.Field.Value);
        // When a digit is typed in the middle, the caret stays behind it.
        form.Phone.Field.Caret = 2;
        app.Type("9");
        Assert.Equal("209123456", form.Phone.Text);
        app.Key(Engine.Key.Backspace);
        Assert.Equal("20123456", form.Phone.Text);
        app.Picture("phone");
        // The spaces are only displayed: next to a space, Delete and Backspace remove the neighbouring digit.
        form.Phone.Field.Caret = 2;
        app.Key(Engine.Key.Delete);
        Assert.Equal("20 234 56", form.Phone.Field.Value);
        form.Phone.Field.Caret = 3;
        app.Key(Engine.Key.Backspace);
        Assert.Equal("22 345 6", form.Phone.Field.Value);
    }

    static UiApp Exercise(float inX, float inY, out VirtualKeyboardSystem outSystem, out InputField outField)
    {
        InputField field = null!;
        var app = new UiApp("en", "InGame", (plan, scene) =>
        {
            scene.Host.Assets.AddPrefab(AddressableObjectsList.VirtualKeyboard.ToString(), VirtualKeyboardDialog.Build);
            plan.System<MLSystem>();
            plan.System<VirtualKeyboardSystem>();
            var page = scene.Box("Page", Look.Paper).Fill().Inside();
            field = page.Entry("Answer", "", 60).At(Anchor.Center, inX, inY).Size(360, 142).Field;
        });
        outField = field;
        outSystem = Application.GetSystem<VirtualKeyboardSystem>()!;
        return app;
    }

    [Theory]
    [InlineData(0, 200, false, "1-2<")]
    [InlineData(500, -200, true, "1-2>")]
    public void TheFloatingKeyboardTypesSignsAndNeverCoversItsField(float inX, float inY, bool inFromRight, string inTyped)
    {
        using var app = Exercise(inX, inY, out var system, out var field);
        field.Text.RightToLeft = inFromRight;
        // Opening the keyboard must not unlock an exercise that is still being built.
        Application.Interactive = false;
        system.OpenKeyboard(field);
        app.Pass(1);
        Assert.False(Application.Interactive);
        Application.Interactive = true;
        foreach (var key in "1−2<×") app.Tap("Key " + key);
        app.Picture("keyboard" + inX);
        Assert.Equal(inTyped + "*", field.Value);
        var keyboard = app.Find("Keyboard").Rect;
        Assert.True(MathF.Abs(keyboard.Position.Y - field.Rect.Position.Y) >= (keyboard.Height + field.Rect.Height) / 2);
        Assert.InRange(keyboard.Position.X - keyboard.Width / 2, 0, 1920 - keyboard.Width);
        Application.GetSystem<MLSystem>()!.ChangeLanguage(14);
        Assert.Equal("Supprimer", app.Find("Key Delete").Find("Label")!.Get<Text>()!.Value);
        app.Tap("Key Delete");
        app.Tap("Key Close");
        app.Type("7");
        Assert.Equal(inTyped + "7", field.Value);
        Assert.Empty(app.Problems);
    }

    [Fact]
    public void AKeyboardIsCreatedAgainAfterItsFieldWasDestroyed()
    {
        using var app = Exercise(0, 200, out var system, out var field);
        var other = app.Host.Build(field.Object.Parent, static b => b.Entry("Other", "").Size(300, 88)).Field;
        system.OpenKeyboard(field);
        field.Object.Destroy();
        system.OpenKeyboard(other);
        app.Pass(1);
        app.Tap("Key 5");
        Assert.Equal("5", other.Value);
    }

    [Fact]
    public void TheKeyboardForPasswordsHasOnlyDigitsAndKeepsItsPosition()
    {
        using var app = Exercise(0, 300, out var system, out var field);
        system.OpenKeyboardAtMiddleScreen(field, true);
        app.Pass(1);
        app.Picture("keyboard-password");
        Assert.Throws<InvalidOperationException>(() => app.Find("Key ="));
        var keyboard = app.Find("Keyboard");
        var start = keyboard.Rect.Position;
        app.Drag(keyboard, new(-200, 5000));
        Assert.True(keyboard.Rect.Position.Y < 1080);
        var moved = keyboard.Rect.Position;
        Assert.NotEqual(start, moved);
        system.CloseKeyboardDialog();
        system.OpenKeyboardAtMiddleScreen(field, true);
        Assert.Equal(moved, keyboard.Rect.Position);
        system.OpenKeyboard(field);
        Assert.NotNull(app.Find("Key ="));
    }
}
