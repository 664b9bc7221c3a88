using Norvel.App;
using Norvel.App.Loading;
using Norvel.Presentation;
using Norvel.Server;
using Norvel.Shell.Loading;

namespace Norvel.Shell.Intro;

/// <summary>
/// While the intro plays, loads what every later scene needs: countries, configuration, school years, languages and the texts of the chosen
/// one. Meanwhile, the automatic sign-in finds out which scene follows. Later scenes can rely on these data.
/// </summary>
public sealed class AppDataLoader : AppSystem
{
    /// <summary>Seconds to wait for new texts. Then the stored ones are used.</summary>
    const float Patience = 5;

    readonly LoginHelper loginHelper = new();

    /// <summary>The scene after the intro, which the automatic sign-in chooses.</summary>
    public PlayerSceneName SceneToLoad { get; set; } = PlayerSceneName.Intro;

    internal static ICommand Languages =>
        new LoadingCommand<LanguageModel>(ApiList.AvailableLanguages(), static (List<LanguageModel> list) => Models.availableLanguages = list);

    /// <summary>The commands that load the countries, the configuration and the school years. The back-end sends them in the program's language.</summary>
    internal static ICommand[] GeneralData =>
    [
        new LoadingCommand<Country>(ApiList.AvailableCountries(), static (List<Country> list) => Models.availableCountries = list),
        new LoadingCommand<RemoteConfigModel>(ApiList.RemoteConfig(), static (RemoteConfigModel settings) => Models.remoteConfig = settings),
        Years
    ];

    /// <summary>The command that loads the school years.</summary>
    internal static LoadingCommand<LevelModel> Years => new(ApiList.Level(), static (List<LevelModel> list) => Models.levels = list);

    static string LanguageKey => Models.playerPrefKeys.languageSettingsKey;

    public void LoadGeneralData()
    {
        Need<IntroPanel>().PlayIntro();
        var stored = Host.Settings.Get(LanguageKey);
        var language = stored is "ar" or "fr" or "en" ? stored : LanguageFile.First;
        var id = BuiltInTexts.LanguageOf(language).Id;
        ActionCommand? signIn = null;
        signIn = new ActionCommand(() => loginHelper.LoadUserData(scene =>
        {
            SceneToLoad = scene;
            Host.Main.Post(signIn!.MarkAsDone);
        }), default, externalDone: true);
        // The home of a signed-in parent shows the children's faces, which need the catalogue.
        if (Host.Settings.Get(Models.playerPrefKeys.accessToken).Length > 0) Need<CatalogLoaderSystem>().LoadCatalog(LoadParentHome.FaceGroup);
        // A link or push message that signs the parent in opens its screen at once, so the other data must be here before.
        var isSignedInLater = LoginHelper.HasMessage;

        // On a slow connection, every request that waits for another one delays the start. So none waits for the list of languages.
        var commands = Need<CommandSystem>();
        commands.AddCommand(new ParallelCommands(default,
        [
            Languages,
            .. DataIn(language, id),
            .. isSignedInLater ? [] : new[] { signIn }
        ]));
        commands.AddCommand(new ActionCommand(() =>
        {
            if (Choose(stored) is { } chosen && chosen.id != id) commands.AddCommand(new ParallelCommands(default, DataIn(chosen.isoCode, chosen.id)));
            if (isSignedInLater) commands.AddCommand(signIn);
        }, default));
        // If the connection was lost meanwhile, the family may have signed out.
        commands.OnComplete += () => Need<IntroLoadingSystem>().LoadNextScene(Models.parentUser != null ? SceneToLoad : PlayerSceneName.Authentication);
        commands.StartInvoker("Load Game Global Data", false);
    }

    /// <summary>Returns the stored language if the back-end has it, otherwise the back-end's default one. If its list is empty, returns null.</summary>
    LanguageModel? Choose(string inStored)
    {
        var languages = Models.availableLanguages;
        var chosen = languages.Find(l => l.isoCode == inStored) ?? languages.Find(static l => l.isDefault) ?? languages.FirstOrDefault();
        if (chosen != null) Host.Settings.Set(LanguageKey, chosen.isoCode);
        return chosen;
    }

    /// <summary>Returns the commands that load the texts of a language, and the data that the back-end sends in this language.</summary>
    static ICommand[] DataIn(string inIsoCode, int inLanguage)
    {
        ActionCommand? texts = null;
        texts = new ActionCommand(() =>
        {
            DataBaseManager.SetLanguage(inIsoCode);
            // The download itself doesn't wait until the program's own back-end has started.
            Need<InternetCheckSystem>().StartInternetCheck(() => DataBaseManager.DownloadLanguage(ApiList.GetStaticData(inLanguage), LanguageFile.PathOfNew,
                path => Install(LanguageFile.Accept(path) ?? LastFor(inIsoCode)), _ => Install(LastFor(inIsoCode)), Patience));
        }, default, externalDone: true);
        return
        [
            // The texts come first: their command sets the language in which the back-end sends the other data.
            texts,
            .. GeneralData
        ];

        void Install(LanguageContent inTexts)
        {
            var models = Models;
            models.appLanguagesData ??= new LanguagesDataContainer();
            models.appLanguagesData.SetData(inTexts);
            // Loading continues after each posted action. After a direct call, it would only continue in the next frame.
            GameHost.Current.Main.Post(texts!.MarkAsDone);
        }
    }

    // The stored texts may be in another language than the chosen one. Then the built-in texts replace them.
    static LanguageContent LastFor(string inIsoCode)
    {
        var last = LanguageFile.ReadLast();
        return last.languageId == BuiltInTexts.LanguageOf(inIsoCode).Id ? last : BuiltInTexts.Read(inIsoCode);
    }

    public override void ReleaseReferences() { }
}
