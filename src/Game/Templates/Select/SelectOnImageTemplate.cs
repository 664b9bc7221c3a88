/*
 * Lets pupils tap areas on a picture to explore them, without any right or wrong answer. Build
 * shows the picture and lays a zone on it for each text field, and GenerateCompleted arranges the
 * stage, also after a slider has moved. A tap reaches Explore, which resets all zones before it
 * opens the tapped one. The result is therefore always true, and the exercise counts as finished
 * from the start.
 */
using Norvel.Exercises;
using Norvel.Exercises.Pieces;
using Norvel.Exercises.Settings;
using Norvel.Exercises.Stage;
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Templates;

/// <summary>A picture that pupils explore: when they tap an area, its voice says what it is. There is nothing to judge.</summary>
public sealed class SelectOnImageTemplate : TemplateBase
{
    readonly LayoutSettings<SelectableSettingsData> layout;
    /// <summary>
    /// The zones of the current question, in the order of its fields. Build refills the list, and
    /// RestartTemplate and ShowHow read it.
    /// </summary>
    readonly List<SelectableDragZone> zones = [];

    public PictureStage stage = null!;

    public SelectOnImageTemplate() => layout = PictureLayout.Settings(GenerateCompleted);

    public override LayoutSettings Layout => layout;

    public static SelectOnImageTemplate Build(Builder inParent)
    {
        var template = inParent.Template<SelectOnImageTemplate>();
        template.stage = PictureStage.Build(template.Area.Inside(), template.layout);
        return template;
    }

    public static string? Missing(QuestionModel inQuestion) => inQuestion.GetFieldByType(QuizFieldsType.Image) is { HasIconA: true } ? null : "Choose the picture.";
    /// <summary>
    /// A zone at the default position counts as not yet placed. A question without zones passes.
    /// </summary>
    public static bool IsPlaced(QuestionModel inQuestion) => !inQuestion.GetFieldsByType(QuizFieldsType.Text).Exists(static zone => zone.Position == default);

    protected override void Build()
    {
        zones.Clear();
        // This stops before any zone is taken, because zones have no meaning without their
        // picture.
        if (!stage.Show(Question.GetFieldByType(QuizFieldsType.Image)!.iconA)) throw Unplayable("The picture has not arrived.");
        foreach (var field in Question.GetFieldsByType(QuizFieldsType.Text))
        {
            var zone = Take<SelectableDragZone>(BlockName.SelectableDragZone, stage.Things);
            zone.Initialize(field);
            zone.LieOn(stage);
            zone.OnSelect += Explore;
            AddVoice(field.textAVocal, zone.audioAnimations);
            zones.Add(zone);
        }
    }

    public override void GenerateCompleted() => stage.Arrange(layout.Values);

    void Explore(SelectableDragZone inZone)
    {
        // The reset comes first: it ends the previous zone's voice and selection, and would undo
        // the new one if it came after.
        RestartTemplate();
        inZone.Explore();
    }

    public override bool GetResult() => true;
    public override bool IsFinished() => true;
    public override void ShowCorrectAnswer() { }

    public override void RestartTemplate()
    {
        foreach (var zone in zones) zone.Unselect();
        AudioSystem.StopAudio();
    }

    /// <summary>
    /// Points at the first zone, or at nothing if the question has none.
    /// </summary>
    protected override List<HandPosition> ShowHow() => zones.Count == 0 ? [] : [new(zones[0].Rect.Position)];
}
