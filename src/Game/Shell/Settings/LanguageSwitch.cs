using Norvel.App;
using Norvel.Data;
using Norvel.Engine;
using Norvel.Presentation;
using Norvel.Server;
using Norvel.Shell.Intro;

namespace Norvel.Shell.Settings;

/// <summary>
/// Changes the language of the program. Texts, stored choice and requests change together, and only once the new texts
/// are here: when they don't come, everything stays as it was.
/// </summary>
sealed class LanguageSwitch(LanguageModel inWanted, Action<LanguageContent> inDone, Action inFailed)
{
    static PlayerModels Models => Application.GetPlayerModel()!;

    readonly string key = Models.playerPrefKeys.languageSettingsKey;

    public void Start()
    {
        // The names of the levels come in the language that the request asks for.
        DataBaseManager.SetLanguage(inWanted.isoCode);
        Get<LevelModel>(ApiList.Level(), levels => DataBaseManager.DownloadLanguage(ApiList.GetStaticData(inWanted.id), LanguageFile.PathOfNew,
            path => Install(path, levels), Fail));
    }

    void Install(string inPath, List<LevelModel> inLevels)
    {
        if (LanguageFile.Accept(inPath) is not { } texts)
        {
            Fail("the language file can't be read");
            return;
        }
        GameHost.Current.Settings.Set(key, inWanted.isoCode);
        Models.levels = inLevels;
        Models.appLanguagesData!.SetData(texts);
        Rename(() => inDone(texts));
    }

    /// <summary>Languages, countries and subjects have names in the language of whoever asks. Without new names the old ones do.</summary>
    static void Rename(Action inThen)
    {
        var (pupil, level) = (Models.currentStudent, Models.selectedLevel);
        var awaited = 2;
        if (pupil != null && level != null)
        {
            awaited++;
            Take<SubjectModel>(ApiList.UserSubjects(pupil.id), subjects => level.subjects = subjects);
        }
        Take<LanguageModel>(ApiList.AvailableLanguages(), static languages => Models.availableLanguages = languages);
        Take<Country>(ApiList.AvailableCountries(), static countries => Models.availableCountries = countries);

        void Take<T>(string inAddress, Action<List<T>> inNames) =>
            DataBaseManager.SendRequestGeneric<List<T>>(DataBaseManager.CreateGetRequest(inAddress), reply =>
            {
                if (reply.data is { Count: > 0 } names) inNames(names);
                Count();
            }, (_, _) => Count());

        void Count()
        {
            if (--awaited == 0) inThen();
        }
    }

    void Get<T>(string inAddress, Action<List<T>> inThen) =>
        DataBaseManager.SendRequestGeneric<List<T>>(DataBaseManager.CreateGetRequest(inAddress), reply => inThen(reply.data ?? []), (message, status) => Fail($"{message} Status {status}"));

    void Fail(string inError)
    {
        GameHost.Current.Log.Error("in error : " + inError);
        DataBaseManager.SetLanguage(GameHost.Current.Settings.Get(key, "ar"));
        inFailed();
    }
}
