using Norvel.Presentation;

namespace Norvel.App;

/// <summary>The entry point of a scene. It owns the panels and systems, and does the scene's own work once they exist.</summary>
public abstract class AppEntry : SceneBehaviour
{
    public SoundClip? musicBackground;
    public AppView views = null!;
    public AppController controllers = null!;

    public virtual void Execute()
    {
        PermanentController.Assign();
        controllers.Assign();
        if (musicBackground.IsAlive()) AudioSystem.PlayMusic(musicBackground, true);
    }

    public T? GetSystem<T>() where T : AppSystem => controllers.GetSystem<T>() ?? PermanentController.GetSystem<T>();

    internal SceneBehaviour? Find(Type inType) => controllers.Find(inType) ?? PermanentController.Find(inType) ?? views.Find(inType);

    public override void ReleaseReferences() => musicBackground = null;
}
