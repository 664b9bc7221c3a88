namespace Norvel.Exercises.Pieces;

/// <summary>What is stored with a typed field on a picture. Its place is stored with the field itself.</summary>
public struct QuizFieldSettings
{
    /// <summary>1 for fields of the usual size; 0 where the record says nothing.</summary>
    public float scale;
}
