namespace Norvel.Presentation;

/// <summary>Base of small widgets: they drop their references and events when their object is destroyed.</summary>
public abstract class TJBehaviour : Component
{
    public abstract void ReleaseReferences();

    protected override void OnDestroyed() => ReleaseReferences();
}
