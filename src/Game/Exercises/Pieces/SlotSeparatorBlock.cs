using System.Numerics;
using Norvel.Ui;

namespace Norvel.Exercises.Pieces;

/// <summary>The slot after a part of a text without spaces, where a word may end. It widens to hold a separator.</summary>
public sealed class SlotSeparatorBlock : PlaceBlock
{
    const float Closed = 0.15f, Open = 46;

    /// <summary>The touch area is larger than the slot, so that pupils needn't aim exactly.</summary>
    static readonly Vector2 reach = new(70, 120);

    TriggerArea triggerArea = null!;

    /// <summary>Whether a separator belongs here, because a word ends.</summary>
    public bool IsSeparator { get; private set; }
    /// <summary>Whether this is the last slot of its row, where a separator is neither needed nor wrong.</summary>
    public bool EndsRow => Object.Parent!.Children.ElementAtOrDefault(Object.SiblingIndex + 1) is null or { Tag: EmptyLine.NewLineTag };
    /// <summary>Whether the answer is incomplete without a separator here.</summary>
    public bool IsRequired => IsSeparator && !EndsRow;
    /// <summary>Raised when the slot opens or closes.</summary>
    public event Action? OnResized;

    public static SlotSeparatorBlock Build(Builder inParent)
    {
        var piece = inParent.Add<SlotSeparatorBlock>("Gap").Tagged(SlotFinder.SlotTag);
        piece.triggerArea = piece.Object.Add<TriggerArea>();
        piece.triggerArea.Size = reach;
        var place = piece.Inside().Box("Line", default).Size(DraggableSeparatorBlock.LineWidth, DraggableSeparatorBlock.LineHeight).Untouchable();
        piece.Dress = place.AsPiece(null, 0, 0);
        piece.Dress.Own = DraggableSeparatorBlock.Unseen;
        var line = place.Inside().Add<CutLine>("Cut").Fill();
        line.Color = Look.Sun;
        piece.Dress.OnStateChanged += state =>
        {
            // The line is visible only while a held separator would land here.
            line.Enabled = state == PieceState.Target;
            piece.Changed();
        };
        return piece;
    }

    public void Initialize(bool isSeparator)
    {
        IsSeparator = isSeparator;
        ResetState();
    }

    /// <summary>Gives the slot its largest width.</summary>
    public void Spread() => Rect.Size = new Vector2(Open, StaticSentenceBlock.Height);

    protected override void Changed()
    {
        var size = new Vector2(IsConnected || Dress.State == PieceState.Target ? Open : Closed, StaticSentenceBlock.Height);
        if (Rect.Size == size) return;
        Rect.Size = size;
        OnResized?.Invoke();
    }

    public override bool IsCorrect() => EndsRow || IsSeparator == IsConnected;

    public override void ResetBlock()
    {
        OnResized = null;
        base.ResetBlock();
    }
}
