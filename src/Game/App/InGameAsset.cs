namespace Norvel.App;

/// <summary>The main component of an object, such as a dialog or an exercise piece, that is created from the asset catalogue when it is needed.</summary>
public interface IAsset
{
    /// <summary>The catalogue key that the object was created from.</summary>
    string? reference { get; set; }
    SceneObject go { get; }
    event Action<string?, IAsset> OnDestroyed;
    void RemoveEvents();
}

/// <summary>An object that notifies its creator when it is destroyed.</summary>
public abstract class InGameAsset : SceneBehaviour, IAsset
{
    Action<string?, IAsset>? destroyed;

    public string? reference { get; set; }
    public SceneObject go => Object;

    event Action<string?, IAsset> IAsset.OnDestroyed { add => destroyed += value; remove => destroyed -= value; }

    public virtual void RemoveEvents() => destroyed = null;

    public override void ReleaseReferences()
    {
        destroyed?.Invoke(reference, this);
        RemoveEvents();
        reference = null;
    }
}
