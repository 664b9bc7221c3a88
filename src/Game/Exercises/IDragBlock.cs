using System.Numerics;

namespace Norvel.Exercises;

/// <summary>A piece that can lie in a slot, as the slot sees it.</summary>
public interface IDragBlock
{
    /// <summary>A number that tells where the piece belongs. Its meaning depends on the kind of piece.</summary>
    int ParentID { get; }
    /// <summary>Takes the piece out of its slot.</summary>
    void Disconnect();
    float MoveToPlace(Vector2 inTarget, Action? inCallback);
    /// <summary>Takes the piece out of its slot.</summary>
    /// <param name="inSwap">Whether another piece takes over the slot. This makes no difference to the existing pieces.</param>
    void Disconnect(bool inSwap);
}
