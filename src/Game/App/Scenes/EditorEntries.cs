/*
 * Starts the work of four editor scenes. Each entry runs the base step first and then starts a
 * system that it gets through Need. The two loading entries also decide where to go next: they
 * wait for OnComplete and then open the main editor or the in-editor scene.
 */
using Norvel.Editor.Loading;
using Norvel.Editor.SignIn;
using Norvel.Editor.Tree;
using Norvel.Presentation;

namespace Norvel.App.Scenes;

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
        // Subscribed before the start, so that a load that completes at once still reaches
        // LoadingComplete.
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
        // Panels of the next scene ask for the language before that scene could set it.
        if (Application.GetEditorModel()!.selectedChapter is { } chapter) Need<MLSystem>().ChangeLanguage(chapter.language);
        // Comes after the change of language, which is skipped when no chapter is selected.
        var loading = Need<MainEditorLoadingSystem>();
        loading.OnComplete += static () => Application.LoadEditorScene(EditorSceneName.InEditor);
        loading.StartLoading();
    }
}
