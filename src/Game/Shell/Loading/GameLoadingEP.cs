using Norvel.App;
using Norvel.App.Loading;
using Norvel.Presentation;
using Norvel.Server;
using Norvel.Ui;

namespace Norvel.Shell.Loading;

/// <summary>The loading screen on the way into a chapter and back.</summary>
public sealed class GameLoadingEP : LoadingEntry
{
    float progress;

    public override void Execute()
    {
        base.Execute();
        if (Application.PreviousScene != PlayerSceneName.InGame) LoadInGameData();
        // If the language was changed in the chapter, the hub's data must be loaded again. This scene is still opening, so the next one must wait.
        else if (Models.namesLanguage != DataBaseManager.Language) CallLater(nameof(PlayerSceneName.MainLoading), static () => Application.LoadPlayerScene(PlayerSceneName.MainLoading), 0);
        else UnloadInGameData();
    }

    public void LoadInGameData()
    {
        progress = 0;
        var models = Models;
        Need<LoadingScreenPanel>().loadingText.Value = UiTexts.Get("LoadingPlay");
        // The repair of the content and the first panels of play need the language before play itself sets it.
        if (models.selectedChapter is { } chapter) Need<MLSystem>().ChangeLanguage(chapter.language);
        // The colours of a subject depend on its picture, so the subject keeps it when the picture sheets are released.
        if (models.selectedSubject is { } played) played.icon ??= models.levelIconsHolder.Icons.Find(icon => icon.id == played.iconId);
        models.audioModelHolder.ClearAll();
        models.levelIconsHolder.ClearAll();
        foreach (var subject in models.selectedLevel?.Subjects ?? []) subject.isAtlasesLoaded = subject.id == models.selectedSubject?.id;
        var listed = models.selectedChapter;
        Loader.LoadBeforeOthers(LoadGameMode.GetCommands(), AddressableScenesList.InGame, () =>
        {
            // If the chapter is still the one from the chapter browser, it couldn't be loaded with its exercises.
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
        progress = 0;
        Need<LoadingScreenPanel>().loadingText.Value = UiTexts.Get("LoadingReady");
        Host.Log.Info("^^ UN-LOADING");
        Unload(static () => Application.LoadPlayerScene(PlayerSceneName.SubjectChapterSelection));
        ShowProgress(OnGameProgress);
    }

    /// <summary>Opens the hub instead of the chapter browser, whose data may be missing. They are loaded while the hub is open.</summary>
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

    // The bar never goes back, although the total grows when the chapter's pictures and voices are requested.
    void OnGameProgress(float inProgress) => Application.GetPanel<LoadingScreenPanel>()?.UpdateProgression(progress = MathF.Max(progress, inProgress));
}
