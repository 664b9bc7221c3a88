using System.Numerics;
using Norvel.Engine;
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Exercises.Pieces;

/// <summary>A word to drag into a gap. Equal words may change their gaps. A tap speaks it.</summary>
public partial class DraggableParagraphBlock : BlockBase, IDragBlock
{
    /// <summary>The id of words that belong into no gap.</summary>
    public const int Decoy = -1;

    const float Height = 100, Margin = 72, SmallestWidth = 100, LargestWidth = 1200;

    string wordWithoutMarks = "";
    LayoutType layout;
    MultiTypeText type;
    DragBlock drag = null!;
    SlotFinder finder = null!;
    SlotParagraphBlock? slot;

    public MultiStyleText multiStyleText = null!;
    /// <summary>0 for a word without a voice.</summary>
    public int audioId;

    /// <summary>The word left its gap, or was let go beside all of them.</summary>
    public event Action<DraggableParagraphBlock>? OnReturnToOptions;

    public string Content { get; private set; } = "";
    public int ParentID { get; private set; }

    public void Initialize(string inContent, int inAudioId, int inWordId, LayoutType inLayout, bool hasMathExpression)
    {
        drag.ClearListeners();
        finder.Reset();
        drag.onDrag += OnDrag;
        drag.onMove += finder.Seek;
        drag.onDrop += OnDrop;
        finder.OnTargetChanged += static (before, now) =>
        {
            before?.Get<SlotParagraphBlock>()?.ShowTarget(false);
            now?.Get<SlotParagraphBlock>()?.ShowTarget(true);
        };
        (Content, audioId, ParentID, layout) = (inContent, inAudioId, inWordId, inLayout);
        wordWithoutMarks = ArabicText.StripMarks(inContent);
        type = MultiStyleText.KindFor(inLayout, hasMathExpression);
        multiStyleText.SetText(inContent, type, layout);
        BindTap(inAudioId > 0, () => PlayAudioWithId(audioId));
        Dress.Reading = new(inLayout);
        RemoveHighlight();
    }

    public virtual void SetAutoSize()
    {
        var width = MathF.Max(multiStyleText.SetAutoWidth().X + Margin, SmallestWidth);
        if (type != MultiTypeText.Plain && !ArabicWidths.IsNumber(Content))
            width = MathF.Max(width * ArabicWidths.PartKept(wordWithoutMarks.Length), SmallestWidth);
        // A longer word is written smaller.
        var isLong = width > LargestWidth;
        width = MathF.Min(width, LargestWidth);
        Resize(new Vector2(width, Height));
        if (isLong) multiStyleText.Fill(Margin / 2, 0, Margin / 2);
    }

    protected void Resize(Vector2 inSize)
    {
        Rect.Size = inSize;
        finder.AreaSize = 0.7f * inSize;
        multiStyleText.StretchAll();
        audioAnimations!.FitGlow(inSize - 2 * new Vector2(Side, Edge));
    }

    public void UpdateFontSize(float inSize)
    {
        multiStyleText.SetFontSize(MathF.Truncate(inSize));
        SetAutoSize();
    }

    void OnDrag()
    {
        Object.GetUpwards<PieceTray>()?.Lend(this);
        Lift();
        // The gap is free at once: let go over it, the word falls back into it.
        slot?.Disconnect(this);
        slot = null;
        finder.Begin();
    }

    void OnDrop()
    {
        if (finder.End()?.Get<SlotParagraphBlock>() is not { } target)
        {
            Disconnect();
            return;
        }
        target.Attach(this);
        AudioSystem.Play(AudioList.MajorButtonClick);
    }

    /// <summary>Out of the hand, should it still be there.</summary>
    void LetGo()
    {
        drag.Cancel();
        finder.End();
    }

    internal void PutInto(SlotParagraphBlock inSlot)
    {
        LetGo();
        if (slot != inSlot) slot?.Disconnect(this);
        slot = inSlot;
        Object.SetParent(inSlot.Object, inKeepPlace: true);
        Settle(Vector2.Zero);
        Dress.State = PieceState.Placed;
    }

    public void RemoveHighlight() => Dress.State = PieceState.ToUse;
    public void HighlightElement() => Dress.State = PieceState.Placed;

    public override bool IsCorrect() => slot?.IsCorrect() ?? ParentID == Decoy;
    public override void SetColor() => Dress.State = IsCorrect() ? PieceState.Right : PieceState.Wrong;

    /// <summary>Goes into the gap where it belongs, if there is one.</summary>
    public void SetCorrectAnswer(SlotParagraphBlock? inSlot)
    {
        inSlot?.Attach(this);
        Dress.State = inSlot != null ? PieceState.Right : PieceState.Wrong;
    }

    public void Disconnect()
    {
        LetGo();
        slot?.Disconnect(this);
        slot = null;
        RemoveHighlight();
        OnReturnToOptions?.Invoke(this);
    }

    public void Disconnect(bool inSwap) { }

    public override void ResetBlock()
    {
        slot = null;
        drag.ClearListeners();
        finder.Reset();
        OnReturnToOptions = null;
    }
}
