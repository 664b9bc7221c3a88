using System.Numerics;
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Exercises.Pieces;

/// <summary>A phrase that pupils can choose. If its field names a font, the phrase is shown a second time in that font.</summary>
public sealed partial class SelectablePhraseBlock : SelectableBlock
{
    const float SmallestHeight = 100, LargestHeight = 300, SmallestFont = 26, LargestFont = 70, SmallPart = 0.8f, HeightStep = 8, ShortestWithVoice = 270;

    static readonly Vector2 defaultSize = new(1230, 100);

    public MultiStyleText mlText = null!, fontMlText = null!;

    /// <summary>For parts of a sentence: moves punctuation to the side where the sentence continues. Must be set before <see cref="Initialize"/>.</summary>
    public Func<string, string>? Written { private get; set; }

    public event Action<SelectablePhraseBlock>? OnSelectPhrase;

    public void SelectPhrase() => OnSelectPhrase?.Invoke(this);
    protected override void RaiseTap() => SelectPhrase();
    protected override void ForgetListeners() => OnSelectPhrase = null;

    public override void Initialize(QuizFieldModel inQuizFieldModel)
    {
        base.Initialize(inQuizFieldModel);
        Rect.Size = defaultSize;
        ShowText(inQuizFieldModel);
        ShowSecondText(inQuizFieldModel.HasFont, TemplateBase.FontOf(inQuizFieldModel));
        Turn(Reading.Chapter);
    }

    void ShowText(QuizFieldModel inField)
    {
        var (text, layout) = (Written?.Invoke(inField.textA) ?? inField.textA, Reading.Chapter.Layout);
        var type = MultiStyleText.KindFor(layout, this.IsMath(inField));
        mlText.SetText(text, type, layout);
        fontMlText.SetText(text, type, layout);
    }

    public string GetCurrentText() => ArabicText.WithoutSide(mlText.Content);

    /// <summary>
    /// Makes the piece as wide as its text and mark need, up to the given width. Longer texts get smaller letters. If there is a voice button,
    /// enough space stays beside it to tap the piece itself.
    /// </summary>
    public void SetAutoSize(float inWidest)
    {
        var least = audioBtn!.Object.Active ? ShortestWithVoice : 0;
        Rect.Size = new Vector2(MathF.Min(MathF.Max(WantedWidth, least), inWidest), SmallestHeight);
    }

    /// <summary>The width with which the text stands in one line.</summary>
    public float WantedWidth => MathF.Max(mlText.Renderer.PreferredWidth, fontMlText.Object.Active ? fontMlText.Renderer.PreferredWidth : 0) + 2 + Dress.AroundContent;

    /// <summary>Shows the text of another field. From now on, the voice button plays the voice of that field.</summary>
    public void ShowField(QuizFieldModel inField)
    {
        ShowText(inField);
        BindVoice(inField.HasAudioA, () =>
        {
            AudioSystem.ClearAudioClip();
            PlayAudioWithId(inField.textAVocal);
        });
        Turn(Reading.Chapter);
        Show(PieceState.Target);
    }

    public void SetAsCorrect() => Judge(true);
    public void SetAsWrong() => Judge(false);

    /// <summary>
    /// Moves tick and cross to the corner of the piece, so that it needs no additional width. For exercises that judge many pieces at once.
    /// </summary>
    public void MarkOnCorner(bool isOnCorner)
    {
        Dress.MarkOnCorner = isOnCorner;
        Dress.MarkSize = isOnCorner ? 38 : 50;
        mlText.SetAlignment(isOnCorner ? TextAnchor.MiddleCenter : Reading.Chapter.Start);
    }

    public void UpdateWidth(float inWidth) => Rect.Width = inWidth;
    public void UpdateHeight(float inHeight) => Rect.Height = MathF.Truncate(Math.Clamp(inHeight, SmallestHeight, LargestHeight));

    /// <summary>Whether the phrase had to shrink to less than 80 % of its intended size.</summary>
    public bool IsTextSmall => mlText.Renderer.Layout.Size < SmallPart * mlText.Renderer.Size;

    /// <summary>Makes the piece higher, by at most the given distance, until its phrase is easy to read.</summary>
    public void GrowWithText(float inMost)
    {
        for (var most = Rect.Height + inMost; IsTextSmall && Rect.Height + HeightStep <= most && Rect.Height < LargestHeight;) UpdateHeight(Rect.Height + HeightStep);
    }

    public void UpdateFontSize(float inSize) => mlText.SetFontSize(MathF.Truncate(Math.Clamp(inSize, SmallestFont, LargestFont)));
    public void UpdateSecondFontSize(float inSize) => fontMlText.SetFontSize(MathF.Truncate(inSize));
    public void UpdateFontSpacing(float inSpacing) => mlText.SetLineSpacingSize(inSpacing);
    public void UpdateSecondFontSpacing(float inSpacing) => fontMlText.SetLineSpacingSize(inSpacing);

    public override void ResetBlock()
    {
        base.ResetBlock();
        Written = null;
        Get<Button>()!.Interactable = true;
        MarkOnCorner(false);
        ShowSecondText(false, null);
        mlText.Renderer.LineSpacing = fontMlText.Renderer.LineSpacing = 1;
        Rect.Size = defaultSize;
    }
}
