using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Figure;

public enum ClothesSlot { Hat, Mask, Outfit }

/// <summary>How an item is placed in its slot: moved by units of the drawing, with y pointing up, and rotated by degrees.</summary>
/// <param name="Scale">0 for the usual size in this slot.</param>
public readonly record struct ClothesFit(float X, float Y, float Scale, float Angle);

/// <summary>
/// Tumbo at any size, with his variant, clothes, lamp, face and movements. Other code sets his mood with
/// <see cref="Play"/>; he blinks, breathes and changes smoothly between states by himself.
/// </summary>
public sealed partial class TumboFigure : Component, IPointerClick
{
    const float PassSeconds = 0.22f, BlinkSeconds = 0.12f;
    /// <summary>The seconds between two drawings of a calm movement if there is no graphics card. The movement still looks smooth.</summary>
    const float SlowStep = 1 / 12f;

    TumboMood mood = TumboMood.Get(TumboState.Idle);
    TumboPose pose = new(), from = new();
    TumboState? afterwards;
    float time, blinkAt = 4, saved;
    bool hasEnded, isStill;

    public TumboState State { get; private set; }

    /// <summary>
    /// Raised once after <see cref="Play"/>, when one run of the state has ended: the hops, the jump, the tilt, the meal, or the first breath of the
    /// quiet states. An interrupted run doesn't raise it. After a wrong answer he becomes idle again, unless the handler plays another state.
    /// </summary>
    public event Action<TumboState>? OnEnded;

    /// <summary>Raised when the user taps him; see <see cref="TakesTaps"/>.</summary>
    public event Action? OnTapped;

    /// <summary>Whether a tap on his body makes him happy.</summary>
    public bool TakesTaps { get => body.Hittable; set => body.Hittable = value; }

    /// <summary>Whether the state is shown as a picture that doesn't move, as in lists and beside texts.</summary>
    public bool IsStill
    {
        get => isStill;
        set { isStill = value; Show(); }
    }

    /// <summary>The length of one run of a state, in seconds.</summary>
    public static float SecondsOf(TumboState inState) => TumboMood.Get(inState).Seconds;

    /// <summary>Starts a state, or restarts the present one. While eating he holds <paramref name="inFood"/>, which shrinks.</summary>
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

    /// <summary>
    /// Shows that he likes to be touched: he laughs, hops, and continues as before. If he is neither idle nor happy, nothing happens.
    /// </summary>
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

    /// <summary>
    /// Plays the sound of his sleep, from the second breath on: he also sleeps on the loading screen, which is mostly closed before that. On a closed
    /// screen he still exists, but makes no sound.
    /// </summary>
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
        // The handler may have started another state, or restarted this one.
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
