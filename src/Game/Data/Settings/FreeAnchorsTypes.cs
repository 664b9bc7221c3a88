namespace Norvel.Data;

/// <summary>The points of its parent to which a rectangle can be anchored.</summary>
public enum FreeAnchorsTypes
{
    Undefined = 0, MiddleCenter = 1, TopCenter = 2, BottomCenter = 3, MiddleLeft = 4, TopLeft = 5, TopRight = 6,
    BottomLeft = 7, BottomRight = 8, MiddleRight = 9,
}
