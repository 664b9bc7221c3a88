/*
 * Creates the parts of the arrow exercise once in the static Build and arranges them for each
 * question in GenerateCompleted. The order there matters: the picture decides the width of the
 * rest, the rest decides the height of the text, and the tray hangs below the text. PlaceArrows
 * needs maxArrow, which the other Build sets from the question. The boxes in places are shared
 * with the code that adds and deletes arrows.
 */
using Norvel.Exercises;
using Norvel.Exercises.Pieces;
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Templates;

// The picture stands where reading begins. Beside it are the instructions, the path, and the buttons that add arrows to the path.
partial class DirectionArrowsTemplate
{
    const float PictureSide = 483, Aside = 48, TextHeight = 108, TrayHeight = 158, BelowText = 16, TrayEdge = 30, ButtonsUp = 10, BetweenButtons = 19;

    /// <summary>
    /// The index is the number of the step: the arrow for step i is put in places[i]. The list only
    /// grows and is kept from question to question.
    /// </summary>
    readonly List<Box> places = [];
    CanvasGroup rest = null!, arrowsContainer = null!;
    Box tray = null!;

    public PictureFrame questionImage = null!;
    public MultiStyleText paragraph = null!;
    public Button audioButton = null!;
    public CustomGridLayout arrowsHolder = null!;
    /// <summary>The buttons for the directions, from left to right, and then the one that deletes.</summary>
    public List<ArrowButton> inspectorOperations = null!;

    public static DirectionArrowsTemplate Build(Builder inParent)
    {
        var template = inParent.Template<DirectionArrowsTemplate>();
        var area = template.Area.Inside();
        template.questionImage = PictureFrame.Build(area, ZoomSign.Never);
        template.rest = area.Group("Way");
        var inside = template.rest.Inside();
        var text = inside.Text("What to do", "", 38, 600, Look.Ink);
        text.Overflow = TextOverflow.Shrink;
        template.paragraph = text.Object.Add<MultiStyleText>();
        template.audioButton = inside.Voice("Voice");
        template.tray = inside.Box("Tray", Look.Sand, 28).Untouchable();
        template.arrowsHolder = template.tray.Inside().Add<CustomGridLayout>("Places").Fill();
        // Arrows that are not in the path are kept in this hidden group.
        template.arrowsContainer = inside.Group("Spares").Hidden();
        // The button that deletes must stay last, because PlaceButtons treats the last one
        // differently from the directions.
        template.inspectorOperations = [.. new[] { ArrowType.Left, ArrowType.Up, ArrowType.Down, ArrowType.Right, ArrowType.Delete }.Select(type => ArrowButton.Build(inside, type))];
        foreach (var button in template.inspectorOperations) button.OnClickInspectorButton += template.InspectorOptionClicked;
        return template;
    }

    public override void GenerateCompleted()
    {
        var reading = Reading.Chapter;
        var hasPicture = questionImage.Show(Question.Fields[0].iconA, new(PictureSide, MathF.Min(PictureSide, Area.Rect.Height)));
        questionImage.At(reading, Anchor.Left);
        // The full side of the picture is reserved even if the picture is narrower: 483 + 48 =
        // 531. Without a picture, the rest takes the whole area.
        rest.Fill(reading, hasPicture ? PictureSide + Aside : 0, 0, 0, 0);
        // A long question takes space from the exercise. The text then gets less height.
        var text = MathF.Min(TextHeight, rest.Rect.Height - TrayHeight - 2 * BelowText - inspectorOperations[0].Rect.Height - ButtonsUp);
        // If the rest is 400 high and the buttons 120, the text gets 400 - 158 - 32 - 120 - 10 =
        // 80 instead of 108.
        ShowText(reading, Question.Fields[1], text);
        tray.Edge(Anchor.Top, TrayHeight, inDistance: text + BelowText);
        PlaceArrows(reading);
        PlaceButtons(reading);
    }

    void ShowText(Reading inReading, QuizFieldModel inField, float inHeight)
    {
        // Half of the height left over centres the voice button on the strip for the text.
        audioButton.At(inReading, Anchor.UpperLeft, -12, -(inHeight - audioButton.Rect.Height) / 2);
        paragraph.Show(inField, Direction);
        paragraph.SetAlignment(inReading.Start);
        paragraph.Edge(inReading, Anchor.Top, inHeight, inField.HasAudioA ? 88 : 0, 0);
    }

    void PlaceArrows(Reading inReading)
    {
        // Boxes are created only when a question needs more than any before it.
        while (places.Count < maxArrow)
        {
            var place = arrowsHolder.Inside().Box("Place", default, 24).Size(ArrowBlock.Side, ArrowBlock.Side).Untouchable();
            place.AsPiece(null, 0, 4).State = PieceState.Gap;
            places.Add(place);
        }
        // After a path with 10 places, a question with 8 hides the last two boxes instead of
        // removing them.
        foreach (var (number, place) in places.Index()) place.Object.Active = number < maxArrow;
        arrowsHolder.layout = inReading.Layout;
        // The width loses the edge on both sides, but the height only once: a tray 158 high leaves
        // 128 for the rows.
        arrowsHolder.FitRows(tray.Rect.Size - new System.Numerics.Vector2(TrayEdge, TrayEdge) * 2 + new System.Numerics.Vector2(0, TrayEdge), new(16, 12));
    }

    // The arrow to the right stands on the right in every language.
    void PlaceButtons(Reading inReading)
    {
        var directions = inspectorOperations.SkipLast(1).ToList();
        // Positions count from the side where reading begins. When that is the right, the first
        // button placed is the rightmost, so the list is reversed to keep the left arrow on the
        // left.
        if (inReading.FromRight) directions.Reverse();
        var start = 0f;
        foreach (var button in directions)
        {
            button.Colour();
            button.At(inReading, Anchor.LowerLeft, start, ButtonsUp);
            start += button.Rect.Width + BetweenButtons;
        }
        inspectorOperations[^1].At(inReading, Anchor.LowerRight, 0, ButtonsUp);
    }
}
