using Norvel.App;

namespace Norvel.Exercises;

// Creates the pieces of a question and returns them to the pool.
partial class TemplateBase
{
    readonly List<(BlockName name, BlockBase piece)> pieces = [];
    // True while the question is being built. The screen is locked during that time.
    bool isAppearing;

    /// <summary>Takes the pieces that the question needs from the pool and prepares them.</summary>
    protected abstract void Build();
    /// <summary>Arranges the pieces. Called when all of them exist.</summary>
    public abstract void GenerateCompleted();

    /// <summary>How many seconds the finished question takes to fade in. It can be answered during that time.</summary>
    protected virtual float FadeIn => 0;

    /// <summary>Takes an idle piece from the pool and puts it below a parent. It returns to the pool when the question ends.</summary>
    protected internal T Take<T>(BlockName inName, Component inParent) where T : BlockBase
    {
        var piece = Need<BlocksSystem>().GetBlock<T>(inName, inParent.Object);
        pieces.Add((inName, piece));
        return piece;
    }

    /// <summary>Returns a piece to the pool while the question continues.</summary>
    protected void GiveBack(BlockBase inPiece)
    {
        var taken = pieces.Find(taken => taken.piece == inPiece);
        pieces.Remove(taken);
        Need<BlocksSystem>().RestoreBlocks(taken.name, [inPiece]);
    }

    /// <summary>Builds the question. The exercise stays hidden and the whole screen takes no input until the last piece is in place.</summary>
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
            // A question begins at the top, even if the pupil scrolled it before.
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

    // Input is possible at once: pupils who know the answer needn't wait for the end of the fade-in.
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
        // A handler may have started a tutorial or opened another question. A question that is still hidden by its situation stays silent.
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

    // When the scene closes, its screen lock ends with it. A later call of StopBuilding must not unlock the next scene.
    public override void ReleaseReferences()
    {
        base.ReleaseReferences();
        isAppearing = false;
    }

    /// <summary>Returns all pieces to the pool.</summary>
    public virtual void RemoveBlocks()
    {
        var blocks = Application.GetSystem<BlocksSystem>();
        foreach (var kind in pieces.GroupBy(static p => p.name, static p => p.piece)) blocks?.RestoreBlocks(kind.Key, kind.ToList());
        pieces.Clear();
    }
}
