using Norvel.Server;

namespace Norvel.App;

/// <summary>Base class of nearly everything in a scene. It releases what it uses when it is destroyed. <c>Log</c> only writes while debugging.</summary>
public abstract class SceneBehaviour : Component
{
    /// <summary>Releases references and event listeners. Called once, when the object is destroyed.</summary>
    public abstract void ReleaseReferences();

    protected override void OnDestroyed() => ReleaseReferences();

    /// <summary>
    /// Returns a system or panel that the caller can't work without, and throws when it is missing. Use <see cref="Application.GetSystem{T}"/> and
    /// <see cref="Application.GetPanel{T}"/> where one may be missing: for parts of other scenes, and in callbacks that may run after a scene change.
    /// </summary>
    public static T Need<T>() where T : SceneBehaviour =>
        Application.Instance.OrNull()?.entryPoint.Find(typeof(T)) as T ?? throw new InvalidOperationException($"The scene {GameHost.Current.Scenes.Active.Name} has no {typeof(T).Name}");

    /// <summary>The records of pupils and parents. Only available in the game, not in the authoring tool.</summary>
    protected static PlayerModels Models => Application.GetPlayerModel()!;

    /// <summary>The nearest canvas, on this object or on one above it.</summary>
    public Canvas? ParentCanvas => Object.GetUpwards<Canvas>();

    public virtual void Log(string inText) => Debugger.Print(inText, GetType());

    public void Log(string inText, DebugColor inColor, string inPrefix = "", DebugColor inPrefixColor = DebugColor.Black) =>
        Debugger.Print(inText, inColor, inPrefix, inPrefixColor, GetType());
}
