namespace Norvel.App;

/// <summary>Puts a scene together: its application object, its systems in order, its panels, and the layer that locks input.</summary>
public sealed class ScenePlan
{
    /// <summary>Above everything else that a scene draws, but below whatever asks or tells something: that can be answered at any time.</summary>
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

    /// <summary>The top of a scene's layout.</summary>
    public static ScenePlan Begin<TEntry>(Builder inScene, AppSection inSection = AppSection.Player) where TEntry : AppEntry, new() =>
        new(inScene, inSection, new TEntry(), inScene.Host.Service<AppParameters>());

    public TEntry Entry<TEntry>() where TEntry : AppEntry => (TEntry)entry;

    public T System<T>() where T : AppSystem, new()
    {
        var system = systems.AddChild(typeof(T).Name).Add<T>();
        last?.SiblingIndex = systems.Children.Count;
        return system;
    }

    /// <summary>Stays behind all that are added later.</summary>
    public void LastSystem<T>() where T : AppSystem, new() => last = System<T>().Object;

    /// <summary>The permanent systems lie below this object. Only the first scene of a start brings one.</summary>
    public PermanentController Permanent(Data.ModelHolder inModels, Action<SceneObject> inSystems)
    {
        var controller = scene.Child("Permanent").Add<PermanentController>();
        controller.models = inModels;
        inSystems(controller.Object);
        return controller;
    }

    /// <summary>A panel from its layout method. One that opens with the scene is a default panel.</summary>
    public T Panel<T>(Func<Builder, T> inLayout, bool inOpens = false) where T : AppPanel
    {
        var panel = inLayout(scene);
        entry.views.panels.Insert(entry.views.panels.Count - (lastPanel == null ? 0 : 1), panel);
        if (!inOpens) return panel;
        entry.views.multipleDefaults = true;
        entry.views.defaultPanels.Add(panel);
        return panel;
    }

    /// <summary>Stays behind all that are added later.</summary>
    public void LastPanel(Func<Builder, AppPanel> inLayout) => lastPanel = Panel(inLayout);

    /// <summary>The layout of an additive scene: what it brings, and which scenes it needs beside it.</summary>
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
