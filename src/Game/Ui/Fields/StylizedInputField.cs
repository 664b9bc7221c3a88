using Norvel.App;
using Norvel.Presentation.Extensions;

namespace Norvel.Ui.Fields;

/// <summary>A text field of a form. The form decides when the text is checked; the field shows the result and stores it in <see cref="IsCorrect"/>.</summary>
public class StylizedInputField : SceneBehaviour
{
    string initString = "";

    public InputDress dress = null!;
    public int minLength = 3;
    public bool isNumber;
    /// <summary>Tells the user how to correct a wrong text. It is shown below the field.</summary>
    public string advice = "";

    public InputField InputField => dress.Field;
    public Text? PlaceHolder => InputField.Placeholder;
    public bool IsCorrect { get; set; }
    public bool IsEmpty => InputField.Value.Length == 0;

    /// <param name="inOnEndEdit">Called when the user has finished typing and unnecessary spaces were removed.</param>
    public virtual void Initialize(Action? inOnEndEdit, Action? inOnValueChanged = null)
    {
        if (isNumber) InputField.Content = InputContent.WholeNumber;
        InputField.OnFinished += _ =>
        {
            InputField.Value = GetString();
            inOnEndEdit?.Invoke();
        };
        if (inOnValueChanged != null) InputField.OnChanged += _ => inOnValueChanged();
    }

    /// <param name="isOptional">Whether an empty or unchanged field counts as correct.</param>
    public void CheckMinLength(bool isOptional, bool exactLength) =>
        Judge(isOptional, text => exactLength ? text.Length == minLength : text.Length >= minLength);

    public void IsEmail(bool isOptional) => Judge(isOptional, static text => text.IsValidEmailFormat());

    void Judge(bool inIsOptional, Func<string, bool> inTest)
    {
        var text = InputField.Value;
        if (text.Length == 0 || text == initString) ResetToDefault(inIsOptional);
        else if (inTest(text)) MarkAsCorrect();
        else MarkAsWrong();
    }

    /// <summary>Checks the text while it is being typed. A text that is too short is only marked as wrong when the user has finished.</summary>
    /// <param name="isOptional">Whether the original text counts as correct.</param>
    public void CheckTyped(bool isOptional, bool isFinished)
    {
        var text = GetString();
        if (text == initString) ResetToDefault(isOptional);
        else if (text.Length >= minLength) MarkAsCorrect();
        else if (isFinished) MarkAsWrong();
        else ResetToDefault(false);
    }

    public void MarkAsCorrect()
    {
        IsCorrect = true;
        dress.State = EntryState.Valid;
    }

    public void MarkAsWrong()
    {
        IsCorrect = false;
        if (advice.Length > 0) dress.SayWrong(advice);
        else dress.State = EntryState.Wrong;
    }

    public void ResetToDefault(bool isOptional)
    {
        IsCorrect = isOptional;
        dress.State = EntryState.Plain;
    }

    public void ResetField(string inValue, bool isOptional)
    {
        InputField.Value = inValue;
        ResetToDefault(isOptional);
    }

    public void SetPlaceHolderString(string initValue, bool inClearMainText, bool isOptional)
    {
        if (PlaceHolder is { } hint) hint.Value = initValue;
        if (!inClearMainText) return;
        InputField.Value = "";
        ResetToDefault(isOptional);
    }

    /// <summary>Sets a stored text. As long as it stays unchanged, it isn't checked.</summary>
    public void SetString(string initValue)
    {
        initString = initValue;
        InputField.Value = initValue;
    }

    /// <summary>Returns the text without unnecessary spaces.</summary>
    public string GetString() => InputField.Value.WithSingleBlanks();

    public override void ReleaseReferences() { }
}
