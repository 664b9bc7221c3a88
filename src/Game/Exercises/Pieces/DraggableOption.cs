using System.Numerics;
using Norvel.App;
using Norvel.Presentation;
using Norvel.Ui;
using SkiaSharp;

namespace Norvel.Exercises.Pieces;

/// <summary>A picture that belongs in a slot, or in none. A pale copy stays in the row, where the picture can return.</summary>
public sealed class DraggableOption : BlockBase
{
    static readonly SKColor hole = new(0xFFE6DAC3);

    Image shade = null!;
    SlotDropBlock? home;
    IReadOnlyList<DraggableOption> all = [];

    public DraggableImage Card { get; private set; } = null!;
    /// <summary>The slot that holds the picture; null while it lies in the row.</summary>
    public SlotDropBlock? Slot { get; private set; }

    public static DraggableOption Build(Builder inParent)
    {
        var ground = inParent.Box("Option", hole, 24).Untouchable();
        var option = ground.Object.Add<DraggableOption>();
        option.shade = ground.Inside().Image("Shade").Untouchable();
        option.shade.Color = SKColors.White.WithAlpha(89);
        option.Card = DraggableImage.Build(ground.Inside());
        option.Card.OnDropped += option.Put;
        option.Card.OnTap += () => { if (option.Slot != null) option.Put(null); };
        return option;
    }

    public override void Initialize(QuizFieldModel inQuizFieldModel)
    {
        base.Initialize(inQuizFieldModel);
        shade.Picture = Card.Picture = Application.GetChapterIcon(inQuizFieldModel.iconA);
        ResetDraggable();
    }

    public void Resize(float inSide)
    {
        Rect.Size = new Vector2(inSide);
        shade.Size(0.7f * inSide, 0.7f * inSide);
        Card.Resize(inSide);
    }

    /// <summary>Puts the picture into a slot or, for null, back into the row.</summary>
    void Put(SlotDropBlock? inSlot)
    {
        if (inSlot == null) ResetDraggable();
        else
        {
            PutInto(inSlot);
            AudioSystem.Play(AudioList.MajorButtonClick);
        }
    }

    internal void PutInto(SlotDropBlock inSlot)
    {
        Card.EndDrag();
        if (Slot != inSlot) Slot?.RemoveBlock(this);
        Slot = inSlot;
        inSlot.AddBlock(this);
        Card.Dress.State = PieceState.Placed;
    }

    /// <summary>Lets the picture glide back into the row.</summary>
    public void ResetDraggable()
    {
        Card.EndDrag();
        var before = Slot;
        Slot = null;
        Card.Object.SetParent(Object, inKeepPlace: true);
        Card.GlideTo(Vector2.Zero);
        Card.Dress.State = PieceState.ToUse;
        before?.RemoveBlock(this);
    }

    /// <param name="inHome">The slot in which the picture belongs; null if it belongs in none.</param>
    /// <param name="inAll">All pictures of the question.</param>
    public void BelongsTo(SlotDropBlock? inHome, IReadOnlyList<DraggableOption> inAll) => (home, all) = (inHome, inAll);

    public override bool IsCorrect() => this.IsRight(all, static option => (option.Model!.iconA, option.Slot), all.Select(static option => (option.Model!.iconA, option.home)));

    public override void SetColor() => Card.Dress.State = IsCorrect() ? PieceState.Right : PieceState.Wrong;

    /// <summary>Moves the picture where it belongs. A picture that belongs in no slot returns to the row and is marked as wrong.</summary>
    /// <param name="inSlot">The slot in which the picture belongs.</param>
    public void SetCorrection(SlotDropBlock? inSlot)
    {
        if (inSlot != null) PutInto(inSlot);
        else ResetDraggable();
        Card.Dress.State = inSlot != null ? PieceState.Right : PieceState.Wrong;
    }

    public override void ResetBlock()
    {
        ResetDraggable();
        Host.Tweens.KillTree(Card.Object);
        Card.Rect.AnchoredPosition = Vector2.Zero;
        Card.Rect.Scale = Vector2.One;
        Card.Rect.Angle = 0;
    }
}
