using Norvel.App;

namespace Norvel.Ui.Keyboard;

/// <summary>The one floating keyboard that the exercises of a scene share. It lies below the field that it serves, and goes with it when that field is destroyed.</summary>
public sealed class VirtualKeyboardSystem : AppSystem
{
    VirtualKeyboardDialog? dialog;

    /// <summary>
    /// Made at once, not through the queue of run-time objects: that one locks input meanwhile and frees it afterwards,
    /// also for an exercise that is still being built.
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

    public void OpenKeyboard(InputField inInputField) => CreateKeyboard(() => dialog!.OpenKeyboard(inInputField));
    public void OpenKeyboardAtMiddleScreen(InputField inInputField, bool inIsPassword) =>
        CreateKeyboard(() => dialog!.OpenKeyboardAtMiddleScreen(inInputField, inIsPassword));

    public void CloseKeyboardDialog() => dialog.OrNull()?.CloseDialogImmediately();

    /// <summary>Takes the keyboard back before the field that it was opened at goes to a pool.</summary>
    public void ResetTransform()
    {
        CloseKeyboardDialog();
        dialog.OrNull()?.Object.SetParent(Object);
    }

    /// <summary>The keys that a tutorial may press; the keyboard must be there.</summary>
    public IReadOnlyList<Key> GetTutorialKeys() => dialog!.TutorialKeys;

    public override void ReleaseReferences() => dialog = null;
}
