namespace Norvel.Exercises.Pieces;

/// <summary>Which side of its field a card shows: the origin the first, the target the second.</summary>
public enum CardType { Target = 0, Origin = 1 }
