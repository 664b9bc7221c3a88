/*
 * Turns a drag into a slot and reports it; the owning DraggableOption then decides where the
 * picture goes. DragBlock's events start, feed and end the SlotFinder, whose changes of target
 * move the highlight between slots.
 */
using System.Numerics;
using Norvel.Ui;

namespace Norvel.Exercises.Pieces;

/// <summary>The picture of a <see cref="DraggableOption"/>, which pupils drag into a slot and back.</summary>
public sealed class DraggableImage : BlockBase
{
    const float Corner = 24, PicturePart = 0.7f, SlotPart = 0.3f;

    SlotFinder finder = null!;
    Image picture = null!;

    /// <summary>Raised when the pupil drops the picture, with the slot below it; null outside all slots.</summary>
    public event Action<SlotDropBlock?>? OnDropped;
    public event Action? OnTap;

    public DragBlock Drag { get; private set; } = null!;
    public Picture? Picture { get => picture.Picture; set => picture.Picture = value; }

    public static DraggableImage Build(Builder inInside)
    {
        var piece = inInside.Add<DraggableImage>("Carried");
        piece.Drag = piece.Object.Add<DragBlock>();
        piece.finder = SlotFinder.AddTo(piece.Object);
        var face = piece.Inside().Button("Face", Look.Paper, Corner).Fill();
        face.TakesFocus = false;
        piece.picture = face.Inside().Image("Picture").Untouchable();
        piece.Dress = face.Get<Box>()!.AsPiece(null, 7, 4);
        piece.Dress.MarkOnCorner = true;
        piece.Dress.MarkSize = 38;
        face.OnClick += () => piece.OnTap?.Invoke();
        piece.Listen();
        return piece;
    }

    void Listen()
    {
        Drag.onDrag += () =>
        {
            Lift();
            finder.Begin();
        };
        Drag.onMove += finder.Seek;
        // Without a subscriber, ?. skips the argument too, so finder.End runs here only while
        // OnDropped has a listener.
        Drag.onDrop += () => OnDropped?.Invoke(PlaceOf(finder.End()));
        // The old target is cleared first: a slot and the box showing it give the same
        // SlotDropBlock, which must stay highlighted when the drag passes between them.
        finder.OnTargetChanged += static (before, now) =>
        {
            PlaceOf(before)?.ShowTarget(false);
            PlaceOf(now)?.ShowTarget(true);
        };
    }

    /// <summary>
    /// A box stands for the slot it shows; a column has none, so a drop there gives null, as
    /// outside.
    /// </summary>
    static SlotDropBlock? PlaceOf(SceneObject? inTarget) => inTarget?.Get<SlotDropBlock>() ?? inTarget?.Get<DragAnswerBlocksHolder>()?.Slot;

    public void Resize(float inSide)
    {
        Rect.Size = new Vector2(inSide);
        // For a side of 200, the search area measures 60 and the picture 140.
        finder.AreaSize = new Vector2(SlotPart * inSide);
        picture.Size(PicturePart * inSide, PicturePart * inSide).At(Anchor.Center, 0, 3);
    }

    /// <summary>Ends a drag that is still under way.</summary>
    internal void EndDrag()
    {
        Drag.Cancel();
        finder.End();
    }

    public override void ResetBlock() => EndDrag();
    public override bool IsCorrect() => true;
}
