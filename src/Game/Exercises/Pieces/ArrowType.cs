namespace Norvel.Exercises.Pieces;

/// <summary>A step of a way. The number counts quarter turns to the left.</summary>
public enum ArrowType { Right = 0, Up = 1, Left = 2, Down = 3, Delete = 4 }
