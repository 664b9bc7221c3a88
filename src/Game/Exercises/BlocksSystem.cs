using System.Numerics;
using Norvel.App;

namespace Norvel.Exercises;

/// <summary>A pool of answer pieces with one queue for each name. Pieces are reused in the order in which they were returned.</summary>
public sealed class BlocksSystem : AppSystem
{
    readonly Dictionary<BlockName, Queue<BlockBase>> idle = [];

    /// <summary>Returns an idle piece or creates one, below the given parent.</summary>
    public T GetBlock<T>(BlockName inName, SceneObject inParent) where T : BlockBase
    {
        while (idle.GetValueOrDefault(inName)?.TryDequeue(out var rested) == true)
        {
            if (!rested.IsAlive()) continue;
            rested.Object.SetParent(inParent);
            rested.Object.Active = true;
            return (T)rested;
        }
        var made = Host.Assets.Create(ExerciseAssets.KeyOf(inName), inParent);
        made.Rect.Scale = Vector2.One;
        return made as T ?? throw new InvalidOperationException($"The piece {inName} is a {made.GetType().Name}, not a {typeof(T).Name}");
    }

    public void RestoreBlocks<T>(BlockName inBlockType, IReadOnlyCollection<T>? inBlocks) where T : BlockBase
    {
        if (inBlocks is not { Count: > 0 })
        {
            Log("(RESTORE) inBlocks are Empty!");
            return;
        }
        if (!idle.TryGetValue(inBlockType, out var rested)) idle[inBlockType] = rested = new();
        foreach (var piece in inBlocks)
        {
            if (!piece.IsAlive()) continue;
            Rest(piece);
            rested.Enqueue(piece);
        }
    }

    // Stops animations and routines first: their callbacks would otherwise run during the next question.
    void Rest(BlockBase inPiece)
    {
        Host.Tweens.KillTree(inPiece.Object);
        inPiece.StopAllRoutines();
        inPiece.ResetBlock();
        inPiece.Object.Active = false;
        inPiece.Object.SetParent(Object);
        inPiece.Rect.Scale = Vector2.One;
        inPiece.Rect.Angles = Vector3.Zero;
    }

    public override void ReleaseReferences() => idle.Clear();
}
