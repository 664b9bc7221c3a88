/*
 * Shows sentences in one column, beside a picture if there is one. Build creates the pieces, then
 * GenerateCompleted sets their letters and finally arranges them. The sliders for letters and line
 * spacing only call UpdateFonts, while the one for the height calls Arrange.
 */
using Norvel.Exercises;
using Norvel.Exercises.Pieces;
using Norvel.Exercises.Settings;

namespace Norvel.Templates;

/// <summary>Pupils choose one or more sentences, mostly about a picture.</summary>
public sealed class SelectSentenceTemplate : ChoiceBesidePicture<SelectablePhraseBlock>
{
    /// <summary>Beside a picture, each sentence becomes up to this much higher, to fill the height of the card.</summary>
    const float MostGrowth = 26, Gap = 38;
    const float WidestAlone = 1230;

    readonly LayoutSettings<SelectableSettingsData> layout;

    /// <summary>
    /// In this template, spacing and verticalSpacing hold the line spacing of the first and second
    /// text, not distances between pieces.
    /// </summary>
    public SelectSentenceTemplate() => layout = new LayoutSettings<SelectableSettingsData>(new() { height = 110, fontSize = 50, fontSecondSize = 50, spacing = 1, verticalSpacing = 1 })
        .Slider("SettingHeight", 0, 300, static (ref v) => ref v.height, Arrange)
        .Slider("SettingFontSize", 0, 100, static (ref v) => ref v.fontSize, UpdateFonts)
        .Slider("SettingLineSpacing", 0, 3, static (ref v) => ref v.spacing, UpdateFonts)
        .Slider("SettingSecondFontSize", 0, 100, static (ref v) => ref v.fontSecondSize, UpdateFonts)
        .Slider("SettingSecondLineSpacing", 0, 3, static (ref v) => ref v.verticalSpacing, UpdateFonts);

    public override LayoutSettings Layout => layout;

    public static SelectSentenceTemplate Build(Builder inParent) => Build<SelectSentenceTemplate>(inParent);

    public static string? Missing(QuestionModel inQuestion) => MissingAmong(PhrasesOf(inQuestion));

    protected override void Build()
    {
        foreach (var field in PhrasesOf(Question)) Offer(BlockName.SelectablePhrase, optionsHolder, field);
    }

    public override void GenerateCompleted()
    {
        base.GenerateCompleted();
        UpdateFonts();
        Arrange();
    }

    void Arrange()
    {
        var room = PlacePicture(Area.Rect.Height);
        var height = layout.Values.height;
        // Divides the room among the sentences and the gaps between them, but only within the
        // allowed growth. With a room of 800 and a stored height of 110, five sentences get 838 /
        // 5 - 38 = 129.6. Four would get 171.5 and are held at 136, and ten would get 45.8 and
        // stay at 110.
        if (targetImage.Object.Active) height = Math.Clamp((room.Y + Gap) / Options.Count - Gap, height, height + MostGrowth);
        foreach (var phrase in Options) phrase.UpdateHeight(height);
        // Beside a picture, the sentences take the width that is left. Alone, they get a fixed
        // width.
        optionsHolder.FitPhrases(Options, room, 1, targetImage.Object.Active ? room.X : WidestAlone);
    }

    void UpdateFonts()
    {
        foreach (var phrase in Options)
        {
            phrase.UpdateFontSize(layout.Values.fontSize);
            phrase.UpdateSecondFontSize(layout.Values.fontSecondSize);
            // The stored spacing goes through LinesOf, so that a 0 doesn't reach the text.
            phrase.UpdateFontSpacing(LinesOf(layout.Values.spacing));
            phrase.UpdateSecondFontSpacing(LinesOf(layout.Values.verticalSpacing));
        }
    }

    // Returns the line spacing. A stored 0 means that the record lacks the value, so the usual spacing is used.
    static float LinesOf(float inStored) => inStored == 0 ? 1 : inStored;
}
