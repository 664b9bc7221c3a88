using Norvel.App;
using Norvel.App.Loading;
using Norvel.Editor.Families;
using Norvel.Editor.Loading;
using Norvel.Editor.SignIn;
using Norvel.Editor.Tree;
using Norvel.Exercises;
using Norvel.Presentation;
using Norvel.Server;
using Norvel.Ui;
using Norvel.Ui.Staff;

namespace Norvel.Scenes;

/// <summary>The scenes of the authoring tool, except the one in which a chapter is written.</summary>
static class EditorScenes
{
    /// <summary>Begins a scene with what all scenes of the authoring tool need: messages, and the sign-in after a session has ended.</summary>
    public static ScenePlan Begin<TEntry>(Builder inScene) where TEntry : AppEntry, new()
    {
        // Panels fade in over this background. Without it, they would fade in over white.
        inScene.Box("Page", StaffLook.Page).Fill();
        var plan = ScenePlan.Begin<TEntry>(inScene, AppSection.Editor);
        plan.System<EditorPopupsSystem>();
        plan.System<EditorSignInSystem>();
        plan.Panel(SignInAgainPanel.Build);
        plan.LastPanel(EditorPopupsView.Build);
        return plan;
    }

    public static void Authentication(Builder inScene)
    {
        var plan = Begin<EditorAuthenticationEP>(inScene);
        plan.Permanent(new EditorModels(), PermanentSystems.Editor);
        plan.System<EditorIntroSystem>();
        plan.Panel(EditorIntroPanel.Build);
        plan.Panel(EditorSignInPanel.Build);
    }

    public static void Loading(Builder inScene)
    {
        var plan = Begin<EditorLoadingEP>(inScene);
        plan.System<CommandSystem>();
        plan.System<LoadingEditorSystem>();
        plan.Panel(LoadingView.Build, inOpens: true);
    }
    public static void MainEditor(Builder inScene)
    {
        var plan = Begin<MainEditorEP>(inScene);
        plan.System<PoolSystem>();
        // The next three systems load the pictures of subjects and chapters.
        plan.System<CommandSystem>();
        plan.System<AtlasLoadingSystem>();
        plan.System<LoadingEditorDataSystem>();
        plan.System<CreateDataSystem>();
        plan.System<EditDataSystem>();
        plan.System<TemplatesSystem>();
        plan.System<KeptWork>();
        plan.System<FamilyTalksSystem>();
        plan.System<MainEditorSystem>();
        plan.Panel(MainEditorPanel.Build);
        plan.Panel(CreateDataPanel.Build);
        plan.Panel(EditMainDataPanel.Build);
        plan.Panel(FamilyTalksPanel.Build);
    }

    public static void MainEditorLoading(Builder inScene)
    {
        var plan = Begin<EditorMainLoadingEP>(inScene);
        plan.System<CommandSystem>();
        plan.System<AtlasLoadingSystem>();
        plan.System<AudioLoadingSystem>();
        plan.System<MainEditorLoadingSystem>();
        plan.Panel(LoadingView.Build, inOpens: true);
    }
}

public sealed class EditorAuthenticationEP : AppEntry
{
    public override void Execute()
    {
        base.Execute();
        Need<EditorIntroSystem>().StartIntro();
    }
}

public sealed class EditorLoadingEP : AppEntry
{
    public override void Execute()
    {
        base.Execute();
        Host.Log.Info("Start Loading");
        var loading = Need<LoadingEditorSystem>();
        loading.OnComplete += LoadingComplete;
        loading.StartLoading();
    }

    void LoadingComplete()
    {
        Host.Log.Info("Loading Completed!");
        Application.LoadEditorScene(EditorSceneName.MainEditor);
    }
}

public sealed class MainEditorEP : AppEntry
{
    public override void Execute()
    {
        base.Execute();
        Need<MainEditorSystem>().Execute();
    }
}

public sealed class EditorMainLoadingEP : AppEntry
{
    public override void Execute()
    {
        base.Execute();
        // Panels of the next scene read the language before that scene could set it.
        if (Application.GetEditorModel()!.selectedChapter is { } chapter) Need<MLSystem>().ChangeLanguage(chapter.language);
        var loading = Need<MainEditorLoadingSystem>();
        loading.OnComplete += static () => Application.LoadEditorScene(EditorSceneName.InEditor);
        loading.StartLoading();
    }
}
