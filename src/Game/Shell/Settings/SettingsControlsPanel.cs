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
    static DownloadLanguagesPopUp? Download => GetPanel<DownloadLanguagesPopUp>();

    public string SelectedLanguageIso => Host.Settings.Get(new PlayerPrefKeys().languageSettingsKey, "ar");

    public override void Initialize(Application app)
    {
        base.Initialize(app);
        OnLanguageChanged += UpdateLayout;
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
        Need<PlayerPopUpsSystem>().QuickChoice(Say("ChangeLanguageQuestion"), () => Change(inLanguage), null, Say("ButtonYes"), Say("ButtonNo"));
    }

    void Change(LanguageModel inLanguage)
    {
        // The scene that comes in the new language reads the stored volumes.
        Audio?.CacheSettings();
        DataBaseManager.OnDownloadProgress += UpdateDownloadProgress;
        var change = new LanguageSwitch(inLanguage, texts =>
        {
            DataBaseManager.OnDownloadProgress -= UpdateDownloadProgress;
            OnLanguageChanged?.Invoke(texts.languageId == 1);
            StartRoutine(Reopen());
        }, () =>
        {
            DataBaseManager.OnDownloadProgress -= UpdateDownloadProgress;
            Download?.ClosePopUp();
            Application.GetSystem<PlayerPopUpsSystem>()?.QuickError(UiTexts.Get("LanguageDownloadFailed"));
        });
        if (Download is { } popUp) popUp.OpenPopUp(change.Start, inLanguage.name, () =>
        {
            DataBaseManager.OnDownloadProgress -= UpdateDownloadProgress;
            change.Cancel();
        });
        else change.Start();
    }

    static void UpdateDownloadProgress(float inPart) => Download?.UpdateProgression(inPart);

    void UpdateLayout(bool inIsRightToLeft)
    {
        LanguageSwitch.SayAnew();
        Arrange();
        ShowVolumes();
    }

    /// <summary>
    /// Most of a child's screens are put together for one direction and begin anew. Play is not interrupted for that, and
    /// those of parents have arranged themselves by now: what is typed there stays.
    /// </summary>
    IEnumerator Reopen()
    {
        while (Download is { IsOpen: true }) yield return null;
        if (Application.CurrentScene.IsOfParents()) CloseView();
        else if (Application.CurrentScene != PlayerSceneName.InGame) Application.ReloadScene();
    }

    public override void ReleaseReferences()
    {
        OnLanguageChanged = null;
        DataBaseManager.OnDownloadProgress -= UpdateDownloadProgress;
        base.ReleaseReferences();
    }
}
