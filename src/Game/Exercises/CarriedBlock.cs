using System.Numerics;
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Exercises;

/// <summary>What takes carried pieces.</summary>
public interface IPiecePlace
{
    /// <summary>A held piece would land here.</summary>
    void ShowTarget(bool inIsTarget);
    void Attach(CarriedBlock inPiece);
    /// <summary>The piece has gone elsewhere.</summary>
    void Disconnect(CarriedBlock inPiece);
}

/// <summary>A piece that is carried from a <see cref="PieceTray"/> into places, and back.</summary>
public abstract class CarriedBlock : BlockBase, IDragBlock
{
    DragBlock drag = null!;
    SlotFinder finder = null!;

    /// <summary>Where it lies; null in the tray and in the hand.</summary>
    protected IPiecePlace? Place { get; private set; }
    public bool IsPlaced => Place != null;
    /// <summary>Where the keyboard sends it on the screen, for places that hold several.</summary>
    protected Func<Vector2>? NextPlace { set => drag.nextPlace = value; }
    /// <summary>The part of the piece that has to touch a place.</summary>
    protected Vector2 TriggerSize { set => finder.AreaSize = value; }
    public virtual int ParentID => Model?.id ?? 0;

    /// <summary>The piece left its place, or was let go beside all of them.</summary>
    public event Action<BlockBase>? OnReturnToOptions;

    protected static T Make<T>(Builder inParent, string inName) where T : CarriedBlock, new()
    {
        var piece = inParent.Add<T>(inName);
        piece.drag = piece.Object.Add<DragBlock>();
        piece.finder = SlotFinder.AddTo(piece.Object);
        return piece;
    }

    /// <summary>The piece can be carried from now on, and no longer tells the question that had it before.</summary>
    protected void Listen()
    {
        drag.ClearListeners();
        finder.Reset();
        drag.onDrag += OnDrag;
        drag.onMove += finder.Seek;
        drag.onDrop += OnDrop;
        finder.OnTargetChanged += static (before, now) =>
        {
            before?.Get<IPiecePlace>()?.ShowTarget(false);
            now?.Get<IPiecePlace>()?.ShowTarget(true);
        };
    }

    void OnDrag()
    {
        Object.GetUpwards<PieceTray>()?.Lend(this);
        Lift();
        // The place is free at once: let go over it, the piece falls back into it.
        Place?.Disconnect(this);
        Place = null;
        finder.Begin();
    }

    void OnDrop()
    {
        if (finder.End()?.Get<IPiecePlace>() is not { } target)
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

    /// <param name="inHolder">It glides into the middle of this.</param>
    internal void PutInto(IPiecePlace inPlace, Component inHolder)
    {
        LetGo();
        var before = Place;
        Place = inPlace;
        Object.SetParent(inHolder.Object, inKeepPlace: true);
        Settle(Vector2.Zero);
        Dress.State = PieceState.Placed;
        if (before != inPlace) before?.Disconnect(this);
    }

    /// <summary>As if a hand carried it there.</summary>
    internal void TravelTo(Component inPlace, float inSeconds)
    {
        Object.GetUpwards<PieceTray>()?.Lend(this);
        TravelTo(inPlace.Rect, inSeconds);
    }

    /// <summary>Pieces that look alike may change their places: nobody can tell them apart.</summary>
    public bool IsLike(QuizFieldModel inField) => Model is { } mine && (mine.id == inField.id || (mine.iconA, mine.SignA) == (inField.iconA, inField.SignA));

    public override void SetColor() => Dress.State = IsCorrect() ? PieceState.Right : PieceState.Wrong;

    /// <summary>Goes into the place where it belongs, if there is one.</summary>
    public void SetCorrectAnswer(IPiecePlace? inPlace)
    {
        if (inPlace == null)
        {
            Dress.State = PieceState.Wrong;
            return;
        }
        Object.GetUpwards<PieceTray>()?.LetFly();
        inPlace.Attach(this);
        SetColor();
    }

    public void Disconnect()
    {
        LetGo();
        var before = Place;
        Place = null;
        Dress.State = PieceState.ToUse;
        // As under a finger: the place is free and empty before the others hear of the piece, and make room by that.
        ComeOut();
        before?.Disconnect(this);
        OnReturnToOptions?.Invoke(this);
    }

    public void Disconnect(bool inSwap) { }

    public override void ResetBlock()
    {
        Place = null;
        drag.ClearListeners();
        finder.Reset();
        OnReturnToOptions = null;
    }
}
