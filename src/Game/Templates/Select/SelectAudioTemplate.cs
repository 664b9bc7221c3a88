/*
 * Lets pupils listen to sounds beside a picture and choose among them. Build makes one piece for
 * each phrase field of the question, and GenerateCompleted then places them through Arrange. The
 * sliders call Arrange too, so a changed setting takes the same path as a new question.
 */
using System.Numerics;
using Norvel.Exercises;
using Norvel.Exercises.Pieces;
using Norvel.Exercises.Settings;

namespace Norvel.Templates;

/// <summary>Pupils choose one or more sounds, mostly about a picture.</summary>
public sealed class SelectAudioTemplate : ChoiceBesidePicture<SelectableAudioBlock>
{
    /// <summary>How much larger, and how much farther apart, the pieces are than the stored values say.</summary>
    const float Larger = 40, Wider = 56;
    /// <summary>The stored value for a picture in the vertical middle.</summary>
    const float Middle = 150;

    readonly LayoutSettings<SelectableSettingsData> layout;

    /// <summary>
    /// The default picture isn't shifted, because Arrange subtracts Middle: 150 gives 0, and the
    /// slider's ends give -150 and 150.
    /// </summary>
    public SelectAudioTemplate() => layout = new LayoutSettings<SelectableSettingsData>(new() { imageHeight = 500, verticalPadding = Middle, spacing = 10, width = 200 })
        .Slider("SettingPictureSize", 100, 500, static (ref v) => ref v.imageHeight, Arrange)
        .Slider("SettingVerticalPadding", 0, 300, static (ref v) => ref v.verticalPadding, Arrange)
        .Slider("SettingPieceSize", 100, 400, static (ref v) => ref v.width, Arrange)
        .Slider("SettingBetweenPieces", 0, 200, static (ref v) => ref v.spacing, Arrange);

    public override LayoutSettings Layout => layout;
    protected override bool AsksForSeveral => true;

    public static SelectAudioTemplate Build(Builder inParent) => Build<SelectAudioTemplate>(inParent);

    /// <summary>
    /// The voices are only checked once the general check has found nothing wrong.
    /// </summary>
    public static string? Missing(QuestionModel inQuestion) => MissingAmong(PhrasesOf(inQuestion))
        ?? (PhrasesOf(inQuestion).All(static sound => sound.HasAudioA) ? null : "Choose a voice for every answer: pupils see no text.");

    protected override void Build()
    {
        foreach (var field in PhrasesOf(Question)) Offer(BlockName.SelectableAudioBlock, optionsHolder, field);
    }

    public override void GenerateCompleted()
    {
        base.GenerateCompleted();
        Arrange();
    }

    void Arrange()
    {
        ref readonly var values = ref layout.Values;
        // The picture comes first, because the pieces share the room that it leaves. By default, a
        // piece gets a side of 240 and gaps of 66 in both directions.
        var room = PlacePicture(values.imageHeight, values.verticalPadding - Middle);
        foreach (var sound in Options) sound.UpdateSide(values.width + Larger);
        optionsHolder.FitRows(room, new Vector2(values.spacing + Wider));
    }

    /// <summary>Also plays the right sounds, one after the other.</summary>
    public override void ShowCorrectAnswer()
    {
        base.ShowCorrectAnswer();
        // The list is emptied first, so that only the voices of the right options are played.
        ClearAudioList();
        foreach (var sound in Options.Where(static sound => sound.IsToggle)) AddVoice(sound.Model!.textAVocal, sound.audioAnimations);
        PlayAudioClips();
    }
}
