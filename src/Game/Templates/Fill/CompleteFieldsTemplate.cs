/*
 * Turns a question's fields into labels that pupils drag from a tray into slots on a picture
 * stage. Build makes one zone per label field and records the longest label. The layout pass that
 * GenerateCompleted starts then reads both to size labels, tray and stage, so Build has to run
 * first. Missing and IsPlaced need only the question, and IsPlaced expects one that has a picture.
 */
using Norvel.Exercises;
using Norvel.Exercises.Pieces;
using Norvel.Exercises.Settings;
using Norvel.Exercises.Stage;

namespace Norvel.Templates;

/// <summary>Pupils name the parts of a picture: they drag labels from a tray into slots on the picture or beside it.</summary>
public sealed partial class CompleteFieldsTemplate : GapTemplate
{
    readonly LayoutSettings<CompleteTemplateSettingsData> layout;
    readonly List<LinkedZoneHolder> zones = [];
    /// <summary>
    /// Letters in the longest label without vowel marks. Without an author's width, Arrange derives
    /// the label width from it: 10 letters give 10 * 8 + 165 = 245, capped at 340, or at 230 with
    /// more than five labels.
    /// </summary>
    int longestLabel;

    public PictureStage stage = null!;

    public CompleteFieldsTemplate() => layout = new LayoutSettings<CompleteTemplateSettingsData>(CompleteTemplateSettingsData.Default, 4)
        .Slider("SettingPictureScale", 0.2f, 2, static (ref v) => ref v.height, Arrange)
        .Slider("SettingPictureAside", -500, 500, static (ref v) => ref v.Xposition, Arrange)
        .Slider("SettingPictureUp", -300, 300, static (ref v) => ref v.Yposition, Arrange)
        .Slider("SettingFontSize", 0, 100, static (ref v) => ref v.fontSize, Arrange)
        .Slider("SettingLabelWidth", 0, 500, static (ref v) => ref v.width, Arrange)
        .Slider("SettingLabelHeight", 0, 200, static (ref v) => ref v.blockHeight, Arrange);

    public override LayoutSettings Layout => layout;
    protected override float FadeIn => 0.1f;

    static QuizFieldModel? PictureOf(QuestionModel inQuestion) => inQuestion.Fields.Find(static field => field.QFType is QuizFieldsType.Image or QuizFieldsType.ToggleImage);

    /// <summary>The first field contains the picture.</summary>
    static IEnumerable<QuizFieldModel> LabelsOf(QuestionModel inQuestion) => inQuestion.Fields.Skip(1).Where(static field => field.SaysA).DistinctBy(static field => field.index);

    /// <summary>
    /// Reports the first thing lacking, the picture before the labels, or null if both are there.
    /// </summary>
    public static string? Missing(QuestionModel inQuestion) =>
        PictureOf(inQuestion) is not { HasIconA: true } ? "Choose the picture." : LabelsOf(inQuestion).Any() ? null : "Write a label for a part of the picture.";

    /// <summary>Whether the author has placed all slots or, if lines lead from the slots to the picture, the ends of all lines.</summary>
    public static bool IsPlaced(QuestionModel inQuestion) =>
        LabelsOf(inQuestion).All(label => PictureOf(inQuestion)!.toggleA ? label.Position != default : TargetLink.PointOf(label) != null);

    protected override void Build()
    {
        // BuildZone numbers labels by the size of this list, so it must start empty.
        zones.Clear();
        var picture = PictureOf(Question)!;
        if (!stage.Show(picture.iconA)) throw Unplayable("The picture has not arrived.");
        foreach (var field in LabelsOf(Question)) BuildZone(field, Question.Fields.IndexOf(field), !picture.toggleA);
        // MaxBy compares lengths with vowel marks; only the chosen text is then counted without
        // them. At least one label is required.
        longestLabel = GetSizeWithoutTashkeel(zones.MaxBy(static zone => zone.Model!.textA.Length)!.Model!.textA);
    }

    void BuildZone(QuizFieldModel inField, int inOrder, bool inHasLine)
    {
        var zone = Take<LinkedZoneHolder>(BlockName.LinkedZoneHolder, stage.Things);
        zone.LieOn(stage, inField, inOrder, inHasLine);
        var label = zone.DraggableBlock;
        // The label leaves its zone for the tray, while the slot stays on the stage.
        label.Object.SetParent(options.Options.Object);
        // The count is taken before the zone is added, so labels are numbered from 0, unlike
        // inOrder, which is the position among all fields.
        label.Initialize(inField.textA, inField.textAVocal, zones.Count, Direction, this.IsMath(inField));
        AddVoice(inField.textAVocal, label.audioAnimations);
        zones.Add(zone);
        Add(label);
        Add(zone.FixedZone);
    }

    /// <summary>Returns how many letters stand side by side. Vowel marks take no space.</summary>
    public static int GetSizeWithoutTashkeel(string inText) => ArabicText.StripMarks(inText).Length;
}
