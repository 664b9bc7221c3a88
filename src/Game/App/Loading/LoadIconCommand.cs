/*
 * Supplies the steps for a picture sheet to the base command, whose Execute loads its pictures by
 * Reference, then registers them as one atlas or notes the failure in the icon holder.
 */
namespace Norvel.App.Loading;

/// <summary>Loads one picture sheet.</summary>
public sealed class LoadIconCommand(string inReference, IconModelHolder inIconHolder, AddressableScenesList inCommandTarget = default)
    : RemoteAssetCommand<IReadOnlyList<Picture>>(inReference, inCommandTarget)
{
    protected override Task<IReadOnlyList<Picture>> Load(RemoteCatalogue inRemote) => inRemote.LoadSpritesAsync(Reference);
    protected override void Register(IReadOnlyList<Picture> inAsset) => inIconHolder.RegisterAtlas(inAsset, Reference);
    protected override void NoteFailure() => inIconHolder.AddToFailedReferences(Reference);
}
