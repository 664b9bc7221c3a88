// Names that other folders are about to bring. Whoever lands one deletes it here.
#pragma warning disable
namespace Norvel.App
{
    public interface ICommand;
    public class LoadIconCommand(string inReference, Norvel.Data.IconModelHolder inIconHolder, AddressableScenesList inCommandTarget) : ICommand;
    public class LoadAudioClipCommand(string inReference, Norvel.Data.AudioModelHolder inAudioHolder, AddressableScenesList targetTag) : ICommand;
    public class LoadBatchAudioClipCommand(string[] references, Norvel.Data.AudioModelHolder modelHolder, AddressableScenesList targetTag) : ICommand;
}
namespace Norvel.Presentation
{
    public enum LayoutType { RTL, LTR }
    public class LanguagesDataContainer { public int CurrentLanguageId; public string? Find(string id) => null; }
    public class LanguageSetter : Norvel.Engine.Component { public string textId = ""; public void SetMainText(string text, bool isRightToLeft) { } }
    public class LayoutElement : Norvel.Engine.Component { public LayoutType startLayout; public void UpdateLayout(LayoutType type) { } }
}
namespace Norvel.Server
{
    public class RestRequest { public Norvel.Data.Form form = []; }
    public static class DataBaseManager
    {
        public static void Initialize(Norvel.App.Application app) { }
        public static void SetLanguage(string code) { }
        public static RestRequest CreatePostRequest(string address) => new();
        public static RestRequest CreatePutRequest(string address) => new();
        public static RestRequest CreateDeleteRequest(string address) => new();
        public static void SendRequest(RestRequest request, Action<string>? success, Action<string>? error, bool skipLock = false) { }
        public static void LogRequestBody(RestRequest request) { }
        public static string GetStatusCode(string error) => "";
    }
}
namespace Norvel.Shell
{
    public class PlayerPopUpsSystem : Norvel.App.AppSystem { public void QuickError(string text) { } public override void ReleaseReferences() { } }
}
