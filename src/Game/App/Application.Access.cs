namespace Norvel.App;

/// <summary>Static members for all other code: the current scene's systems and panels, the settings and records, and scene changes.</summary>
public sealed partial class Application
{
    internal static Application? Instance => AppState.Current.Instance;

    public static AppSection Section => Instance!.section;
    public static AppParameters Parameters => Instance!.parameters;
    public static IReadOnlyList<AppPanel> Panels => Instance!.entryPoint.views.Panels;
    public static PlayerSceneName CurrentScene { get => AppState.Current.CurrentScene; internal set => AppState.Current.CurrentScene = value; }
    /// <summary>True while another scene for pupils or parents is being loaded. Requests for further ones are ignored meanwhile.</summary>
    public static bool IsLoadingScene => AppState.Current.IsLoadingScene;
    public static PlayerSceneName PreviousScene => AppState.Current.PreviousScene;
    public static EditorSceneName EditorCurrentScene => AppState.Current.EditorCurrentScene;

    public static event Action<PlayerSceneName> OnPlayerSceneChange
    {
        add => AppState.Current.OnPlayerSceneChange += value;
        remove => AppState.Current.OnPlayerSceneChange -= value;
    }

    /// <summary>Whether input reaches the screen. Setting it to true ends all locks at once, because they aren't counted.</summary>
    public static bool Interactive
    {
        get => Instance?.lockScreenLayer.OrNull() is not { Enabled: true };
        set
        {
            if (Instance?.lockScreenLayer.OrNull() is { } layer) layer.Enabled = !value;
        }
    }

    /// <summary>Locks input until the returned action is called. If input is locked already, that lock stays as it is.</summary>
    internal static Action Lock()
    {
        if (!Interactive) return static () => { };
        Interactive = false;
        return static () => Interactive = true;
    }

    public static T? GetSystem<T>() where T : AppSystem => Instance.OrNull()?.entryPoint.GetSystem<T>();
    /// <summary>Returns the system that implements this interface: the scene's, or else a permanent one.</summary>
    public static T? FindSystem<T>() where T : class => Instance.OrNull()?.entryPoint.controllers.FindSystem<T>() ?? PermanentController.FindSystem<T>();
    public static EventSystem? EventSystem => GetSystem<EventSystem>();
    public static T? GetPanel<T>() where T : AppPanel => Instance.OrNull()?.entryPoint.views.GetPanel<T>();

    public static PlayerModels? GetPlayerModel() => GetModel<PlayerModels>(AppSection.Player);
    public static EditorModels? GetEditorModel() => GetModel<EditorModels>(AppSection.Editor);

    static T? GetModel<T>(AppSection inSection) where T : ModelHolder
    {
        var instance = Instance ?? throw new InvalidOperationException("No scene has started yet");
        if (instance.section != inSection)
            throw new InvalidOperationException(ExceptionHandler.MismatchingModels(instance.section.ToString(), typeof(T).Name));
        instance.models = PermanentController.GetModels();
        return instance.models as T;
    }

    /// <summary>Returns the records of the game or of the authoring tool, whichever is running.</summary>
    public static ModelHolder? GetDataModel() => Instance?.models ?? PermanentController.GetModels();

    public static bool HasChapterIcon(int inIconId) => GetDataModel()!.chapterIconsHolder.HasIcon(inIconId);
    public static bool HasLevelIcon(int inIconId) => GetDataModel()!.levelIconsHolder.HasIcon(inIconId);
    public static Picture? GetChapterIcon(int inIconId) => GetDataModel()!.chapterIconsHolder.GetIcon(inIconId);
    public static Picture? GetLevelIcon(int inIconId) => GetDataModel()!.levelIconsHolder.GetIcon(inIconId);
    public static Picture? GetTumboItemIcon(int inIconId) => GetDataModel()!.tumboItemsIconsHolder.GetIcon(inIconId);
    public static SoundClip? GetAudioClip(int inAudioId) => GetDataModel()!.audioModelHolder.GetAudioClip(inAudioId);

    /// <summary>
    /// Opens another scene for the pupil or parent, unless they stay because of unsaved input. While a scene is being loaded, the call is ignored.
    /// </summary>
    public static void LoadPlayerScene(PlayerSceneName sceneName, Action? inCallback = null)
    {
        if (!IsLoadingScene && FindSystem<IOpenForms>() is { } forms) forms.Leave(() => LoadPlayerSceneAnyway(sceneName, inCallback));
        else LoadPlayerSceneAnyway(sceneName, inCallback);
    }

    /// <summary>
    /// Opens another scene without asking about unsaved input: when the program can't stay here, or when the user has been asked already.
    /// </summary>
    public static void LoadPlayerSceneAnyway(PlayerSceneName sceneName, Action? inCallback = null)
    {
        var state = AppState.Current;
        state.PreviousScene = state.CurrentScene;
        if (state.IsLoadingScene) return;
        state.IsLoadingScene = true;
        Load(sceneName, "Load Scene", () =>
        {
            state.CurrentScene = sceneName;
            RaiseSceneChange(sceneName);
            state.IsLoadingScene = false;
            inCallback?.Invoke();
        }, () => state.IsLoadingScene = false);
    }

    public static void ReloadScene() => Load(CurrentScene, "ReLoad Scene", static () => RaiseSceneChange(CurrentScene));
    public static void LoadEditorScene(EditorSceneName sceneName) => Load(sceneName, "Load Scene", static () => { });

    static void Load<T>(T inScene, string inLine, Action inDone, Action? inFailed = null) where T : struct, Enum
    {
        var host = GameHost.Current;
        host.Assets.LoadScene(inScene.ToString()).Operation.OnCompleted += load =>
        {
            if (load.Status == AssetStatus.Succeeded)
            {
                host.Log.Info($"<color=#87CEEB>{inLine}</color>");
                inDone();
                return;
            }
            inFailed?.Invoke();
            host.Log.Error($"Failed to load scene {inScene}: {load.Error}");
        };
    }

    static void RaiseSceneChange(PlayerSceneName inScene)
    {
        foreach (var listener in AppState.Current.OnPlayerSceneChange?.GetInvocationList() ?? [])
            GameHost.Current.Guard((Action<PlayerSceneName>)listener, inScene);
    }

    /// <summary>Whether the debug logger may write for a caller of this type.</summary>
    public static bool CanDebug(Type? type)
    {
        var kinds = Instance?.parameters?.debuggingType ?? DebugType.None;
        if (kinds.HasFlag(DebugType.All)) return true;
        if (type == null) return false;
        return kinds.HasFlag(DebugType.Systems) && type.IsSubclassOf(typeof(AppSystem))
            || kinds.HasFlag(DebugType.Panels) && type.IsSubclassOf(typeof(AppPanel))
            || kinds.HasFlag(DebugType.Models) && type.IsSubclassOf(typeof(AppModel))
            || kinds.HasFlag(DebugType.Helpers) && type.IsAssignableTo(typeof(Server.IHelper));
    }

    /// <summary>Subscribes to an additive scene, so that its panels and systems are added to this scene.</summary>
    internal static void Subscribe(AdditiveSceneSetter inSetter)
    {
        if (Instance.OrNull() is not { } instance) return;
        inSetter.OnNewPanelLoaded += instance.entryPoint.views.AddPanel;
        inSetter.OnNewSystemLoaded += instance.entryPoint.controllers.AddSystem;
    }

    /// <summary>Removes the panels and systems of additive scenes that were unloaded.</summary>
    public static void ClearLists()
    {
        if (Instance.OrNull() is not { } instance) return;
        instance.entryPoint.views.ClearNull();
        instance.entryPoint.controllers.ClearNull();
    }
}
