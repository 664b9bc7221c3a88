using System.Numerics;
using Norvel.Ui;

namespace Norvel.Exercises.Pieces;

/// <summary>A gap of a paragraph. It expects one word and takes any; then it is as wide as that word.</summary>
public class SlotParagraphBlock : PlaceBlock
{
    const float TriggerPart = 0.75f;

    TriggerArea triggerArea = null!;

    /// <summary>All gaps look alike, so that none gives its word away.</summary>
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
    /// <summary>Takes the size of its word, or the usual one while it is empty.</summary>
    public void UpdateSize() => Resize(Word != null ? Word.Rect.SizeDelta - Vector2.One : defaultSlotSize);

    public virtual void Resize(Vector2 inSize)
    {
        Rect.Size = inSize;
        triggerArea.Size = inSize * TriggerPart;
    }

    /// <summary>Whether the word that belongs here lies here. It may as well be another one that reads the same.</summary>
    public override bool IsCorrect() => Word?.Content == CorrectSentence;

    public override void ResetBlock()
    {
        base.ResetBlock();
        ResetSize();
    }
}
