using Norvel.App;

namespace Norvel.Ui.Keyboard;

/// <summary>
/// The floating keyboard that all exercises of a scene share. It is a child of the field that it serves, and is destroyed with that field.
/// Letters to tap belong to no field, because in a crossword the next field gets the focus after each letter.
/// </summary>
public sealed class VirtualKeyboardSystem : AppSystem
{
    VirtualKeyboardDialog? dialog;
    LetterKeys? letters;

    /// <summary>The script of the last letter that was typed in this scene; null before the first one.</summary>
    public Script? Typed { get; set; }

    /// <summary>
    /// Creates the keyboard directly, not through the queue for objects from the catalogue. That
    /// queue locks input and unlocks it afterwards, even while an exercise is still being built.
    /// </summary>
    public void CreateKeyboard(Action? callBack = null)
    {
        if (!dialog.IsAlive())
        {
            dialog = Host.Assets.Create(AddressableObjectsList.VirtualKeyboard.ToString(), Object) as VirtualKeyboardDialog;
            if (dialog == null)
            {
                Host.Log.Error("Loaded VirtualKeyboard dialog Can't Be Null");
                return;
            }
            dialog.Initialize();
        }
        callBack?.Invoke();
    }

    public void OpenKeyboard(InputField inInputField, IReadOnlyCollection<Component>? inHints = null) => CreateKeyboard(() => dialog!.OpenKeyboard(inInputField, inHints));
    public void OpenKeyboardAtMiddleScreen(InputField inInputField, bool inIsPassword) =>
        CreateKeyboard(() => dialog!.OpenKeyboardAtMiddleScreen(inInputField, inIsPassword));

    public void CloseKeyboardDialog() => dialog.OrNull()?.CloseDialogImmediately();

    /// <summary>Shows letters to tap for the field that has the focus, until it loses the focus. Without a script, closes them.</summary>
    public void ShowLetters(InputField inField, Script? inScript)
    {
        if (letters.IsAlive() && letters.Script == inScript)
        {
            letters.Field = inField;
            return;
        }
        letters.OrNull()?.Object.Destroy();
        if (inScript is { } script) letters = Host.Build(Host.Display.ScreenOf(inField.Object).Holder?.Object ?? Object, parent => LetterKeys.Build(parent, script, inField));
    }

    /// <summary>Takes the keyboard away from its field, before the field is returned to a pool.</summary>
    public void ResetTransform()
    {
        CloseKeyboardDialog();
        dialog.OrNull()?.Object.SetParent(Object);
    }

    /// <summary>Returns the keys that a tutorial may press. The keyboard must exist.</summary>
    public IReadOnlyList<Key> GetTutorialKeys() => dialog!.TutorialKeys;

    public override void ReleaseReferences()
    {
        dialog = null;
        letters = null;
    }
}
