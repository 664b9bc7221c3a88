using Norvel.App;
using Norvel.Ui.Keyboard;

namespace Norvel.Ui.Fields;

/// <summary>
/// A code or password of four digits, one to a box, typed on the screen or on a real keyboard. A digit moves on to the next
/// box and replaces what it finds; the delete key clears a box first and then goes back.
/// </summary>
public sealed partial class CodeRow : SceneBehaviour
{
    readonly List<string> before = [];
    VirtualKeyboardDialog? keyboard;

    /// <summary>What has been typed so far.</summary>
    public event Action<string>? OnChanged;
    /// <summary>The last empty box was filled, or the last of a row that was typed over.</summary>
    public event Action<string>? OnCompleted;
    /// <summary>Enter was pressed with all digits there.</summary>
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
            // Whichever was tapped: an empty row is filled from its start.
            field.OnSelect += () => GoTo(Value.Length == 0 ? 0 : field.index);
            field.Field.OnNothingToErase += () => GoBack(field.index);
            field.Field.OnSubmitted += _ => { if (IsComplete) OnSubmitted?.Invoke(Value); };
        }
    }

    /// <summary>What is typed comes here all the same while nothing has the keyboard, such as after a message: the frame says so.</summary>
    protected override void OnUpdate()
    {
        if (Host.Input is { Focused: null, Typist: { CanFocus: true } typist } && typist.Object.IsWithin(Object) && Host.Input.IsReachable(typist)) typist.Focus();
    }

    /// <summary>Brings the caret to the first empty box.</summary>
    public void Focus() => GoTo(Math.Max(0, fields.FindIndex(static f => f.Text.Length == 0)));

    public void Clear()
    {
        for (var i = 0; i < fields.Count; i++) Write(i, "");
        Show(EntryState.Plain);
        OnChanged?.Invoke("");
    }

    /// <summary>The code was refused. The next digits take its place, from the first on, and the mark away.</summary>
    public void SetAsWrong()
    {
        Show(EntryState.Wrong);
        GoTo(0);
    }

    void Typed(CustomInputField inField, string inText)
    {
        var place = inField.index;
        var wasComplete = before.TrueForAll(static digit => digit.Length > 0);
        // An empty row is filled from its start, whichever box has the keyboard.
        if (Value.Length == inText.Length && before[place].Length == 0)
        {
            Write(place, "");
            place = 0;
        }
        // What is typed takes the place of the digit that was there. A tap may have put the caret before it.
        if (inText.Length > 1 && before[place].Length > 0) inText = inField.Field.Caret < inText.Length ? inText[..^1] : inText[1..];
        if (inText.Length <= 1) Write(place, inText);
        else
        {
            // A whole code was pasted. It stands in the row from its start, wherever that was.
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
        // Only a tap brings a keyboard that floats: it lies over the rest of the form.
        if (keyboard is { IsOpen: true }) fields[inPlace].OpenKeyboard();
        else field.Focus();
        // Whoever has pressed something else meanwhile and types on means the digits all the same.
        Host.Input.Typist = field;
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
