using System.Numerics;
using Norvel.Exercises;
using Norvel.Exercises.Pieces;
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Templates;

/// <summary>
/// The base of exercises in which pupils join pairs by lines, from one row or column to the other. A subclass creates the pairs (<see
/// cref="AddPair"/>) and arranges them. Everything about lines and the answer is done here.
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

    /// <summary>Creates both pieces of a pair and the line that begins at the first one.</summary>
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

    /// <summary>Shuffles the pieces, but never so that all partners face each other: then straight lines would be the answer.</summary>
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
        else TakeBack(origin);
    }

    /// <summary>Lets the end of a line that joins nothing glide back to where the line begins.</summary>
    void TakeBack(T inOrigin) => header.Land(inOrigin.Slot, () => inOrigin.RestLine(linesHolder));

    /// <summary>Whether the click sound is also played when the pupil ends a line outside all pieces.</summary>
    protected virtual bool ClicksAlways => false;

    /// <summary>Joins two pieces at once, while the visible end of the line still glides from the finger to its goal.</summary>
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

    /// <summary>Draws the line between two pieces as if a hand did it.</summary>
    void Travel(T inOrigin, T inTarget)
    {
        Begin(inOrigin);
        drawing = null;
        header.Land(inTarget.Slot, () =>
        {
            inOrigin.Connect(inTarget);
            Arrive(inOrigin, inTarget);
        }, StepSeconds);
    }

    /// <summary>Handles the keyboard: joins the piece with the next free one below its partner, and after the last one with none.</summary>
    void Step(T inOrigin)
    {
        StopDrawing();
        AudioSystem.Play(AudioList.MajorButtonClick);
        var after = inOrigin.Partner?.Object.SiblingIndex ?? -1;
        inOrigin.Disconnect();
        var next = targetsHolder.Object.Children.Skip(after + 1).Select(static child => child.Get<T>()!).FirstOrDefault(static target => !target.IsConnected);
        if (next != null) Travel(inOrigin, next);
    }

    /// <summary>Ends the drawing of a line. The end of a line that is still gliding to its piece arrives at once.</summary>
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

    /// <summary>
    /// Draws a line, which returns from its goal without joining the pieces. If there are several pairs, the line is wrong, so that the tutorial doesn't
    /// reveal the answer.
    /// </summary>
    protected override List<HandPosition> ShowHow()
    {
        var (origin, target) = (origins[0], targets[^1]);
        return
        [
            new HandPosition(origin.Slot.Position),
            new HandPosition(target.Slot.Position, () => TakeBack(origin), () =>
            {
                Begin(origin);
                header.Land(target.Slot, static () => { }, HandSeconds);
            })
        ];
    }
}
