using System.Numerics;

namespace Norvel.Exercises;

/// <summary>A piece that can lie in a place, as that place sees it.</summary>
public interface IDragBlock
{
    /// <summary>What places compare; each kind of piece says what it is.</summary>
    int ParentID { get; }
    /// <summary>Leaves its place.</summary>
    void Disconnect();
    float MoveToPlace(Vector2 inTarget, Action? inCallback);
    /// <param name="inSwap">Another piece takes its place.</param>
    void Disconnect(bool inSwap);
}
