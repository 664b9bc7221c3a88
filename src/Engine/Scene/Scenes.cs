namespace Norvel.Engine;

/// <summary>The loaded scenes: one main scene, additive ones above it, and the permanent objects.</summary>
public sealed class Scenes
{
    readonly GameHost host;
    readonly List<Scene> additive = [];
    readonly List<(Scene scene, Action<Builder> layout, bool isAdditive, Action<Exception?> ready)> due = [];
    Scene[] all;

    internal Scenes(GameHost inHost)
    {
        host = inHost;
        Active = new Scene("");
        Permanent = new Scene("permanent") { IsLoaded = true };
        all = [Active, Permanent];
    }

    /// <summary>The main scene.</summary>
    public Scene Active { get; private set; }
    public Scene Permanent { get; }
    public IReadOnlyList<Scene> Additive => additive;
    internal Scene[] All => all;

    /// <summary>Raised when memory can be released: after scenes were loaded, and by <see cref="ReleaseMemory"/>.</summary>
    internal event Action? OnEntered;

    /// <summary>
    /// Releases memory as after a change of scenes. Call this when many objects were created and destroyed within one scene, and the screen now rests.
    /// </summary>
    public void ReleaseMemory() => OnEntered?.Invoke();
    internal bool HasDue => due.Count > 0;

    internal void Change(Scene inScene, Action<Builder> inLayout, bool inAdditive, Action<Exception?> inReady) => due.Add((inScene, inLayout, inAdditive, inReady));

    /// <summary>
    /// Carries out the pending scene changes: the old scene's destruction handlers run while all its
    /// objects still exist, then the new scene is built. Returns true when there were any.
    /// </summary>
    internal bool RunDue()
    {
        if (due.Count == 0) return false;
        var batch = due.ToArray();
        due.Clear();
        foreach (var (scene, layout, isAdditive, ready) in batch)
        {
            if (isAdditive) additive.Add(scene);
            else
            {
                Scene[] old = [Active, .. additive];
                foreach (var gone in old)
                    foreach (var root in gone.RootArray) root.RunDestruction();
                foreach (var gone in old)
                {
                    foreach (var root in gone.RootArray) root.MarkDestroyed();
                    gone.RootArray = [];
                    gone.IsLoaded = false;
                }
                additive.Clear();
                Active = scene;
            }
            Relist();
            Exception? fault = null;
            try { host.Build(scene, layout); }
            catch (Exception error) { host.Log.Exception(fault = error); }
            scene.IsLoaded = fault == null;
            ready(fault);
        }
        OnEntered?.Invoke();
        return true;
    }

    /// <summary>Unloads an additive scene at once.</summary>
    public void Unload(Scene inScene)
    {
        if (!additive.Remove(inScene)) return;
        foreach (var root in inScene.RootArray) root.RunDestruction();
        foreach (var root in inScene.RootArray) root.MarkDestroyed();
        inScene.RootArray = [];
        inScene.IsLoaded = false;
        Relist();
    }

    void Relist()
    {
        all = [Active, .. additive, Permanent];
        host.Display.StructureChanged();
    }
}
