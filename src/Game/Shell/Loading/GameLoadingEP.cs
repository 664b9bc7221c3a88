using Norvel.App;
using Norvel.App.Loading;
using Norvel.Presentation;
using Norvel.Server;
using Norvel.Ui;

namespace Norvel.Shell.Loading;

/// <summary>On the way into a chapter, and on the way back.</summary>
public sealed class GameLoadingEP : LoadingEntry
{
    public override void Execute()
    {
        base.Execute();
        if (Application.PreviousScene != PlayerSceneName.InGame) LoadInGameData();
        // Another language was chosen in the chapter: the hub's lists are still in the old one. This scene is still arriving.
        else if (Models.namesLanguage != DataBaseManager.Language) CallLater(nameof(PlayerSceneName.MainLoading), static () => Application.LoadPlayerScene(PlayerSceneName.MainLoading), 0);
        else UnloadInGameData();
    }

    public void LoadInGameData()
    {
        var models = Models;
        Need<LoadingScreenPanel>().loadingText.Value = UiTexts.Get("LoadingPlay");
        // Repairs of the content and the first panels of play ask for the language before play itself sets it.
        if (models.selectedChapter is { } chapter) Need<MLSystem>().ChangeLanguage(chapter.language);
        // The subject's picture tells its colours, also when its sheet is gone.
        if (models.selectedSubject is { } played) played.icon ??= models.levelIconsHolder.Icons.Find(icon => icon.id == played.iconId);
        models.audioModelHolder.ClearAll();
        models.levelIconsHolder.ClearAll();
        foreach (var subject in models.selectedLevel?.Subjects ?? []) subject.isAtlasesLoaded = subject.id == models.selectedSubject?.id;
        var listed = models.selectedChapter;
        Loader.LoadBeforeOthers(LoadGameMode.GetCommands(), AddressableScenesList.InGame, () =>
        {
            // The chapter with its exercises takes the listed one's place when it arrives.
            if (models.selectedChapter == listed)
            {
                Application.GetPanel<LoadingScreenPanel>()?.ShowFailure(LoadInGameData);
                return;
            }
            Host.Log.Info("Load InGame");
            Application.LoadPlayerScene(PlayerSceneName.InGame);
        }, FullCallback);
        ShowProgress(OnGameProgress);
    }

    public void UnloadInGameData()
    {
        Need<LoadingScreenPanel>().loadingText.Value = UiTexts.Get("LoadingReady");
        Host.Log.Info("^^ UN-LOADING");
        Unload(static () => Application.LoadPlayerScene(PlayerSceneName.SubjectChapterSelection));
        ShowProgress(OnGameProgress);
    }

    /// <summary>The way back to the chapters needs data, too. The hub is always there, and they follow behind it.</summary>
    public void LeaveForHub()
    {
        Loader.StopMain();
        Application.LoadPlayerScene(PlayerSceneName.MainApp, static () => Unload(null));
    }

    static void Unload(Action? inThen)
    {
        Models.chapterIconsHolder.ClearAll();
        Need<AsyncBackgroundLoader>().LoadBeforeOthers(UnloadGameMode.GetCommands(), AddressableScenesList.SubjectMenuSelection, inThen, null);
    }

    void OnGameProgress(float progress) => Application.GetPanel<LoadingScreenPanel>()?.UpdateProgression(progress);
}
