/*
 * Shows one part of a calculation either as given text or as an input field. Build creates both,
 * and Initialize activates one of them by the data it gets. Resize must follow, because Grow does
 * nothing until a height is set. After that, typing runs Grow, which changes the width and raises
 * OnResized so that a listener can arrange its row again.
 */
using Norvel.App;
using Norvel.Exercises;
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Templates;

/// <summary>A number, sign or unit of a calculation. It is given, or the pupil types it.</summary>
public sealed class ExpressionElement : SceneBehaviour
{
    /// <summary>
    /// NumberPart, SignPart and Most are multiples of the height, while Edge is added to the width
    /// of given text.
    /// </summary>
    const float NumberPart = 1.6f, SignPart = 1.16f, Most = 4, Edge = 18;

    MultiStyleText target = null!;
    float height;

    public ExpressionPart part;

    /// <summary>Raised when the width has changed.</summary>
    public event Action? OnResized;

    public TypedAnswer Answer { get; private set; } = null!;
    public ExpressionData Data { get; private set; }
    public bool IsStatic => !Data.IsTyped;
    /// <summary>Whether the author's text is a number, with which the program can calculate.</summary>
    public bool IsNumber => TypedText.Number(Data.correctValue, PlayLanguage.Current) != null;
    public string Value => IsStatic ? Data.correctValue : Answer.Value;
    public bool IsFinished => IsStatic || !Answer.IsEmpty;
    /// <summary>
    /// A given part counts as right. A typed sign is compared through SignOf, so that : is accepted
    /// where the author wrote /.
    /// </summary>
    public bool IsCorrect => IsStatic ||
        (part == ExpressionPart.Operator ? ExpressionData.SignOf(Value) == ExpressionData.SignOf(Data.correctValue) : Answer.IsCorrect);

    public static ExpressionElement Build(Builder inParent, ExpressionPart inPart)
    {
        var element = inParent.Add<ExpressionElement>(inPart.ToString());
        element.part = inPart;
        element.target = element.Inside().Text("Given", "", 60, 800, Look.Ink).Fill().Object.Add<MultiStyleText>();
        element.Answer = TypedAnswer.Build(element.Inside(), "Answer", 56, 14, "").Fill();
        element.Answer.HasScreenKeys = true;
        element.Answer.IsResult = inPart == ExpressionPart.Result;
        element.Answer.OnTyped += element.Grow;
        return element;
    }

    public void Initialize(ExpressionData inData)
    {
        // Must come first, because IsStatic reads Data.
        Data = inData;
        Object.Active = !inData.IsMissing;
        target.Object.Active = IsStatic;
        Answer.Object.Active = !IsStatic;
        // Signs are shown as they are printed in a schoolbook.
        var shown = part == ExpressionPart.Operator ? TypedText.Drawn(inData.correctValue.Trim()) : inData.correctValue.Trim();
        if (part == ExpressionPart.Operator && ExpressionData.SignOf(shown) == "*") shown = "×";
        target.SetText(shown, MultiTypeText.Math, Reading.Chapter.Layout);
        Answer.Initialize(part == ExpressionPart.Operator ? shown : inData.correctValue.Trim());
    }

    public void Resize(float inHeight, float inTextSize)
    {
        height = inHeight;
        target.SetFontSize(inTextSize);
        Answer.SetTextSize(inTextSize * 0.92f);
        var width = IsStatic ? target.Renderer.PreferredWidth + Edge : WidthNow;
        // The row keeps its height, even if a drawn fraction is higher.
        this.Size(width, inHeight);
        Answer.FitText();
    }

    /// <summary>
    /// At a height of 100, an empty field is 160 wide for a number and 116 for a sign. Longer input
    /// widens it up to 400.
    /// </summary>
    float WidthNow => Math.Clamp(Answer.IsEmpty ? 0 : Answer.PreferredWidth + 8, height * (part == ExpressionPart.Operator ? SignPart : NumberPart), height * Most);

    void Grow()
    {
        // The height is 0 before the first Resize, so there is nothing to calculate with yet. An
        // unchanged width raises no event, which spares the listener a useless arrangement.
        if (IsStatic || height <= 0 || WidthNow == Rect.Width) return;
        Rect.Width = WidthNow;
        OnResized?.Invoke();
    }

    public override void ReleaseReferences() => OnResized = null;
}
