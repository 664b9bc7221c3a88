using System.Globalization;
using Norvel.App;
using Norvel.Editor.Chapter;
using Norvel.Editor.SignIn;
using Norvel.Server;

namespace Norvel.Editor.Tree;

/// <summary>The content tree, with levels, subjects, chapter types and chapters in columns. It opens at the chapter that was edited last.</summary>
public sealed partial class MainEditorPanel : AppPanel
{
    ChapterModel? selectedChapter;
    /// <summary>True from the press on "Edit chapter" until the chapter is open, or until opening it has failed or was cancelled.</summary>
    bool isGoingIn;
    bool isBehind;
    int[]? nextPlace;

    public LevelsHolder levels = null!;
    public SubjectHolder subjects = null!;
    public ChapterTypeHolder chaptersType = null!;
    public ChaptersHolder chapters = null!;
    public Button startEditorBtn = null!, logOutBtn = null!;
    public List<CreateButton> createButtons = [];
    public string disconnectMessage = "Are you sure you want to disconnect ? ";
    public string inUseMessage = "Somebody else is working on this chapter. Open it anyway?";

    new static EditorModels Models => Application.GetEditorModel()!;
    static LoadingEditorDataSystem Loader => Need<LoadingEditorDataSystem>();
    static EditorPopupsSystem PopUps => Need<EditorPopupsSystem>();

    public override void Initialize(Application app)
    {
        base.Initialize(app);
        startEditorBtn.OnClick += StartEditor;
        logOutBtn.OnClick += Disconnect;
        levels.OnSelectLevel += OnSelectLevel;
        subjects.OnSelectSubject += OnSelectSubject;
        chaptersType.OnSelectChapterType += OnSelectChapterType;
        chapters.OnSelectChapter += OnSelectChapter;
        InitialiseButtons();
    }

    void InitialiseButtons()
    {
        foreach (var button in createButtons)
        {
            button.OnClickCreateOption += OpenSelectedSection;
            button.Initialize();
        }
        ResetButtons();
    }

    void ResetButtons()
    {
        foreach (var button in createButtons) button.SetButtonStatus(button.SectionType == CreationSectionType.Level);
        SetButtonStatus(false);
    }

    static void OpenSelectedSection(CreateButton inButton) => Need<CreateDataPanel>().Open(inButton.SectionType);

    public void OnChangeAddButtonStatus(CreationSectionType inType, bool inStatus) => createButtons.Find(button => button.SectionType == inType)?.SetButtonStatus(inStatus);

    /// <summary>
    /// Rebuilds the tree after a change. This waits until no form is open and no chapter is being opened, because they rely on the chosen records.
    /// </summary>
    /// <param name="inPlace">The ids of the records to open, in the order of the columns; null to keep the present choice.</param>
    internal void RebuildWhenFree(int[]? inPlace) => (isBehind, nextPlace) = (true, inPlace ?? nextPlace);

    protected override void OnUpdate()
    {
        if (!isBehind || isGoingIn || Need<CreateDataPanel>().IsOpen || Need<EditMainDataPanel>().IsOpen) return;
        var (models, place) = (Models, nextPlace);
        (isBehind, nextPlace) = (false, null);
        Generate(place ?? [models.selectedLevel?.id ?? -1, models.selectedSubject?.id ?? -1, models.selectedChapterType?.id ?? -1, models.selectedChapter?.id ?? -1]);
    }

    /// <summary>Builds the tree and opens these records, column by column.</summary>
    /// <param name="inPlace">
    /// The ids of a level, subject, chapter type and chapter; the last ones may be missing. Without any, the stored ones are opened.
    /// </param>
    public void Generate(params int[] inPlace)
    {
        var place = inPlace.Length == 0 ? StoredPlace() : [.. inPlace, .. Enumerable.Repeat(-1, 4 - inPlace.Length)];
        var models = Models;
        // No chapter is open, so the author can't be editing the one that was opened last.
        // If the program was killed, that chapter is still marked as being edited.
        if (inPlace.Length == 0 && place != null && models.selectedChapter == null) Records.Unlock(place[3]);
        models.selectedLevel = null;
        Forget(CreationSectionType.Level);
        ShowUser(models.editorUserModel?.username ?? "");
        ResetButtons();
        chapters.Initialize(place?[3] ?? -1);
        chaptersType.Initialize(place?[2] ?? -1);
        subjects.Initialize(place?[1] ?? -1);
        levels.Initialize(place?[0] ?? -1);
        subjects.Holder.ShowHint("Choose a level first");
        if (models.levels.Count > 0) levels.BindData(models.levels);
        else if (models.hasLevels) levels.Holder.ShowBeginning(() => Need<CreateDataPanel>().Open(CreationSectionType.Level));
        else levels.Holder.ShowFailure(static () => Application.LoadEditorScene(EditorSceneName.Loading));
    }

    /// <summary>Returns the ids of the level, subject, chapter type and chapter that were opened last; null if none are stored.</summary>
    int[]? StoredPlace()
    {
        var parts = Host.Settings.Get(Models.editorPrefKeys.selectedChapterKey).Split(',');
        var ids = new int[4];
        if (parts.Length != ids.Length) return null;
        for (var i = 0; i < ids.Length; i++)
            if (!int.TryParse(parts[i], NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out ids[i])) return null;
        return ids;
    }

    /// <summary>Called when another record is chosen in a column. Clears the choices in the columns after it.</summary>
    void Forget(CreationSectionType inBelow)
    {
        var models = Models;
        if (inBelow < CreationSectionType.Subject) models.selectedSubject = null;
        if (inBelow < CreationSectionType.ChapterType) models.selectedChapterType = null;
        models.selectedChapter = null;
        Choose(null);
    }

    void Choose(ChapterModel? inChapter)
    {
        selectedChapter = inChapter;
        isGoingIn = false;
        SetButtonStatus(inChapter != null);
        busy.Object.Active = false;
        ShowPlace();
    }

    void OnSelectLevel(LevelModel inLevel)
    {
        Forget(CreationSectionType.Level);
        OnChangeAddButtonStatus(CreationSectionType.Subject, false);
        OnChangeAddButtonStatus(CreationSectionType.Chapter, false);
        chaptersType.Clear();
        chaptersType.Holder.ShowHint("Choose a subject first");
        chapters.Clear();
    }

    void OnSelectSubject(SubjectModel inSubject)
    {
        Forget(CreationSectionType.Subject);
        // The form for a new chapter proposes the selected chapter type, so the author has to select one first.
        OnChangeAddButtonStatus(CreationSectionType.Chapter, false);
        chapters.Clear();
        chapters.Holder.ShowHint("Choose a chapter type first");
    }

    void OnSelectChapterType(ChapterTypeModel inType) => Forget(CreationSectionType.ChapterType);

    void OnSelectChapter(ChapterModel inChapter, MainButton inEntry) => Choose(inChapter);

    public void SetButtonStatus(bool inCanStart) => startEditorBtn.Interactable = inCanStart;

    public void ShowPictures()
    {
        subjects.ShowPictures();
        chapters.ShowPictures();
    }

    public void StartEditor()
    {
        (Models.news, Models.lastQuestion) = ("", 0);
        if (selectedChapter is { } chapter) Open(chapter, opened =>
        {
            // The list of chapters may be old. Only the chapter itself says whether a colleague is editing it now.
            if (opened.Chapter.isAvailableToEdit) SendKept(chapter, opened);
            // While the author is being asked, the colleague may go on writing, so the chapter is loaded again after that.
            else PopUps.YesOrNoInfo(inUseMessage, () => Open(chapter, now => SendKept(chapter, now)), () => StayOutside(chapter));
        });
    }

    void Open(ChapterModel chapter, Action<OpenedChapter> inDone)
    {
        var models = Models;
        Host.Settings.Set(models.editorPrefKeys.selectedChapterKey,
            string.Create(CultureInfo.InvariantCulture, $"{models.selectedLevel!.id},{models.selectedSubject!.id},{models.selectedChapterType!.id},{chapter.id}"));
        SetButtonStatus(false);
        isGoingIn = busy.Object.Active = true;
        Loader.LoadExercises(chapter, opened =>
        {
            busy.Object.Active = false;
            SetButtonStatus(opened == null);
            isGoingIn = opened != null;
            if (opened != null) inDone(opened);
        });
    }

    void StayOutside(ChapterModel inChapter)
    {
        Records.Unlock(inChapter.id);
        SetButtonStatus(true);
        isGoingIn = false;
    }

    /// <summary>
    /// Opens the loaded chapter for editing. If this device still stores changes of the chapter, they are sent first, and the chapter is loaded again.
    /// </summary>
    void SendKept(ChapterModel inChapter, OpenedChapter inOpened)
    {
        if (KeptChanges.Of(inChapter.id).Count == 0) GoIn(inOpened);
        else Need<KeptWork>().Send(inChapter.id, mayOpen =>
        {
            if (mayOpen) Open(inChapter, GoIn);
            else StayOutside(inChapter);
        });
    }

    internal static void GoIn(OpenedChapter inOpened)
    {
        (Models.selectedChapter, Models.situationModels) = (inOpened.Chapter, inOpened.Situations);
        Loader.GetCountTemplateInfo();
        Application.LoadEditorScene(EditorSceneName.MainEditorLoading);
    }

    void Disconnect() => PopUps.YesOrNoInfo(Need<SavingDesk>() is { Unsaved: > 0 } desk ? SavingState.LeaveAllTheSame(desk) : disconnectMessage, Need<EditorSignInSystem>().Leave, null);

    public override void ReleaseReferences()
    {
        base.ReleaseReferences();
        selectedChapter = null;
    }
}
