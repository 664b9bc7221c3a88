using Norvel.Engine;
using Norvel.Ui;

namespace Norvel.Exercises.Pieces;

/// <summary>One letter of a crossword, with the number of the word that begins there.</summary>
public sealed class CharacterInputBlock : BlockBase
{
    string correctValue = "";

    public Text wordTxt = null!;
    public InputField characterInput = null!;

    public string Value => characterInput.Value;

    public static CharacterInputBlock Build(Builder inParent)
    {
        var field = inParent.Input("Letter", "", new TextStyle(50, 700) { Color = Look.Ink, Anchor = TextAnchor.MiddleCenter }, 8).Size(90, 90);
        field.Limit = 1;
        var face = field.Get<Box>()!;
        face.Corner = 16;
        var piece = field.Object.Add<CharacterInputBlock>();
        piece.characterInput = field;
        piece.wordTxt = field.Inside().Text("Number", "", 26, 700, Look.InkSoft, TextAnchor.UpperLeft).Fill(8, 0, 0, 0);
        piece.Dress = face.AsPiece(field.Text, 0, 4);
        piece.Dress.MarkOnCorner = true;
        piece.Dress.MarkSize = 0;
        return piece;
    }

    /// <param name="inWordNumber">Empty for letters in the middle of a word.</param>
    public void Initialize(string inLetter, string inWordNumber)
    {
        correctValue = inLetter;
        wordTxt.Value = inWordNumber;
        characterInput.Value = "";
        Dress.State = PieceState.ToUse;
    }

    public override bool IsCorrect() => Value == correctValue;
    public override void SetColor() => Dress.State = IsCorrect() ? PieceState.Right : PieceState.Wrong;
    public override void ResetBlock() { }
}
