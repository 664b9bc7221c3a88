using System.Collections;
using Norvel.App;
using Norvel.App.Loading;
using Norvel.Server;

namespace Norvel.Editor.Tree;

/// <summary>A chapter that was loaded for editing, with its situations.</summary>
public sealed record OpenedChapter(ChapterModel Chapter, List<SituationModel> Situations);

/// <summary>
/// Loads each part of the content tree when it is opened. The response is stored in
/// the record that it was requested for, even if another one is chosen by then.
/// </summary>
public sealed class LoadingEditorDataSystem : AppSystem
{
    MainEditorPanel? panel;
    Routine? picturesOnTheirWay;
    bool hasPictures;

    new static EditorModels Models => Application.GetEditorModel()!;
    MainEditorPanel Panel => panel = panel.OrNull() ?? Need<MainEditorPanel>();

    static string PathOf(LevelModel inLevel, SubjectModel inSubject) => $"{ApiList.LevelV2()}/{inLevel.id}/{ApiList.Subject(false)}/{inSubject.id}";

    /// <param name="inDone">Called with null if the request failed.</param>
    public void LoadSubjects(LevelModel inLevel, Action<List<SubjectModel>?> inDone)
    {
        LoadPictures(inLevel);
        Load($"{ApiList.LevelV2()}/{inLevel.id}/{ApiList.Subject(false)}", Json.ReadList<SubjectModel>, subjects =>
        {
            if (subjects != null)
            {
                inLevel.subjects = subjects;
                Models.generatedLevel.Add(inLevel.id);
            }
            inDone(subjects);
        }, true);
    }

    public void LoadChaptersType(LevelModel inLevel, SubjectModel inSubject, Action<List<ChapterTypeModel>?> inDone) =>
        Load(ApiList.GetChapterType(inLevel.id, inSubject.id), Json.ReadList<ChapterTypeModel>, types =>
        {
            if (types != null) inSubject.ChapterTypes = types;
            inDone(types);
        });

    public void LoadChapters(LevelModel inLevel, SubjectModel inSubject, ChapterTypeModel inType, Action<List<ChapterModel>?> inDone) =>
        Load(ApiList.GetChapterChapterTypes(inLevel.id, inSubject.id, inType.id), Json.ReadList<ChapterModel>, chapters =>
        {
            if (chapters != null) inType.chapters = chapters;
            inDone(chapters);
        });

    /// <summary>
    /// Loads a chapter for editing, with its situations. This marks the chapter as being
    /// edited: if the caller then doesn't open it, the caller has to remove the mark.
    /// </summary>
    /// <param name="inDone">
    /// Called with null if the chapter or its situations could not be loaded. Not called if another chapter was chosen meanwhile.
    /// </param>
    public void LoadExercises(ChapterModel inChapter, Action<OpenedChapter?> inDone)
    {
        var waitsFor = 2;
        ChapterModel? chapter = null;
        List<SituationModel>? situations = null;
        Load($"{PathOf(Models.selectedLevel!, Models.selectedSubject!)}/{ApiList.Chapter(false)}/{inChapter.id}", Json.Read<ChapterModel>, found =>
        {
            chapter = found;
            Arrived();
        });
        LoadSituations(inChapter, found =>
        {
            situations = found;
            Arrived();
        });

        void Arrived()
        {
            if (--waitsFor > 0) return;
            var isWanted = Models.selectedChapter == inChapter;
            var opened = isWanted && chapter != null && situations != null ? new OpenedChapter(chapter, situations) : null;
            // If the author has chosen the same chapter again meanwhile, it may be open by now. Then it must stay marked as being edited.
            if (opened == null && (isWanted || Models.selectedChapter?.id != inChapter.id)) Records.Unlock(inChapter.id);
            if (opened != null) Host.Log.Info("//. Load Exercises Success");
            if (isWanted) inDone(opened);
        }
    }

    void LoadSituations(ChapterModel inChapter, Action<List<SituationModel>?> inDone) =>
        Load(ApiList.GetSituations(inChapter.id), Json.ReadList<SituationModel>, inDone, true);

    /// <summary>Loads how often each exercise kind is used. The response may arrive when the next scene is already open.</summary>
    public void GetCountTemplateInfo()
    {
        var models = Models;
        DataBaseManager.SendRequest(DataBaseManager.CreateGetRequest(ApiList.GetTemplateCount(models.selectedLevel!.id)),
            reply => models.templateCounter = Json.ReadList<TemplateCounter>(reply), error => Host.Log.Error($"Error({error})"), true);
    }

    void Load<T>(string inAddress, Func<string, T> inRead, Action<T?> inDone, bool inSkipLock = false) where T : class =>
        DataBaseManager.SendRequest(DataBaseManager.CreateGetRequest(inAddress), inRead, inDone, error =>
        {
            Host.Log.Info("//. Error Occured " + error);
            inDone(null);
        }, inSkipLock);

    /// <summary>Loads the pictures of subjects and chapters. The columns don't wait for them, and can be used without them.</summary>
    void LoadPictures(LevelModel inLevel)
    {
        picturesOnTheirWay?.Stop();
        hasPictures = false;
        IconData? icons = null;
        var request = DataBaseManager.CreateGetRequest(ApiList.LevelIcons(inLevel.id, true, false, -1, null, 0));
        request.sort = RequestSort.Silent;
        DataBaseManager.SendRequest(request, reply => icons = Json.Read<IconData>(reply), error => Host.Log.Error("The pictures of the tree did not load: " + error));
        picturesOnTheirWay = StartRoutine(ShowPictures());

        IEnumerator ShowPictures()
        {
            while (icons == null || GetSystem<CatalogLoaderSystem>() is not { catalogLoadedSuccessfully: true }) yield return null;
            var holder = Models.levelIconsHolder;
            holder.atlasReferences = icons.Value.atlases;
            holder.Icons = icons.Value.icons;
            // Cancels the loading of pictures for another level.
            Need<CommandSystem>().ResetInvoker();
            Need<AtlasLoadingSystem>().AssignAtlases(holder, "LEVELS", Models, () =>
            {
                hasPictures = true;
                Panel.ShowPictures();
            });
        }
    }

    /// <summary>Returns the picture, or the default one if it is missing. Null while the pictures are still loading.</summary>
    public Picture? PictureOf(int inIconId) =>
        Application.HasLevelIcon(inIconId) ? Application.GetLevelIcon(inIconId) : hasPictures ? Application.Parameters.editor.defaultChapterIcon : null;

    public void UpdateSubjectsButtonStatus()
    {
        Panel.OnChangeAddButtonStatus(CreationSectionType.Subject, true);
        Panel.OnChangeAddButtonStatus(CreationSectionType.Chapter, false);
    }

    public void AllowNewChapters() => Panel.OnChangeAddButtonStatus(CreationSectionType.Chapter, true);

    public override void ReleaseReferences() => panel = null;
}
