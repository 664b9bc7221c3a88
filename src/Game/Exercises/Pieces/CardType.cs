namespace Norvel.Exercises.Pieces;

/// <summary>The two cards of a pair are created from one field: the origin shows its first text and picture, the target the second ones.</summary>
public enum CardType { Target = 0, Origin = 1 }
