namespace Norvel.Exercises.Pieces;

/// <summary>A word with which pupils build a sentence.</summary>
public sealed class WordBlock : DraggableParagraphBlock
{
    /// <summary>The word's position in the right sentence, from 0; <see cref="DraggableParagraphBlock.Decoy"/> if it doesn't belong there.</summary>
    public int Index => ParentID;

    public static new WordBlock Build(Builder inParent) => Make<WordBlock>(inParent);

    public override bool IsCorrect() => (Place as PhraseRow)?.IsCorrect(this) ?? Index == Decoy;
}
