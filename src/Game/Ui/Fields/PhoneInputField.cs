using Norvel.App;

namespace Norvel.Ui.Fields;

/// <summary>A phone number. It is shown in groups and read as plain digits; how many there must be, its screen decides.</summary>
public sealed class PhoneInputField : SceneBehaviour
{
    /// <summary>No country has longer numbers.</summary>
    public const int MostDigits = 14;

    /// <summary>The digits.</summary>
    public event Action<string>? OnValueChanged;

    public InputDress dress = null!;

    public InputField Field => dress.Field;
    public string Text { get => Digits(Field.Value); set => Field.Value = value; }

    public void Initialize()
    {
        Field.TakeDigits();
        var digit = Field.Filter!;
        Field.Filter = (text, place, letter) => Digits(text).Length < MostDigits ? digit(text, place, letter) : '\0';
        Field.OnChanged += Typed;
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

    /// <summary>Digits in groups, such as "20 123 456".</summary>
    public static string Group(string inDigits) =>
        string.Concat(inDigits.Select(static (digit, i) => i >= 2 && (i - 2) % 3 == 0 ? " " + digit : digit.ToString()));

    public void ActivateInputField() => Field.Focus();

    public void ResetToDefault() => dress.State = EntryState.Plain;
    public void SetAsCorrect() => dress.State = EntryState.Valid;
    public void SetAsWrong() => dress.State = EntryState.Wrong;

    public override void ReleaseReferences() => OnValueChanged = null;
}
