using Norvel.App;
using Norvel.Figure;
using Norvel.Server;

namespace Norvel.Pupil.Pet;

/// <summary>
/// The pupil's pet: which animation it plays, how often, and what follows. Each screen that shows the pet has a <see cref="PetView"/>.
/// The pet itself continues even if no screen shows it.
/// </summary>
public sealed class Tumbo : SceneBehaviour
{
    static readonly Dictionary<TumboAnimationKey, TumboState> states = new()
    {
        [TumboAnimationKey.HappyIdle] = TumboState.Happy,
        [TumboAnimationKey.SadIdle] = TumboState.Sad,
        [TumboAnimationKey.HappyInteraction] = TumboState.Happy,
        [TumboAnimationKey.SadInteraction] = TumboState.Sad,
        [TumboAnimationKey.Smile] = TumboState.Happy,
        [TumboAnimationKey.CorrectAnswer] = TumboState.RightAnswer,
        [TumboAnimationKey.WrongAnswer] = TumboState.WrongAnswer,
        [TumboAnimationKey.Bite] = TumboState.Eating,
        [TumboAnimationKey.Chew] = TumboState.Eating,
        [TumboAnimationKey.Eat] = TumboState.Eating,
    };

    public const float MaxHappiness = 100, MaxEnergy = 100;
    const int Endless = -1;

    TumboAnimationKey savedKey;
    Picture? food;
    bool canInteract = true, isEating, inInteraction, isEntering, isRunning;
    float time;
    // The number of repetitions that are left.
    int loops;

    public int Variant { get; internal set; } = 1;
    public ItemsManager ItemsManager { get; } = new();
    public TumboAnimationKey CurrentKey { get; private set; }
    public TumboState State => states.GetValueOrDefault(CurrentKey);
    /// <summary>The food that the pet is biting into; null at other times.</summary>
    public Picture? Food => CurrentKey == TumboAnimationKey.Bite ? food : null;
    public static TumboModel? Model => Application.Section == AppSection.Editor ? Application.GetEditorModel()?.tumbo : Application.GetPlayerModel()?.tumbo;
    public static bool IsHappy => Model is not { } model || model.IsHappy;

    /// <summary>Raised when an animation starts, and at each repetition.</summary>
    public event Action? OnAnimationStarted;
    /// <summary>Raised when the pupil touches the pet and it enjoys that.</summary>
    public event Action? OnTickled;

    internal static Tumbo Build(Builder inInside, int inVariant)
    {
        var pet = inInside.Add<Tumbo>("Tumbo");
        pet.Variant = inVariant;
        pet.PlayAnimation(TumboAnimationKey.Idle, 0);
        return pet;
    }

    /// <summary>Plays an animation. Ignored while the pet eats or enjoys a touch.</summary>
    /// <param name="inLoops">The number of repetitions: 0 plays the animation once, -1 until another one is played.</param>
    public void PlayAnimation(TumboAnimationKey inKey, int inLoops)
    {
        if (isEating || inInteraction) return;
        Log($"<color=white> //Q. Play Animation: {inKey}, Loops => {inLoops} </color>");
        loops = inLoops;
        CurrentKey = inKey;
        // The animation starts in the next frame. Of several calls in one frame, the last one counts.
        isEntering = true;
    }

    protected override void OnUpdate()
    {
        if (isEntering)
        {
            isEntering = false;
            isRunning = true;
            time = 0;
            Started();
            return;
        }
        if (!isRunning || (time += Host.Clock.Delta) < TumboFigure.SecondsOf(State)) return;
        isRunning = false;
        Completed();
    }

    void Started()
    {
        inInteraction |= CurrentKey == TumboAnimationKey.HappyInteraction;
        isEating |= CurrentKey is TumboAnimationKey.Bite or TumboAnimationKey.Chew;
        OnAnimationStarted?.Invoke();
    }

    void Completed()
    {
        switch (CurrentKey)
        {
            case TumboAnimationKey.Bite:
                isEating = false;
                PlayAnimation(TumboAnimationKey.Chew, 1);
                break;
            case TumboAnimationKey.Chew or TumboAnimationKey.HappyInteraction:
                isEating = inInteraction = false;
                if (loops > 0) PlayAnimation(CurrentKey, loops - 1);
                else
                {
                    canInteract = true;
                    SetTumboState();
                }
                break;
            case TumboAnimationKey.Smile:
                SetTumboState();
                break;
            default:
                if (loops != 0) PlayAnimation(CurrentKey, loops == Endless ? Endless : loops - 1);
                break;
        }
    }

    /// <summary>Plays the animation for the pet's mood, unless it is playing already.</summary>
    public void SetTumboState()
    {
        var (key, times) = IsHappy ? (TumboAnimationKey.Idle, 0) : (TumboAnimationKey.SadIdle, Endless);
        if (CurrentKey != key) PlayAnimation(key, times);
    }

    /// <summary>Lets the pet enjoy a touch. A pet that is sad or eating doesn't react.</summary>
    public void Interact()
    {
        Log($"//Q. Interact With Tumbo: Is Sad: {!IsHappy} && can Interact: {canInteract}");
        if (!IsHappy || !canInteract || isEating) return;
        AnalyticsSystem.LogEvent(AnalyticEventNames.InteractWithTumbo);
        canInteract = false;
        PlayAnimation(TumboAnimationKey.HappyInteraction, 1);
        OnTickled?.Invoke();
    }

    public void IncreaseHappiness(int inAmount, Picture? inFood)
    {
        Feed(inFood);
        if (Model is { } model) model.happiness = Math.Clamp(model.happiness + inAmount, 0, MaxHappiness);
    }

    public void IncreaseEnergy(int inAmount, Picture? inFood)
    {
        Feed(inFood);
        if (Model is { } model) model.energy = Math.Clamp(model.energy + inAmount, 0, MaxEnergy);
    }

    // Food counts even if the pet is still eating. Only the animation of the next bite is skipped.
    void Feed(Picture? inFood)
    {
        canInteract = false;
        PlayAnimation(TumboAnimationKey.Bite, 0);
        food = inFood;
    }

    public void SaveTumboAnimation() => savedKey = CurrentKey;

    public void ReplayAnimation()
    {
        var times = loops;
        Completed();
        PlayAnimation(savedKey, times);
    }

    public override void ReleaseReferences() => OnAnimationStarted = OnTickled = null;
}
