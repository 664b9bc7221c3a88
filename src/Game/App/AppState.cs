namespace Norvel.App;

/// <summary>The program's state that outlives a scene. Each host has one.</summary>
sealed class AppState
{
    public static AppState Current => GameHost.Current.Service<AppState>();

    public Application? Instance;
    public PermanentController? Permanent;
    public bool Run;
    public bool IsFirstScene = true;
    public bool IsLoadingScene;
    public PlayerSceneName CurrentScene, PreviousScene;
    public EditorSceneName EditorCurrentScene, EditorPreviousScene;
    public Action<PlayerSceneName>? OnPlayerSceneChange;
}
