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
        // Languages are named in the language of the program too; without new names the old ones do.
        DataBaseManager.SendRequestGeneric<List<LanguageModel>>(DataBaseManager.CreateGetRequest(ApiList.AvailableLanguages()), reply =>
        {
            if (reply.data is { Count: > 0 } languages) Models.availableLanguages = languages;
            RenameSubjects(texts);
        }, (_, _) => RenameSubjects(texts));
    }

    void RenameSubjects(LanguageContent inTexts)
    {
        if (Models is not { currentStudent: { } pupil, selectedLevel: { } level })
        {
            inDone(inTexts);
            return;
        }
        DataBaseManager.SendRequestGeneric<List<SubjectModel>>(DataBaseManager.CreateGetRequest(ApiList.UserSubjects(pupil.id)), reply =>
        {
            if (reply.data is { Count: > 0 } subjects) level.subjects = subjects;
            inDone(inTexts);
        }, (_, _) => inDone(inTexts));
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
