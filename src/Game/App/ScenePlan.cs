namespace Norvel.App;

/// <summary>Builds a scene: its application object, its systems in order, its panels, and the layer that locks input.</summary>
public sealed class ScenePlan
{
    /// <summary>
    /// The lock covers everything that a scene draws. Only messages and questions to the user are above it, because they can be answered at any time.
    /// </summary>
    public const int LockOrder = 19;

    readonly Builder scene;
    readonly SceneObject systems;
    readonly AppEntry entry;
    SceneObject? last;
    AppPanel? lastPanel;

    ScenePlan(Builder inScene, AppSection inSection, AppEntry inEntry, AppParameters inParameters)
    {
        scene = inScene;
        entry = inEntry;
        var root = inScene.Child("Application");
        var application = root.Add<Application>();
        application.section = inSection;
        application.parameters = inParameters;
        application.entryPoint = inEntry;
        root.Add(inEntry);
        entry.views = root.Add<AppView>();
        systems = inScene.Child("Systems");
        entry.controllers = systems.Add<AppController>();
        application.lockScreenLayer = LockLayer.Build(inScene);
    }

    /// <summary>Begins the layout of a scene.</summary>
    public static ScenePlan Begin<TEntry>(Builder inScene, AppSection inSection = AppSection.Player) where TEntry : AppEntry, new() =>
        new(inScene, inSection, new TEntry(), inScene.Host.Service<AppParameters>());

    public TEntry Entry<TEntry>() where TEntry : AppEntry => (TEntry)entry;

    public T System<T>() where T : AppSystem, new()
    {
        var system = systems.AddChild(typeof(T).Name).Add<T>();
        last?.SiblingIndex = systems.Children.Count;
        return system;
    }

    /// <summary>Adds a system that stays the last one, even when others are added later.</summary>
    public void LastSystem<T>() where T : AppSystem, new() => last = System<T>().Object;

    /// <summary>Adds the object that holds the permanent systems. Only the first scene after the start has one.</summary>
    public PermanentController Permanent(Data.ModelHolder inModels, Action<SceneObject> inSystems)
    {
        var controller = scene.Child("Permanent").Add<PermanentController>();
        controller.models = inModels;
        inSystems(controller.Object);
        return controller;
    }

    /// <summary>Adds a panel, which its layout method creates. With <paramref name="inOpens"/>, it is open from the start of the scene.</summary>
    public T Panel<T>(Func<Builder, T> inLayout, bool inOpens = false) where T : AppPanel
    {
        var panel = inLayout(scene);
        entry.views.panels.Insert(entry.views.panels.Count - (lastPanel == null ? 0 : 1), panel);
        if (!inOpens) return panel;
        entry.views.multipleDefaults = true;
        entry.views.defaultPanels.Add(panel);
        return panel;
    }

    /// <summary>Adds a panel that is initialised after the others, even when they are added later.</summary>
    public void LastPanel(Func<Builder, AppPanel> inLayout) => lastPanel = Panel(inLayout);

    /// <summary>Builds an additive scene from its panels and systems. When it opens, its related scenes are never unloaded to make room.</summary>
    public static void Additive(Builder inScene, IReadOnlyList<Func<Builder, AppPanel>> inPanels, IReadOnlyList<Func<AppSystem>>? inSystems = null, params AddressableScenesList[] inRelated)
    {
        var setter = inScene.Add<AdditiveSceneSetter>("Setter");
        setter.relatedScene = [AddressableScenesList.PlayerPopUps, .. inRelated];
        foreach (var layout in inPanels) setter.panel.Add(layout(inScene));
        foreach (var create in inSystems ?? [])
        {
            var system = create();
            setter.Object.AddChild(system.GetType().Name).Add(system);
            setter.system.Add(system);
        }
    }
}
