using System.Collections;
using Norvel.App;
using Norvel.Presentation;
using Norvel.Server;
using Norvel.Shell.Loading;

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

    /// <summary>What the back-end puts into words comes in the language of whoever asks. Without new words the old ones do.</summary>
    void Rename(Action inThen)
    {
        if (isOver) return;
        // Counts this call itself, so that nothing is complete before everything was asked for.
        var awaited = 1;
        // Subjects that are still on their way come in the new language by themselves, however late: the texts don't wait for them.
        var hadSubjects = HasSubjects;
        Take<List<LanguageModel>>(ApiList.AvailableLanguages(), static languages => Models.availableLanguages = languages);
        Take<List<Country>>(ApiList.AvailableCountries(), static countries => Models.availableCountries = countries);
        if (Models.country.id > 0) Take<Country>(ApiList.Country(Models.country.id), static country =>
        {
            if (country.id > 0) Models.country = country;
        });
        Take<RemoteConfigModel>(ApiList.RemoteConfig(), static config => Models.remoteConfig = config);
        if (Models is { currentStudent.id: var pupil, selectedLevel: { } level })
        {
            var open = Models.selectedSubject;
            if (hadSubjects) Take<List<SubjectModel>>(ApiList.UserSubjects(pupil), subjects =>
            {
                foreach (var subject in level.subjects)
                {
                    if (subjects.Find(named => named.id == subject.id) is { } named) (subject.title, subject.description) = (named.title, named.description);
                    // The groups of the others get their names when they are entered again.
                    subject.isLoaded &= subject == open;
                }
            });
            if (open is { isLoaded: true }) Take<List<ChapterTypeModel>>(ApiList.GetSubjectGroupedChapters(pupil, open.id), groups =>
            {
                foreach (var group in open.ChapterTypes) group.name = groups.Find(named => named.id == group.id)?.name ?? group.name;
            });
            Take<List<RewardCategoryModel>>(ApiList.RewardsByCategories(pupil), LoadMainApp.AssignRewardCategories);
            Take<List<NotificationModel>>(ApiList.Notifications(pupil), LoadMainApp.AssignNotifications);
            Take<LoadMainApp.CompetitionsData>(ApiList.Competition(pupil), LoadMainApp.AssignCompetitions);
            // The shop asks for its things when it opens.
            changes.Add(static () => Models.loadedModules.isTumboShopLoaded = false);
        }
        Count();

        void Take<T>(string inAddress, Action<T> inWords)
        {
            awaited++;
            DataBaseManager.SendRequestGeneric<T>(Request(inAddress), reply =>
            {
                if (reply.Record is { } words and not ICollection { Count: 0 }) changes.Add(() => inWords(words));
                Count();
            }, (_, _) => Count(), skipLock: true);
        }

        void Count()
        {
            if (--awaited > 0) return;
            // They have come meanwhile, in the old words.
            if (HasSubjects && !hadSubjects) Rename(inThen);
            else inThen();
        }
    }

    static bool HasSubjects => Models.selectedLevel is { subjects.Count: > 0 };

    static RestRequest Request(string inAddress)
    {
        var request = DataBaseManager.CreateGetRequest(inAddress);
        request.ExpectSoon();
        return request;
    }

    // The screen stays alive: the change can be given up.
    void Get<T>(string inAddress, Action<List<T>> inThen) =>
        DataBaseManager.SendRequestGeneric<List<T>>(Request(inAddress), reply =>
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
