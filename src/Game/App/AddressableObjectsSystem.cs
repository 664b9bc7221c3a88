namespace Norvel.App;

/// <summary>Creates dialogs and other objects from the asset catalogue.</summary>
public sealed class AddressableObjectsSystem : AppSystem
{
    /// <param name="callback">Receives the object before this method returns. If the object can't be created, the user sees a message instead.</param>
    public void GetAsset(AddressableObjectsList inObjectName, Action<InGameAsset>? callback, SceneObject? inParent)
    {
        var loader = new AssetLoader<InGameAsset>();
        loader.OnFailed += error => Application.FindSystem<IErrorMessages>()?.QuickError($"Loading Asset [{inObjectName}] Failed !\nError : {error}");
        loader.OnComplete += callback;
        loader.Instantiate(inObjectName.ToString(), inParent);
    }

    public override void ReleaseReferences() { }
}
