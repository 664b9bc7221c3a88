using Norvel.App;

namespace Norvel.Exercises;

// How the pieces of a question come and go.
partial class TemplateBase
{
    readonly List<(BlockName name, BlockBase piece)> pieces = [];
    // From the first piece until the question is seen; the screen is locked that long.
    bool isAppearing;

    /// <summary>Takes the pieces that the question needs and prepares them.</summary>
    protected abstract void Build();
    /// <summary>All pieces are there: put them in their places.</summary>
    public abstract void GenerateCompleted();

    /// <summary>Seconds in which the finished question appears. It can be answered meanwhile.</summary>
    protected virtual float FadeIn => 0;

    /// <summary>A piece below a parent, idle and bare. It goes back by itself when the question ends.</summary>
    protected internal T Take<T>(BlockName inName, Component inParent) where T : BlockBase
    {
        var piece = Need<BlocksSystem>().GetBlock<T>(inName, inParent.Object);
        pieces.Add((inName, piece));
        return piece;
    }

    /// <summary>Nobody needs the piece any more, though the question goes on.</summary>
    protected void GiveBack(BlockBase inPiece)
    {
        var taken = pieces.Find(taken => taken.piece == inPiece);
        pieces.Remove(taken);
        Need<BlocksSystem>().RestoreBlocks(taken.name, [inPiece]);
    }

    /// <summary>The whole screen takes no input and the template is not seen until the last piece has its place.</summary>
    void Generate()
    {
        StopBuilding();
        RemoveBlocks();
        isInTutorial = false;
        isAppearing = true;
        CanvasGroup.Alpha = 0;
        Application.Interactive = false;
        try
        {
            if (ExerciseAssets.WhatIsMissing(GetType().Name, Question) is { } missing) throw Unplayable(missing);
            Build();
            GenerateCompleted();
            // However far somebody has read the question before.
            foreach (var view in Object.GetAll<ScrollView>(inInactive: true).Where(static view => view.Vertical)) view.VerticalPosition = 1;
        }
        catch (Exception error)
        {
            if (error is not BadQuestion) Host.Log.Exception(error);
            Fail(error.Message);
            return;
        }
        Appear();
    }

    // Whoever knows the answer already need not wait until the last piece is quite there.
    void Appear()
    {
        if (FadeIn > 0) CanvasGroup.FadeTo(1, FadeIn);
        else CanvasGroup.Alpha = 1;
        Ready();
    }

    void Ready()
    {
        isAppearing = false;
        Application.Interactive = true;
        IsReady = true;
        OnReady?.Invoke();
        // A tutorial has begun, or somebody has asked for another question. Behind its situation the question is silent.
        if (IsReady && !isInTutorial && IPlay.Current?.Precedes(Question) != true) ReadAloud();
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
        Host.Tweens.Kill(CanvasGroup);
        if (!isAppearing) return;
        isAppearing = false;
        Application.Interactive = true;
    }

    // The next scene has a lock of its own.
    public override void ReleaseReferences()
    {
        base.ReleaseReferences();
        isAppearing = false;
    }

    /// <summary>Gives every piece back to the pool.</summary>
    public virtual void RemoveBlocks()
    {
        var blocks = Application.GetSystem<BlocksSystem>();
        foreach (var kind in pieces.GroupBy(static p => p.name, static p => p.piece)) blocks?.RestoreBlocks(kind.Key, kind.ToList());
        pieces.Clear();
    }
}
