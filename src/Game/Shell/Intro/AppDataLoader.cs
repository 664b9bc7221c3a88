using Norvel.App;
using Norvel.App.Loading;
using Norvel.Presentation;
using Norvel.Server;

namespace Norvel.Shell.Intro;

/// <summary>
/// Fetches what every later scene needs while the intro plays: levels, languages and the texts of the chosen one. Then it lets
/// the sign-in decide where to go. Countries and configuration may come later.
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
        if (Host.Settings.Get(Models.playerPrefKeys.languageSettingsKey).Length > 0) AddLevels();
        Add(new LoadingCommand<LanguageModel>(ApiList.AvailableLanguages(), static (List<LanguageModel> list) => Models.availableLanguages = list));
        commands.OnComplete += CompleteLoading;
        commands.StartInvoker("Load Game Global Data", false);
    }

    void AddLevels() => Add(new LoadingCommand<LevelModel>(ApiList.Level(), static (List<LevelModel> list) => Models.levels = list));

    /// <summary>Comes behind the next scenes. Whoever can't do without it there asks again.</summary>
    static void Fetch<T>(string inAddress, Action<T> inTake)
    {
        var request = DataBaseManager.CreateGetRequest(inAddress);
        (request.isSilent, request.repeats) = (true, Records.Repeats);
        DataBaseManager.SendRequestGeneric<T>(request, reply =>
        {
            if (reply.Record is { } record) inTake(record);
        }, null, skipLock: true);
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
            else LoadLevels();
        }
    }

    void LoadLevels()
    {
        AddLevels();
        commands!.OnComplete += SignIn;
        commands.StartInvoker("Load Levels", false);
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

    void SignIn()
    {
        loginHelper.LoadUserData(scene =>
        {
            SceneToLoad = scene;
            Need<IntroLoadingSystem>().LoadNextScene(scene);
        });
        // What has come meanwhile may be in a newer language.
        Fetch<List<Country>>(ApiList.AvailableCountries(), static list =>
        {
            if (Models.availableCountries.Count == 0) Models.availableCountries = list;
        });
        Fetch<RemoteConfigModel>(ApiList.RemoteConfig(), static settings => Models.remoteConfig ??= settings);
    }

    public override void ReleaseReferences() => commands = null;
}
