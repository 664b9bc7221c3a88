using Norvel.Ui;

namespace Norvel.Exercises;

/// <summary>A place for one carried piece. What lay there goes back to the others.</summary>
public abstract class PlaceBlock : BlockBase, IPiecePlace
{
    public event Action? OnAttach;

    public CarriedBlock? Block { get; private set; }
    public bool IsConnected => Block != null;
    /// <summary>Pieces lie in the middle of it.</summary>
    public virtual Component Holder => this;

    public override void Initialize(QuizFieldModel inQuizFieldModel)
    {
        base.Initialize(inQuizFieldModel);
        ResetState();
    }

    public void Attach(CarriedBlock inPiece)
    {
        if (Block != inPiece) Block?.Disconnect();
        Block = inPiece;
        inPiece.PutInto(this, Holder);
        Changed();
        OnAttach?.Invoke();
    }

    public void Disconnect(CarriedBlock inPiece)
    {
        if (Block == inPiece) ResetState();
    }

    /// <summary>Forgets its piece, wherever that is.</summary>
    public void ResetState()
    {
        Block = null;
        Dress.State = PieceState.Gap;
        Changed();
    }

    /// <summary>A piece has come or gone.</summary>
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
