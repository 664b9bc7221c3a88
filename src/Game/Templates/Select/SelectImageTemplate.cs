/*
 * Shows a grid of pictures to choose from, with the whole area to itself. The static Build creates
 * the grid, the other Build fills it from the question, and Arrange sizes the pieces before it
 * fits them into rows. Each slider calls Arrange, which works only from the stored values and the
 * current options, so it can be repeated freely.
 */
using System.Numerics;
using Norvel.Exercises;
using Norvel.Exercises.Settings;
using Norvel.Ui;

namespace Norvel.Templates;

/// <summary>Pupils choose from large pictures.</summary>
public sealed class SelectImageTemplate : PictureChoice
{
    // How much farther apart the pieces stand than the stored distances say.
    static readonly Vector2 around = new(71, 18);

    readonly LayoutSettings<SelectableSettingsData> layout;

    /// <summary>
    /// The height is the side of a whole piece and imageHeight the size of the picture in it, so
    /// the two can be changed separately.
    /// </summary>
    public SelectImageTemplate() => layout = new LayoutSettings<SelectableSettingsData>(new() { height = 350, imageHeight = 325, spacing = 25, verticalSpacing = 25 })
        .Slider("SettingPieceSize", 100, 500, static (ref v) => ref v.height, Arrange)
        .Slider("SettingPictureSize", 50, 500, static (ref v) => ref v.imageHeight, Arrange)
        .Slider("SettingBetweenPieces", 0, 200, static (ref v) => ref v.spacing, Arrange)
        .Slider("SettingVerticalSpacing", 0, 200, static (ref v) => ref v.verticalSpacing, Arrange)
        .Slider("SettingVerticalPadding", -200, 200, static (ref v) => ref v.verticalPadding, Arrange);

    public override LayoutSettings Layout => layout;

    public static SelectImageTemplate Build(Builder inParent)
    {
        var template = inParent.Template<SelectImageTemplate>();
        template.imagesHolder = template.Area.Inside().Add<CustomGridLayout>("Pictures").Fill();
        return template;
    }

    /// <summary>
    /// Missing and Build both use this selection, so the check covers the same pictures that pupils
    /// will see.
    /// </summary>
    static IEnumerable<QuizFieldModel> PicturesOf(QuestionModel inQuestion) => PicturesIn(inQuestion.Fields, QuizFieldsType.ToggleImage);

    public static string? Missing(QuestionModel inQuestion) => MissingAmong(PicturesOf(inQuestion));

    protected override void Build() => OfferPictures(PicturesOf(Question));

    protected override void Arrange()
    {
        ref readonly var values = ref layout.Values;
        foreach (var option in Options)
        {
            option.Dye(PlayLanguage.Subject.Pale);
            option.UpdateSide(values.height, HasCaptions);
            option.UpdateIconSize(values.imageHeight);
        }
        imagesHolder.padding.Y = -values.verticalPadding;
        // With the default values, the distances are 96 between columns and 43 between rows. The
        // pieces must have their size by now, because the rows are fitted around them.
        imagesHolder.FitRows(Area.Rect.Size, around + new Vector2(values.spacing, values.verticalSpacing));
    }
}
