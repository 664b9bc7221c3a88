using System.Collections;
using System.Numerics;
using Norvel.Data;
using Norvel.Presentation;

namespace Norvel.Exercises.Pieces;

/// <summary>A phrase to choose, with a second copy in another font when its field names one.</summary>
public sealed partial class SelectablePhraseBlock : SelectableBlock
{
    const float SmallestHeight = 100, LargestHeight = 300, SmallestFont = 26, LargestFont = 70;

    static readonly Vector2 defaultSize = new(1230, 100);

    string label = "";
    LayoutType layout;
    MultiTypeText type;

    public MultiStyleText mlText = null!, fontMlText = null!;

    public event Action<SelectablePhraseBlock>? OnSelectPhrase;

    public void SelectPhrase() => OnSelectPhrase?.Invoke(this);
    protected override void RaiseTap() => SelectPhrase();
    protected override void ForgetListeners() => OnSelectPhrase = null;

    public override void Initialize(QuizFieldModel inQuizFieldModel)
    {
        base.Initialize(inQuizFieldModel);
        Rect.Size = defaultSize;
    }

    /// <param name="inFont">For the second copy; it is there only when the field names a font.</param>
    public void BindData(LayoutType inLayout, string? inFont)
    {
        var field = Model!;
        layout = inLayout;
        type = MultiStyleText.KindFor(inLayout, field.textAHasFraction);
        ShowText(field.textA);
        label = field.textA;
        ShowSecondText(field.HasFont, inFont);
        Turn(new(inLayout));
    }

    void ShowText(string inText)
    {
        mlText.SetText(inText, type, layout);
        fontMlText.SetText(inText, type, layout);
    }

    public string GetCurrentText() => mlText.Content;

    /// <summary>As wide as its text needs.</summary>
    public void SetAutoSize()
    {
        var size = mlText.SetAutoWidth();
        var second = fontMlText.Object.Active ? fontMlText.SetAutoWidth() : Vector2.Zero;
        if (second.X > size.X) size = second;
        var width = label.Length == 1 ? 45 : MathF.Max(size.X + 20, 60);
        Arrange();
        // Room for the voice button and the mark.
        Rect.Size = new Vector2(width + 125, size.Y);
    }

    public void UpdateBlock(string inText, Action? inDone) => StartRoutine(Update(inText, inDone));

    IEnumerator Update(string inText, Action? inDone)
    {
        ShowText(inText);
        yield return null;
        SetAutoSize();
        yield return null;
        inDone?.Invoke();
    }

    public void UpdateWidth(float inWidth) => Rect.Width = inWidth;
    public void UpdateHeight(float inHeight) => Rect.Height = MathF.Truncate(Math.Clamp(inHeight, SmallestHeight, LargestHeight));
    public void UpdateFontSize(float inSize) => mlText.SetFontSize(MathF.Truncate(Math.Clamp(inSize, SmallestFont, LargestFont)));
    public void UpdateSecondFontSize(float inSize) => fontMlText.SetFontSize(MathF.Truncate(inSize));
    public void UpdateFontSpacing(float inSpacing) => mlText.SetLineSpacingSize(inSpacing);
    public void UpdateSecondFontSpacing(float inSpacing) => fontMlText.SetLineSpacingSize(inSpacing);

    public override void ResetBlock()
    {
        base.ResetBlock();
        ShowSecondText(false, null);
        Rect.Size = defaultSize;
    }
}
