// Names that other folders are about to bring. Whoever lands one deletes it here.
#pragma warning disable
namespace Norvel.App
{
    public interface ICommand;
    public class LoadIconCommand(string inReference, Norvel.Data.IconModelHolder inIconHolder, AddressableScenesList inCommandTarget) : ICommand;
    public class LoadAudioClipCommand(string inReference, Norvel.Data.AudioModelHolder inAudioHolder, AddressableScenesList targetTag) : ICommand;
    public class LoadBatchAudioClipCommand(string[] references, Norvel.Data.AudioModelHolder modelHolder, AddressableScenesList targetTag) : ICommand;
}
