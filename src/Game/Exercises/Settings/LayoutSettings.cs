using Norvel.Server;

namespace Norvel.Exercises.Settings;

/// <summary>
/// The values by which an author lays out a question, or one of its pieces. They travel with the record as text. A kind of
/// exercise declares them once; reading, the panel, trying out and saving are done here and in <see cref="SelectableTemplatesSettings"/>.
/// </summary>
public abstract class LayoutSettings
{
    AppModel? owner;
    Action<string>? keep;

    internal List<LayoutRow> Rows { get; } = [];
    /// <summary>The heading of the panel: for a piece its own text.</summary>
    public string Title { get; private set; } = "";
    /// <summary>Whether it is a piece that is laid out.</summary>
    internal bool IsOfPiece { get; private set; }
    /// <summary>Those of the piece that an author works on just now, which are set beside these.</summary>
    public LayoutSettings? Piece { get; private set; }
    public event Action? OnPieceChanged;

    public void Choose(LayoutSettings? inPiece)
    {
        if (Piece == inPiece) return;
        Piece = inPiece;
        OnPieceChanged?.Invoke();
    }

    internal abstract string Text { get; }
    /// <summary>Shorter texts hold no record.</summary>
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

    /// <summary>Stores the values as they stand, with the record that they belong to.</summary>
    public void Save(Action inSaved, Action inFailed)
    {
        if (owner == null || keep == null) throw new InvalidOperationException("Nothing has been laid out yet");
        keep(Text);
        Records.Save(owner, _ => inSaved(), _ => inFailed());
    }
}

/// <param name="inDefault">What holds without a stored record. One that is stored replaces it as a whole: what it lacks is 0.</param>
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

    /// <summary>For what authors change by hand and not on the panel: it is saved at once.</summary>
    public void Store(Change inChange)
    {
        inChange(ref values);
        Save(static () => { }, static () => { });
    }

    /// <summary>A value that authors set between two ends.</summary>
    /// <param name="inApply">Lays the question out anew with what <see cref="Values"/> hold then.</param>
    public LayoutSettings<T> Slider(string inTextId, float inMin, float inMax, Number inValue, Action inApply, string inUnit = "") =>
        Add(inTextId, inMin, inMax, () => inValue(ref values), value => inValue(ref values) = value, inApply, inUnit: inUnit);

    public LayoutSettings<T> Slider(string inTextId, int inMin, int inMax, Whole inValue, Action inApply) =>
        Add(inTextId, inMin, inMax, () => inValue(ref values), value => inValue(ref values) = (int)value, inApply, inIsWhole: true);

    public LayoutSettings<T> Toggle(string inTextId, Switch inValue, Action inApply) =>
        Add(inTextId, 0, 1, () => inValue(ref values) ? 1 : 0, value => inValue(ref values) = value != 0, inApply, inIsSwitch: true);

    LayoutSettings<T> Add(string inTextId, float inMin, float inMax, Func<float> inGet, Action<float> inSet, Action inApply, bool inIsWhole = false, bool inIsSwitch = false, string inUnit = "")
    {
        // The values still are the defaults here.
        Rows.Add(new LayoutRow(inTextId, inMin, inMax, inGet, value => { inSet(value); inApply(); }, inGet()) { IsWhole = inIsWhole, IsSwitch = inIsSwitch, Unit = inUnit });
        return this;
    }
}
