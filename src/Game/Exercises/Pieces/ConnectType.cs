namespace Norvel.Exercises.Pieces;

/// <summary>Where a line ends, and where it begins.</summary>
public enum ConnectType { Target = 0, Origin = 1 }
