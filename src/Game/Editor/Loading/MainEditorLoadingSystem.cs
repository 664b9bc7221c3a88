using Norvel.App;
using Norvel.App.Loading;
using Norvel.Server;

namespace Norvel.Editor.Loading;

/// <summary>
/// Fetches what a chapter's authors need beside the chapter itself. What a save relies on must be there before they begin;
/// single pictures and clips that can't be had stop them once, not for ever.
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

    static EditorModels Models => Application.GetEditorModel()!;
    LoadingView View => view = view.OrNull() ?? Need<LoadingView>();
    CommandSystem Commands => commands = commands.OrNull() ?? Need<CommandSystem>();

    public void StartLoading()
    {
        catalog = Need<CatalogLoaderSystem>();
        var bar = View;
        catalog.OnProgress += progress => bar.UpdateProgression(progress / All);
        catalog.OnFailed += () => Fail(Files);
        View.ShowChapter(Models, GoBack);
        // The subject's picture tells its colours to whoever tries the chapter out. Soon only the chapter's own is there.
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
        if (!catalog.catalogLoadedSuccessfully) catalog.LoadCatalog();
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
        // Only pictures and clips need the catalogue. They line up behind this as the lists arrive.
        Commands.AddCommand(new CatalogCommand(catalog));
        Commands.StartInvoker(" Loading Main Editor Data", false);
    }

    // Whoever has gone back to the tree meanwhile needs no late answer.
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
        // The chapter's picture is on the screen.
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

    /// <summary>The first part that is not complete, and how much of it is there.</summary>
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
        // Without the settings saves would change what they must not.
        if (Models.remoteConfig == null || !isSecondTry && (isListMissing || step < All))
        {
            Fail(step);
            return;
        }
        View.UpdateProgression(1);
        OnComplete?.Invoke();
    }

    void Fail(int inStep)
    {
        Commands.ResetInvoker();
        View.ShowFailure(Math.Min(inStep, Voices), () =>
        {
            isSecondTry = true;
            Begin();
        });
    }

    sealed class CatalogCommand(CatalogLoaderSystem inCatalog) : ICommand
    {
        public AddressableScenesList Target => default;
        public bool IsDone => inCatalog.catalogLoadedSuccessfully;
        public void Execute() { }
        public void Dispose() { }
    }

    /// <summary>Back to the content tree. Colleagues may have the chapter again.</summary>
    void GoBack()
    {
        Records.Unlock(Models.selectedChapter!.id);
        Application.LoadEditorScene(EditorSceneName.MainEditor);
    }

    public override void ReleaseReferences()
    {
        OnComplete = null;
        view = null;
        commands = null;
    }
}
