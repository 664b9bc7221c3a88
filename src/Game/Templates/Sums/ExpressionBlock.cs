using System.Numerics;
using Norvel.Exercises;
using Norvel.Ui;

namespace Norvel.Templates;

/// <summary>A calculation with its heading, such as "Length: 12 × 3 = 36 cm". Pupils type the missing parts.</summary>
public sealed class ExpressionBlock : BlockBase
{
    const float Edge = 36, Spacing = 28, TitleHeight = 74, VoiceRoom = 92;

    Box ground = null!;
    CanvasGroup content = null!;
    Text equals = null!;
    IReadOnlyList<SceneObject> row = [];
    float titleWidth, inset;
    bool isHigh;

    public CustomGridLayout elementsHolder = null!;
    public Text titleText = null!;
    public List<ExpressionElement> expressionsElements = [];

    ExpressionElement Part(ExpressionPart inPart) => expressionsElements[(int)inPart];
    public IEnumerable<TypedAnswer> Answers => expressionsElements.Where(static part => !part.IsStatic).Select(static part => part.Answer);

    public static ExpressionBlock Build(Builder inParent)
    {
        var ground = inParent.Box("Sum", default, 28).Untouchable();
        var piece = ground.Object.Add(new ExpressionBlock { ground = ground });
        piece.content = ground.Inside().Group("Content").Fill();
        var inside = piece.content.Inside();
        piece.titleText = inside.Text("Title", "", 38, 600, Look.Ink, TextAnchor.MiddleLeft);
        piece.titleText.Overflow = TextOverflow.Shrink;
        piece.titleText.Mode = TextMode.Math;
        piece.audioBtn = inside.Voice("Voice");
        piece.elementsHolder = inside.Add<CustomGridLayout>("Parts");
        foreach (var part in Enum.GetValues<ExpressionPart>())
        {
            if (part == ExpressionPart.Result) piece.equals = piece.elementsHolder.Inside().Text("Equals", "=", 60, 800, Look.Ink);
            var element = ExpressionElement.Build(piece.elementsHolder.Inside(), part);
            element.OnResized += piece.Arrange;
            piece.expressionsElements.Add(element);
        }
        piece.row = [.. piece.elementsHolder.Object.Children];
        return piece;
    }

    public void Initialize(QuizFieldModel inParent, IReadOnlyList<ExpressionData> inParts)
    {
        base.Initialize(inParent);
        ground.Color = PlayLanguage.Subject.Pale;
        titleText.Value = string.IsNullOrWhiteSpace(inParent.textA) ? PlayLanguage.Text("PlaySum") : inParent.textA;
        BindVoice(inParent.HasAudioA, PlayAudio);
        foreach (var (element, part) in expressionsElements.Zip(inParts)) element.Initialize(part);
        // A result that stands alone needs no equals sign.
        equals.Object.Active = !Part(ExpressionPart.Result).Data.IsMissing && expressionsElements[..(int)ExpressionPart.Result].Exists(static part => !part.Data.IsMissing);
        // The layout fails if its first child is hidden, so the visible parts come first.
        foreach (var part in row.OrderByDescending(static part => part.Active)) part.SiblingIndex = row.Count - 1;
    }

    float TitleStart => audioBtn!.Object.Active ? VoiceRoom + 12 : Edge;
    /// <summary>The width that the heading needs before the calculation.</summary>
    public float TitleWidth => TitleStart + titleText.PreferredWidth + 2;

    /// <summary>The distance from the side with which the calculation and its heading stand in the middle.</summary>
    public float Middle { get; private set; }

    /// <summary>Moves the calculation and its heading away from the side at which reading begins.</summary>
    public void Indent(float inInset)
    {
        inset = inInset;
        Arrange();
    }

    /// <param name="inTitleWidth">The common width of all headings, which stand before their calculations. With 0, the heading stands above its
    /// calculation.</param>
    public void InitializeElements(Vector2 inSize, float inTitleWidth)
    {
        Rect.Size = inSize;
        (titleWidth, isHigh) = (inTitleWidth, inTitleWidth <= 0);
        var reading = Reading.Chapter;
        titleText.Anchor = reading.Start;
        titleText.Size = isHigh ? 38 : 36;
        var voice = audioBtn!;
        if (isHigh)
        {
            titleText.Edge(reading, Anchor.Top, TitleHeight, TitleStart, Edge, 10);
            voice.At(reading, Anchor.UpperLeft, 10, -3);
        }
        else
        {
            titleText.Edge(reading.Of(Anchor.Left), inTitleWidth - TitleStart, inDistance: TitleStart);
            voice.At(reading, Anchor.Left, 2);
        }
        var height = isHigh ? 110 : MathF.Min(inSize.Y - 14, 120);
        var text = isHigh ? 72 : Math.Clamp(height * 0.58f, 40, 68);
        foreach (var part in expressionsElements) part.Resize(height, text);
        equals.Size = text;
        equals.Size(equals.PreferredWidth + 18, height);
        Arrange();
    }

    void Arrange()
    {
        var reading = Reading.Chapter;
        var parts = elementsHolder.Object.Children.Where(static part => part.Active).ToList();
        if (parts.Count == 0 || Rect.Width <= 0) return;
        var start = isHigh ? Edge : titleWidth + Spacing;
        var needed = parts.Sum(static part => part.Rect.Width) + (parts.Count - 1) * Spacing;
        Middle = MathF.Min((Rect.Width - start - needed - Edge) / 2, Rect.Width - TitleWidth - Edge);
        // A calculation that grows while the pupil is typing moves back to the side before it shrinks.
        content.Fill(reading, MathF.Max(0, MathF.Min(inset, Rect.Width - start - needed - Edge / 2)), 0, 0, 0);
        var scale = MathF.Min(1, (Rect.Width - start - Edge / 2) / needed);
        var height = parts.Max(static part => part.Rect.Height);
        elementsHolder.Size(needed + 1, height).Scaled(scale);
        elementsHolder.Rect.Pivot = new Vector2(reading.FromRight ? 1 : 0, 0.5f);
        elementsHolder.At(reading, Anchor.Left, start, isHigh ? -(TitleHeight - 8) / 2 : 0);
        elementsHolder.layout = reading.Layout;
        elementsHolder.spacing = new Vector2(Spacing, 0);
        elementsHolder.alignment = Alignment.MiddleCenter;
        elementsHolder.UpdateLayout();
    }

    public bool IsFinished() => expressionsElements.TrueForAll(static part => part.IsFinished);

    public override bool IsCorrect() => expressionsElements.TrueForAll(IsRight);

    /// <summary>Judges a single part. Two numbers or a sign other than the author's are right, too, if the calculation is true.</summary>
    bool IsRight(ExpressionElement inPart)
    {
        if (inPart.IsCorrect || inPart.part is ExpressionPart.Result or ExpressionPart.Unit) return inPart.IsCorrect;
        var (first, second) = (Part(ExpressionPart.Exp1), Part(ExpressionPart.Exp2));
        if (inPart.part == ExpressionPart.Operator)
            return first.IsStatic && second.IsStatic && ExpressionData.SignOf(inPart.Value) is "+" or "-" or "*" or "/"
                && ExpressionData.IsTrue(first.Value, inPart.Value, second.Value, Part(ExpressionPart.Result).Data.correctValue, PlayLanguage.Current);
        return AreSwapped(first, second) || first.IsNumber && second.IsNumber
            && ExpressionData.IsTrue(first.Value, Part(ExpressionPart.Operator).Data.correctValue, second.Value, Part(ExpressionPart.Result).Data.correctValue, PlayLanguage.Current);
    }

    /// <summary>
    /// Whether the pupil has swapped the two values, as in 4 × £2.50 for £2.50 × 4. Words can't be swapped: "flower + sun" doesn't make "sunflower".
    /// Without a result, the order may matter, too.
    /// </summary>
    bool AreSwapped(ExpressionElement inFirst, ExpressionElement inSecond) =>
        ExpressionData.SignOf(Part(ExpressionPart.Operator).Data.correctValue) is "+" or "*" && !Part(ExpressionPart.Result).Data.IsMissing
        && IsNumberOf(inFirst, inSecond) && IsNumberOf(inSecond, inFirst);

    static bool IsNumberOf(ExpressionElement inTyped, ExpressionElement inOther) =>
        inOther.Data.correctValue.Any(char.IsNumber) && TypedText.IsSame(inTyped.Value, inOther.Data.correctValue, PlayLanguage.Current);

    public override void SetColor()
    {
        foreach (var part in expressionsElements.Where(static part => !part.IsStatic)) part.Answer.Judge(IsRight(part));
    }

    public override void ResetBlock()
    {
        foreach (var part in expressionsElements) part.Answer.Clear();
    }
}
