using Norvel.Exercises;
using Norvel.Exercises.Pieces;

namespace Norvel.Templates;

/// <summary>
/// Words to drag from a tray into gaps. A kind of this sort makes them and says where the gaps are; everything about the answer is done here.
/// </summary>
public abstract partial class GapTemplate : TemplateBase
{
    protected readonly List<SlotParagraphBlock> slots = [];
    /// <summary>In the order of the gaps where they belong.</summary>
    protected readonly List<DraggableParagraphBlock> fieldWords = [];
    protected readonly List<DraggableParagraphBlock> decoyWords = [];

    public PieceTray options = null!;

    protected IEnumerable<DraggableParagraphBlock> Words => fieldWords.Concat(decoyWords);

    protected void Add(SlotParagraphBlock inSlot)
    {
        inSlot.OnAttach += UpdateHolders;
        slots.Add(inSlot);
    }

    void UpdateHolders()
    {
        if (options.IsChanging) return;
        options.CloseUp();
        ArrangeGaps();
    }

    /// <summary>Gaps may have other sizes now.</summary>
    protected virtual void ArrangeGaps() { }

    public override bool GetResult() => slots.TrueForAll(static slot => slot.IsCorrect());
    public override bool IsFinished() => slots.TrueForAll(static slot => slot.IsConnected);

    public override void HighlightAnswers(bool recheckIsCorrect)
    {
        foreach (var slot in slots) slot.Word?.SetColor();
    }

    public override void ShowCorrectAnswer() => options.Together(FillIn, UpdateHolders);

    void FillIn()
    {
        foreach (var slot in slots) slot.ResetState();
        foreach (var word in fieldWords) word.SetCorrectAnswer(FreeSlotFor(word));
        foreach (var decoy in decoyWords)
        {
            decoy.Disconnect();
            decoy.SetCorrectAnswer(FreeSlotFor(decoy));
        }
    }

    SlotParagraphBlock? FreeSlotFor(DraggableParagraphBlock inWord) =>
        slots.Find(slot => !slot.IsConnected && slot.CorrectSentence == inWord.Content);

    public override void RestartTemplate()
    {
        options.Together(() =>
        {
            foreach (var word in Words) word.Disconnect();
            foreach (var slot in slots) slot.ResetSize();
        }, options.ShuffleAgain);
        ArrangeGaps();
    }

    public override void RemoveBlocks()
    {
        base.RemoveBlocks();
        slots.Clear();
        fieldWords.Clear();
        decoyWords.Clear();
    }
}
