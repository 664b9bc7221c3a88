/*
 * Shows phrases to choose from in one or two columns, depending on their number. Build creates the
 * pieces, and GenerateCompleted sets the direction and starts the chain from UpdateFonts to
 * UpdateHeight, which places them. The font sliders enter at the start of that chain and the
 * height slider at its end, because a new height leaves the letters alone.
 */
using Norvel.Exercises;
using Norvel.Exercises.Pieces;
using Norvel.Exercises.Settings;
using Norvel.Ui;

namespace Norvel.Templates;

/// <summary>Pupils choose one or more phrases.</summary>
public sealed partial class SelectPhrasesTemplate : ChoiceTemplate<SelectablePhraseBlock>
{
    /// <summary>If there are more options, they stand in two columns and have slightly smaller letters.</summary>
    const int MostInOneColumn = 5;
    const float Narrowest = 620, Widest = 1230;
    /// <summary>The space after the longest text, which also holds the tick or cross.</summary>
    const float AfterText = 120;

    readonly LayoutSettings<SelectableSettingsData> layout;

    public CustomGridLayout phrasesHolder = null!;

    public SelectPhrasesTemplate() => layout = new LayoutSettings<SelectableSettingsData>(SelectableSettingsData.Default)
        .Slider("SettingHeight", 0, 300, static (ref v) => ref v.height, UpdateHeight)
        .Slider("SettingFontSize", 0, 100, static (ref v) => ref v.fontSize, UpdateFonts)
        .Slider("SettingSecondFontSize", 0, 100, static (ref v) => ref v.fontSecondSize, UpdateFonts);

    public override LayoutSettings Layout => layout;
    /// <summary>
    /// Five options still stand in one column, and the sixth starts the second.
    /// </summary>
    bool IsCrowded => Options.Count > MostInOneColumn;

    public static string? Missing(QuestionModel inQuestion) => MissingAmong(PhrasesOf(inQuestion));

    protected override void Build()
    {
        foreach (var field in PhrasesOf(Question)) Offer(BlockName.SelectablePhrase, phrasesHolder, field);
    }

    public override void GenerateCompleted()
    {
        phrasesHolder.layout = Direction;
        UpdateFonts();
    }

    void UpdateHeight()
    {
        foreach (var phrase in Options) phrase.UpdateHeight(IsCrowded ? layout.Values.height : layout.Values.height + 10);
        // The column follows the longest text: 700 gives 820, while 1200 would give 1320 and is
        // held at 1230. Without options the maximum is 0, so the narrowest width is used.
        var width = Options.Select(static phrase => phrase.WantedWidth).DefaultIfEmpty().Max() + AfterText;
        phrasesHolder.FitPhrases(Options, Area.Rect.Size, IsCrowded ? 2 : 1, Math.Clamp(width, Narrowest, Widest));
    }

    void UpdateFonts()
    {
        foreach (var phrase in Options)
        {
            // In two columns, a stored size of 50 becomes 42.
            phrase.UpdateFontSize(IsCrowded ? layout.Values.fontSize - 8 : layout.Values.fontSize);
            phrase.UpdateSecondFontSize(layout.Values.fontSecondSize);
        }
        // The letters must be set before this call, because it measures the width that the phrases
        // want.
        UpdateHeight();
    }
}
