/*
 * Shows a picture and a text next to each other, or one of them alone. The static Build creates
 * both objects, the overridden Build binds the text, and GenerateCompleted then calls Arrange. The
 * sliders of the layout also call Arrange, which divides the width between text and picture from
 * the current values.
 */
using System.Numerics;
using Norvel.Exercises;
using Norvel.Exercises.Settings;
using Norvel.Ui;

namespace Norvel.Templates;

/// <summary>A picture to look at, with a text beside it.</summary>
public sealed class ViewImageTemplate : ReadingTemplate
{
    /// <summary>How an author arranged the question.</summary>
    public struct SettingsData
    {
        public int paragraphFontSize, mainImageHeight, scrollWidth;

        public static SettingsData Default => new() { paragraphFontSize = 50, mainImageHeight = 700, scrollWidth = 700 };
    }

    const float Between = 48, NarrowestText = 300, NarrowestPicture = 200;

    readonly LayoutSettings<SettingsData> layout;

    public PictureFrame templateImage = null!;
    public ReadingPage page = null!;

    public ViewImageTemplate() => layout = new LayoutSettings<SettingsData>(SettingsData.Default, inShortest: 4)
        .Slider("SettingFontSize", 26, 100, static (ref v) => ref v.paragraphFontSize, Arrange)
        .Slider("SettingPictureHeight", 100, 700, static (ref v) => ref v.mainImageHeight, Arrange)
        .Slider("SettingTextWidth", 300, 1200, static (ref v) => ref v.scrollWidth, Arrange);

    public override LayoutSettings Layout => layout;

    public static ViewImageTemplate Build(Builder inParent)
    {
        var template = inParent.Template<ViewImageTemplate>();
        template.templateImage = PictureFrame.Build(template.Area.Inside());
        template.page = ReadingPage.Build(template.Area.Inside(), "Text");
        // A short text is centred vertically beside its picture.
        template.page.scrollView.Content.Pivot = new Vector2(0, 0.5f);
        return template;
    }

    /// <summary>
    /// Returns null if the question can be shown. A text alone is enough, and only a question with
    /// neither gets the message.
    /// </summary>
    public static string? Missing(QuestionModel inQuestion) =>
        inQuestion.GetFieldByType(QuizFieldsType.Image) is { HasIconA: true } || inQuestion.GetFieldByType(QuizFieldsType.Paragraph) is { SaysA: true } ? null : "Choose the picture.";

    protected override void Build()
    {
        UseWholeCard();
        BindPage(page);
    }

    public override void GenerateCompleted() => Arrange();

    void Arrange()
    {
        var (reading, area, values) = (Reading.Chapter, Area.Rect.Size, layout.Values);
        page.Object.Active = page.HasText;
        // In an area 1400 wide, a setting of 1200 is cut to 1400 - 48 - 200 = 1152, which leaves
        // the picture 200. Math.Clamp throws if its limits cross, so with a text the area must be
        // at least 548 wide.
        var textWidth = page.HasText ? Math.Clamp(values.scrollWidth, NarrowestText, area.X - Between - NarrowestPicture) : 0;
        var room = new Vector2(page.HasText ? area.X - textWidth - Between : area.X, Math.Clamp(values.mainImageHeight, 100, area.Y));
        // Show also reports whether there is a picture. Without one the text gets the whole width,
        // otherwise the picture is centred in the room left beside the text.
        if (!templateImage.Show(Question.GetFieldByType(QuizFieldsType.Image)?.iconA ?? 0, room)) textWidth = area.X;
        else if (page.HasText) templateImage.At(reading, Anchor.Left, (room.X - templateImage.Rect.Width) / 2);
        else templateImage.At(Anchor.Center);
        // The start is what remains after the text width, so the text ends at the far edge of the
        // area.
        page.Fill(reading, area.X - textWidth, 0, 0, 0);
        page.Arrange(reading, 0, values.paragraphFontSize, 0, 0);
    }
}
