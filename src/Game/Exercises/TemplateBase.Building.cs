using Norvel.App;
using Norvel.Engine;

namespace Norvel.Exercises;

// How the pieces of a question come and go.
partial class TemplateBase
{
    readonly List<(BlockName name, BlockBase piece)> pieces = [];
    IEnumerator<Wanted>? building;
    // From the first piece until the question is seen; the screen is locked that long.
    bool isAppearing;

    /// <summary>Asks for the pieces one after another and prepares each when it has come.</summary>
    protected abstract IEnumerable<Wanted> Build();
    /// <summary>All pieces are there: apply the layout settings and put them in their places.</summary>
    public abstract void GenerateCompleted();

    /// <summary>Seconds in which the finished question appears.</summary>
    protected virtual float FadeIn => 0;

    /// <summary>A piece to <c>yield return</c> from <see cref="Build"/>; after that it can be taken from the result.</summary>
    protected static Wanted<T> Take<T>(BlockName inName, Component inParent) where T : BlockBase => new(inName, inParent.Object);

    /// <summary>The whole screen takes no input and the template is not seen until the last piece has its place.</summary>
    protected void Generate()
    {
        StopBuilding();
        RemoveBlocks();
        isInTutorial = false;
        isAppearing = true;
        CanvasGroup.Alpha = 0;
        Application.Interactive = false;
        building = Build().GetEnumerator();
        Continue(building);
    }

    // Pieces from the pool come at once, new ones later: a loop that only leaves when it has to wait.
    void Continue(IEnumerator<Wanted> inBuilding)
    {
        try
        {
            while (inBuilding.MoveNext())
                if (!Fetch(inBuilding.Current, inBuilding)) return;
            building = null;
            GenerateCompleted();
        }
        catch (Exception error)
        {
            if (error is not BadQuestion) Host.Log.Exception(error);
            Fail(error.Message);
            return;
        }
        Appear();
    }

    bool Fetch(Wanted inWanted, IEnumerator<Wanted> inBuilding)
    {
        var blocks = Application.GetSystem<BlocksSystem>() ?? throw new InvalidOperationException(ExceptionHandler.NullReference(nameof(BlocksSystem)));
        var isWaiting = false;
        blocks.GetBlock(inWanted.Name, piece =>
        {
            // The pupil has moved on meanwhile.
            if (building != inBuilding)
            {
                blocks.RestoreBlocks(inWanted.Name, [piece]);
                return;
            }
            pieces.Add((inWanted.Name, piece));
            inWanted.Arrived = piece;
            if (isWaiting) Continue(inBuilding);
        }, inWanted.Parent, error =>
        {
            if (building == inBuilding) Fail(error);
        });
        isWaiting = true;
        return inWanted.Arrived != null;
    }

    void Appear()
    {
        if (FadeIn <= 0) Ready();
        else CanvasGroup.FadeTo(1, FadeIn).OnComplete(Ready);
    }

    void Ready()
    {
        CanvasGroup.Alpha = 1;
        isAppearing = false;
        Application.Interactive = true;
        IsReady = true;
        OnReady?.Invoke();
        // A tutorial has begun, or somebody has asked for another question.
        if (IsReady && Question.isAutoPlay && !isInTutorial) PlayAudioClips();
    }

    void Fail(string inError)
    {
        Host.Log.Error($"Question {Question.id} can't be shown: {inError}");
        StopBuilding();
        SetError(inError);
    }

    void StopBuilding()
    {
        IsReady = false;
        if (!isAppearing) return;
        isAppearing = false;
        building?.Dispose();
        building = null;
        Host.Tweens.Kill(CanvasGroup);
        Application.Interactive = true;
    }

    // The next scene has a lock of its own.
    public override void ReleaseReferences()
    {
        base.ReleaseReferences();
        isAppearing = false;
        building = null;
    }

    /// <summary>Gives every piece back to the pool.</summary>
    public virtual void RemoveBlocks()
    {
        var blocks = Application.GetSystem<BlocksSystem>();
        foreach (var kind in pieces.GroupBy(static p => p.name, static p => p.piece)) blocks?.RestoreBlocks(kind.Key, kind.ToList());
        pieces.Clear();
    }
}

/// <summary>A piece that a template waits for.</summary>
public abstract class Wanted(BlockName inName, SceneObject inParent)
{
    internal BlockName Name => inName;
    internal SceneObject Parent => inParent;
    internal BlockBase? Arrived { get; set; }
}

public sealed class Wanted<T>(BlockName inName, SceneObject inParent) : Wanted(inName, inParent) where T : BlockBase
{
    public T Piece => Arrived as T ?? throw new InvalidOperationException(ExceptionHandler.NullReference(typeof(T).Name));
}
