using Norvel.App;
using Norvel.App.Loading;
using Norvel.Presentation;
using Norvel.Server;
using Norvel.Shell.Intro;

namespace Norvel.Shell.Settings;

/// <summary>
/// Changes the language of the program. Texts, stored choice and requests change together, once the new texts are downloaded. If the
/// download fails or is cancelled, everything stays as it was.
/// </summary>
sealed class LanguageSwitch(LanguageModel inWanted, Action<LanguageContent> inDone, Action inFailed)
{
    Routine? download;

    static PlayerModels Models => Application.GetPlayerModel()!;

    public void Start() => download = DataBaseManager.DownloadLanguage(ApiList.GetStaticData(inWanted.id), LanguageFile.PathOfNew, Install, Fail);

    /// <summary>Cancels the change and stops its download.</summary>
    public void Cancel() => download?.Stop();

    void Install(string inPath)
    {
        if (LanguageFile.Accept(inPath) is not { } texts)
        {
            Fail("the language file can't be read");
            return;
        }
        GameHost.Current.Settings.Set(Models.playerPrefKeys.languageSettingsKey, inWanted.isoCode);
        DataBaseManager.SetLanguage(inWanted.isoCode);
        Models.appLanguagesData!.SetData(texts);
        inDone(texts);
    }

    /// <summary>Returns the command that loads the general data again, now in the chosen language. The next scene loads all other data.</summary>
    public static ICommand GetNames()
    {
        // The account form loads the country again when it opens.
        Models.country = new();
        return new ParallelCommands(default, [AppDataLoader.Languages, .. AppDataLoader.GeneralData]);
    }

    void Fail(string inError)
    {
        GameHost.Current.Log.Error("in error : " + inError);
        inFailed();
    }
}
