using Norvel.App;

namespace Norvel.Ui.Fields;

/// <summary>A phone number. It is shown in groups and read as plain digits; how many there must be, its screen decides.</summary>
public sealed class PhoneInputField : SceneBehaviour
{
    /// <summary>No country has longer numbers.</summary>
    public const int MostDigits = 14;
    public const int LongestPrefix = 4;

    /// <summary>The digits.</summary>
    public event Action<string>? OnValueChanged;
    /// <summary>Takes the digits of a number with its country's prefix and gives back those behind the prefix; null while it can't tell yet.</summary>
    public Func<string, string?>? TakePrefix { get; set; }

    public InputDress dress = null!;

    public InputField Field => dress.Field;
    /// <summary>Nothing as long as the prefix before it may still grow.</summary>
    public string Text { get => IsAbroad(Field.Value) ? "" : Digits(Field.Value); set => Field.Value = value; }

    public void Initialize()
    {
        Field.TakeDigits();
        var digit = Field.Filter!;
        Field.Filter = (text, place, letter) =>
            letter == '+' && place == 0 && TakePrefix != null && !IsAbroad(text) ? letter :
            Digits(text).Length < MostDigits + (IsAbroad(text) ? LongestPrefix + 2 : 0) ? digit(text, place, letter) : '\0';
        Field.Takes = PassBlank;
        Field.OnChanged += Typed;
    }

    // The blanks between the groups aren't there to be erased.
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
        if (IsAbroad(inText))
        {
            if (TakePrefix!(Digits(inText).TrimStart('0')) is { } rest) Field.SetSilently(Group(rest));
            OnValueChanged?.Invoke(Text);
            return;
        }
        var digitsBefore = Digits(inText[..Field.Caret]).Length;
        var grouped = Group(Digits(inText));
        Field.SetSilently(grouped);
        var caret = 0;
        for (var left = digitsBefore; left > 0; caret++)
            if (grouped[caret] != ' ') left--;
        Field.Caret = caret;
        OnValueChanged?.Invoke(Text);
    }

    /// <summary>Begins with a country's prefix: no number in a country begins with two zeros.</summary>
    bool IsAbroad(string inText) => TakePrefix != null && (inText.StartsWith('+') || inText.StartsWith("00", StringComparison.Ordinal));
    static string Digits(string inText) => string.Concat(inText.Where(char.IsAsciiDigit));

    /// <summary>Digits in groups: "20 123 456", longer numbers and those with a 0 before them in pairs, "06 12 34 56 78".</summary>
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
