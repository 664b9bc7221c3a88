using Norvel.App;
using Norvel.App.Loading;
using Norvel.Presentation;
using Norvel.Server;

namespace Norvel.Shell.Intro;

/// <summary>
/// Fetches what every later scene needs while the intro plays: countries, configuration, levels, languages and the texts
/// of the chosen one. Then it lets the sign-in decide where to go.
/// </summary>
public sealed class AppDataLoader : AppSystem
{
    /// <summary>Seconds that the last texts wait for newer ones.</summary>
    const float Patience = 5;

    LoginHelper loginHelper = null!;
    CommandSystem? commands;

    /// <summary>Chosen by the automatic sign-in.</summary>
    public PlayerSceneName SceneToLoad { get; set; } = PlayerSceneName.Intro;

    static PlayerModels Models => Application.GetPlayerModel()!;

    public override void Initialize()
    {
        base.Initialize();
        loginHelper = new LoginHelper();
    }

    public void LoadGeneralData()
    {
        Need<IntroPanel>().PlayIntro();
        commands = Need<CommandSystem>();
        // They come in the chosen language. Nobody has chosen one before the first start.
        if (Host.Settings.Get(Models.playerPrefKeys.languageSettingsKey).Length > 0) AddNames();
        Add(new LoadingCommand<LanguageModel>(ApiList.AvailableLanguages(), static (List<LanguageModel> list) => Models.availableLanguages = list));
        commands.OnComplete += CompleteLoading;
        commands.StartInvoker("Load Game Global Data", false);
    }

    void AddNames()
    {
        Add(new LoadingCommand<Country>(ApiList.AvailableCountries(), static (List<Country> list) => Models.availableCountries = list));
        Add(new LoadingCommand<RemoteConfigModel>(ApiList.RemoteConfig(), static (RemoteConfigModel settings) => Models.remoteConfig = settings));
        Add(new LoadingCommand<LevelModel>(ApiList.Level(), static (List<LevelModel> list) => Models.levels = list));
    }

    void Add<T>(LoadingCommand<T> inCommand) where T : notnull
    {
        inCommand.OnError += OnError;
        commands!.AddCommand(inCommand);
    }

    void OnError(string inError) => Host.Log.Error("//. Error Occured " + inError);

    void CompleteLoading()
    {
        if (Application.Parameters.enableDebug) Host.Log.Info("Public Data Load Completed => Download Language File");
        DownloadLanguageFile();
    }

    void DownloadLanguageFile()
    {
        var languages = Models.availableLanguages;
        var key = Models.playerPrefKeys.languageSettingsKey;
        var stored = Host.Settings.Get(key);
        var chosen = languages.Find(l => stored.Length > 0 && l.isoCode == stored) ?? languages.Find(l => l.isDefault) ?? languages.FirstOrDefault();
        if (chosen == null)
        {
            // Without a list the program speaks the texts that it has. The queue that asked for it has yet to end.
            CallLater(nameof(GoOn), GoOn, 0);
            return;
        }
        Host.Settings.Set(key, chosen.isoCode);
        DataBaseManager.SetLanguage(chosen.isoCode);
        DataBaseManager.DownloadLanguage(ApiList.GetStaticData(chosen.id), LanguageFile.PathOfNew, path =>
        {
            Install(LanguageFile.Accept(path) ?? LastFor(chosen.isoCode));
            GoOn();
        }, error =>
        {
            OnError(error);
            Install(LastFor(chosen.isoCode));
            GoOn();
        }, Patience);

        void GoOn()
        {
            if (stored.Length > 0 && (chosen == null || stored == chosen.isoCode)) SignIn();
            else LoadNames();
        }
    }

    void LoadNames()
    {
        AddNames();
        commands!.OnComplete += SignIn;
        commands.StartInvoker("Load Names", false);
    }

    // The stored file may still be in another language than the chosen one.
    static LanguageContent LastFor(string inIsoCode)
    {
        var last = LanguageFile.ReadLast();
        var builtIn = BuiltInTexts.Read(inIsoCode);
        return last.languageId == builtIn.languageId ? last : builtIn;
    }

    static void Install(LanguageContent inTexts)
    {
        var models = Models;
        models.appLanguagesData ??= new LanguagesDataContainer();
        models.appLanguagesData.SetData(inTexts);
    }

    void SignIn() => loginHelper.LoadUserData(scene =>
    {
        SceneToLoad = scene;
        Need<IntroLoadingSystem>().LoadNextScene(scene);
    });

    public override void ReleaseReferences() => commands = null;
}
