namespace Norvel.App;

/// <summary>The panels of a scene, found by their concrete type.</summary>
public sealed class AppView : SceneBehaviour
{
    readonly Dictionary<Type, AppPanel> byType = [];
    readonly HashSet<Type> missed = [];

    public bool multipleDefaults;
    public List<AppPanel> defaultPanels = [];
    public AppPanel? defaultPanel;
    public List<AppPanel> panels = [];

    public IReadOnlyList<AppPanel> Panels => panels;

    public void Initialize(Application app)
    {
        byType.Clear();
        foreach (var panel in panels)
        {
            panel.Initialize(app);
            Register(panel);
            panel.ClosePanelImmediately();
        }
        if (multipleDefaults) foreach (var panel in defaultPanels) panel.OpenPanel();
        else defaultPanel?.OpenPanel();
    }

    /// <summary>Adds the panels of an additive scene.</summary>
    public void AddPanel(IReadOnlyList<AppPanel> newPanels)
    {
        foreach (var panel in newPanels)
        {
            panel.Initialize(Application.Instance!);
            panels.Add(panel);
            Register(panel);
            panel.ClosePanelImmediately();
        }
    }

    void Register(AppPanel inPanel)
    {
        if (!byType.TryAdd(inPanel.GetType(), inPanel))
            throw new InvalidOperationException($"The scene holds two panels of the type {inPanel.GetType().Name}");
    }

    /// <summary>Returns the panel of this type, or null. The panel may be destroyed already: check it with <c>IsAlive</c>.</summary>
    public T? GetPanel<T>() where T : AppPanel
    {
        if (byType.TryGetValue(typeof(T), out var panel)) return (T)panel;
        // Some callers ask again and again for a panel of another scene, so this is logged only once.
        if (missed.Add(typeof(T))) Host.Log.Info($"Panel {typeof(T).FullName} not found");
        return null;
    }

    internal AppPanel? Find(Type inType) => byType.GetValueOrDefault(inType);

    public void ClearNull()
    {
        panels.RemoveAll(static p => !p.IsAlive());
        foreach (var gone in byType.Where(static p => !p.Value.IsAlive()).Select(static p => p.Key).ToArray()) byType.Remove(gone);
    }

    public void CloseAllPanels()
    {
        foreach (var panel in byType.Values) panel.ClosePanelImmediately();
    }

    public override void ReleaseReferences()
    {
        defaultPanel = null;
        panels = [];
        byType.Clear();
    }
}
