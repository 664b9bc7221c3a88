using System.Text.Json;
using System.Text.Json.Nodes;
using Norvel.Content.Sources;

namespace Norvel.Content.Building;

/// <summary>Whether what lies on a picture, or beside it, can be seen there.</summary>
/// <param name="inLayout">That of the question, which may show the picture in another size.</param>
sealed class PicturePlaces(ChapterDesk inChapter, TemplateName inKind, JsonObject? inLayout)
{
    /// <summary>From the middle of the screen to its sides.</summary>
    const double ScreenWidth = 960, ScreenHeight = 540;
    const double UsualHeight = 500, SmallestZone = 20, SmallestPicture = 40;

    (double X, double Y) half = (ScreenWidth, ScreenHeight);

    /// <param name="inPicture">On which all lies.</param>
    public void Begin(string inPicture)
    {
        var (width, height) = inChapter.SizeOf(inPicture);
        // Only that of labels is moved, and as many times as high.
        var shown = inKind == TemplateName.CompleteFields ? UsualHeight * (Given("height") ?? 1) : Given("imageHeight") ?? UsualHeight;
        half = (shown * width / height / 2, shown / 2);
    }

    /// <returns>What is wrong, and with which key.</returns>
    public (string Fault, string Key)? FaultOf(FieldSource inField, QuizFieldsType inSlot)
    {
        var isZone = inKind is TemplateName.SelectZoneTemplate or TemplateName.SelectOnImageTemplate or TemplateName.DragMultipleImageTemplate;
        var (picture, screen) = ("the picture", "the screen");
        if (Beyond(inField.at, isZone ? half : (ScreenWidth, ScreenHeight), isZone ? picture : screen) is { } at)
            return (at, "at");
        // A picture that was moved has its parts elsewhere, too.
        if (Given("Xposition") is null && Given("Yposition") is null && Beyond(inField.pointsTo.Replace('/', ' '), half, picture) is { } point)
            return (point, "pointsTo");
        if (inField.zone != "" && Numbers.Read(inField.zone) is [var width, var height, ..] && (Math.Min(width, height) < SmallestZone || width > 2 * half.X || height > 2 * half.Y))
            return ($"a zone of \"{inField.zone}\" is {(Math.Min(width, height) < SmallestZone ? "too small to be tapped" : $"larger than the picture, which is {2 * half.X:0} wide and {2 * half.Y:0} high")}", "zone");
        if (inSlot == QuizFieldsType.ParentImage && inField.size > 0 && inField.size is < SmallestPicture or > 2 * ScreenHeight)
            return ($"a \"size\" of {inField.size} is too {(inField.size < SmallestPicture ? "small" : "large")}: write one such as 320", "size");
        return null;
    }

    double? Given(string inKey) => inLayout?[inKey] is { } value && value.GetValueKind() == JsonValueKind.Number ? value.GetValue<double>() : null;

    static string? Beyond(string inPlace, (double X, double Y) inHalf, string inWhat) =>
        Numbers.Read(inPlace) is [var x, var y] && (Math.Abs(x) > inHalf.X || Math.Abs(y) > inHalf.Y)
            ? $"the place \"{inPlace}\" lies outside {inWhat}: from its middle it goes {inHalf.X:0} to each side and {inHalf.Y:0} up and down" : null;
}
