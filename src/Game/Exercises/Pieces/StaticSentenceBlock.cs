using System.Numerics;
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Exercises.Pieces;

/// <summary>A word, or a part of one, in a text without spaces. The piece is exactly as wide as its letters.</summary>
public sealed class StaticSentenceBlock : BlockBase
{
    public const float Height = 140;

    public MultiStyleText mSText = null!;

    public static StaticSentenceBlock Build(Builder inParent)
    {
        var piece = inParent.Add<StaticSentenceBlock>("Word");
        var text = piece.Inside().Text("Text", "", 92, 700, Look.Ink).Fill();
        text.Wrap = false;
        piece.mSText = text.Object.Add<MultiStyleText>();
        return piece;
    }

    public void Initialize(string inContent, LayoutType inLayout)
    {
        mSText.SetText(inContent, MultiStyleText.KindFor(inLayout, this.IsMath()), inLayout);
        Rect.Size = new Vector2(mSText.Renderer.PreferredWidth, Height);
    }

    public override void ResetBlock() { }
    public override bool IsCorrect() => true;
}
