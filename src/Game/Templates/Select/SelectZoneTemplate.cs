using System.Numerics;
using Norvel.Exercises;
using Norvel.Exercises.Pieces;
using Norvel.Exercises.Settings;
using Norvel.Exercises.Stage;
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Templates;

/// <summary>Pupils find and tap objects on a picture. A tap anywhere else is wrong.</summary>
public sealed class SelectZoneTemplate : ChoiceTemplate<SelectableDragZone>
{
    readonly LayoutSettings<SelectableSettingsData> layout;

    public PictureStage stage = null!;
    /// <summary>Marks the position where the pupil tapped the picture outside all areas.</summary>
    public Box miss = null!;

    public SelectZoneTemplate() => layout = PictureLayout.Settings(GenerateCompleted);

    public override LayoutSettings Layout => layout;
    // Choosing an area doesn't clear the others, even if only one area is right.
    protected override bool TakesOne => false;

    public static SelectZoneTemplate Build(Builder inParent)
    {
        var template = inParent.Template<SelectZoneTemplate>();
        template.stage = PictureStage.Build(template.Area.Inside(), template.layout);
        template.stage.OnMissed += template.WrongAnswer;
        template.miss = template.stage.Inside().Box("Miss", Look.Coral, 22).Size(44, 44).Untouchable().Hidden();
        template.miss.Border = 4;
        template.miss.BorderColor = Look.Paper;
        template.miss.Inside().Image("Glyph", inParent.Host.Pictures.Glyph("close", Look.Paper)).Size(30, 30).Untouchable();
        return template;
    }

    public static string? Missing(QuestionModel inQuestion) =>
        inQuestion.GetFieldByType(QuizFieldsType.ToggleImage) is not { HasIconA: true } ? "Choose the picture."
        : !inQuestion.GetFieldsByType(QuizFieldsType.ToggleText).Exists(static zone => zone.toggleA) ? "No zone is right yet: switch on the one to find." : null;

    public static bool IsPlaced(QuestionModel inQuestion) => !inQuestion.GetFieldsByType(QuizFieldsType.ToggleText).Exists(static zone => zone.toggleA && zone.Position == default);

    protected override void Build()
    {
        miss.Object.Active = false;
        if (!stage.Show(Question.GetFieldByType(QuizFieldsType.ToggleImage)!.iconA)) throw Unplayable("The picture has not arrived.");
        // An area that its author has never changed is left out. It would lie in the middle, over the others.
        foreach (var field in Question.GetFieldsByType(QuizFieldsType.ToggleText).Where(static zone => zone.toggleA || zone.SaysA || zone.Position != default))
            Offer(BlockName.SelectableDragZone, stage.Things, field).LieOn(stage);
    }

    public override void GenerateCompleted() => stage.Arrange(layout.Values);

    void WrongAnswer(Vector2 inPlace)
    {
        miss.Rect.Position = stage.ToScreen(inPlace);
        miss.Object.Active = true;
        AudioSystem.Play(AudioList.WrongTumbo4);
    }

    public override bool GetResult() => !miss.Object.Active && base.GetResult();
    public override bool OnlyLacksSomething => !miss.Object.Active && base.OnlyLacksSomething;

    public override void RestartTemplate()
    {
        base.RestartTemplate();
        AudioSystem.StopAudio();
    }

    protected override void ClearAnswer()
    {
        base.ClearAnswer();
        miss.Object.Active = false;
    }

    /// <summary>Only points at an area, if possible at a wrong one, because pupils must find the right ones themselves.</summary>
    protected override List<HandPosition> ShowHow() => [new((Options.Find(static zone => !zone.IsToggle) ?? Options[0]).Rect.Position)];
}
