namespace Norvel.Templates;

/// <summary>The text that is spoken during one interval of a narration.</summary>
public sealed class Subtitle(int inIndex, float inStart, float inEnd, string inText, int inX1 = 0, int inX2 = 0, int inY1 = 0, int inY2 = 0)
{
    /// <summary>Stands for moments in which nothing is said.</summary>
    public static Subtitle Empty { get; } = new(0, 0, 0, "");

    public int Index { get; } = inIndex;
    /// <summary>Seconds from the start of the narration.</summary>
    public float Start { get; } = inStart;
    public float End { get; } = inEnd;
    public float Duration { get; } = inEnd - inStart;
    public string Text { get; } = inText;
    /// <summary>X1, X2, Y1 and Y2 are the rectangle for the subtitle. They are 0 if the file contains none.</summary>
    public int X1 { get; } = inX1;
    public int X2 { get; } = inX2;
    public int Y1 { get; } = inY1;
    public int Y2 { get; } = inY2;

    public override string ToString() =>
        $"Index: {Index}\nText: {Text}\nStart: {Start}\nEnd: {End}\nDuration: {Duration}\nX1: {X1}\nX2: {X2}\nY1: {Y1}\nY2: {Y2}";
}
