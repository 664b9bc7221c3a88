using Norvel.Server;

namespace Norvel.App;

/// <summary>Called once a frame while the program runs.</summary>
public interface ITick
{
    void Tick();
}

/// <summary>Called once all systems of the scene exist, so that they can subscribe to each other's events.</summary>
public interface IAssignable
{
    void Assign();
}

/// <summary>
/// A service of the program, found by its type. The scene's <see cref="AppController"/>, or the <see cref="PermanentController"/>,
/// starts it and, if it is an <see cref="ITick"/>, calls it in every frame.
/// </summary>
public abstract class AppSystem : SceneBehaviour
{
    public bool IsRun { get; protected set; }

    public virtual void Initialize() { }
    public virtual void StartSystem() => IsRun = true;
    public virtual void PauseSystem() => IsRun = false;
    public virtual void ResumeSystem() => IsRun = true;
    public virtual void ResetSystem() { }

    /// <summary>Returns the scene's system of this type, or else the permanent one.</summary>
    protected static T? GetSystem<T>() where T : AppSystem => Application.GetSystem<T>();
    protected static T? GetPanel<T>() where T : AppPanel => Application.GetPanel<T>();

    public override void Log(string inText) => Debugger.Print(inText, DebugColor.None, "S-" + Name, DebugColor.Red, GetType());
}
