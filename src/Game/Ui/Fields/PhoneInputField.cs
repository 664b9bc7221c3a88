using Norvel.App;

namespace Norvel.Ui.Fields;

/// <summary>
/// A field for a phone number. It shows the digits in groups, and returns them without spaces. Its screen decides how many digits are needed.
/// </summary>
public sealed class PhoneInputField : SceneBehaviour
{
    /// <summary>No country has longer phone numbers.</summary>
    public const int MostDigits = 14;

    /// <summary>Raised with the digits, without spaces.</summary>
    public event Action<string>? OnValueChanged;

    public InputDress dress = null!;

    public InputField Field => dress.Field;
    public string Text { get => Digits(Field.Value); set => Field.Value = value; }

    public void Initialize()
    {
        Field.TakeDigits();
        var digit = Field.Filter!;
        Field.Filter = (text, place, letter) => Digits(text).Length < MostDigits ? digit(text, place, letter) : '\0';
        Field.Takes = PassBlank;
        Field.OnChanged += Typed;
    }

    // The spaces between the groups can't be deleted, so the caret skips them.
    bool PassBlank(Key inKey)
    {
        var (text, caret) = (Field.Value, Field.Caret);
        if (Field.Selected.Length > 0) return false;
        if (inKey == Key.Delete && caret < text.Length && text[caret] == ' ') Field.Caret++;
        if (inKey == Key.Backspace && caret > 0 && text[caret - 1] == ' ') Field.Caret--;
        return false;
    }

    void Typed(string inText)
    {
        var digitsBefore = Digits(inText[..Field.Caret]).Length;
        var grouped = Group(Digits(inText));
        Field.SetSilently(grouped);
        var caret = 0;
        for (var left = digitsBefore; left > 0; caret++)
            if (grouped[caret] != ' ') left--;
        Field.Caret = caret;
        OnValueChanged?.Invoke(Text);
    }

    static string Digits(string inText) => string.Concat(inText.Where(char.IsAsciiDigit));

    /// <summary>Returns the digits in groups: "20 123 456", longer numbers as "6 12 34 56 78", and those that begin with 0 as "06 12 34 56 78".</summary>
    public static string Group(string inDigits)
    {
        var (first, others) = inDigits.StartsWith('0') ? (2, 2) : inDigits.Length > 8 ? (1, 2) : (2, 3);
        return string.Concat(inDigits.Select((digit, i) => i >= first && (i - first) % others == 0 ? " " + digit : digit.ToString()));
    }

    public void ActivateInputField() => Field.Focus();

    public void ResetToDefault() => dress.State = EntryState.Plain;
    public void SetAsCorrect() => dress.State = EntryState.Valid;
    public void SetAsWrong() => dress.State = EntryState.Wrong;

    public override void ReleaseReferences() => OnValueChanged = null;
}
