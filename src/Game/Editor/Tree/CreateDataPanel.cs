using System.Globalization;
using Norvel.App;
using Norvel.Server;
using Norvel.Ui;
using Norvel.Ui.Staff;

namespace Norvel.Editor.Tree;

/// <summary>Asks for what a new level, subject or chapter needs. A refused one keeps what was typed.</summary>
public sealed partial class CreateDataPanel : StaffDialog
{
    bool isArabic = true, isWaiting;
    int opening;

    public InputField titleField = null!, indexField = null!;
    public Button closeButton = null!, submitButton = null!, francaisToggle = null!, arabicToggle = null!;
    public SceneObject languageHolder = null!, chapterTypeHolder = null!;
    public CustomDropDown chapterTypeDropDown = null!;

    public CreationSectionType CreationType { get; private set; }

    static EditorModels Models => App.Application.GetEditorModel()!;
    static CreateDataSystem Creator => Need<CreateDataSystem>();

    public override void Initialize(Application app)
    {
        base.Initialize(app);
        submitButton.OnClick += SubmitCreateData;
        titleField.OnChanged += _ => ShowWaiting(isWaiting);
        titleField.OnSubmitted += _ => indexField.Focus();
        indexField.OnSubmitted += _ =>
        {
            if (submitButton.IsInteractable) SubmitCreateData();
        };
        arabicToggle.OnClick += () => ChooseLanguage(true);
        francaisToggle.OnClick += () => ChooseLanguage(false);
        chapterTypeDropDown.Initialize();
        ResetPanel();
    }

    public void Open(CreationSectionType inType)
    {
        CreationType = inType;
        opening++;
        var models = Models;
        var isChapter = inType == CreationSectionType.Chapter;
        languageHolder.Active = inType == CreationSectionType.Subject;
        chapterTypeHolder.Active = isChapter;
        Arrange();
        // New things come last, unless somebody wants them elsewhere.
        IEnumerable<AppModel> present = inType switch
        {
            CreationSectionType.Level => models.levels,
            CreationSectionType.Subject => models.selectedLevel!.subjects,
            _ => models.selectedChapterType?.chapters ?? [],
        };
        indexField.SetSilently((present.Select(static record => record.GetIndex()).DefaultIfEmpty(0).Max() + 1).ToString(CultureInfo.InvariantCulture));
        if (isChapter) InitializeChapterTypeList();
        ShowWaiting(false);
        OpenPanel(titleField.Focus);
    }

    public override void ResetPanel()
    {
        titleField.SetSilently("");
        indexField.SetSilently("");
        ChooseLanguage(true);
    }

    public void ClosePanelDialog()
    {
        // Escape closes what was opened last.
        if (chapterTypeDropDown.IsExpanded)
        {
            chapterTypeDropDown.CloseDropList();
            return;
        }
        ClosePanel();
        ResetPanel();
    }

    public string LanguageType() => isArabic ? "ar" : "fr";

    void ChooseLanguage(bool inIsArabic)
    {
        isArabic = inIsArabic;
        ShowChoice(arabicToggle, inIsArabic);
        ShowChoice(francaisToggle, !inIsArabic);
    }

    void InitializeChapterTypeList()
    {
        if (Models.categoryModels is { Count: > 0 } types)
        {
            if (chapterTypeDropDown.Items.Count == 0) chapterTypeDropDown.SetItems(types.Select(static type => (type.id, type.name)));
            // Most likely the new chapter belongs where the author is looking.
            chapterTypeDropDown.SelectById(Models.selectedChapterType?.id ?? types[0].id, true, true);
            return;
        }
        var models = Models;
        DataBaseManager.SendRequest(DataBaseManager.CreateGetRequest(ApiList.ChapterType()), reply =>
        {
            models.categoryModels = Json.ReadList<CategoryModel>(reply);
            if (!this.IsAlive() || models.categoryModels.Count == 0) return;
            InitializeChapterTypeList();
            ShowWaiting(isWaiting);
        }, error => Host.Log.Info("//. Error Occured " + error));
    }

    public void SubmitCreateData()
    {
        var title = titleField.Value;
        _ = int.TryParse(indexField.Value, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out var index);
        ShowWaiting(true);
        var (mine, kind, type) = (opening, CreationType, chapterTypeDropDown.SelectedItem?.Id ?? -1);
        void CompleteCreation(bool inIsDone) => this.CompleteCreation(mine, inIsDone, kind, type);
        switch (CreationType)
        {
            case CreationSectionType.Level: Creator.CreateLevel(title, index, CompleteCreation); break;
            case CreationSectionType.Subject: Creator.CreateSubject(title, index, LanguageType(), [Models.selectedLevel!.id], CompleteCreation); break;
            case CreationSectionType.Chapter: Creator.CreateChapter(title, index, type, CompleteCreation); break;
        }
    }

    void CompleteCreation(int inOpening, bool inIsDone, CreationSectionType inKind, int inChapterType)
    {
        if (!this.IsAlive()) return;
        if (IsOpen)
        {
            // It was closed while the answer was awaited, and asks for something else by now.
            if (inOpening != opening) return;
            ShowWaiting(false);
            if (inIsDone) ClosePanelDialog();
        }
        if (!inIsDone) return;
        // The tree opens what is new.
        var (level, subject) = (Models.selectedLevel!.id, Models.selectedSubject?.id ?? -1);
        Need<MainEditorPanel>().Generate(inKind switch
        {
            CreationSectionType.Level => [level],
            CreationSectionType.Subject => [level, subject],
            _ => [level, subject, inChapterType, Models.selectedChapter!.id],
        });
    }

    void ShowWaiting(bool inIsWaiting)
    {
        isWaiting = inIsWaiting;
        busy.Object.Active = inIsWaiting;
        submitButton.Interactable = !inIsWaiting && !string.IsNullOrWhiteSpace(titleField.Value) && (CreationType != CreationSectionType.Chapter || chapterTypeDropDown.SelectedItem != null);
    }
}
