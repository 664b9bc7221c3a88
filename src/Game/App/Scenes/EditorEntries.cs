using Norvel.Editor.Loading;
using Norvel.Editor.SignIn;

namespace Norvel.App.Scenes;

public sealed class EditorAuthenticationEP : AppEntry
{
    public override void Execute()
    {
        base.Execute();
        GetSystem<EditorIntroSystem>()!.StartIntro();
    }
}

public sealed class EditorLoadingEP : AppEntry
{
    public override void Execute()
    {
        base.Execute();
        Host.Log.Info("Start Loading");
        var loading = GetSystem<LoadingEditorSystem>()!;
        loading.OnComplete += LoadingComplete;
        loading.StartLoading();
    }

    void LoadingComplete()
    {
        Host.Log.Info("Loading Completed!");
        Application.LoadEditorScene(EditorSceneName.MainEditor);
    }
}
