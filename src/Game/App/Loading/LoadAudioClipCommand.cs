/*
 * Supplies the steps for a voice clip to the base command, whose Execute loads it by Reference,
 * then either registers it in the audio holder or notes the failure there.
 */
namespace Norvel.App.Loading;

/// <summary>Loads one voice clip.</summary>
public sealed class LoadAudioClipCommand(string inReference, AudioModelHolder inAudioHolder, AddressableScenesList targetTag = default)
    : RemoteAssetCommand<SoundClip>(inReference, targetTag)
{
    protected override Task<SoundClip> Load(RemoteCatalogue inRemote) => inRemote.LoadClipAsync(Reference);
    protected override void Register(SoundClip inAsset) => inAudioHolder.RegisterAudioClip(inAsset, Reference);
    protected override void NoteFailure() => inAudioHolder.AddToFailedReferences(Reference);
}
