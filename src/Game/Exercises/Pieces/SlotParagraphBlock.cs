using System.Numerics;
using Norvel.Ui;

namespace Norvel.Exercises.Pieces;

/// <summary>A gap in a paragraph. It has one right word but takes any, and becomes as wide as the word that lies there.</summary>
public class SlotParagraphBlock : PlaceBlock
{
    const float TriggerPart = 0.75f;

    TriggerArea triggerArea = null!;

    /// <summary>All empty gaps have the same size, so that none of them reveals its word.</summary>
    public Vector2 defaultSlotSize = new(200, 100);

    public string CorrectSentence { get; private set; } = "";
    public DraggableParagraphBlock? Word => (DraggableParagraphBlock?)Block;

    public static SlotParagraphBlock Build(Builder inParent) => Make<SlotParagraphBlock>(inParent);

    protected static T Make<T>(Builder inParent) where T : SlotParagraphBlock, new()
    {
        var piece = inParent.Add<T>("Gap").Tagged(SlotFinder.SlotTag);
        piece.Dress = piece.Inside().Box("Face", Look.Sand, 24).Fill(DraggableParagraphBlock.Side, DraggableParagraphBlock.Edge, DraggableParagraphBlock.Side, DraggableParagraphBlock.Edge).Untouchable().AsPiece(null, 0, 4);
        piece.triggerArea = piece.Object.Add<TriggerArea>();
        return piece;
    }

    public void Initialize(string inContent)
    {
        CorrectSentence = ArabicText.WithoutSide(inContent);
        ResetState();
        ResetSize();
    }

    public void ResetSize() => Resize(defaultSlotSize);
    /// <summary>Gives the gap the size of its word, or the default size while it is empty.</summary>
    public void UpdateSize() => Resize(Word != null ? Word.Rect.SizeDelta - Vector2.One : defaultSlotSize);

    public virtual void Resize(Vector2 inSize)
    {
        Rect.Size = inSize;
        triggerArea.Size = inSize * TriggerPart;
    }

    /// <summary>Whether the gap holds the right word, or another one with the same text.</summary>
    public override bool IsCorrect() => Word?.Content == CorrectSentence;

    public override void ResetBlock()
    {
        base.ResetBlock();
        ResetSize();
    }
}
