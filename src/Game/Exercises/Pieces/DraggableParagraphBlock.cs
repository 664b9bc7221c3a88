using System.Numerics;
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Exercises.Pieces;

/// <summary>A word that pupils drag into a gap. Equal words are interchangeable. A tap plays the word's voice.</summary>
public partial class DraggableParagraphBlock : CarriedBlock
{
    /// <summary>The id of words that belong in no gap.</summary>
    public const int Decoy = -1;

    const float Height = 100, Margin = 72, SmallestWidth = 100, LargestWidth = 1200;

    int wordId;
    Image spoken = null!;

    public MultiStyleText multiStyleText = null!;
    /// <summary>The word's voice clip; 0 if there is none.</summary>
    public int audioId;

    /// <summary>The text of the word. If the word can only be heard, this is a text with the number of its voice clip.</summary>
    public string Content { get; private set; } = "";
    public override int ParentID => wordId;

    public void Initialize(string inContent, int inAudioId, int inWordId, LayoutType inLayout, bool hasMathExpression)
    {
        Listen();
        var words = ArabicText.WithoutSide(inContent);
        (Content, audioId, wordId) = (QuizFieldModel.SignOf(words, inAudioId), inAudioId, inWordId);
        (spoken.Object.Active, spoken.Mirrored) = (Content != words, inLayout == LayoutType.RTL);
        multiStyleText.SetText(inContent, MultiStyleText.KindFor(inLayout, hasMathExpression), inLayout);
        BindTap(inAudioId > 0, () => PlayAudioWithId(audioId));
        RemoveHighlight();
    }

    public virtual void SetAutoSize()
    {
        var width = MathF.Max(multiStyleText.SetAutoWidth().X + Margin, SmallestWidth);
        // A longer word gets smaller letters.
        var isLong = width > LargestWidth;
        width = MathF.Min(width, LargestWidth);
        Resize(new Vector2(width, Height));
        if (isLong) multiStyleText.Fill(Margin / 2, 0, Margin / 2);
    }

    protected void Resize(Vector2 inSize)
    {
        Rect.Size = inSize;
        TriggerSize = 0.7f * inSize;
        multiStyleText.StretchAll();
        audioAnimations!.FitGlow(inSize - 2 * new Vector2(Side, Edge));
    }

    public void UpdateFontSize(float inSize)
    {
        multiStyleText.SetFontSize(MathF.Truncate(inSize));
        SetAutoSize();
    }

    public void RemoveHighlight() => Dress.State = PieceState.ToUse;
    public void HighlightElement() => Dress.State = PieceState.Placed;

    public override bool IsCorrect() => (Place as SlotParagraphBlock)?.IsCorrect() ?? ParentID == Decoy;
}
