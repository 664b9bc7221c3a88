using Norvel.Ui;

namespace Norvel.Exercises;

/// <summary>
/// The base of exercises in which pupils drag pieces from a tray into slots, one into each. A subclass creates pieces and slots (mostly with <see
/// cref="Offer"/> and <see cref="MakePlace"/>), arranges the slots and implements <see cref="Belongs"/>. This class judges the answer, shows the right
/// one and restarts the exercise.
/// </summary>
public abstract class PlaceTemplate<TPiece, TPlace> : TemplateBase where TPiece : CarriedBlock where TPlace : PlaceBlock
{
    protected readonly List<TPlace> slots = [];
    protected readonly List<TPiece> pieces = [];

    public PieceTray options = null!;

    /// <summary>Adds a piece for a field to the tray, and its voice to those that are read aloud.</summary>
    protected TPiece Offer(BlockName inName, QuizFieldModel inField)
    {
        var piece = Take<TPiece>(inName, options.Options);
        piece.Initialize(inField);
        AddVoice(inField.textAVocal, piece.audioAnimations);
        Add(piece);
        return piece;
    }

    /// <summary>Creates the slot where the piece of a field belongs.</summary>
    protected TPlace MakePlace(BlockName inName, Component inParent, QuizFieldModel inField)
    {
        var slot = Take<TPlace>(inName, inParent);
        slot.Initialize(inField);
        Add(slot);
        return slot;
    }

    protected void Add(TPlace inSlot)
    {
        inSlot.OnAttach += UpdateHolders;
        slots.Add(inSlot);
    }

    protected void Add(TPiece inPiece)
    {
        inPiece.OnReturnToOptions += piece =>
        {
            options.TakeBack(piece);
            if (!options.IsChanging) ArrangePlaces();
        };
        pieces.Add(inPiece);
    }

    void UpdateHolders()
    {
        if (options.IsChanging) return;
        options.CloseUp();
        ArrangePlaces();
    }

    /// <summary>Called after pieces were placed or taken back, to arrange slots whose size depends on their piece.</summary>
    protected virtual void ArrangePlaces() { }

    protected abstract bool Belongs(TPiece inPiece, TPlace inSlot);

    public override bool GetResult() => slots.TrueForAll(static slot => slot.IsCorrect());
    public override bool OnlyLacksSomething => slots.TrueForAll(static slot => !slot.IsConnected || slot.IsCorrect());
    public override bool IsFinished() => slots.TrueForAll(static slot => slot.IsConnected);

    public override void HighlightAnswers(bool recheckIsCorrect)
    {
        foreach (var slot in slots) slot.Block?.SetColor();
    }

    public override void ShowCorrectAnswer() => options.ArrangeOnce(FillIn, UpdateHolders);

    void FillIn()
    {
        foreach (var piece in pieces) piece.Disconnect();
        foreach (var piece in pieces) piece.SetCorrectAnswer(slots.Find(slot => !slot.IsConnected && Belongs(piece, slot)));
    }

    public override void RestartTemplate() => Empty(options.ShuffleAgain);
    protected override void ClearAnswer() => Empty(options.CloseUp);

    void Empty(Action inArrange)
    {
        options.ArrangeOnce(TakeBack, inArrange);
        ArrangePlaces();
    }

    protected virtual void TakeBack()
    {
        foreach (var piece in pieces) piece.Disconnect();
    }

    public override void RemoveBlocks()
    {
        base.RemoveBlocks();
        slots.Clear();
        pieces.Clear();
    }

    /// <summary>
    /// Carries one piece to a slot, from where the piece returns to the tray. If possible it is a wrong piece, so that the tutorial doesn't reveal the
    /// answer. The piece isn't attached to the slot, because the pupil would think that it belongs there.
    /// </summary>
    protected override List<HandPosition> ShowHow()
    {
        // Pieces that are scrolled out of view can't be shown.
        var seen = pieces.FindAll(static piece => !SlotFinder.IsHidden(piece.Rect));
        if (slots.Count == 0 || seen.Count == 0) return [];
        var slot = slots[0];
        var piece = seen.Find(piece => !Belongs(piece, slot)) ?? seen[0];
        return
        [
            new HandPosition(LowerEdge(piece)),
            new HandPosition(LowerEdge(slot.Holder), piece.Disconnect, () => piece.TravelTo(slot.Holder, 1.35f))
        ];
    }
}
