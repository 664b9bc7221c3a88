using System.Numerics;
using Norvel.App;
using Norvel.Engine;
using Norvel.Presentation.Tweens;

namespace Norvel.Exercises;

/// <summary>
/// Lends answer pieces to templates and keeps the idle ones. The one that has rested longest is lent first, so pieces come back
/// in the order in which they were given back, and always under the name that they were asked for.
/// </summary>
public sealed class BlocksSystem : AppSystem
{
    readonly Dictionary<BlockName, Queue<BlockBase>> idle = [];

    /// <summary>Hands out a piece below a parent: an idle one at once, a new one a moment later.</summary>
    /// <param name="inFailed">Told instead of the user when the piece can't be made.</param>
    public void GetBlock(BlockName inName, Action<BlockBase> callback, SceneObject inParent, Action<string>? inFailed = null)
    {
        while (idle.GetValueOrDefault(inName)?.TryDequeue(out var rested) == true)
        {
            if (!rested.IsAlive()) continue;
            rested.Object.SetParent(inParent);
            rested.Object.Active = true;
            callback(rested);
            return;
        }
        var loader = new AssetLoader<BlockBase>();
        loader.OnFailed += inFailed ?? (static error => LoadFailure.Show("Block", error));
        loader.OnComplete += callback;
        loader.Instantiate(GetReference(inName), inParent);
    }

    public string GetReference(BlockName inName) => ExerciseAssets.KeyOf(inName);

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

    // What still moves would call back into the next question.
    void Rest(BlockBase inPiece)
    {
        Host.Tweens.KillTree(inPiece.Object);
        TJSystem.KillTree(inPiece.Object);
        inPiece.StopAllRoutines();
        inPiece.ResetBlock();
        inPiece.Object.Active = false;
        inPiece.Object.SetParent(Object);
        inPiece.Rect.Scale = Vector2.One;
        inPiece.Rect.Angles = Vector3.Zero;
    }

    public override void ReleaseReferences() => idle.Clear();
}
