/*
 * Shows a speech bubble above a grid of pictures to choose from. The first field of the question
 * supplies the bubble and the remaining ones the pictures. Build creates both, and Arrange sizes
 * the bubble first, because its final height decides where the pictures begin and how much room
 * they have. Each slider runs Arrange again over the same pieces.
 */
using System.Numerics;
using Norvel.Exercises;
using Norvel.Exercises.Pieces;
using Norvel.Exercises.Settings;
using Norvel.Ui;

namespace Norvel.Templates;

/// <summary>Pupils read what is said in a speech bubble and choose the picture of the speaker, or of what is meant.</summary>
public sealed class SelectImageDialogTemplate : PictureChoice
{
    /// <summary>How much larger the bubble and the pieces are drawn than the stored values say.</summary>
    const float Wider = 300, Higher = 30, Larger = 60;
    const float CaptionLess = 8;
    const float BelowBubble = 51, MostDown = 100;
    /// <summary>
    /// A long text gets smaller letters before its bubble takes more than this part of the card, because the pictures need their space.
    /// </summary>
    const float LargestPart = 0.35f, SmallestFont = 28, FontStep = 2;

    /// <summary>
    /// Added to the stored spacing: the default 25 gives 59 between columns, while rows stay at 18.
    /// </summary>
    static readonly Vector2 around = new(34, 18);

    readonly LayoutSettings<SelectableSettingsData> layout;
    /// <summary>
    /// Null if the first field says nothing. Arrange then gives the pictures the whole area.
    /// </summary>
    DialogBlock? said;

    public CanvasGroup dialogHolder = null!, pictures = null!;

    public SelectImageDialogTemplate() => layout = new LayoutSettings<SelectableSettingsData>(new()
    {
        height = 100, width = 500, fontSize = 50, fontSecondSize = 50, imageHeight = 200, imageTextFontSize = 50, spacing = 25
    })
        .Slider("SettingBubbleWidth", 100, 1200, static (ref v) => ref v.width, Arrange)
        .Slider("SettingBubbleHeight", 50, 300, static (ref v) => ref v.height, Arrange)
        .Slider("SettingBubblePosition", -MostDown, 0, static (ref v) => ref v.padding, Arrange)
        .Slider("SettingFontSize", 0, 100, static (ref v) => ref v.fontSize, Arrange)
        .Slider("SettingTextPosition", -50, 50, static (ref v) => ref v.imageAPos, Arrange)
        .Slider("SettingSecondFontSize", 0, 100, static (ref v) => ref v.fontSecondSize, Arrange)
        .Slider("SettingSecondTextPosition", -50, 50, static (ref v) => ref v.imageBPos, Arrange)
        .Slider("SettingPieceSize", 100, 400, static (ref v) => ref v.imageHeight, Arrange)
        .Slider("SettingCaptionSize", 0, 100, static (ref v) => ref v.imageTextFontSize, Arrange)
        .Slider("SettingBetweenPieces", 0, 200, static (ref v) => ref v.spacing, Arrange)
        .Slider("SettingVerticalPadding", -200, 200, static (ref v) => ref v.verticalPadding, Arrange);

    public override LayoutSettings Layout => layout;

    public static SelectImageDialogTemplate Build(Builder inParent)
    {
        var template = inParent.Template<SelectImageDialogTemplate>();
        var area = template.Area.Inside();
        // This group isn't filled here, because Arrange sets its upper edge anew each time, below
        // the bubble.
        template.pictures = area.Group("Below");
        template.imagesHolder = template.pictures.Inside().Add<CustomGridLayout>("Pictures").Fill();
        template.dialogHolder = area.Group("Dialogue").Fill();
        return template;
    }

    /// <summary>Returns the options. The first field is left out, because it contains the text of the bubble.</summary>
    static IEnumerable<QuizFieldModel> PicturesOf(QuestionModel inQuestion) => PicturesIn(inQuestion.Fields.Skip(1), QuizFieldsType.ToggleImageText);

    public static string? Missing(QuestionModel inQuestion) => MissingAmong(PicturesOf(inQuestion));

    protected override void Build()
    {
        // Without this, a question with no text for the bubble would still be arranged around the
        // bubble of an earlier one.
        said = null;
        var field = Question.Fields[0];
        if (field.SaysA)
        {
            said = Take<DialogBlock>(BlockName.DialogBlock, dialogHolder);
            said.BindData(field, Direction, FontOf(field));
            AddVoice(field.textAVocal, said.audioAnimations);
        }
        OfferPictures(PicturesOf(Question));
    }

    protected override void Arrange()
    {
        ref readonly var values = ref layout.Values;
        // The group must be placed before its size is read, because the room for the pictures is
        // what the bubble leaves.
        pictures.Fill(0, said == null ? 0 : PlaceBubble(said, values), 0, 0);
        var room = pictures.Rect.Size;
        foreach (var option in Options)
        {
            option.UpdateSide(values.imageHeight + Larger, HasCaptions, room.Y);
            // The default 50 gives letters of 42. The limits also catch the slider's lower end,
            // where 0 would give -8 and becomes 26.
            option.UpdateTextFontSize((int)Math.Clamp(values.imageTextFontSize - CaptionLess, 26, 65));
        }
        imagesHolder.padding.Y = -values.verticalPadding;
        imagesHolder.FitRows(room, around + new Vector2(values.spacing, 0));
    }

    /// <returns>The distance from the upper edge to the pictures.</returns>
    float PlaceBubble(DialogBlock inSaid, in SelectableSettingsData inValues)
    {
        var height = inValues.height + Higher;
        // The width limit and the letters are set before the size, and the height is only read
        // after all of them.
        inSaid.widest = Area.Rect.Width;
        inSaid.UpdateFontSizes(inValues.fontSize, inValues.fontSecondSize);
        inSaid.UpdateFontPositions(inValues.imageAPos, inValues.imageBPos);
        inSaid.UpdateSize(inValues.width + Wider, height);
        // A height that the author has set is never treated as too much. In an area 1000 high, the
        // default bubble of 130 may grow to 350, but a stored height of 400 gives 430.
        var most = MathF.Max(height, LargestPart * Area.Rect.Height);
        // Letters shrink in steps of 2 until the bubble fits or 28 is reached: 50 is followed by
        // 48, 46 and so on. A stored size below 30 stays as it is, because its first step would
        // already be under the limit. The second text never gets larger letters than the first
        // here.
        for (var size = inValues.fontSize - FontStep; size >= SmallestFont && inSaid.Rect.Height > most; size -= FontStep)
            inSaid.UpdateFontSizes(size, MathF.Min(size, inValues.fontSecondSize));
        // The stored value is zero or negative, so it is turned round: -40 moves the bubble down
        // by 40.
        var down = Math.Clamp(-inValues.padding, 0, MostDown);
        inSaid.At(Anchor.Top, 0, -down);
        // Uses the real height after shrinking, not the wanted one. A bubble of 130 at the top
        // puts the pictures at 181.
        return down + inSaid.Rect.Height + BelowBubble;
    }
}
