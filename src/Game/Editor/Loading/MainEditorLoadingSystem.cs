using Norvel.App;
using Norvel.App.Loading;
using Norvel.Server;

namespace Norvel.Editor.Loading;

/// <summary>
/// Loads the data that an author needs besides the chapter itself. Required are the settings, on which saving relies, and the catalogue
/// of pictures and clips. If anything else is missing, such as a picture, the author retries once and can then work without it.
/// </summary>
public sealed class MainEditorLoadingSystem : AppSystem
{
    const int Files = 0, ChapterPicture = 1, Pictures = 2, Voices = 3, All = 4;

    LoadingView? view;
    CommandSystem? commands;
    CatalogLoaderSystem catalog = null!;
    int listsToCome;
    bool isListMissing, isSecondTry;

    public event Action? OnComplete;

    new static EditorModels Models => Application.GetEditorModel()!;
    LoadingView View => view = view.OrNull() ?? Need<LoadingView>();
    CommandSystem Commands => commands = commands.OrNull() ?? Need<CommandSystem>();

    public void StartLoading()
    {
        catalog = Need<CatalogLoaderSystem>();
        catalog.OnProgress += ShowCatalog;
        catalog.OnFailed += FailCatalog;
        View.ShowChapter(Models, GoBack);
        // When the author tries a question, its colours depend on the subject's picture.
        // The subject gets that picture now, because the list that contains it is about to be replaced.
        var subject = Models.selectedSubject!;
        subject.icon ??= Models.levelIconsHolder.Icons.Find(icon => icon.id == subject.iconId);
        var icon = Models.selectedChapter!.iconId;
        View.ShowPicture(Application.HasLevelIcon(icon) ? Application.GetLevelIcon(icon) : Application.Parameters.editor.defaultChapterIcon);
        Begin();
    }

    void Begin()
    {
        View.HideFailure();
        View.ShowStep(Files);
        catalog.LoadCatalog();
        Load();
    }

    void Load()
    {
        var models = Models;
        var chapter = models.selectedChapter!.id;
        models.labels = [];
        models.chapterIconsHolder.ClearAll();
        models.audioModelHolder.ClearAll();
        isListMissing = false;
        Commands.ResetInvoker();
        Commands.InProgress += ShowProgress;
        Commands.OnComplete += OnLoadingDataComplete;
        ICommand[] lists =
        [
            List<CategoryModel>(ApiList.ChapterType(), types => models.categoryModels = types),
            Record<RemoteConfigModel>(ApiList.RemoteConfig(), config => models.remoteConfig = config),
            List<LabelModel>(ApiList.GetLabels(models.selectedLevel!.id, models.selectedSubject!.id), labels => models.labels = labels),
            Record<IconData>(ApiList.LevelIcon(chapter), icons => AssignIcons(models.levelIconsHolder, icons, "LEVELS")),
            Record<IconData>(ApiList.ChapterIcons(chapter), icons => AssignIcons(models.chapterIconsHolder, icons, "CHAPTERS")),
            Record<AudioData>(ApiList.GetVocalsByChapter(chapter), AssignAudioByChapter),
        ];
        listsToCome = lists.Length;
        Commands.AddCommand(new ParallelCommands(default, lists));
        // Waits for the catalogue, which only pictures and clips need. The commands that load them are added after these two, when their lists arrive.
        Commands.AddCommand(new CatalogueCommand(default));
        Commands.AddCommand(new ActionCommand(() =>
            RemoteAssets.FetchAhead([.. models.levelIconsHolder.MissingSheets, .. models.chapterIconsHolder.MissingSheets, .. models.audioModelHolder.MissingClips]), default));
        Commands.StartInvoker(" Loading Main Editor Data", false);
    }

    // A response is ignored if the author has returned to the content tree meanwhile.
    LoadingCommand<T> List<T>(string inAddress, Action<List<T>> inTake) where T : notnull =>
        Watched(new LoadingCommand<T>(inAddress, (List<T> records) => { listsToCome--; if (this.IsAlive()) inTake(records); }));

    LoadingCommand<T> Record<T>(string inAddress, Action<T> inTake) where T : notnull =>
        Watched(new LoadingCommand<T>(inAddress, (T record) => { listsToCome--; if (this.IsAlive()) inTake(record); }));

    LoadingCommand<T> Watched<T>(LoadingCommand<T> inCommand) where T : notnull
    {
        inCommand.OnError += _ => isListMissing = true;
        return inCommand.Optional();
    }

    void AssignIcons(IconModelHolder inHolder, IconData inIcons, string inType)
    {
        // Keeps the sheet of the chapter's picture, which is already on the screen.
        inHolder.Exchange(inIcons.atlases, inIcons.icons);
        Need<AtlasLoadingSystem>().AssignAtlases(inHolder, inType, Models, null);
    }

    void AssignAudioByChapter(AudioData inClips)
    {
        var holder = Models.audioModelHolder;
        holder.audioClipReferences = inClips.references;
        holder.AudioClips = inClips.vocals;
        Need<AudioLoadingSystem>().LoadAudioClips(holder, null, "AudioClip");
    }

    void ShowProgress(float inProgress, string inName)
    {
        var (step, done, of) = Stand();
        if (step > Files) View.UpdateProgression((step + (of > 0 ? (float)done / of : 0)) / All);
        View.ShowStep(step, done, of);
        if (step <= ChapterPicture || Models.levelIconsHolder.Icons.Count == 0) return;
        var icon = Models.selectedChapter!.iconId;
        if (!Application.HasLevelIcon(icon)) Need<AtlasLoadingSystem>().ForceAssignIcons(Models.levelIconsHolder, "LEVELS");
        View.ShowPicture(Application.GetLevelIcon(icon));
    }

    /// <summary>Returns the first part that isn't completely loaded. For pictures and voices also how many are loaded, and how many there are.</summary>
    (int step, int done, int of) Stand()
    {
        var models = Models;
        if (listsToCome > 0 || !catalog.catalogLoadedSuccessfully) return (Files, 0, 0);
        if (models.levelIconsHolder.Icons.Exists(icon => !models.levelIconsHolder.IsLoadedAtlas(icon.atlasReference))) return (ChapterPicture, 0, 0);
        var icons = models.chapterIconsHolder.Icons;
        var shown = icons.Count(icon => models.chapterIconsHolder.IsLoadedAtlas(icon.atlasReference));
        if (shown < icons.Count) return (Pictures, shown, icons.Count);
        var clips = models.audioModelHolder.audioClipReferences;
        var heard = clips.Count(models.audioModelHolder.IsLoadedAudioClip);
        return heard < clips.Count ? (Voices, heard, clips.Count) : (All, 0, 0);
    }

    public void OnLoadingDataComplete()
    {
        Commands.ResetInvoker();
        var (step, done, of) = Stand();
        View.ShowStep(step, done, of);
        // Without the settings, a save could change values that it must not change.
        if (Models.remoteConfig == null || !isSecondTry && (isListMissing || step < All))
        {
            Fail(step);
            return;
        }
        View.UpdateProgression(1);
        OnComplete?.Invoke();
    }

    void ShowCatalog(float inProgress) => View.UpdateProgression(inProgress / All);
    void FailCatalog() => Fail(Files);

    void Fail(int inStep)
    {
        Commands.ResetInvoker();
        View.ShowFailure(Math.Min(inStep, Voices), () =>
        {
            isSecondTry = true;
            Begin();
        });
    }

    /// <summary>Returns to the content tree. The chapter is no longer marked as being edited.</summary>
    void GoBack()
    {
        Records.Unlock(Models.selectedChapter!.id);
        Application.LoadEditorScene(EditorSceneName.MainEditor);
    }

    public override void ReleaseReferences()
    {
        OnComplete = null;
        catalog?.OnProgress -= ShowCatalog;
        catalog?.OnFailed -= FailCatalog;
        view = null;
        commands = null;
    }
}
