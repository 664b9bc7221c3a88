/*
 * Passes calls on to one registry that holds the scene's systems. Initialize fills it from this
 * object, and AppEntry.Execute later calls Assign.
 */
namespace Norvel.App;

/// <summary>The systems of one scene: the children of this object.</summary>
public sealed class AppController : SceneBehaviour
{
    readonly SystemRegistry systems = new();

    public void Initialize() => systems.Register(Object);
    public void Assign() => systems.Assign();
    public void Tick() => systems.Tick(Host);
    public void StartController() => systems.ForEach(static s => s.StartSystem());
    public void Pause() => systems.ForEach(static s => s.PauseSystem());
    public void Resume() => systems.ForEach(static s => s.ResumeSystem());
    public void ResetController() => systems.ForEach(static s => s.ResetSystem());

    /// <summary>
    /// On null, AppEntry.GetSystem asks PermanentController, so a scene's system takes precedence
    /// over a permanent one.
    /// </summary>
    public T? GetSystem<T>() where T : AppSystem => systems.Get<T>();
    public T? FindSystem<T>() where T : class => systems.Find<T>();
    internal SceneBehaviour? Find(Type inType) => systems.Find(inType);
    public bool HasSystem<T>() where T : AppSystem => systems.Has<T>();
    /// <summary>
    /// Application.Subscribe ties this to OnNewSystemLoaded, through which an additive scene hands
    /// over its systems.
    /// </summary>
    public void AddSystem(IReadOnlyList<AppSystem> newSystems) => systems.Join(newSystems);
    public void ClearNull() => systems.ClearNull();

    public override void ReleaseReferences() { }
}
