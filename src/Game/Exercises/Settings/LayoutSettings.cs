using Norvel.Server;

namespace Norvel.Exercises.Settings;

/// <summary>
/// The values with which an author arranges a question or one of its pieces. They are stored as text in its record. An exercise kind declares the
/// values once; this class and <see cref="SelectableTemplatesSettings"/> read, show, apply and save them.
/// </summary>
public abstract class LayoutSettings
{
    AppModel? owner;
    Action<string>? keep;

    internal List<LayoutRow> Rows { get; } = [];
    /// <summary>The heading of the panel: for a piece its text, for a question empty.</summary>
    public string Title { get; private set; } = "";
    /// <summary>Whether these settings belong to a single piece.</summary>
    internal bool IsOfPiece { get; private set; }
    /// <summary>The settings of the piece that the author has chosen. They are shown together with those of the question.</summary>
    public LayoutSettings? Piece { get; private set; }
    public event Action? OnPieceChanged;

    public void Choose(LayoutSettings? inPiece)
    {
        if (Piece == inPiece) return;
        Piece = inPiece;
        OnPieceChanged?.Invoke();
    }

    internal abstract string Text { get; }
    /// <summary>Stored settings with fewer characters are ignored.</summary>
    protected abstract int Shortest { get; }
    protected abstract void Use(string? inStored);

    public void Read(QuestionModel inQuestion) => Read(inQuestion, "", inQuestion.additionalData, text => inQuestion.additionalData = text);
    public void Read(QuizFieldModel inField) => Read(inField, inField.textA, inField.additionalData, text => inField.additionalData = text);

    void Read(AppModel inOwner, string inTitle, string? inStored, Action<string> inKeep)
    {
        (owner, Title, keep) = (inOwner, inTitle, inKeep);
        IsOfPiece = inOwner is QuizFieldModel;
        Choose(null);
        if (inStored == null || inStored.Length < Shortest)
        {
            Use(null);
            return;
        }
        try
        {
            Use(inStored);
        }
        catch (Exception error) when (error is System.Text.Json.JsonException or FormatException or OverflowException)
        {
            GameHost.Current.Log.Error($"The layout settings of {inOwner.GetType().Name} {inOwner.GetId()} can't be read: {error.Message}");
            Use(null);
        }
    }

    /// <summary>Stores the current values in the record to which they belong.</summary>
    public void Save(Action inSaved, Action inFailed)
    {
        if (owner == null || keep == null) throw new InvalidOperationException("Nothing has been laid out yet");
        keep(Text);
        Records.Save(owner, _ => inSaved(), _ => inFailed());
    }
}

/// <param name="inDefault">The values if no settings are stored. Stored settings replace all of them: values that they lack are 0.</param>
public sealed class LayoutSettings<T>(T inDefault, int inShortest = 6) : LayoutSettings where T : struct
{
    public delegate ref float Number(ref T inValues);
    public delegate ref int Whole(ref T inValues);
    public delegate ref bool Switch(ref T inValues);

    public delegate void Change(ref T inValues);

    readonly T defaults = inDefault;
    T values = inDefault;

    public ref readonly T Values => ref values;

    internal override string Text => Json.Write(values);
    protected override int Shortest => inShortest;
    protected override void Use(string? inStored) => values = inStored == null ? defaults : Finite(Json.Read<T>(inStored));

    static T Finite(T inValues) => typeof(T).GetFields().Any(field => field.GetValue(inValues) is float value && !float.IsFinite(value))
        ? throw new FormatException("a number is too large") : inValues;

    /// <summary>Changes a value and saves it at once. For values that authors don't set on the panel, such as a dragged position.</summary>
    public void Store(Change inChange)
    {
        inChange(ref values);
        Save(static () => { }, static () => { });
    }

    /// <summary>Declares a number that authors set between two limits.</summary>
    /// <param name="inApply">Arranges the question again with the changed <see cref="Values"/>.</param>
    public LayoutSettings<T> Slider(string inTextId, float inMin, float inMax, Number inValue, Action inApply, string inUnit = "") =>
        Add(inTextId, inMin, inMax, () => inValue(ref values), value => inValue(ref values) = value, inApply, inUnit: inUnit);

    public LayoutSettings<T> Slider(string inTextId, int inMin, int inMax, Whole inValue, Action inApply) =>
        Add(inTextId, inMin, inMax, () => inValue(ref values), value => inValue(ref values) = (int)value, inApply, inIsWhole: true);

    public LayoutSettings<T> Toggle(string inTextId, Switch inValue, Action inApply) =>
        Add(inTextId, 0, 1, () => inValue(ref values) ? 1 : 0, value => inValue(ref values) = value != 0, inApply, inIsSwitch: true);

    LayoutSettings<T> Add(string inTextId, float inMin, float inMax, Func<float> inGet, Action<float> inSet, Action inApply, bool inIsWhole = false, bool inIsSwitch = false, string inUnit = "")
    {
        // No stored settings have been read yet, so inGet() returns the default.
        Rows.Add(new LayoutRow(inTextId, inMin, inMax, inGet, value => { inSet(value); inApply(); }, inGet()) { IsWhole = inIsWhole, IsSwitch = inIsSwitch, Unit = inUnit });
        return this;
    }
}
