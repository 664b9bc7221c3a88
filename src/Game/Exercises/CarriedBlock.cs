using System.Numerics;
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Exercises;

/// <summary>A slot that takes carried pieces.</summary>
public interface IPiecePlace
{
    /// <summary>Highlights the slot while a held piece would fall into it.</summary>
    void ShowTarget(bool inIsTarget);
    void Attach(CarriedBlock inPiece);
    /// <summary>Called when the piece has left the slot.</summary>
    void Disconnect(CarriedBlock inPiece);
}

/// <summary>A piece that pupils drag from a <see cref="PieceTray"/> into slots, and back.</summary>
public abstract class CarriedBlock : BlockBase, IDragBlock
{
    DragBlock drag = null!;
    SlotFinder finder = null!;

    /// <summary>The slot that holds the piece; null while the piece lies in the tray or is held.</summary>
    protected IPiecePlace? Place { get; private set; }
    public bool IsPlaced => Place != null;
    /// <summary>Returns the screen position to which the keyboard moves the piece, for slots that hold several pieces.</summary>
    protected Func<Vector2>? NextPlace { set => drag.nextPlace = value; }
    /// <summary>The size of the part of the piece that has to touch a slot.</summary>
    protected Vector2 TriggerSize { set => finder.AreaSize = value; }
    public virtual int ParentID => Model?.id ?? 0;

    /// <summary>Raised when the piece returns to the tray, such as after a drop outside all slots.</summary>
    public event Action<BlockBase>? OnReturnToOptions;

    protected static T Make<T>(Builder inParent, string inName) where T : CarriedBlock, new()
    {
        var piece = inParent.Add<T>(inName);
        piece.drag = piece.Object.Add<DragBlock>();
        piece.finder = SlotFinder.AddTo(piece.Object);
        return piece;
    }

    /// <summary>Makes the piece draggable and removes the handlers of the previous question.</summary>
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
        Object.GetUpwards<PieceTray>()?.ShowHole(this);
        Lift();
        // The slot becomes free at once: it looks empty, and the piece can be dropped there again.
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

    /// <summary>Ends a drag that is still under way.</summary>
    void LetGo()
    {
        drag.Cancel();
        finder.End();
    }

    /// <param name="inHolder">The part of the slot in whose middle the piece comes to rest.</param>
    internal void PutInto(IPiecePlace inPlace, Component inHolder)
    {
        LetGo();
        var before = Place;
        Place = inPlace;
        Object.SetParent(inHolder.Object, inKeepPlace: true);
        GlideTo(Vector2.Zero);
        Dress.State = PieceState.Placed;
        if (before != inPlace) before?.Disconnect(this);
    }

    /// <summary>Moves the piece to a slot as if a hand carried it.</summary>
    internal void TravelTo(Component inPlace, float inSeconds)
    {
        Object.GetUpwards<PieceTray>()?.ShowHole(this);
        TravelTo(inPlace.Rect, inSeconds);
    }

    /// <summary>Whether the piece looks like that of another field. Such pieces may swap their slots, because pupils can't tell them apart.</summary>
    public bool IsLike(QuizFieldModel inField) => Model is { } mine && (mine.id == inField.id || (mine.iconA, mine.SignA) == (inField.iconA, inField.SignA));

    public override void SetColor() => Dress.State = IsCorrect() ? PieceState.Right : PieceState.Wrong;

    /// <summary>Puts the piece into its right slot. A piece that belongs in no slot is marked as wrong.</summary>
    public void SetCorrectAnswer(IPiecePlace? inPlace)
    {
        if (inPlace == null)
        {
            Dress.State = PieceState.Wrong;
            return;
        }
        Object.GetUpwards<PieceTray>()?.MoveBehindSlots();
        inPlace.Attach(this);
        SetColor();
    }

    public void Disconnect()
    {
        LetGo();
        var before = Place;
        Place = null;
        Dress.State = PieceState.ToUse;
        // As in a drag, the piece leaves its slot first: the calls below then arrange the remaining pieces.
        MoveToTop();
        before?.Disconnect(this);
        OnReturnToOptions?.Invoke(this);
    }

    public void Disconnect(bool inSwap) => Disconnect();

    public override void ResetBlock()
    {
        Place = null;
        drag.ClearListeners();
        finder.Reset();
        OnReturnToOptions = null;
    }
}
