using System.Numerics;
using System.Text.Json;
using System.Text.Json.Nodes;
using Norvel.Content.Sources;
using Norvel.Engine;
using Norvel.Exercises.Pieces;
using Norvel.Exercises.Stage;
using Norvel.Templates;

namespace Norvel.Content.Building;

/// <summary>Whether what lies on a picture, or beside it, can be seen there.</summary>
/// <param name="inLayout">That of the question, which may show the picture in another size.</param>
sealed class PicturePlaces(ChapterDesk inChapter, TemplateName inKind, JsonObject? inLayout)
{
    /// <summary>From the middle of the screen to its sides.</summary>
    const double ScreenWidth = Display.LeastWidth / 2, ScreenHeight = Display.LeastHeight / 2;
    const double SmallestZone = 20, SmallestPicture = 40;
    /// <summary>Zones are drawn by eye: a corner may lie on the next one.</summary>
    const float MostCovered = 0.2f;

    (double X, double Y) half = (ScreenWidth, ScreenHeight);

    /// <param name="inPicture">On which all lies.</param>
    public void Begin(string inPicture)
    {
        var (width, height) = inChapter.SizeOf(inPicture);
        // Only that of labels is moved, and as many times as high.
        var shown = inKind == TemplateName.CompleteFields ? PictureStage.UsualHeight * (Given("height") ?? 1) : Given("imageHeight") ?? PictureStage.UsualHeight;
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

    /// <summary>Things to press or to fill in that lie on another one.</summary>
    /// <returns>Where the upper one stands, and what is wrong.</returns>
    public IEnumerable<(string Place, string Fault)> Covered(Question inQuestion)
    {
        var labels = inQuestion.fields.Where(field => inKind == TemplateName.CompleteFields && field.index > 0).Select(static field => CompleteFieldsTemplate.GetSizeWithoutTashkeel(field.textA)).ToList();
        var things = inQuestion.fields.Select(field => (Field: field, Size: SizeOf(field, inQuestion, labels))).Where(static thing => thing.Size != Vector2.Zero).ToList();
        foreach (var (place, upper) in things.Index())
            foreach (var lower in things.Take(place))
            {
                var (first, second) = (upper.Size.X * upper.Size.Y, lower.Size.X * lower.Size.Y);
                var apart = new Vector2((float)Math.Abs(upper.Field.xPos - lower.Field.xPos), (float)Math.Abs(upper.Field.yPos - lower.Field.yPos));
                var shared = Vector2.Clamp((upper.Size + lower.Size) / 2 - apart, Vector2.Zero, Vector2.Min(upper.Size, lower.Size));
                var part = shared.X * shared.Y / Math.Min(first, second);
                // The game lays small things to press on large ones: a nose can be found in a face.
                var isInside = inKind is TemplateName.SelectZoneTemplate or TemplateName.SelectOnImageTemplate && part > 1 - MostCovered && Math.Max(first, second) >= 2 * Math.Min(first, second);
                if (part > MostCovered && !isInside)
                    yield return (upper.Field.isChild ? "fields" : $"field {upper.Field.index + 1}", $"\"{upper.Field.textA}\" lies over \"{lower.Field.textA}\" on the picture (\"at\": {At(upper.Field)} and {At(lower.Field)}): move one of them. Is a minus missing?");
            }

        static string At(Field inField) => FormattableString.Invariant($"\"{inField.xPos} {inField.yPos}\"");
    }

    /// <summary>As the game draws it.</summary>
    /// <param name="inLabels">How long each is.</param>
    /// <returns>0 for what is neither pressed nor filled in.</returns>
    Vector2 SizeOf(Field inField, Question inQuestion, List<int> inLabels)
    {
        switch (inKind)
        {
            case TemplateName.SelectZoneTemplate or TemplateName.SelectOnImageTemplate or TemplateName.DragMultipleImageTemplate when inField.additionalData != "":
                var zone = Data.Json.Read<SlotSettingsData>(inField.additionalData);
                return StagePlace.ReachOf(new(zone.width, zone.height), zone.rotation);
            case TemplateName.CompleteFields when inField.index > 0:
                return CompleteFieldsTemplate.LabelSize(new() { width = (float)(Given("width") ?? 0), blockHeight = (float)(Given("blockHeight") ?? 0) }, inLabels.Count, inLabels.Max());
            case TemplateName.WriteOnPicture when inField.index > 1:
            case TemplateName.WriteOnPictures when inField.isChild:
                return InputFieldBlock.SizeFor(inField.textA, inQuestion.fields.Exists(static field => field.toggleA && field.type == QuizFieldHelper.GetQuizFieldType(QuizFieldsType.Toggle)) ? InputFieldBlockType.Number : InputFieldBlockType.Text);
            default:
                return Vector2.Zero;
        }
    }

    double? Given(string inKey) => inLayout?[inKey] is { } value && value.GetValueKind() == JsonValueKind.Number ? value.GetValue<double>() : null;

    static string? Beyond(string inPlace, (double X, double Y) inHalf, string inWhat) =>
        Numbers.Read(inPlace) is [var x, var y] && (Math.Abs(x) > inHalf.X || Math.Abs(y) > inHalf.Y)
            ? $"the place \"{inPlace}\" lies outside {inWhat}: from its middle it goes {inHalf.X:0} to each side and {inHalf.Y:0} up and down" : null;
}
