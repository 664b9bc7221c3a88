using Norvel.App;
using Norvel.Figure;
using Norvel.Server;

namespace Norvel.Pet;

/// <summary>
/// The pupil's pet: what it plays, how often, and what follows. It is seen through <see cref="PetView"/>s, as many as there
/// are screens that show it, and goes on when there is none.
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
    // Replays still to come.
    int loops;

    public int Variant { get; internal set; } = 1;
    public ItemsManager ItemsManager { get; } = new();
    public TumboAnimationKey CurrentKey { get; private set; }
    public TumboState State => states.GetValueOrDefault(CurrentKey);
    /// <summary>What it bites into at the moment.</summary>
    public Picture? Food => CurrentKey == TumboAnimationKey.Bite ? food : null;
    public static TumboModel? Model => Application.Section == AppSection.Editor ? Application.GetEditorModel()?.tumbo : Application.GetPlayerModel()?.tumbo;
    public static bool IsHappy => Model is not { } model || model.IsHappy;

    /// <summary>A run of the current key begins.</summary>
    public event Action? OnAnimationStarted;
    /// <summary>It was touched, and likes it.</summary>
    public event Action? OnTickled;

    internal static Tumbo Build(Builder inInside, int inVariant)
    {
        var pet = inInside.Add<Tumbo>("Tumbo");
        pet.Variant = inVariant;
        pet.PlayAnimation(TumboAnimationKey.Idle, 0);
        return pet;
    }

    /// <summary>Ignored while the pet eats or is glad about a touch.</summary>
    /// <param name="inLoops">0 once, n as many times more, -1 until something else is played.</param>
    public void PlayAnimation(TumboAnimationKey inKey, int inLoops)
    {
        if (isEating || inInteraction) return;
        Log($"<color=white> //Q. Play Animation: {inKey}, Loops => {inLoops} </color>");
        loops = inLoops;
        CurrentKey = inKey;
        // Every state begins from the resting pose, in the next frame: of two calls in one frame the last one counts.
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

    /// <summary>Shows how the pet feels, unless it does already.</summary>
    public void SetTumboState()
    {
        var (key, times) = IsHappy ? (TumboAnimationKey.Idle, 0) : (TumboAnimationKey.SadIdle, Endless);
        if (CurrentKey != key) PlayAnimation(key, times);
    }

    /// <summary>It was touched. A sad pet and one that eats are left alone.</summary>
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

    // Fed while it still eats, it gains all the same; only the next bite is left out.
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
