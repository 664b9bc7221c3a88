namespace Norvel.Ui;

/// <summary>The result of checking an entry in a form.</summary>
public enum EntryState { Plain, Valid, Wrong }

/// <summary>
/// The frame of a text field, with a halo while it has the keyboard focus, and a sentence below that tells how to correct the text.
/// </summary>
public sealed class InputDress : Component
{
    EntryState state;
    Reading reading;
    Image? tick;
    Text? advice;

    public InputField Field { get; internal set; } = null!;
    public Box Frame { get; internal set; } = null!;
    internal Box Halo { get; set; } = null!;
    /// <summary>The distance between frame and text.</summary>
    internal float Margin { get; init; }

    /// <summary>The colour of the frame while there is nothing to report.</summary>
    public SkiaSharp.SKColor Plain { get; set { field = value; Show(Field.State); } } = Look.Line;

    /// <summary>Whether a correct entry gets a tick, too. False where the frame says enough.</summary>
    public bool ShowsTick { get; set; } = true;

    /// <summary>The reading direction of the field. Fields for numbers and addresses are always read from the left.</summary>
    public Reading Reading
    {
        get => reading;
        set
        {
            reading = value;
            Field.Text.Anchor = value.Start;
            if (Field.Placeholder is { } hint) hint.Anchor = Field.Text.Anchor;
            Show(Field.State);
        }
    }

    public EntryState State
    {
        get => state;
        set { state = value; Show(Field.State); }
    }

    /// <summary>Marks the entry as wrong, and shows below it how to correct it.</summary>
    public void SayWrong(string inAdvice)
    {
        if (!advice.IsAlive()) advice = Host.Build(Object, static b => b.Text("Advice", "", 28, 600, Look.CoralLip).Edge(Anchor.Bottom, 40, inDistance: -40));
        advice.Value = inAdvice;
        advice.Anchor = reading.Start;
        State = EntryState.Wrong;
    }

    protected override void OnCreated()
    {
        Field.OnStateChanged += Show;
        Show(Field.State);
    }

    void Show(ControlState inState)
    {
        var focused = inState.HasFlag(ControlState.Focused);
        Halo.Object.Active = focused;
        Frame.BorderColor = state switch
        {
            EntryState.Valid => Look.Leaf,
            EntryState.Wrong => Look.Coral,
            _ => focused ? Look.Lagoon : Plain
        };
        if (advice.IsAlive()) advice.Object.Active = state == EntryState.Wrong;
        if (state == EntryState.Valid && ShowsTick && !tick.IsAlive())
            tick = Host.Build(Object, b => b.Image("Tick", b.Host.Pictures.Glyph("check", Look.Leaf)).Size(44, 44).Untouchable());
        if (!tick.IsAlive()) return;
        tick.Object.Active = state == EntryState.Valid;
        tick.At(reading, Anchor.Right, -28);
        // A long text ends before the tick.
        Field.Text.Object.Parent!.Get<CanvasGroup>()!.Fill(reading, Margin, 4, state == EntryState.Valid ? 84 : Margin, 4);
        Field.ShowAgain();
    }

    protected override void OnDestroyed() => Field.OnStateChanged -= Show;
}
