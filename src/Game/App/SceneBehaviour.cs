using Norvel.Server;

namespace Norvel.App;

/// <summary>Base of nearly everything that lives in a scene: it gives back what it took when it is destroyed, and logs under its own type.</summary>
public abstract class SceneBehaviour : Component
{
    /// <summary>Drops references and event listeners. Runs once, when the object is destroyed.</summary>
    public abstract void ReleaseReferences();

    protected override void OnDestroyed() => ReleaseReferences();

    /// <summary>
    /// The system or panel without which the caller can't work: when it is missing, this throws. <see cref="Application.GetSystem{T}"/> and
    /// <see cref="Application.GetPanel{T}"/> are for what may be missing, such as parts of other scenes, or anything at all once an answer comes late.
    /// </summary>
    public static T Need<T>() where T : SceneBehaviour =>
        Application.Instance.OrNull()?.entryPoint.Find(typeof(T)) as T ?? throw new InvalidOperationException($"The scene {GameHost.Current.Scenes.Active.Name} has no {typeof(T).Name}");

    /// <summary>The canvas of the nearest object, from this one upwards, that carries one.</summary>
    public Canvas? ParentCanvas => Object.GetUpwards<Canvas>();

    public virtual void Log(string inText) => Debugger.Print(inText, GetType());

    public void Log(string inText, DebugColor inColor, string inPrefix = "", DebugColor inPrefixColor = DebugColor.Black) =>
        Debugger.Print(inText, inColor, inPrefix, inPrefixColor, GetType());
}
