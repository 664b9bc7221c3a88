using Norvel.App;
using Norvel.App.Loading;
using Norvel.Editor.Arrange;
using Norvel.Editor.Chapter;
using Norvel.Editor.Fields;
using Norvel.Editor.Pickers;
using Norvel.Editor.Situations;
using Norvel.Editor.Tree;
using Norvel.Editor.Trial;
using Norvel.Play.Zoom;
using Norvel.Server;

namespace Norvel.Scenes;

/// <summary>The scene in which authors write one chapter.</summary>
static class InEditorScene
{
    public static void Build(Builder inScene)
    {
        var plan = EditorScenes.Begin<EditorEntryPoint>(inScene);
        plan.System<EventSystem>();
        plan.System<PoolSystem>();
        plan.System<CommandSystem>();
        plan.System<AtlasLoadingSystem>();
        plan.System<AudioLoadingSystem>();
        InGameScene.ExerciseSystems(plan);
        plan.System<DesignModeSystem>();
        plan.System<SelectTemplateSystem>();
        plan.System<EditorColorSystem>();
        plan.System<SelectIconDialogSystem>();
        plan.System<SelectAudioDialogSystem>();
        plan.System<QuizFieldContainerSystem>();
        plan.System<EditModeSystem>();
        plan.System<EditorSituationSystem>();
        plan.System<MenuSystem>();
        plan.System<ArrangeSystem>();
        // Loads a chapter that has to be opened again.
        plan.System<LoadingEditorDataSystem>();
        plan.System<KeptWork>();
        var question = plan.Panel(EditModePanel.Build);
        plan.Panel(_ => FieldsContainer.Build(question.Page.Inside()));
        plan.Panel(MenuPanel.Build);
        plan.Panel(DesignModePanel.Build);
        // Built after the page, so that the page scrolls below it.
        plan.Panel(PermanentUIPanel.Build);
        plan.Panel(MenuElementEditor.Build);
        plan.Panel(SelectTemplateView.Build);
        plan.Panel(SituationView.Build);
        plan.Panel(SelectSituationDialogView.Build);
        plan.Panel(SituationPreview.Build);
        plan.Panel(SelectIconDialogView.Build);
        plan.Panel(SelectAudioDialogView.Build);
        plan.Panel(FontSelectorPanel.Build);
        plan.Panel(IconZoomPanel.Build);
        plan.Panel(IconPreview.Build);
        // Enlarges pictures where authors try a question, and also those of a situation while they write it.
        plan.Panel(ImageZoomPanel.Build);
    }
}

/// <summary>Opens the chapter that was chosen in the content tree.</summary>
public sealed class EditorEntryPoint : AppEntry
{
    public override void Execute()
    {
        var models = Application.GetEditorModel()!;
        // Old data must be converted before any panel shows a question.
        new ConvertOldDataToNew().FixData(models);
        base.Execute();
        Need<PermanentUIPanel>().ShowChapter(models);
        Need<MenuPanel>().OpenPanelImmediately();
        Need<EditModePanel>().OpenPanelImmediately();
        Need<MenuSystem>().GenerateExercises();
        Need<EditorSituationSystem>().OfferDrafts();
    }
}
