namespace Norvel.Exercises.Pieces;

/// <summary>A word from which, with others, a sentence is built.</summary>
public sealed class WordBlock : DraggableParagraphBlock
{
    /// <summary>Its place in the right sentence, counted from 0.</summary>
    public int Index => ParentID;

    public static new WordBlock Build(Builder inParent) => Make<WordBlock>(inParent);

    public override bool IsCorrect() => (Place as PhraseRow)?.IsCorrect(this) ?? Index == Decoy;
}
