using Norvel.App;
using Norvel.Ui;

namespace Norvel.Editor.Tree;

/// <summary>The form that changes a level, a subject or a chapter. It can be saved once the lists that belong to it are loaded.</summary>
public sealed partial class EditMainDataPanel : TreeDialog
{
    readonly List<int> subjectListLevel = [];
    /// <summary>All subjects, and those that the level had when the form was opened.</summary>
    LevelSubjects before = new([], []);
    /// <summary>The levels when the form of a subject was opened; null while they are loading.</summary>
    List<LevelModel>? levelsNow;
    AppModel record = null!;
    /// <summary>The place of the record in its column when the form was opened, counted from 1.</summary>
    int ownIndex;
    /// <summary>The same, but 0 while another column is chosen.</summary>
    int oldIndex;
    bool isThere;

    public CustomDropDown levelsDropDown = null!, subjectDropDown = null!;

    /// <summary>The ids of the subjects that are chosen for the level.</summary>
    public IReadOnlyList<int> SubjectListLevel => subjectListLevel;

    static EditDataSystem Editor => Need<EditDataSystem>();

    protected override IEnumerable<CustomDropDown> Lists => [chapterTypeDropDown, levelsDropDown, subjectDropDown];
    protected override bool IsComplete => base.IsComplete && isThere && (record is not ChapterModel || subjectDropDown.SelectedItem != null && chapterTypeDropDown.SelectedItem != null);

    public override void Initialize(Application app)
    {
        levelsDropDown.Initialize();
        subjectDropDown.Initialize();
        levelsDropDown.OnSelectNewElement += _ =>
        {
            LoadSubjects();
            UpdatePlace();
        };
        subjectDropDown.OnSelectNewElement += _ => UpdatePlace();
        chapterTypeDropDown.OnSelectNewElement += _ => UpdatePlace();
        base.Initialize(app);
    }

    /// <summary>The old position means nothing in another column. Unless the author types a new one, the chapter comes last there.</summary>
    void UpdatePlace()
    {
        // While the subjects are loading, none is chosen. The chapter's own is chosen next if the level has it.
        var isHere = IsChosen(levelsDropDown, Models.selectedLevel!) && IsChosen(subjectDropDown, Models.selectedSubject!) && IsChosen(chapterTypeDropDown, Models.selectedChapterType!);
        var isTyped = Index != oldIndex;
        oldIndex = isHere ? ownIndex : 0;
        indexField.Placeholder!.Value = isHere ? "" : "Last";
        if (isTyped) return;
        if (isHere) Index = ownIndex;
        else indexField.SetSilently("");

        static bool IsChosen(CustomDropDown inList, AppModel inOwn) => inList.SelectedItem is not { } chosen || chosen.Id == inOwn.GetId();
    }

    /// <summary>Opens the form for the chosen record of a column.</summary>
    public void OpenDialog(AppModel inRecord)
    {
        record = inRecord;
        isThere = inRecord is SubjectModel;
        IEnumerable<AppModel> column = inRecord switch { LevelModel => Models.levels, SubjectModel => Models.selectedLevel!.subjects, _ => Models.selectedChapterType!.chapters };
        Index = oldIndex = ownIndex = column.OrderBy(static other => other.GetIndex()).ToList().FindIndex(other => other.GetId() == inRecord.GetId()) + 1;
        indexField.Placeholder!.Value = "";
        titleField.SetSilently(inRecord switch { LevelModel level => level.name, SubjectModel subject => subject.title, _ => ((ChapterModel)inRecord).title });
        Arrange();
        Begin();
        switch (inRecord)
        {
            case LevelModel: LoadAllSubjects(); break;
            case SubjectModel subject:
                Language = EditDataSystem.LanguageOf(subject);
                // Since the tree was loaded, a colleague may have added the subject to another level.
                levelsNow = null;
                Editor.LoadAllLevels(levels => levelsNow = levels);
                break;
            case ChapterModel:
                InitializeChapterTypeList(Models.selectedChapterType!.id);
                levelsDropDown.SetItems(Models.levels.OrderBy(static level => level.index).Select(static level => (level.id, level.name)));
                levelsDropDown.SelectById(Models.selectedLevel!.id, true, true);
                LoadSubjects();
                break;
        }
    }

    /// <summary>Loads a list for the form. The response is ignored if the form was closed meanwhile, or something else was chosen in it.</summary>
    void Load<T>(Action<Action<T?>> inAsk, Func<bool> inIsWanted, Action<T> inTake, Action inAgain) where T : class
    {
        var mine = Opening;
        isThere = false;
        failure.Object.Active = false;
        ShowWaiting(true);
        inAsk(answer =>
        {
            if (!this.IsAlive() || mine != Opening || !IsOpen || !inIsWanted()) return;
            isThere = answer != null;
            if (answer != null) inTake(answer);
            ShowWaiting(false);
            if (answer == null) ShowFailure(inAgain);
        });
    }

    /// <summary>Lists the subjects of the level that is chosen for the chapter.</summary>
    void LoadSubjects()
    {
        var level = levelsDropDown.SelectedItem!.Id;
        subjectDropDown.SetItems([]);
        subjectDropDown.ResetDropList("One moment");
        Load<List<SubjectModel>>(done => Editor.LoadSubjects(level, done), () => levelsDropDown.SelectedItem?.Id == level, subjects =>
        {
            subjectDropDown.SetItems(subjects.OrderBy(static subject => subject.index).Select(subject => (subject.id, EditDataSystem.NameOf(subject, subjects))));
            if (subjects.Count > 0) subjectDropDown.SelectById(Models.selectedSubject!.id, true, true);
            else subjectDropDown.ResetDropList("No subject yet");
        }, LoadSubjects);
    }

    void LoadAllSubjects()
    {
        subjectListLevel.Clear();
        ClearSubjects();
        var level = record.GetId();
        Load<LevelSubjects>(done => Editor.LoadAllSubjects(level, done), static () => true, found =>
        {
            before = found;
            subjectListLevel.AddRange(found.Own.Select(static subject => subject.id));
            GenerateSubjects(found.All);
        }, LoadAllSubjects);
    }

    void OnSelectSubject(SubjectButtonEditor inButton)
    {
        if (!subjectListLevel.Contains(inButton.Data.id)) subjectListLevel.Add(inButton.Data.id);
        Show(inButton);
    }

    void OnUnSelectSubject(SubjectButtonEditor inButton)
    {
        subjectListLevel.Remove(inButton.Data.id);
        Show(inButton);
    }

    protected override void Submit()
    {
        if (Warning() is { } warning) Need<EditorPopupsSystem>().YesOrNoWarning(warning, SubmitEditData, null, inForm: this);
        else SubmitEditData();
    }

    /// <summary>Returns a question if the author changes the subject for other years, too, or takes lessons away from pupils; otherwise null.</summary>
    string? Warning()
    {
        var here = Models.selectedLevel!;
        switch (record)
        {
            case LevelModel { isDev: false }:
                var gone = before.Own.FindAll(subject => !subjectListLevel.Contains(subject.id));
                return gone.Count == 0 ? null : $"Take {Quoted(gone.Select(subject => EditDataSystem.NameOf(subject, before.All)))} out of {Quotation.Of(here.name)}?\nPupils won’t see these lessons until you choose them again.";
            case SubjectModel subject when titleField.Value != subject.title || Language != EditDataSystem.LanguageOf(subject):
                var others = (levelsNow ?? Models.levels).FindAll(level => !level.isDev && level.id != here.id && level.subjects.Exists(other => other.id == subject.id));
                return others.Count == 0 ? null : $"It also changes in {Quoted(others.Select(static level => level.name))}. Save it anyway?\n"
                    + $"For {Quotation.Of(here.name)} alone, create a subject with another name or language.";
            default: return null;
        }

        static string Quoted(IEnumerable<string> inNames) => string.Join(", ", inNames.Select(static name => Quotation.Of(name)));
    }

    public void SubmitEditData()
    {
        ShowWaiting(true);
        var (mine, title) = (Opening, titleField.Value);
        int[] place = [Models.selectedLevel!.id, Models.selectedSubject?.id ?? -1, Models.selectedChapterType?.id ?? -1, Models.selectedChapter?.id ?? -1];
        // The tree then opens the record at its new place.
        void CompleteEdit(bool inIsDone) => End(mine, inIsDone, place);
        switch (record)
        {
            case LevelModel level: Editor.EditLevel(level, title, Index, oldIndex, [.. subjectListLevel], [.. before.Own.Select(static subject => subject.id)], CompleteEdit); break;
            case SubjectModel subject: Editor.EditSubject(subject, title, Index, oldIndex, Language, CompleteEdit); break;
            case ChapterModel chapter:
                (place[0], place[1], place[2]) = (levelsDropDown.SelectedItem!.Id, subjectDropDown.SelectedItem!.Id, chapterTypeDropDown.SelectedItem!.Id);
                Editor.EditChapter(chapter, title, Index, oldIndex, place[0], place[1], place[2], CompleteEdit);
                break;
        }
    }
}
