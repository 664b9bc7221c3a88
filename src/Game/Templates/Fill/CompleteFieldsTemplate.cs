using System.Numerics;
using Norvel.Exercises;
using Norvel.Exercises.Pieces;
using Norvel.Exercises.Settings;
using Norvel.Exercises.Stage;

namespace Norvel.Templates;

/// <summary>A picture whose parts want their names: labels from a tray go to their places beside it.</summary>
public sealed partial class CompleteFieldsTemplate : GapTemplate
{
    readonly LayoutSettings<CompleteTemplateSettingsData> layout;
    readonly List<LinkedZoneHolder> zones = [];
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

    protected override void Build()
    {
        zones.Clear();
        var picture = Question.Fields.Find(static field => field.QFType is QuizFieldsType.Image or QuizFieldsType.ToggleImage);
        if (!stage.Show(picture?.iconA ?? 0)) throw Unplayable("There is no picture to name the parts of");
        // The first field is the picture's.
        for (var i = 1; i < Question.Fields.Count; i++)
            if (Question.Fields[i] is { HasTextA: true } field && !zones.Exists(zone => zone.Model!.index == field.index)) BuildZone(field, i, !picture!.toggleA);
        if (zones.Count == 0) throw Unplayable("The picture has no labels");
        longestLabel = GetSizeWithoutTashkeel(zones.MaxBy(static zone => zone.Model!.textA.Length)!.Model!.textA);
    }

    void BuildZone(QuizFieldModel inField, int inOrder, bool inHasLine)
    {
        var zone = Take<LinkedZoneHolder>(BlockName.LinkedZoneHolder, stage.Things);
        zone.LieOn(stage, inField, inOrder, inHasLine);
        var label = zone.DraggableBlock;
        label.Object.SetParent(options.Options.Object);
        label.Initialize(inField.textA, inField.textAVocal, zones.Count, Direction, this.IsMath(inField));
        AddVoice(inField.textAVocal, label.audioAnimations);
        zones.Add(zone);
        Add(label);
        Add(zone.FixedZone);
    }

    /// <summary>How many letters are seen side by side: vowel marks take no room.</summary>
    public static int GetSizeWithoutTashkeel(string inText) => ArabicText.StripMarks(inText).Length;
}
