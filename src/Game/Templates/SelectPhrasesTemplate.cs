/*
 * Runs an exercise in which pupils choose among phrases. Build turns the usable fields into blocks
 * and counts the right ones, and that count decides whether a choice toggles a phrase on its own
 * or moves a single selection. GenerateCompleted then applies the layout settings, and the sliders
 * call the same update methods later. Judging, colouring and restarting loop over the list of
 * phrases, while the selected state itself lives in the blocks.
 */
using Norvel.App;
using Norvel.Data;
using Norvel.Exercises;
using Norvel.Exercises.Pieces;
using Norvel.Exercises.Settings;
using Norvel.Ui;

namespace Norvel.Templates;

/// <summary>Phrases of which one is right, or several.</summary>
public sealed partial class SelectPhrasesTemplate : TemplateBase
{
    /// <summary>More options than this stand in two columns and are set a little smaller.</summary>
    const int MostInOneColumn = 5;
    const float OneColumn = 1230;

    readonly List<SelectablePhraseBlock> phrases = [];
    /// <summary>
    /// Used only when one answer is right; with several right answers it stays null and the blocks
    /// alone know what is selected.
    /// </summary>
    SelectablePhraseBlock? selectedPhrase;
    bool hasMultipleOptions;

    readonly LayoutSettings<SelectableSettingsData> layout;

    public CustomGridLayout phrasesHolder = null!;

    public SelectPhrasesTemplate() => layout = new LayoutSettings<SelectableSettingsData>(SelectableSettingsData.Default)
        .Slider("SettingHeight", 0, 300, static (ref v) => ref v.height, UpdateHeight)
        .Slider("SettingFontSize", 0, 100, static (ref v) => ref v.fontSize, UpdateFonts)
        .Slider("SettingSecondFontSize", 0, 100, static (ref v) => ref v.fontSecondSize, UpdateFonts);

    public override LayoutSettings Layout => layout;
    bool IsCrowded => phrases.Count > MostInOneColumn;

    protected override void Build()
    {
        phrases.Clear();
        selectedPhrase = null;
        // Fields with blank text are skipped, so they count neither as options nor as right
        // answers.
        foreach (var field in Question.Fields.Where(static field => field.QFType == QuizFieldsType.ToggleText && !string.IsNullOrWhiteSpace(field.textA)))
        {
            var phrase = Take<SelectablePhraseBlock>(BlockName.SelectablePhrase, phrasesHolder);
            phrase.OnSelectPhrase += OnSelectPhrase;
            phrase.Initialize(field);
            phrase.BindData(Direction, field.HasFont ? Application.GetSystem<FontSystem>()?.GetFontByName(field.fontFamily) : null);
            AddVoice(field.textAVocal, phrase.audioAnimations);
            phrases.Add(phrase);
        }
        if (phrases.Count == 0) throw Unplayable("There is nothing to choose from");
        var right = phrases.Count(static phrase => phrase.IsToggle);
        if (right == 0) throw Unplayable("No answer is right");
        hasMultipleOptions = right > 1;
    }

    public override void GenerateCompleted()
    {
        phrasesHolder.layout = Direction;
        // Fonts go first because only UpdateHeight ends with Arrange, which then fits the grid to
        // the finished blocks.
        UpdateFonts();
        UpdateHeight();
    }

    void UpdateHeight()
    {
        // With a height setting of 100, five phrases get a height of 110 each and six get 100.
        foreach (var phrase in phrases) phrase.UpdateHeight(IsCrowded ? layout.Values.height : layout.Values.height + 10);
        Arrange();
    }

    void UpdateFonts()
    {
        foreach (var phrase in phrases)
        {
            phrase.UpdateFontSize(IsCrowded ? layout.Values.fontSize - 8 : layout.Values.fontSize);
            phrase.UpdateSecondFontSize(layout.Values.fontSecondSize);
        }
    }

    void Arrange() => phrasesHolder.Fit(Area.Rect.Size, IsCrowded ? 2 : 1, OneColumn);

    void OnSelectPhrase(SelectablePhraseBlock newSelected)
    {
        if (hasMultipleOptions)
        {
            if (newSelected.IsSelected) newSelected.Unselect();
            else newSelected.Select();
            return;
        }
        // Unselecting comes before selecting, so choosing the same phrase again leaves it
        // selected.
        selectedPhrase?.Unselect();
        selectedPhrase = newSelected;
        newSelected.Select();
    }

    /// <summary>
    /// Every phrase is asked, selected or not, so a single wrong one fails the whole answer.
    /// </summary>
    public override bool GetResult() => phrases.TrueForAll(static phrase => phrase.IsCorrect());
    public override bool IsFinished() => phrases.Exists(static phrase => phrase.IsSelected);

    public override void ShowCorrectAnswer()
    {
        // The pupil's own choice is cleared first, or it would mix with the right answer.
        RestartTemplate();
        foreach (var phrase in phrases) phrase.SetCorrectAnswer();
    }

    public override void HighlightAnswers(bool recheckIsCorrect)
    {
        foreach (var phrase in phrases) phrase.SetColor();
    }

    public override void RestartTemplate()
    {
        foreach (var phrase in phrases) phrase.Unselect();
    }

    public override void ResetTemplate()
    {
        base.ResetTemplate();
        selectedPhrase = null;
    }
}
