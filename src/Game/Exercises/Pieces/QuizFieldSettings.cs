namespace Norvel.Exercises.Pieces;

/// <summary>The stored settings of a text field on a picture. The position is stored in the field itself.</summary>
public struct QuizFieldSettings
{
    /// <summary>1 is the usual size. 0 means that the record contains no size.</summary>
    public float scale;
}
