using Norvel.Ui;

namespace Norvel.Exercises.Pieces;

/// <summary>One arrow of a path that the pupil builds.</summary>
public sealed class ArrowBlock : SelectableBlock
{
    public const float Side = 98;
    const string Letters = "RULD";

    Image arrow = null!;

    public ArrowType Type { get; private set; }

    public static ArrowBlock Build(Builder inParent)
    {
        var button = inParent.Button("Arrow", Look.Paper, 24).Size(Side, Side);
        var piece = button.Object.Add<ArrowBlock>();
        var face = button.Inside().Group("Above the lip");
        piece.arrow = face.Inside().Image("Arrow").Size(56, 56).Untouchable();
        piece.Dress = button.Get<Box>()!.AsPiece(null, 7, 4);
        piece.Dress.Content = face;
        piece.Dress.MarkOnCorner = true;
        piece.Dress.MarkSize = 38;
        return piece;
    }

    /// <summary>Returns the direction for a letter of a stored path. Each step of the path is one letter.</summary>
    /// <returns>Null if no direction has this letter.</returns>
    public static ArrowType? TypeOf(string inLetter) => inLetter.Length == 1 && Letters.IndexOf(inLetter[0]) is >= 0 and var type ? (ArrowType)type : null;
    public static char LetterOf(ArrowType inType) => Letters[(int)inType];

    public void BindData(ArrowType inType)
    {
        UpdateType(inType);
        Unselect();
    }

    public void UpdateType(ArrowType inType)
    {
        Type = inType;
        arrow.Rect.Angle = 90 * (int)inType;
    }

    public void SetCorrectColor() => Judge(true);
    public void SetWrongColor() => Judge(false);

    protected override void Show(PieceState inState)
    {
        base.Show(inState);
        arrow.Picture = Host.Pictures.Glyph("arrow", inState switch { PieceState.Right => Look.LeafLip, PieceState.Wrong => Look.CoralLip, _ => Look.Ink });
    }

    /// <summary>Always true: the exercise compares the arrows with the right path and marks them.</summary>
    public override bool IsCorrect() => true;
}
