namespace Norvel.Exercises.Pieces;

/// <summary>A step of a path. For directions, the number counts quarter turns counterclockwise.</summary>
public enum ArrowType { Right = 0, Up = 1, Left = 2, Down = 3, Delete = 4 }
