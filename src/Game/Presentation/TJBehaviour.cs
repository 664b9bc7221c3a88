namespace Norvel.Presentation;

/// <summary>Base class of small widgets. They release their references and events when their object is destroyed.</summary>
public abstract class TJBehaviour : Component
{
    public abstract void ReleaseReferences();

    protected override void OnDestroyed() => ReleaseReferences();
}
