using System.Numerics;
using Norvel.Ui;
using SkiaSharp;

namespace Norvel.Pet;

/// <summary>One step of the hand: it moves to a position in the target, given as fractions of the target's size, and taps.</summary>
/// <param name="FromAbove">Whether the hand points down, for targets without room below.</param>
public sealed record LessonStep(Component Target, float X, float Y, Action? OnStart = null, Action? OnTap = null, bool FromAbove = false);

/// <summary>
/// A hand shows again and again how something is done, until the pupil presses "Got it" or the dark part of the screen. Only the parts that the
/// lesson explains stay bright.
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
    /// <summary>Builds what is shown above the dark layer, such as the texts of the lesson.</summary>
    public Builder Front => front.Inside();

    /// <param name="inOrder">The sort order of the dark layer. The next two are used, too.</param>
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

    /// <param name="inBright">Components that stay bright during the whole lesson.</param>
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
        // The second half of a double click must not press what the lesson has covered.
        if (IsRunning) IgnorePresses(Pressing.DoubleClick);
        PointAt(null);
        foreach (var thing in bright)
            if (thing.IsAlive()) Lift(thing, null);
        bright.Clear();
        handIndicator.StopAnimation(false);
        scrim.Object.Active = front.Object.Active = false;
    }

    /// <summary>
    /// Ignores all presses for some seconds, or until the lesson begins, so that a press just before or after a lesson can't start anything else.
    /// </summary>
    public void IgnorePresses(float inSeconds)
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
