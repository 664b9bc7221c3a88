namespace Norvel.Ui;

/// <summary>Gives boxes the look of exercise pieces, also on other screens.</summary>
public static class PieceVerbs
{
    /// <summary>Gives a box the look of a piece.</summary>
    public static PieceDress AsPiece(this Box inFace, Text? inLabel = null, float inLip = 8, float inBorder = 5)
    {
        inFace.Border = inBorder;
        return inFace.Object.Add(new PieceDress { Face = inFace, Label = inLabel, Lip = inLip });
    }

    /// <summary>Creates an answer to choose: a text in a frame with a lip.</summary>
    public static PieceDress Answer(this Builder inInside, string inName, string inText, float inTextSize = 46)
    {
        var face = inInside.Box(inName, Look.Paper, 28).Size(272, 112);
        var label = face.Inside().Text("Label", inText, inTextSize, 700, Look.Ink, TextAnchor.MiddleLeft).Fill(32, 0, 32, 8);
        label.Overflow = TextOverflow.Shrink;
        return face.AsPiece(label);
    }

    /// <summary>Creates a word to drag, which is as wide as its text.</summary>
    public static PieceDress Word(this Builder inInside, string inName, string inText, float inTextSize = 46)
    {
        var face = inInside.Box(inName, Look.Paper, 24).Size(180, 84);
        var label = face.Inside().Text("Label", inText, inTextSize, 700, Look.Ink).Fill(0, 0, 0, 7);
        face.Width(label.PreferredWidth + 48);
        var piece = face.AsPiece(label, 7, 4);
        piece.MarkOnCorner = true;
        piece.MarkSize = 38;
        piece.LiesFlatWhenJudged = true;
        return piece;
    }
}
