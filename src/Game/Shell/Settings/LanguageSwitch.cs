using Norvel.App;
using Norvel.App.Loading;
using Norvel.Presentation;
using Norvel.Server;
using Norvel.Shell.Loading;
using Norvel.Ui;

namespace Norvel.Shell.Settings;

/// <summary>
/// Changes the language of the program. Texts, stored choice and requests change together, once the texts are here: when they
/// don't come, or nobody wants them any more, everything stays as it was. What the back-end puts into words follows.
/// </summary>
sealed class LanguageSwitch(LanguageModel inWanted, Action<LanguageContent> inDone, Action inFailed)
{
    bool isOver;

    static PlayerModels Models => Application.GetPlayerModel()!;

    public void Start() => DataBaseManager.DownloadLanguage(ApiList.GetStaticData(inWanted.id), LanguageFile.PathOfNew, Install, Fail);

    /// <summary>What is still on its way has no effect.</summary>
    public void Cancel() => isOver = true;

    void Install(string inPath)
    {
        if (isOver) return;
        if (LanguageFile.Accept(inPath) is not { } texts)
        {
            Fail("the language file can't be read");
            return;
        }
        isOver = true;
        GameHost.Current.Settings.Set(Models.playerPrefKeys.languageSettingsKey, inWanted.isoCode);
        DataBaseManager.SetLanguage(inWanted.isoCode);
        Models.appLanguagesData!.SetData(texts);
        inDone(texts);
        Rename();
    }

    /// <summary>Each list comes by itself, behind the open screen. Until then it has the old words.</summary>
    static void Rename()
    {
        Ask(new LoadingCommand<LanguageModel>(ApiList.AvailableLanguages(), static (List<LanguageModel> list) => Models.availableLanguages = list));
        Ask(new LoadingCommand<Country>(ApiList.AvailableCountries(), static (List<Country> list) => Models.availableCountries = list));
        Ask(new LoadingCommand<LevelModel>(ApiList.Level(), static (List<LevelModel> list) => Models.levels = list));
        Ask(new LoadingCommand<RemoteConfigModel>(ApiList.RemoteConfig(), static (RemoteConfigModel settings) => Models.remoteConfig = settings));
        if (Models.country.id > 0) Ask(new LoadingCommand<Country>(ApiList.Country(Models.country.id), static (Country country) => Models.country = country));
        if (Models is not { currentStudent: { } pupil, selectedLevel: not null }) return;
        // These go with the pupil. What is still out from an earlier change would hold them up.
        var loader = Application.Need<AsyncBackgroundLoader>();
        loader.Drop(LoadMainApp.Names);
        loader.AddCommands([LoadMainApp.GetNames(pupil.id), LoadMainApp.GetMessages(pupil.id)]);
    }

    static void Ask<T>(LoadingCommand<T> inNames) where T : notnull => Announce(inNames).Execute();

    /// <summary>Open screens say the names as soon as they come.</summary>
    internal static LoadingCommand<T> Announce<T>(LoadingCommand<T> inNames) where T : notnull
    {
        inNames.OnComplete += static _ => SayNames();
        inNames.OnCompleteList += static _ => SayNames();
        return inNames;
    }

    /// <summary>The language has changed: everything that stays on the screen begins to speak it.</summary>
    public static void SayAnew()
    {
        // Panels measure what lies in them.
        foreach (var speaker in GetAll<ISpeaks>()) speaker.Speak();
        foreach (var panel in Application.Panels) panel.UpdateLanguageLayout();
    }

    /// <summary>Names have come. Whatever somebody does meanwhile goes on.</summary>
    static void SayNames()
    {
        foreach (var place in GetAll<ISaysNames>()) place.SayNames();
    }

    static List<T> GetAll<T>() where T : class
    {
        var scenes = GameHost.Current.Scenes;
        return [.. scenes.Additive.Append(scenes.Active).Append(scenes.Permanent).SelectMany(static scene => scene.GetAll<T>(true))];
    }

    void Fail(string inError)
    {
        if (isOver) return;
        GameHost.Current.Log.Error("in error : " + inError);
        isOver = true;
        inFailed();
    }
}
