using Norvel.Engine;
using Norvel.Server;

namespace Norvel.App;

/// <summary>Base of nearly everything that lives in a scene: it gives back what it took when it is destroyed, and logs under its own type.</summary>
public abstract class SceneBehaviour : Component
{
    /// <summary>Drops references and event listeners. Runs once, when the object is destroyed.</summary>
    public abstract void ReleaseReferences();

    protected override void OnDestroyed() => ReleaseReferences();

    /// <summary>The canvas of the nearest object, from this one upwards, that carries one.</summary>
    public Canvas? ParentCanvas => Object.GetUpwards<Canvas>();

    public virtual void Log(string inText) => Debugger.Print(inText, GetType());

    public void Log(string inText, DebugColor inColor, string inPrefix = "", DebugColor inPrefixColor = DebugColor.Black) =>
        Debugger.Print(inText, inColor, inPrefix, inPrefixColor, GetType());
}
