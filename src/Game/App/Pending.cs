// Names that other folders are about to bring. Whoever lands one deletes it here.
#pragma warning disable
namespace Norvel.Data
{
    public class IconModelHolder { public bool HasIcon(int id) => false; public Norvel.Engine.Picture? GetIcon(int id) => null; }
    public class AudioModelHolder { public Norvel.Engine.SoundClip? GetAudioClip(int id) => null; }
    public class ModelHolder { public IconModelHolder chapterIconsHolder = new(), levelIconsHolder = new(), tumboItemsIconsHolder = new(); public AudioModelHolder audioModelHolder = new(); }
    public class PlayerPrefKeys { public string languageSettingsKey = "language"; }
    public class PlayerModels : ModelHolder { public Norvel.Presentation.LanguagesDataContainer? appLanguagesData; public PlayerPrefKeys playerPrefKeys = new(); }
    public class EditorModels : ModelHolder;
}
namespace Norvel.Presentation
{
    public enum LayoutType { RTL, LTR }
    public class LanguagesDataContainer { public int CurrentLanguageId; public string? Find(string id) => null; }
    public class LanguageSetter : Norvel.Engine.Component { public string textId = ""; public void SetMainText(string text, bool isRightToLeft) { } }
    public class LayoutElement : Norvel.Engine.Component { public LayoutType startLayout; public void UpdateLayout(LayoutType type) { } }
    public class TweenJob { public TweenJob OnComplete(Action a) => this; public void Play(bool rewind) { } public void Kill() { } }
    public static class TJTween { public static TweenJob Fade(Norvel.Engine.CanvasGroup g, float to, float seconds) => new(); }
    public class AudioSystem { public static void PlayBackgroundMusic(Norvel.Engine.SoundClip clip) { } }
}
namespace Norvel.Server
{
    public static class DataBaseManager { public static void Initialize(Norvel.App.Application app) { } public static void SetLanguage(string code) { } }
}
namespace Norvel.Shell
{
    public class PlayerPopUpsSystem : Norvel.App.AppSystem { public void QuickError(string text) { } public override void ReleaseReferences() { } }
}
