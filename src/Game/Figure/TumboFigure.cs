using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Figure;

public enum ClothesSlot { Hat, Mask, Outfit }

/// <summary>How a thing sits in its place: moved by units of the drawing, y upwards, and turned by degrees.</summary>
/// <param name="Scale">0 for that of the place.</param>
public readonly record struct ClothesFit(float X, float Y, float Scale, float Angle);

/// <summary>
/// Tumbo as he is seen, at any size: his variant, clothes, lamp, face and movements. Who decides how he feels calls
/// <see cref="Play"/>; he blinks, breathes and passes softly from one state to the next by himself.
/// </summary>
public sealed partial class TumboFigure : Component, IPointerClick
{
    const float PassSeconds = 0.22f, BlinkSeconds = 0.12f;
    /// <summary>Without a graphics card he breathes in steps that are still too small to be seen.</summary>
    const float SlowStep = 1 / 12f;

    TumboMood mood = TumboMood.Get(TumboState.Idle);
    TumboPose pose = new(), from = new();
    TumboState? afterwards;
    float time, blinkAt = 4, saved;
    bool hasEnded, isStill;

    public TumboState State { get; private set; }

    /// <summary>
    /// One run of the state is over: the hops, the jump, the tilt, the meal, or the first breath of the quiet ones. Raised
    /// once for every <see cref="Play"/>. After a wrong answer he is idle again, unless the handler plays something else.
    /// </summary>
    public event Action<TumboState>? OnEnded;

    /// <summary>He was tapped; see <see cref="TakesTaps"/>.</summary>
    public event Action? OnTapped;

    /// <summary>Whether a tap on his body makes him glad.</summary>
    public bool TakesTaps { get => body.Hittable; set => body.Hittable = value; }

    /// <summary>Shows the state as a picture that does not move: for lists, and beside texts that are read.</summary>
    public bool IsStill
    {
        get => isStill;
        set { isStill = value; Show(); }
    }

    /// <summary>Length of one run of a state.</summary>
    public static float SecondsOf(TumboState inState) => TumboMood.Get(inState).Seconds;

    /// <summary>Starts a state, also the present one anew. While eating he holds <paramref name="inFood"/>, which shrinks.</summary>
    public void Play(TumboState inState, Picture? inFood = null)
    {
        afterwards = null;
        Food.Picture = inState == TumboState.Eating ? inFood : null;
        from = pose;
        State = inState;
        mood = TumboMood.Get(inState);
        time = 0;
        hasEnded = false;
        blinkAt = 3 + 3 * Host.Whim.NextSingle();
        ShowFace(mood.Eyes, mood.Mouth);
        Show();
    }

    /// <summary>Glad to be touched: he laughs, hops, and goes on as before. Someone who sleeps, eats or is sad is left alone.</summary>
    public void Tap()
    {
        if (State is not (TumboState.Idle or TumboState.Happy)) return;
        var before = afterwards ?? State;
        Play(TumboState.Happy);
        afterwards = before;
    }

    void IPointerClick.OnPointerClick(PointerEvent inEvent)
    {
        Tap();
        OnTapped?.Invoke();
    }

    protected override void OnUpdate()
    {
        if (isStill)
        {
            Fit();
            return;
        }
        saved += Host.Clock.Delta;
        if (Host.HasNoGraphicsCard && IsCalm && saved < SlowStep) return;
        var before = time;
        time += saved;
        saved = 0;
        if (State == TumboState.Asleep && (int)(time / mood.Seconds) > (int)(before / mood.Seconds)) Breathe();
        if (!hasEnded && time >= mood.Seconds) End();
        Blink();
        Show();
    }

    bool IsCalm => time > PassSeconds && (hasEnded || State is TumboState.Idle or TumboState.Sad or TumboState.Asleep) && State != TumboState.Eating;

    /// <summary>Not with his first breath: most loadings are shorter. A closed screen keeps him, but nobody hears him there.</summary>
    void Breathe()
    {
        if (Object.GetUpwards<Canvas>() is not { Enabled: false }) UiSounds.Play(AudioList.Sleep);
    }

    void End()
    {
        hasEnded = true;
        var ended = State;
        var next = afterwards ?? (ended == TumboState.WrongAnswer ? TumboState.Idle : null);
        OnEnded?.Invoke(ended);
        // The handler may have started something else, or the same again.
        if (hasEnded && next is { } state && state != ended) Play(state);
    }

    void Blink()
    {
        if (State != TumboState.Idle) return;
        if (time < blinkAt) return;
        var isOver = time >= blinkAt + BlinkSeconds;
        ShowFace(isOver ? mood.Eyes : "eyes-closed", mood.Mouth);
        if (isOver) blinkAt = time + 3 + 3 * Host.Whim.NextSingle();
    }
}
