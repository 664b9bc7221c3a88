using Norvel.App;
using Norvel.Presentation;
using Norvel.Server;
using Norvel.Shell.Intro;

namespace Norvel.Shell.Settings;

/// <summary>
/// Changes the language of the program. Texts, names, stored choice and requests change together, and only once everything
/// is here: when it doesn't come, or nobody wants it any more, everything stays as it was.
/// </summary>
sealed class LanguageSwitch(LanguageModel inWanted, Action<LanguageContent> inDone, Action inFailed)
{
    static PlayerModels Models => Application.GetPlayerModel()!;

    readonly string key = Models.playerPrefKeys.languageSettingsKey;
    readonly List<Action> changes = [];
    bool isOver;

    public void Start()
    {
        // The names of the levels come in the language that the request asks for.
        DataBaseManager.SetLanguage(inWanted.isoCode);
        Get<LevelModel>(ApiList.Level(), levels =>
        {
            if (levels.Count > 0) changes.Add(() => Models.levels = levels);
            DataBaseManager.DownloadLanguage(ApiList.GetStaticData(inWanted.id), LanguageFile.PathOfNew, path => Rename(() => Install(path)), Fail);
        });
    }

    /// <summary>What is still on its way has no effect.</summary>
    public void Cancel()
    {
        if (isOver) return;
        isOver = true;
        DataBaseManager.SetLanguage(GameHost.Current.Settings.Get(key, "ar"));
    }

    void Install(string inPath)
    {
        if (isOver) return;
        if (LanguageFile.Accept(inPath) is not { } texts)
        {
            Fail("the language file can't be read");
            return;
        }
        isOver = true;
        GameHost.Current.Settings.Set(key, inWanted.isoCode);
        foreach (var change in changes) change();
        Models.appLanguagesData!.SetData(texts);
        inDone(texts);
    }

    /// <summary>Languages, countries and subjects have names in the language of whoever asks. Without new names the old ones do.</summary>
    void Rename(Action inThen)
    {
        if (isOver) return;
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
                if (reply.data is { Count: > 0 } names) changes.Add(() => inNames(names));
                Count();
            }, (_, _) => Count(), skipLock: true);

        void Count()
        {
            if (--awaited == 0) inThen();
        }
    }

    // The screen stays alive: the change can be given up.
    void Get<T>(string inAddress, Action<List<T>> inThen) =>
        DataBaseManager.SendRequestGeneric<List<T>>(DataBaseManager.CreateGetRequest(inAddress), reply =>
        {
            if (!isOver) inThen(reply.data ?? []);
        }, (message, status) => Fail($"{message} Status {status}"), skipLock: true);

    void Fail(string inError)
    {
        if (isOver) return;
        GameHost.Current.Log.Error("in error : " + inError);
        Cancel();
        inFailed();
    }
}
