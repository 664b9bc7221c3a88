// Names that other folders are about to bring. Whoever lands one deletes it here.
#pragma warning disable
namespace Norvel.App
{
    public interface ICommand;
    public class LoadIconCommand(string inReference, Norvel.Data.IconModelHolder inIconHolder, AddressableScenesList inCommandTarget) : ICommand;
    public class LoadAudioClipCommand(string inReference, Norvel.Data.AudioModelHolder inAudioHolder, AddressableScenesList targetTag) : ICommand;
    public class LoadBatchAudioClipCommand(string[] references, Norvel.Data.AudioModelHolder modelHolder, AddressableScenesList targetTag) : ICommand;
}
namespace Norvel.Shell
{
    public class PlayerPopUpsSystem : Norvel.App.AppSystem { public void QuickError(string text, Action? action = null) { } public void QuickInfo(string text, Action? action = null) { } public override void ReleaseReferences() { } }
    public class EditorPopupsSystem : Norvel.App.AppSystem { public void QuickError(string text) { } public override void ReleaseReferences() { } }
    public class InternetLostPanel : Norvel.App.AppPanel { public void Initialize(Action? retry, Action? restart) { } public void OpenPopup() { } public void ClosePopup(Action? done = null) { } }
}
