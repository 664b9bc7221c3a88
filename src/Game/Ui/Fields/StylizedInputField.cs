using Norvel.App;
using Norvel.Presentation.Extensions;

namespace Norvel.Ui.Fields;

/// <summary>A text of a form that judges itself when typing ends. The verdict stays in it until the form asks.</summary>
public class StylizedInputField : SceneBehaviour
{
    string initString = "";

    public InputDress dress = null!;
    public int minLength = 3;
    public bool isNumber;
    /// <summary>What to do about a wrong entry; shown below it.</summary>
    public string advice = "";

    public InputField InputField => dress.Field;
    public Text? PlaceHolder => InputField.Placeholder;
    public bool IsCorrect { get; set; }
    public bool IsEmpty => InputField.Value.Length == 0;

    /// <param name="inOnEndEdit">Typing has ended, and blanks that say nothing are gone.</param>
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

    /// <param name="isOptional">An empty or unchanged field counts as right.</param>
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

    /// <summary>Judges from the first letter on: one that is still being typed is not wrong yet.</summary>
    /// <param name="isOptional">The text that stood there first counts as right.</param>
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

    /// <summary>A stored text. As long as it stands there unchanged, it is not judged.</summary>
    public void SetString(string initValue)
    {
        initString = initValue;
        InputField.Value = initValue;
    }

    /// <summary>What was typed, without blanks that nobody sees.</summary>
    public string GetString() => InputField.Value.WithSingleBlanks();

    public override void ReleaseReferences() { }
}
