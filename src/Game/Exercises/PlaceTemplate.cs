using Norvel.Ui;

namespace Norvel.Exercises;

/// <summary>
/// Pieces to carry from a tray into places, one into each. A kind of this sort offers them (<see cref="Offer"/>, <see cref="MakePlace"/>;
/// or it makes its own and adds them) and says where the places are; everything about the answer is done here.
/// </summary>
public abstract class PlaceTemplate<TPiece, TPlace> : TemplateBase where TPiece : CarriedBlock where TPlace : PlaceBlock
{
    protected readonly List<TPlace> slots = [];
    protected readonly List<TPiece> pieces = [];

    public PieceTray options = null!;

    /// <summary>A piece in the tray that shows a field, with its voice.</summary>
    protected TPiece Offer(BlockName inName, QuizFieldModel inField)
    {
        var piece = Take<TPiece>(inName, options.Options);
        piece.Initialize(inField);
        AddVoice(inField.textAVocal, piece.audioAnimations);
        Add(piece);
        return piece;
    }

    /// <summary>A place where the piece of that field belongs.</summary>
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

    /// <summary>Places may have other sizes now.</summary>
    protected virtual void ArrangePlaces() { }

    protected abstract bool Belongs(TPiece inPiece, TPlace inSlot);

    public override bool GetResult() => slots.TrueForAll(static slot => slot.IsCorrect());
    public override bool IsFinished() => slots.TrueForAll(static slot => slot.IsConnected);

    public override void HighlightAnswers(bool recheckIsCorrect)
    {
        foreach (var slot in slots) slot.Block?.SetColor();
    }

    public override void ShowCorrectAnswer() => options.Together(FillIn, UpdateHolders);

    void FillIn()
    {
        foreach (var piece in pieces) piece.Disconnect();
        foreach (var piece in pieces) piece.SetCorrectAnswer(slots.Find(slot => !slot.IsConnected && Belongs(piece, slot)));
    }

    public override void RestartTemplate()
    {
        options.Together(TakeBack, options.ShuffleAgain);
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

    /// <summary>One piece goes into a place, and back. Where there are others it is a wrong one: the question is still the pupil's own.</summary>
    protected override List<HandPosition> ShowHow()
    {
        // Some may have been scrolled out of sight.
        var seen = pieces.FindAll(static piece => !SlotFinder.IsHidden(piece.Rect));
        if (slots.Count == 0 || seen.Count == 0) return [];
        var slot = slots[0];
        var piece = seen.Find(piece => !Belongs(piece, slot)) ?? seen[0];
        return
        [
            new HandPosition(LowerEdge(piece)),
            new HandPosition(LowerEdge(slot.Holder), () => slot.Attach(piece), () => piece.TravelTo(slot.Holder, 1.35f)),
            new HandPosition(LowerEdge(slot.Holder) - new System.Numerics.Vector2(0, 90), piece.Disconnect)
        ];
    }
}
