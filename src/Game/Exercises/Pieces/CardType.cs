namespace Norvel.Exercises.Pieces;

/// <summary>Which side of its field a card shows: an origin shows the first side, a target the second.</summary>
public enum CardType { Target = 0, Origin = 1 }
