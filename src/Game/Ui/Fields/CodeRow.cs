using Norvel.App;
using Norvel.Ui.Keyboard;

namespace Norvel.Ui.Fields;

/// <summary>
/// A code or password of four digits, with a box for each, typed on the screen or on a real keyboard. A digit replaces
/// the one in its box, and the focus moves to the next box. The delete key clears a box first, and then goes back.
/// </summary>
public sealed partial class CodeRow : SceneBehaviour
{
    readonly List<string> before = [];
    VirtualKeyboardDialog? keyboard;

    /// <summary>Raised with the digits that have been typed so far.</summary>
    public event Action<string>? OnChanged;
    /// <summary>Raised when the last empty box was filled, or when a complete code was typed over up to its last digit.</summary>
    public event Action<string>? OnCompleted;
    /// <summary>Raised when Enter was pressed and all digits are filled in.</summary>
    public event Action<string>? OnSubmitted;

    public List<CustomInputFieldPassword> fields = [];

    public string Value => string.Concat(fields.Select(static f => f.Text));
    public bool IsComplete => fields.TrueForAll(static f => f.Text.Length > 0);

    public bool IsHidden
    {
        get => fields[0].Field.Content == InputContent.Masked;
        set
        {
            foreach (var box in fields)
            {
                box.Field.Content = value ? InputContent.Masked : InputContent.Standard;
                box.Field.Text.Size = value ? 44 : 64;
            }
        }
    }

    public void Initialize(VirtualKeyboardDialog? inKeyboard)
    {
        keyboard = inKeyboard;
        foreach (var field in fields)
        {
            before.Add("");
            field.Initialize(inKeyboard);
            field.Field.TakeDigits();
            field.OnValueChanged += text => Typed(field, text);
            // An empty row is filled from its first box, whichever one was tapped.
            field.OnSelect += () => GoTo(Value.Length == 0 ? 0 : field.index);
            field.Field.OnNothingToErase += () => GoBack(field.index);
            field.Field.OnSubmitted += _ => { if (IsComplete) OnSubmitted?.Invoke(Value); };
        }
    }

    /// <summary>
    /// If no control has the focus, for example after a message was closed, typed digits still go into
    /// this row. So the box that receives them gets the focus back, and its frame is highlighted again.
    /// </summary>
    protected override void OnUpdate()
    {
        if (Host.Keyboard is { Focused: null, Typist: { CanFocus: true } typist } && typist.Object.IsWithin(Object) && Host.Keyboard.IsReachable(typist)) typist.Focus();
    }

    /// <summary>Moves the focus to the first empty box.</summary>
    public void Focus() => GoTo(Math.Max(0, fields.FindIndex(static f => f.Text.Length == 0)));

    public void Clear()
    {
        for (var i = 0; i < fields.Count; i++) Write(i, "");
        Show(EntryState.Plain);
        OnChanged?.Invoke("");
    }

    /// <summary>Marks the code as wrong. The next digits replace it from the first box on, and remove the mark.</summary>
    public void SetAsWrong()
    {
        Show(EntryState.Wrong);
        GoTo(0);
    }

    void Typed(CustomInputField inField, string inText)
    {
        var place = inField.index;
        var wasComplete = before.TrueForAll(static digit => digit.Length > 0);
        // An empty row is filled from its first box, whichever one has the focus.
        if (Value.Length == inText.Length && before[place].Length == 0)
        {
            Write(place, "");
            place = 0;
        }
        // The typed digit replaces the one in the box. A tap may have put the caret before that one.
        if (inText.Length > 1 && before[place].Length > 0) inText = inField.Field.Caret < inText.Length ? inText[..^1] : inText[1..];
        if (inText.Length <= 1) Write(place, inText);
        else
        {
            // Several digits were pasted. A whole code fills the row from its first box, wherever it was pasted.
            if (inText.Length >= fields.Count) place = 0;
            foreach (var digit in inText.Take(fields.Count - place)) Write(place++, digit.ToString());
            place--;
        }
        Show(EntryState.Plain);
        OnChanged?.Invoke(Value);
        if (inText.Length == 0) return;
        if (IsComplete && (!wasComplete || place + 1 == fields.Count)) OnCompleted?.Invoke(Value);
        if (place + 1 < fields.Count) GoTo(place + 1);
        else if (!IsComplete) Focus();
    }

    void GoBack(int inFrom)
    {
        if (inFrom == 0) return;
        Write(inFrom - 1, "");
        Show(EntryState.Plain);
        GoTo(inFrom - 1);
        OnChanged?.Invoke(Value);
    }

    void GoTo(int inPlace)
    {
        var field = fields[inPlace].Field;
        // The floating keyboard covers the rest of the form, so only a tap opens it.
        if (keyboard is { IsOpen: true }) fields[inPlace].OpenKeyboard();
        else field.Focus();
        // If the user presses something else and then types on, the digits still go here.
        Host.Keyboard.Typist = field;
        field.Caret = field.Value.Length;
    }

    void Write(int inPlace, string inDigit)
    {
        before[inPlace] = inDigit;
        fields[inPlace].Field.SetSilently(inDigit);
    }

    void Show(EntryState inState)
    {
        foreach (var field in fields) field.dress.State = inState;
    }

    public override void ReleaseReferences()
    {
        OnChanged = OnCompleted = OnSubmitted = null;
        fields = [];
        keyboard = null;
    }
}
