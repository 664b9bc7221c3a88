using System.Numerics;
using Norvel.Ui;

namespace Norvel.Exercises.Pieces;

/// <summary>A gap in a paragraph for a typed word. All gaps of a paragraph have the same width until the pupil types a longer text.</summary>
public sealed class InputParagraphElement : BlockBase
{
    const float Height = 100, Room = 50, MostGrowth = 225, Longest = 1480;
    /// <summary>How many letters pupils can type beyond the length of the right answer.</summary>
    const int SpareLetters = 3;

    // There are only a few widths, so that a gap doesn't reveal the length of its word.
    static readonly (float text, float gap)[] widths = [(100, 120), (150, 170), (200, 230), (250, 280), (300, 330), (350, 390), (400, 440)];

    float width;

    public TypedAnswer Answer { get; private set; } = null!;
    /// <summary>Raised when the gap becomes wider or narrower.</summary>
    public event Action? OnResized;
    /// <summary>Raised when the gap receives the keyboard focus.</summary>
    public event Action<InputParagraphElement>? OnEntered;
    /// <summary>Raised when the pupil types much more than the answer.</summary>
    public event Action? OnFull;

    public string CorrectValue => Answer.Expected;

    public static InputParagraphElement Build(Builder inParent)
    {
        var piece = inParent.Add<InputParagraphElement>("Typed word").Size(120, Height);
        piece.Answer = TypedAnswer.Build(piece.Inside(), "Answer").Fill(DraggableParagraphBlock.Side, DraggableParagraphBlock.Edge, DraggableParagraphBlock.Side, DraggableParagraphBlock.Edge);
        piece.Answer.IsWord = true;
        piece.Answer.OnTyped += piece.Grow;
        piece.Answer.OnEntered += () => piece.OnEntered?.Invoke(piece);
        piece.Answer.Field.Filter = piece.Accept;
        return piece;
    }

    public void Initialize(string inWord) => Answer.Initialize(inWord.Trim());

    /// <summary>The width of a gap for this answer.</summary>
    public float AutoWidth
    {
        get
        {
            var hint = Answer.Field.Placeholder!;
            var shown = hint.Value;
            hint.Value = TypedText.Plain(CorrectValue);
            var needed = hint.PreferredWidth;
            hint.Value = shown;
            foreach (var (text, gap) in widths)
                if (needed < text) return gap;
            return 500;
        }
    }

    /// <summary>Sets the width that all gaps of the paragraph share.</summary>
    public void Resize(float inWidth)
    {
        width = inWidth;
        Rect.Size = new Vector2(WidthNow, Height);
        Answer.FitText();
    }

    float WidthNow => Math.Clamp(Answer.IsEmpty ? 0 : Answer.PreferredWidth + 2 * DraggableParagraphBlock.Side, width,
        MathF.Max(width + MostGrowth, MathF.Min(Longest, CorrectValue.Length * 15 + Room)));

    void Grow()
    {
        var wanted = WidthNow;
        if (wanted == Rect.Width) return;
        Rect.Width = wanted;
        Answer.FitText();
        OnResized?.Invoke();
    }

    // Vowel marks are always accepted: they stand above their letters and take no space.
    char Accept(string inText, int inPlace, char inLetter)
    {
        if (ArabicText.StripMarks(inText).Length < TypedText.LongestLength(CorrectValue) + SpareLetters || ArabicText.HasMarks(inLetter.ToString())) return inLetter;
        // A long text that is pasted is cut at the limit, and the event is raised only once.
        CallLater(nameof(OnFull), () => OnFull?.Invoke(), 0);
        return '\0';
    }

    public override bool IsCorrect() => Answer.IsCorrect;
    public override void SetColor() => Answer.Judge();

    public override void ResetBlock()
    {
        OnResized = null;
        OnEntered = null;
        OnFull = null;
        Answer.Clear();
    }
}
