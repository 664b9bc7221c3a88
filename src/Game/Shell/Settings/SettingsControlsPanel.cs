using System.Collections;
using Norvel.Accounts;
using Norvel.App;
using Norvel.Messages.Chat;
using Norvel.Presentation;
using Norvel.Server;
using Norvel.Ui;

namespace Norvel.Shell.Settings;

/// <summary>Volumes and the language of the program.</summary>
public sealed partial class SettingsControlsPanel : CardScreen, IChatEntry
{
    readonly Dictionary<AudioSettingsType, (AudioSlider slider, Text percent)> volumes = [];

    /// <summary>Another language is spoken from now on; tells whether it is read from the right.</summary>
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

    /// <summary>Asked in the wanted language: whoever landed in a wrong one can read the way back.</summary>
    void OnClickLanguageBtn(LanguageModel inLanguage)
    {
        string Say(string inTextId) => UiTexts.In(inLanguage.isoCode, inTextId);
        Need<PlayerPopUpsSystem>().QuickChoice(Say("ChangeLanguageQuestion"), () =>
        {
            // Another scene will open. Asked later, whoever stays for what they typed would have a screen in two languages.
            if (IsInPlay) Change(inLanguage);
            else UnsavedForms.Leave(() => Change(inLanguage));
        }, null, Say("ButtonYes"), Say("ButtonNo"));
    }

    /// <summary>Play is not interrupted. What surrounds it speaks another language once the chapter is left.</summary>
    static bool IsInPlay => Application.CurrentScene == PlayerSceneName.InGame;

    void Change(LanguageModel inLanguage)
    {
        // The scene that comes in the new language reads the stored volumes.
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

    /// <summary>At its end the pop-up goes: the names are still to come then.</summary>
    static void UpdateDownloadProgress(float inPart)
    {
        if (inPart < 1) Download.UpdateProgression(inPart);
    }

    void UpdateLayout(bool inIsRightToLeft)
    {
        foreach (var panel in Application.Panels) panel.UpdateLanguageLayout();
        Application.GetSystem<SampleTelephone>()?.Speak();
        Arrange();
        ShowVolumes();
    }

    /// <summary>Once the names have come, or nobody wants to wait for them, all begins anew: most screens are put together for one direction.</summary>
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
