using System.Numerics;
using Norvel.Exercises;
using Norvel.Exercises.Pieces;
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Templates;

/// <summary>
/// Pairs to join with lines, from the pieces of one row or column to those of the other. A kind of this sort names the pairs
/// (<see cref="AddPair"/>) and lays them out; everything about lines and the answer is done here.
/// </summary>
public abstract class ConnectTemplate<T> : TemplateBase where T : JoinableBlock
{
    const float StepSeconds = 0.3f, HandSeconds = 1.35f;

    protected readonly List<T> origins = [], targets = [];
    T? drawing;
    CanvasGroup linesHolder = null!, drawnHolder = null!;

    public LineHeader header = null!;
    public CustomGridLayout originsHolder = null!, targetsHolder = null!;

    protected IEnumerable<T> Pieces => origins.Concat(targets);

    protected static TTemplate Build<TTemplate>(Builder inParent) where TTemplate : ConnectTemplate<T>, new()
    {
        var template = inParent.Template<TTemplate>();
        var area = template.Area.Inside();
        template.linesHolder = area.Group("Lines").Fill();
        template.originsHolder = area.Add<CustomGridLayout>("Origins");
        template.targetsHolder = area.Add<CustomGridLayout>("Targets");
        template.drawnHolder = area.Group("Drawn line").Fill();
        template.header = LineHeader.Build(area);
        return template;
    }

    /// <summary>Both pieces of a pair and the line that starts at the first one.</summary>
    protected (T origin, T target, CurvedLineRenderer line) AddPair(BlockName inName)
    {
        var line = Take<CurvedLineRenderer>(BlockName.CurvedLine, linesHolder);
        var (origin, target) = (Take<T>(inName, originsHolder), Take<T>(inName, targetsHolder));
        origin.Start.OnBegin += () => Begin(origin);
        origin.Start.OnMove += Move;
        origin.Start.OnEnd += Drop;
        origin.Start.OnStep += () => Step(origin);
        origin.BelongsTo(target, origins);
        origins.Add(origin);
        targets.Add(target);
        return (origin, target, line);
    }

    protected abstract void Arrange();

    public override void GenerateCompleted() => Shuffle();

    /// <summary>Never with every pair side by side: straight lines would be the answer.</summary>
    void Shuffle()
    {
        originsHolder.Rect.ShuffleSiblingIndexes();
        targetsHolder.Rect.ShuffleSiblingIndexes();
        if (origins.Index().All(pair => pair.Item.Object.SiblingIndex == targets[pair.Index].Object.SiblingIndex)) targetsHolder.Object.Children[0].SiblingIndex = targets.Count - 1;
        Arrange();
    }

    void Begin(T inOrigin)
    {
        StopDrawing();
        inOrigin.Disconnect();
        drawing = inOrigin;
        header.StartDrag(inOrigin.Slot.Position);
        inOrigin.DrawLineIn(drawnHolder, header.Rect);
    }

    void Move(Vector2 inPlace)
    {
        if (drawing != null) header.OnDrag(inPlace, targets);
    }

    void Drop()
    {
        if (drawing is not { } origin) return;
        drawing = null;
        var target = header.TargetBlock;
        if (target != null || ClicksAlways) AudioSystem.Play(AudioList.MajorButtonClick);
        if (target != null) Join(origin, target);
        else header.Land(origin.Slot, () => origin.RestLine(linesHolder));
    }

    /// <summary>Whether a click is heard also where a line is let go beside all pieces.</summary>
    protected virtual bool ClicksAlways => false;

    /// <summary>They belong together at once; the line's end is still on its way from the finger.</summary>
    void Join(T inOrigin, JoinableBlock inTarget)
    {
        inOrigin.Connect(inTarget);
        inOrigin.EndLineAt(header.Rect);
        header.Land(inTarget.Slot, () => Arrive(inOrigin, inTarget));
    }

    void Arrive(T inOrigin, JoinableBlock inTarget)
    {
        inOrigin.RestLine(linesHolder);
        inTarget.PlayAnimation();
    }

    /// <summary>As if a hand drew the line.</summary>
    void Travel(T inOrigin, T inTarget, float inSeconds)
    {
        Begin(inOrigin);
        drawing = null;
        header.Land(inTarget.Slot, () =>
        {
            inOrigin.Connect(inTarget);
            Arrive(inOrigin, inTarget);
        }, inSeconds);
    }

    /// <summary>By keyboard: joined to the next free piece, or free again.</summary>
    void Step(T inOrigin)
    {
        StopDrawing();
        AudioSystem.Play(AudioList.MajorButtonClick);
        if (inOrigin.IsConnected) inOrigin.Disconnect();
        else Travel(inOrigin, targetsHolder.Object.Children.Select(static child => child.Get<T>()!).First(static target => !target.IsConnected), StepSeconds);
    }

    /// <summary>Out of the hand, and whatever was on its way has arrived.</summary>
    void StopDrawing()
    {
        var origin = drawing;
        drawing = null;
        header.Finish();
        origin?.RestLine(linesHolder);
    }

    public override bool GetResult() => origins.TrueForAll(static origin => origin.IsCorrect());
    public override bool IsFinished() => origins.TrueForAll(static origin => origin.IsConnected);

    public override void HighlightAnswers(bool recheckIsCorrect)
    {
        StopDrawing();
        foreach (var origin in origins.Where(static origin => origin.IsConnected)) origin.SetColor();
    }

    public override void ShowCorrectAnswer()
    {
        ClearAnswer();
        foreach (var (i, origin) in origins.Index())
        {
            origin.Connect(targets[i]);
            origin.SetColor();
        }
    }

    public override void RestartTemplate()
    {
        ClearAnswer();
        originsHolder.Glide(() => targetsHolder.Glide(Shuffle));
    }

    protected override void ClearAnswer()
    {
        StopDrawing();
        foreach (var origin in origins) origin.Disconnect();
    }

    public override void RemoveBlocks()
    {
        StopDrawing();
        base.RemoveBlocks();
        origins.Clear();
        targets.Clear();
    }

    /// <summary>A line is drawn and taken back. Where there are several pairs it is a wrong one: the question is still the pupil's own.</summary>
    protected override List<HandPosition> ShowHow()
    {
        var (origin, target) = (origins[0], targets[^1]);
        return
        [
            new HandPosition(origin.Slot.Position, origin.Disconnect),
            new HandPosition(target.Slot.Position, onStart: () => Travel(origin, target, HandSeconds))
        ];
    }
}
