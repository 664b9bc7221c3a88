namespace Norvel.App;

/// <summary>Adds the panels and systems of an additive scene to the scene that loaded it.</summary>
public sealed class AdditiveSceneSetter : SceneBehaviour
{
    public List<AppPanel> panel = [];
    public List<AppSystem> system = [];
    /// <summary>Scenes that this one needs: they aren't unloaded to make room for it.</summary>
    public List<AddressableScenesList> relatedScene = [];

    public event Action<IReadOnlyList<AppPanel>>? OnNewPanelLoaded;
    public event Action<IReadOnlyList<AppSystem>>? OnNewSystemLoaded;

    protected override void OnCreated() => Application.Subscribe(this);
    protected override void OnStart() => InvokeEvents();

    void InvokeEvents()
    {
        if (panel.Count > 0) OnNewPanelLoaded?.Invoke(panel);
        if (system.Count > 0) OnNewSystemLoaded?.Invoke(system);
        OnNewPanelLoaded = null;
        OnNewSystemLoaded = null;
    }

    public override void ReleaseReferences()
    {
        OnNewPanelLoaded = null;
        OnNewSystemLoaded = null;
    }
}
