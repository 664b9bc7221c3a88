using Norvel.Exercises.Settings;

namespace Norvel.Templates;

/// <summary>Pupils join phrases that belong together, such as an animal and its sound.</summary>
public sealed class ConnectPhrasesTemplate : PhraseColumns
{
    /// <summary>The stored value that stands for the usual distance between lines.</summary>
    const float UsualSpacing = 0.7f;

    readonly LayoutSettings<ConnectPhrasesSettingsData> layout;

    public ConnectPhrasesTemplate() => layout = new LayoutSettings<ConnectPhrasesSettingsData>(ConnectPhrasesSettingsData.Default, 4)
        .Slider("SettingHeight", 0, 300, static (ref v) => ref v.height, Arrange)
        .Slider("SettingFontSize", 0, 100, static (ref v) => ref v.fontSize, Arrange)
        .Slider("SettingLineSpacing", 0, 3, static (ref v) => ref v.textSpacing, Arrange);

    public override LayoutSettings Layout => layout;

    public static ConnectPhrasesTemplate Build(Builder inParent) => Build<ConnectPhrasesTemplate>(inParent);

    /// <summary>Phrases without a partner are left out, because pupils couldn't join them.</summary>
    static IEnumerable<QuizFieldModel> PairsOf(QuestionModel inQuestion) =>
        inQuestion.Fields.Where(static field => field is { QFType: QuizFieldsType.TextText or QuizFieldsType.ImageABTextAB, SaysA: true, SaysB: true });

    public static string? Missing(QuestionModel inQuestion) => PairsOf(inQuestion).Count() < 2 ? "Write at least two pairs, with a text on both sides." : null;

    protected override void Build()
    {
        foreach (var field in PairsOf(Question)) AddPair(field);
    }

    protected override void Arrange()
    {
        // Pieces are drawn a little taller, and their texts smaller, than the stored values say.
        SetFont(Pieces, layout.Values.fontSize - 5);
        if (layout.Values.textSpacing > 0)
            foreach (var piece in Pieces) piece.mlText.SetLineSpacingSize(layout.Values.textSpacing / UsualSpacing);
        Place(layout.Values.height + 5);
    }
}
