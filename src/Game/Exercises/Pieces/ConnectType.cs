namespace Norvel.Exercises.Pieces;

/// <summary>Whether a line ends or begins at a piece.</summary>
public enum ConnectType { Target = 0, Origin = 1 }
