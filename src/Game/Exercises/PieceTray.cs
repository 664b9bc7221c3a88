using System.Numerics;
using Norvel.App;
using Norvel.Engine;
using Norvel.Ui;
using SkiaSharp;

namespace Norvel.Exercises;

/// <summary>The tray that pieces are taken from, at the lower edge of the card. A held piece leaves a hole; once it lies elsewhere the tray closes up. Each piece has its own place to come back to.</summary>
public sealed class PieceTray : SceneBehaviour
{
    const float Inner = 24, RowHeight = 100, LargestHeight = 232, SmallestScale = 0.62f;

    readonly List<BlockBase> order = [];
    Box hole = null!;

    public CustomGridLayout options = null!;

    public static PieceTray Build(Builder inInside)
    {
        var ground = inInside.Box("Tray", Look.Sand, 28).Edge(Anchor.Bottom, RowHeight + 2 * Inner).Untouchable();
        var tray = ground.Object.Add<PieceTray>();
        tray.hole = ground.Inside().Box("Hole", new SKColor(0xFFE6DAC3), 24).Untouchable().Hidden();
        tray.options = ground.Inside().Add<CustomGridLayout>("Options");
        tray.options.alignment = Alignment.MiddleCenter;
        tray.options.spacing = new Vector2(28, 8);
        return tray;
    }

    /// <summary>Mixes the pieces. All of them lie in the tray now.</summary>
    public void Shuffle()
    {
        options.Rect.ShuffleSiblingIndexes();
        order.Clear();
        order.AddRange(options.Object.Children.Select(static child => child.Get<BlockBase>()!));
        Fit();
    }

    /// <summary>Makes the tray as high as the pieces need: one row if they can be read then, else several.</summary>
    public void Fit()
    {
        for (var scale = 1f; ; scale -= 0.06f)
        {
            options.Rect.Scale = new Vector2(scale);
            options.Rect.Size = new Vector2((Rect.Width - 2 * Inner) / scale, RowHeight);
            options.UpdateLayout();
            var rows = options.LineCount;
            var height = scale * (rows * RowHeight + (rows - 1) * options.spacing.Y) + 2 * Inner;
            if (rows > 1 && height > LargestHeight && scale > SmallestScale) continue;
            this.Edge(Anchor.Bottom, MathF.Max(height, RowHeight + 2 * Inner));
            return;
        }
    }

    /// <summary>The piece is taken into the hand.</summary>
    public void Lend(BlockBase inPiece)
    {
        var rect = inPiece.Rect;
        hole.Rect.Position = rect.Position;
        hole.Rect.Size = inPiece.Dress.Face.Rect.Size * options.Rect.Scale;
        hole.Object.Active = true;
    }

    /// <summary>The piece glides back to where it lay.</summary>
    public void TakeBack(BlockBase inPiece)
    {
        inPiece.Object.SetParent(options.Object, inKeepPlace: true);
        var place = order.IndexOf(inPiece);
        inPiece.Object.SiblingIndex = options.Object.Children.Count(child => child != inPiece.Object && order.IndexOf(child.Get<BlockBase>()!) < place);
        CloseUp();
    }

    public void CloseUp()
    {
        hole.Object.Active = false;
        var before = options.Object.Children.Select(static child => child.Rect.LocalPosition).ToArray();
        options.UpdateLayout();
        for (var i = 0; i < before.Length; i++)
        {
            var rect = options.Object.Children[i].Rect;
            var place = rect.AnchoredPosition;
            rect.LocalPosition = before[i];
            rect.Object.Get<BlockBase>()!.Settle(place);
        }
    }

    public override void ReleaseReferences() => order.Clear();
}
