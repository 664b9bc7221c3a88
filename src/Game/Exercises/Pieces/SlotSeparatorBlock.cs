using System.Numerics;
using Norvel.Ui;

namespace Norvel.Exercises.Pieces;

/// <summary>Between two words that touch. It opens for a separator.</summary>
public sealed class SlotSeparatorBlock : PlaceBlock
{
    const float Closed = 0.15f, Open = 46;

    /// <summary>Around the gap, so that nobody has to aim.</summary>
    static readonly Vector2 reach = new(70, 120);

    TriggerArea triggerArea = null!;

    /// <summary>Whether one word ends here.</summary>
    public bool IsSeparator { get; private set; }
    /// <summary>Nothing touches the word there: a separator does no harm, and nobody misses one.</summary>
    public bool EndsRow => Object.Parent!.Children.ElementAtOrDefault(Object.SiblingIndex + 1) is null or { Tag: EmptyLine.NewLineTag };
    /// <summary>Whether the answer lacks something without a separator.</summary>
    public bool IsRequired => IsSeparator && !EndsRow;
    /// <summary>It has opened or closed.</summary>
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
            // The word's end is seen only where a held separator would land.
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

    /// <summary>As wide as it will ever be.</summary>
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
