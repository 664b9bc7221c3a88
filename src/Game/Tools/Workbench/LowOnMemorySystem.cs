using System.Collections;
using Norvel.App;
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Tools.Workbench;

/// <summary>
/// Stores a warning when the computer is low on memory. After each later start of the program, the warning is logged when the workbench is
/// opened. Also opens a panel when the user presses the screen for three seconds: its button switches between the workbench and the hub. After
/// the first visit of the workbench, this system exists in all scenes.
/// </summary>
public sealed class LowOnMemorySystem : SceneBehaviour
{
    const string Marker = "LowMemory";
    const float HoldSeconds = 3, FadeSeconds = 0.5f;
    const int Order = 39;

    float _elapsedTime;
    int _sceneIndex, cleanUps;
    bool _open;

    public Canvas canvas = null!;
    public CanvasGroup canvasG = null!;
    public Button midPointScene = null!, close = null!;
    public string[] sceneNames = [nameof(PlayerSceneName.MainApp), nameof(PlayerSceneName.Workbench)];

    public static LowOnMemorySystem Build(Builder inScene)
    {
        inScene.Object!.CoverScreen();
        var cover = inScene.Box("Way out", Look.Scrim).Fill();
        var system = cover.Object.Add<LowOnMemorySystem>();
        system.canvas = cover.Object.Get<Canvas>() ?? cover.Object.Add<Canvas>();
        system.canvas.Order = Order;
        system.canvasG = cover.Object.Get<CanvasGroup>() ?? cover.Object.Add<CanvasGroup>();
        system.midPointScene = cover.Inside().Push("Other scene", "Other scene", Look.Adult).Width(480).At(Anchor.Center, 0, 70);
        system.close = cover.Inside().Push("Close panel", "Close", Look.White).Width(480).At(Anchor.Center, 0, -70);
        return system;
    }

    protected override void OnCreated()
    {
        var state = Host.Service<State>();
        if (state.First.IsAlive())
        {
            Object.Destroy();
            return;
        }
        state.First = this;
        Show(0, false);
        Host.OnLowMemory += Remember;
        var marker = Host.Settings.Get(Marker);
        if (marker.Length == 0) Host.Log.Info("No Memory Warning Found");
        else Host.Log.Error(marker);
    }

    protected override void OnStart()
    {
        Object.SurviveSceneChanges();
        midPointScene.OnClick += LoadScene;
        close.OnClick += ClosePanel;
    }

    void Remember()
    {
        Host.Log.Info("<color=#fc03a1> Low On MEMORY!! </color>");
        Host.Settings.Set(Marker, "Application Was Running on Low MEMORY!!");
    }

    protected override void OnUpdate()
    {
        WatchCleanUps();
        if (_open) return;
        if (!Host.Input.IsPressed) _elapsedTime = 0;
        else if ((_elapsedTime += Host.Clock.Delta) >= HoldSeconds) OpenPanel();
    }

    /// <summary>Desktop systems don't report low memory, so the memory load at the last full garbage collection is checked as well.</summary>
    void WatchCleanUps()
    {
        if (GC.CollectionCount(2) == cleanUps) return;
        cleanUps = GC.CollectionCount(2);
        var memory = GC.GetGCMemoryInfo();
        if (memory.MemoryLoadBytes >= memory.HighMemoryLoadThresholdBytes && memory.HighMemoryLoadThresholdBytes > 0) Remember();
    }

    void Show(float inAlpha, bool inIsThere)
    {
        canvasG.Alpha = inAlpha;
        _open = canvas.Enabled = inIsThere;
    }

    public void OpenPanel()
    {
        Show(0, true);
        canvasG.FadeTo(1, FadeSeconds);
    }

    public void ClosePanel()
    {
        _elapsedTime = 0;
        canvasG.FadeTo(0, FadeSeconds).OnComplete(() => Show(0, false));
    }

    public void LoadScene()
    {
        midPointScene.Interactable = false;
        StartRoutine(LoadSceneRoutine());
    }

    IEnumerator LoadSceneRoutine()
    {
        // If this scene is already open, the other one is loaded.
        if (sceneNames[_sceneIndex] == Application.CurrentScene.ToString()) _sceneIndex = 1 - _sceneIndex;
        var wanted = Enum.Parse<PlayerSceneName>(sceneNames[_sceneIndex]);
        Application.LoadPlayerScene(wanted);
        while (Application.CurrentScene != wanted) yield return null;
        midPointScene.Interactable = true;
        _sceneIndex = 1 - _sceneIndex;
        ClosePanel();
    }

    public override void ReleaseReferences() => Host.OnLowMemory -= Remember;

    sealed class State
    {
        public LowOnMemorySystem? First;
    }
}
