/*
 * Builds a pair from each text field that has content, and gives the target side the font named by
 * the question's font field. Arrange then sets a separate font size for each side, shows the
 * picture and places the columns. The sliders call the same Arrange, so a change by the author
 * takes the same path as the first layout.
 */
using System.Numerics;
using Norvel.Exercises;
using Norvel.Exercises.Settings;
using Norvel.Ui;

namespace Norvel.Templates;

/// <summary>Pupils join equal phrases, which are written in two fonts.</summary>
public sealed class ConnectFontPhrasesTemplate : PhraseColumns
{
    /// <summary>Pictures are drawn at this fraction of their stored size, to fit into the header.</summary>
    const float PicturePart = 0.7f;
    const float Edge = 48, Top = 20, MostPicture = 140;

    readonly LayoutSettings<ConnectPhrasesSettingsData> layout;

    public PictureFrame targetImage = null!;

    /// <summary>
    /// Each lambda returns a reference to a field of the stored values, so a slider can change that
    /// field in place and not in a copy of the struct.
    /// </summary>
    public ConnectFontPhrasesTemplate() => layout = new LayoutSettings<ConnectPhrasesSettingsData>(ConnectPhrasesSettingsData.Default, 4)
        .Slider("SettingHeight", 0, 300, static (ref v) => ref v.height, Arrange)
        .Slider("SettingFontSize", 0, 100, static (ref v) => ref v.fontSize, Arrange)
        .Slider("SettingSecondFontSize", 0, 100, static (ref v) => ref v.secondFontSize, Arrange)
        .Slider("SettingVerticalPadding", -200, 200, static (ref v) => ref v.padding, Arrange)
        .Slider("SettingPictureSize", 0, 200, static (ref v) => ref v.imageSize, Arrange)
        .Slider("SettingPictureUp", -200, 200, static (ref v) => ref v.imagePadding, Arrange);

    public override LayoutSettings Layout => layout;

    public static ConnectFontPhrasesTemplate Build(Builder inParent)
    {
        var template = Build<ConnectFontPhrasesTemplate>(inParent);
        template.targetImage = PictureFrame.Build(template.Inside());
        return template;
    }

    /// <summary>
    /// Used by both Missing and Build, so the words that are counted are exactly those that become
    /// pairs.
    /// </summary>
    static IEnumerable<QuizFieldModel> WordsOf(QuestionModel inQuestion) => inQuestion.GetFieldsByType(QuizFieldsType.Text).Where(static field => field.HasTextA);

    public static string? Missing(QuestionModel inQuestion) => WordsOf(inQuestion).Count() < 2 ? "Write at least two words to join." : null;

    protected override void Build()
    {
        // This field is optional. Without it the font is null and the toggle counts as off, but
        // the pairs are built all the same.
        var fontField = Question.GetFieldByType(QuizFieldsType.ToggleFont);
        var font = fontField == null ? null : FontOf(fontField);
        foreach (var field in WordsOf(Question))
            AddPair(field, true, fontField?.toggleA == true).target.mlText.SetFont(font);
    }

    protected override void Arrange()
    {
        ref readonly var values = ref layout.Values;
        SetFont(origins, values.fontSize);
        SetFont(targets, values.secondFontSize);
        ShowPicture();
        Place(values.height, values.padding);
    }

    /// <summary>Shows the picture beside the question, at the end of its line.</summary>
    void ShowPicture()
    {
        // A stored 100 gives a side of 70. The slider's end, 200, gives 140, so the limit only
        // matters for larger stored values.
        var side = MathF.Min(layout.Values.imageSize * PicturePart, MostPicture);
        // At a side of 0 the picture isn't even requested. Otherwise Show decides, with 0 as the
        // picture's id if the question has none.
        var isShown = side > 0 && targetImage.Show(Question.GetFieldByType(QuizFieldsType.Image)?.iconA ?? 0, new Vector2(side));
        targetImage.Object.Active = isShown;
        // At a padding of 0 the picture hangs 20 below the upper edge, and positive values raise
        // it.
        targetImage.At(Reading.Chapter, Anchor.UpperRight, -Edge, layout.Values.imagePadding - Top);
        // Called with 0 when the picture is hidden, so that the question's line gets its room
        // back. Outside a card there is nothing to tell.
        Object.GetUpwards<QuestionCard>()?.LeaveRoom(isShown ? targetImage.Rect.Width + Top : 0);
    }
}
