using System.Numerics;
using Norvel.Ui;
using SkiaSharp;

namespace Norvel.Pet;

/// <summary>One thing that the hand does: it goes to a place of the target, given in parts of its size, and taps.</summary>
/// <param name="FromAbove">For targets with no room below.</param>
public sealed record LessonStep(Component Target, float X, float Y, Action? OnStart = null, Action? OnTap = null, bool FromAbove = false);

/// <summary>
/// A hand shows how something is done, again and again, until the pupil has understood: a button says so, or a tap beside. The
/// screen lies in the dark meanwhile, but for what the hand points at.
/// </summary>
public sealed class Lesson : Component
{
    readonly List<Component> bright = [];
    Button scrim = null!;
    Box rest = null!;
    CanvasGroup front = null!;
    HandIndicator handIndicator = null!;
    Component? target;
    int order;

    public event Action? OnUnderstood;

    public Button Understood { get; private set; } = null!;
    public bool IsRunning => front.Object.Active;
    /// <summary>Lies over the darkness: the place for what is said during the lesson.</summary>
    public Builder Front => front.Inside();

    /// <param name="inOrder">That of the darkness; the two above it are taken, too.</param>
    public static Lesson Build(Builder inInside, SKColor inDark, int inOrder)
    {
        var lesson = inInside.Add<Lesson>("Lesson").Fill();
        lesson.order = inOrder;
        lesson.scrim = lesson.Inside().Button("Scrim", inDark).Fill().Hidden();
        lesson.scrim.TakesFocus = false;
        lesson.front = lesson.Inside().Group("Explained").Fill().Hidden();
        lesson.Understood = lesson.Front.Push("Understood", UiTexts.Get("TutorialUnderstood"), Look.White, Look.Medium).LeadsOut().Width(224);
        lesson.Understood.TakesEnter = true;
        lesson.rest = lesson.Inside().Box("Rest", SKColors.Transparent).Fill().Hidden();
        lesson.handIndicator = HandIndicator.Build(lesson.Front);
        lesson.Understood.OnClick += () => lesson.OnUnderstood?.Invoke();
        lesson.scrim.OnClick += () => lesson.OnUnderstood?.Invoke();
        return lesson;
    }

    /// <param name="inBright">Lies over the dark all the time.</param>
    public void Begin(params Component[] inBright)
    {
        End();
        EndRest();
        scrim.Object.Active = front.Object.Active = true;
        Lift(scrim, order);
        Lift(front, order + 2);
        handIndicator.Object.SiblingIndex = int.MaxValue;
        bright.AddRange(inBright);
        foreach (var thing in bright) Lift(thing, order + 1);
    }

    public void Show(params LessonStep[] inSteps) => handIndicator.MoveTo(() => [.. inSteps.Select(step => new HandPosition(PlaceOf(step), step.OnTap, () =>
    {
        Turn(step.FromAbove);
        PointAt(step.Target);
        step.OnStart?.Invoke();
    }))]);

    static Vector2 PlaceOf(LessonStep inStep) => inStep.Target.Rect is var rect ? rect.ToWorld(rect.Min + new Vector2(inStep.X, inStep.Y) * rect.Size) : default;

    void Turn(bool inFromAbove)
    {
        var place = handIndicator.hand.Position;
        handIndicator.Rect.Scale = new Vector2(1, inFromAbove ? -1 : 1);
        handIndicator.hand.Position = place;
    }

    void PointAt(Component? inTarget)
    {
        if (target.IsAlive() && !bright.Contains(target)) Lift(target, null);
        target = inTarget;
        if (target != null) Lift(target, order + 1);
    }

    static void Lift(Component inThing, int? inOrder) => (inThing.Get<Canvas>() ?? inThing.Object.Add<Canvas>()).Order = inOrder;

    public void End()
    {
        // The second half of a double click must not press what comes to light under it.
        if (IsRunning) Rest(Pressing.DoubleClick);
        PointAt(null);
        foreach (var thing in bright)
            if (thing.IsAlive()) Lift(thing, null);
        bright.Clear();
        handIndicator.StopAnimation(false);
        scrim.Object.Active = front.Object.Active = false;
    }

    /// <summary>Nothing can be pressed for so long, or until the lesson begins: it must not meet what was started just before.</summary>
    public void Rest(float inSeconds)
    {
        rest.Object.Active = true;
        Lift(rest, order + 2);
        CallLater(nameof(EndRest), EndRest, inSeconds);
    }

    void EndRest()
    {
        CancelCall(nameof(EndRest));
        rest.Object.Active = false;
    }
}
