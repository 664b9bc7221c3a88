using Norvel.Ui;

namespace Norvel.Exercises;

/// <summary>A slot for one carried piece. When another piece takes the slot, the previous one returns to the tray.</summary>
public abstract class PlaceBlock : BlockBase, IPiecePlace
{
    public event Action? OnAttach;

    public CarriedBlock? Block { get; private set; }
    public bool IsConnected => Block != null;
    /// <summary>The part of the slot in whose middle the piece lies.</summary>
    public virtual Component Holder => this;

    public override void Initialize(QuizFieldModel inQuizFieldModel)
    {
        base.Initialize(inQuizFieldModel);
        ResetState();
    }

    public void Attach(CarriedBlock inPiece)
    {
        if (Block != inPiece) Block?.Disconnect(inSwap: true);
        Block = inPiece;
        inPiece.PutInto(this, Holder);
        Changed();
        OnAttach?.Invoke();
    }

    public void Disconnect(CarriedBlock inPiece)
    {
        if (Block == inPiece) ResetState();
    }

    /// <summary>Marks the slot as empty, without moving the piece that it held.</summary>
    public void ResetState()
    {
        Block = null;
        Dress.State = PieceState.Gap;
        Changed();
    }

    /// <summary>Called after a piece was placed, and whenever the slot is marked as empty.</summary>
    protected virtual void Changed() { }

    public void ShowTarget(bool inIsTarget)
    {
        Dress.State = inIsTarget ? PieceState.Target : PieceState.Gap;
        if (Block != null) Block.Dress.State = inIsTarget ? PieceState.Target : PieceState.Placed;
    }

    public override void ResetBlock()
    {
        OnAttach = null;
        ResetState();
    }
}
