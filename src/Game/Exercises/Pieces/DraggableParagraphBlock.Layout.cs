using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Exercises.Pieces;

partial class DraggableParagraphBlock
{
    /// <summary>Margins around the visible face, which separate it from the text before and after it.</summary>
    internal const float Edge = 8, Side = 4;

    public static DraggableParagraphBlock Build(Builder inParent) => Make<DraggableParagraphBlock>(inParent);

    protected static T Make<T>(Builder inParent) where T : DraggableParagraphBlock, new()
    {
        var piece = Make<T>(inParent, "Word");
        piece.audioAnimations = piece.Inside().Glow(24).Fill(Side, Edge, Side, Edge);
        // A tap anywhere on the word plays its voice. A separate voice button would be too small to hit.
        piece.audioBtn = piece.Inside().Button("Face", Look.Paper, 24).Fill(Side, Edge, Side, Edge);
        var face = piece.audioBtn.Inside().Group("Above the lip");
        var text = face.Inside().Text("Text", "", 48, 700, Look.Ink).Fill();
        text.Overflow = TextOverflow.Shrink;
        text.Wrap = false;
        piece.spoken = face.Inside().SpokenSign();
        piece.multiStyleText = text.Object.Add<MultiStyleText>();
        piece.Dress = piece.audioBtn.Get<Box>()!.AsPiece(text, 7, 4);
        piece.Dress.Content = face;
        piece.Dress.MarkOnCorner = true;
        piece.Dress.MarkSize = 38;
        piece.Dress.LiesFlatWhenJudged = true;
        piece.audioBtn.TakesFocus = false;
        piece.Object.Add(new StillTells { Press = piece.audioBtn.Click });
        return piece;
    }
}
