using Norvel.App;
using Norvel.Ui.Keyboard;

namespace Norvel.Ui.Fields;

/// <summary>
/// A short field of a form, such as one digit of a code. Its screen checks the text, and shows the result in the colour of the frame.
/// </summary>
public class CustomInputField : SceneBehaviour
{
    VirtualKeyboardDialog? keyboard;

    /// <summary>Raised with the new text.</summary>
    public event Action<string>? OnValueChanged, OnEndEdit;
    public event Action? OnSelect;
    public event Action<CustomInputField>? OnSelectInput;

    public InputDress dress = null!;
    public bool isPassword;
    /// <summary>The field's position in a row.</summary>
    public int index;

    public InputField Field => dress.Field;
    public string Text { get => Field.Value; set => Field.Value = value; }

    /// <param name="inKeyboard">The keyboard of the screen or dialog that contains the field; null if only a real keyboard is used.</param>
    public virtual void Initialize(VirtualKeyboardDialog? inKeyboard)
    {
        keyboard = inKeyboard;
        Field.OnChanged += text => OnValueChanged?.Invoke(text);
        Field.OnFinished += text => OnEndEdit?.Invoke(text);
        Field.OnStateChanged += Selected;
    }

    void Selected(ControlState inState)
    {
        if (!inState.HasFlag(ControlState.Focused) || !inState.HasFlag(ControlState.Pressed)) return;
        OpenKeyboard();
        OnSelect?.Invoke();
        OnSelectInput?.Invoke(this);
    }

    /// <summary>Moves the focus here, and opens the screen's keyboard.</summary>
    public void OpenKeyboard()
    {
        if (keyboard.IsAlive()) keyboard.OpenKeyboardAtMiddleScreen(Field, isPassword);
        else Field.Focus();
    }

    public void DisableInputFieldClick() => Field.Interactable = false;

    public void ResetToDefault() => dress.State = EntryState.Plain;
    public void SetAsCorrect() => dress.State = EntryState.Valid;
    public void SetAsWrong() => dress.State = EntryState.Wrong;

    public override void ReleaseReferences()
    {
        OnValueChanged = OnEndEdit = null;
        OnSelect = null;
        OnSelectInput = null;
        keyboard = null;
    }
}

/// <summary>A field whose text can be hidden.</summary>
public sealed class CustomInputFieldPassword : CustomInputField
{
    public Button? viewPasswordButton;

    public override void Initialize(VirtualKeyboardDialog? inKeyboard)
    {
        base.Initialize(inKeyboard);
        if (viewPasswordButton != null) viewPasswordButton.OnClick += ChangePasswordVisibility;
    }

    public void ChangePasswordVisibility() => Field.Content = Field.Content == InputContent.Masked ? InputContent.Standard : InputContent.Masked;
}
