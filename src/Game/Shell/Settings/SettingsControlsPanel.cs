using System.Collections;
using Norvel.Accounts;
using Norvel.App;
using Norvel.Messages.Chat;
using Norvel.Presentation;
using Norvel.Server;
using Norvel.Ui;

namespace Norvel.Shell.Settings;

/// <summary>The settings for the volumes and the language of the program.</summary>
public sealed partial class SettingsControlsPanel : CardScreen, IChatEntry
{
    readonly Dictionary<AudioSettingsType, (AudioSlider slider, Text percent)> volumes = [];

    /// <summary>Raised when the language has changed: with true if the new one is read from the right.</summary>
    public event Action<bool>? OnLanguageChanged;

    static AudioSystem? Audio => Application.GetSystem<AudioSystem>();
    static DownloadLanguagesPopUp Download => Need<DownloadLanguagesPopUp>();

    public string SelectedLanguageIso => Host.Settings.Get(new PlayerPrefKeys().languageSettingsKey, "ar");

    public override void Initialize(Application app)
    {
        base.Initialize(app);
        OnLanguageChanged += UpdateLayout;
        DataBaseManager.OnDownloadProgress += UpdateDownloadProgress;
        Arrange();
    }

    public void OpenView() => OpenPanel();

    public override void OpenPanel(Action? callback = null)
    {
        ShowVolumes();
        base.OpenPanel(callback);
    }

    void ShowVolumes()
    {
        if (Audio is not { } audio) return;
        Show(AudioSettingsType.Master, audio.masterVolume);
        Show(AudioSettingsType.Background, audio.CurrentVolume);
        Show(AudioSettingsType.Sfx, audio.sfxVolume);
        Show(AudioSettingsType.InGame, audio.inGameVolume);

        void Show(AudioSettingsType inType, float inVolume)
        {
            var (slider, percent) = volumes[inType];
            slider.StartSlider(inVolume);
            percent.Value = $"{Percent.Of(inVolume)}%";
        }
    }

    public void UpdateNotificationsChatSupport(int inCount) => chatSupport?.SetNotifications(inCount);

    void OpenChatSupport()
    {
        CloseView();
        ContactusChatSupportPanel.Open();
    }

    public void CloseView()
    {
        Audio?.CacheSettings();
        ClosePanel();
    }

    /// <summary>Asks in the new language whether to change to it. So users who can't read the current language understand the question.</summary>
    void OnClickLanguageBtn(LanguageModel inLanguage)
    {
        string Say(string inTextId) => UiTexts.In(inLanguage.isoCode, inTextId);
        Need<PlayerPopUpsSystem>().QuickChoice(Say("ChangeLanguageQuestion"), () =>
        {
            // The change opens another scene, so the user is asked about unsaved input first. If this question came after the change, a user who
            // stays would see texts in two languages.
            if (IsInPlay) Change(inLanguage);
            else UnsavedForms.Leave(() => Change(inLanguage));
        }, null, Say("ButtonYes"), Say("ButtonNo"));
    }

    /// <summary>A change of language doesn't interrupt a chapter. The screens around it follow when the pupil leaves the chapter.</summary>
    static bool IsInPlay => Application.CurrentScene == PlayerSceneName.InGame;

    void Change(LanguageModel inLanguage)
    {
        // The next scene reads the volumes from the settings.
        Audio?.CacheSettings();
        var change = new LanguageSwitch(inLanguage, texts =>
        {
            OnLanguageChanged?.Invoke(texts.languageId == 1);
            StartRoutine(GoOn());
        }, () =>
        {
            Download.ClosePopUp();
            Need<PlayerPopUpsSystem>().QuickError(UiTexts.Get("LanguageDownloadFailed"));
        });
        Download.OpenPopUp(change.Start, inLanguage.name, change.Cancel);
    }

    /// <summary>Reports the progress of the download, except its end: that would close the pop-up, while other data are still to be loaded.</summary>
    static void UpdateDownloadProgress(float inPart)
    {
        if (inPart < 1) Download.UpdateProgression(inPart);
    }

    void UpdateLayout(bool inIsRightToLeft)
    {
        foreach (var panel in Application.Panels) panel.UpdateLanguageLayout();
        // In a chapter, the chat stays connected until it is opened again, so that the pupil hears of an answer.
        AddressableScenesSystem.Instance?.BuildAnew(AddressableScenesList.ChatSupport, AddressableScenesList.ContactUs, AddressableScenesList.UnlockReward);
        Application.GetSystem<SampleTelephone>()?.Speak();
        Arrange();
        ShowVolumes();
    }

    /// <summary>
    /// Waits until the other data are loaded or the user cancels that. Then it opens the scene again, because most screens are built for one
    /// reading direction.
    /// </summary>
    IEnumerator GoOn()
    {
        var names = LanguageSwitch.GetNames();
        names.Execute();
        while (Download.IsOpen && !names.IsDone) yield return null;
        if (Download.IsOpen) Download.UpdateProgression(1);
        while (Download.IsOpen) yield return null;
        if (!IsInPlay) Application.LoadPlayerSceneAnyway(Application.CurrentScene switch
        {
            PlayerSceneName.Authentication => PlayerSceneName.Authentication,
            PlayerSceneName.ParentHome => PlayerSceneName.ParentHomeLoading,
            _ => PlayerSceneName.MainLoading
        });
    }

    public override void ReleaseReferences()
    {
        OnLanguageChanged = null;
        DataBaseManager.OnDownloadProgress -= UpdateDownloadProgress;
        base.ReleaseReferences();
    }
}
