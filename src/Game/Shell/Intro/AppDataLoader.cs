using Norvel.App;
using Norvel.App.Loading;
using Norvel.Presentation;
using Norvel.Server;

namespace Norvel.Shell.Intro;

/// <summary>
/// While the intro plays, loads what every later scene needs: countries, configuration, school years, languages and the texts of the chosen
/// one. Then the automatic sign-in decides which scene follows. Later scenes can rely on these data.
/// </summary>
public sealed class AppDataLoader : AppSystem
{
    /// <summary>Seconds to wait for new texts. Then the stored ones are used.</summary>
    const float Patience = 5;

    readonly LoginHelper loginHelper = new();
    ActionCommand texts = null!;

    /// <summary>The scene after the intro, which the automatic sign-in chooses.</summary>
    public PlayerSceneName SceneToLoad { get; set; } = PlayerSceneName.Intro;

    static PlayerModels Models => Application.GetPlayerModel()!;

    public void LoadGeneralData()
    {
        Need<IntroPanel>().PlayIntro();
        texts = new ActionCommand(DownloadLanguageFile, default, externalDone: true);
        var commands = Need<CommandSystem>();
        commands.AddCommand(new LoadingCommand<LanguageModel>(ApiList.AvailableLanguages(), static (List<LanguageModel> list) => Models.availableLanguages = list));
        // The texts come first: their command sets the language in which the back-end sends the other data.
        commands.AddCommand(new ParallelCommands(default,
            texts,
            new LoadingCommand<Country>(ApiList.AvailableCountries(), static (List<Country> list) => Models.availableCountries = list),
            new LoadingCommand<RemoteConfigModel>(ApiList.RemoteConfig(), static (RemoteConfigModel settings) => Models.remoteConfig = settings),
            new LoadingCommand<LevelModel>(ApiList.Level(), static (List<LevelModel> list) => Models.levels = list)));
        commands.OnComplete += SignIn;
        commands.StartInvoker("Load Game Global Data", false);
    }

    void DownloadLanguageFile()
    {
        var languages = Models.availableLanguages;
        var key = Models.playerPrefKeys.languageSettingsKey;
        var stored = Host.Settings.Get(key);
        var chosen = languages.Find(l => stored.Length > 0 && l.isoCode == stored) ?? languages.Find(l => l.isDefault) ?? languages.FirstOrDefault();
        if (chosen == null)
        {
            // If the back-end's list of languages is empty, the program keeps the texts that it has.
            texts.MarkAsDone();
            return;
        }
        Host.Settings.Set(key, chosen.isoCode);
        DataBaseManager.SetLanguage(chosen.isoCode);
        DataBaseManager.DownloadLanguage(ApiList.GetStaticData(chosen.id), LanguageFile.PathOfNew,
            path => Install(LanguageFile.Accept(path) ?? LastFor(chosen.isoCode)), _ => Install(LastFor(chosen.isoCode)), Patience);
    }

    // The stored texts may be in another language than the chosen one. Then the built-in texts replace them.
    static LanguageContent LastFor(string inIsoCode)
    {
        var last = LanguageFile.ReadLast();
        var builtIn = BuiltInTexts.Read(inIsoCode);
        return last.languageId == builtIn.languageId ? last : builtIn;
    }

    void Install(LanguageContent inTexts)
    {
        var models = Models;
        models.appLanguagesData ??= new LanguagesDataContainer();
        models.appLanguagesData.SetData(inTexts);
        // Loading continues after each posted action. After a direct call, it would only continue in the next frame.
        Host.Main.Post(texts.MarkAsDone);
    }

    void SignIn() => loginHelper.LoadUserData(scene =>
    {
        SceneToLoad = scene;
        Need<IntroLoadingSystem>().LoadNextScene(scene);
    });

    public override void ReleaseReferences() { }
}
