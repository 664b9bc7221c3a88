using SkiaSharp;

namespace Norvel.Exercises.Pieces;

/// <summary>A letter on a letter wheel.</summary>
public sealed class DragLetter : BlockBase
{
    static readonly SKColor baseColor = new(0xFF8C93AB);

    public Text blockText = null!;

    public string Value => blockText.Value;

    public static DragLetter Build(Builder inParent)
    {
        var text = inParent.Text("Letter", "", 70, 800, baseColor);
        return text.Object.Add(new DragLetter { blockText = text });
    }

    public void Initialize(QuizFieldModel inField, string inLetter)
    {
        Initialize(inField);
        blockText.Value = inLetter;
        Deactivate();
    }

    /// <summary>Colours the letter, which is now in the slot of its wheel.</summary>
    public void Activate(SKColor inColor) => blockText.Color = inColor;
    public void Deactivate() => blockText.Color = baseColor;

    public override void ResetBlock() => Deactivate();
    public override bool IsCorrect() => true;
}
