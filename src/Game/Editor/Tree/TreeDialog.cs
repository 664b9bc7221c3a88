using System.Globalization;
using Norvel.App;
using Norvel.Server;
using Norvel.Ui;
using Norvel.Ui.Staff;

namespace Norvel.Editor.Tree;

/// <summary>What the forms for levels, subjects and chapters share. A refused one keeps what was typed.</summary>
public abstract partial class TreeDialog : StaffDialog
{
    bool isWaiting;

    public InputField titleField = null!, indexField = null!;
    public Button closeButton = null!, submitButton = null!, francaisToggle = null!, arabicToggle = null!;
    public SceneObject languageHolder = null!, chapterTypeHolder = null!;
    public CustomDropDown chapterTypeDropDown = null!;

    protected static EditorModels Models => Application.GetEditorModel()!;

    /// <summary>Tells answers for an earlier opening from those for this one.</summary>
    protected int Opening { get; private set; }

    /// <summary>The language of a subject, as the back-end names it. For one that can't be chosen here neither button is marked.</summary>
    protected string Language
    {
        get;
        set
        {
            field = value;
            arabicToggle.ShowChosen(value == "ar");
            francaisToggle.ShowChosen(value == "fr");
        }
    } = "";

    /// <summary>What can't be read as a number counts as 0.</summary>
    protected int Index
    {
        get => int.TryParse(indexField.Value, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out var index) ? index : 0;
        set => indexField.SetSilently(value.ToString(CultureInfo.InvariantCulture));
    }

    protected virtual bool IsComplete => !string.IsNullOrWhiteSpace(titleField.Value);

    protected abstract void Submit();

    public override void Initialize(Application app)
    {
        base.Initialize(app);
        submitButton.OnClick += Submit;
        titleField.OnChanged += _ => ShowWaiting(isWaiting);
        titleField.OnSubmitted += _ => indexField.Focus();
        indexField.OnSubmitted += _ =>
        {
            if (submitButton.IsInteractable) Submit();
        };
        arabicToggle.OnClick += () => Language = "ar";
        francaisToggle.OnClick += () => Language = "fr";
        chapterTypeDropDown.Initialize();
        ResetPanel();
    }

    protected void Begin()
    {
        Opening++;
        ShowWaiting(false);
        OpenPanel(titleField.Focus);
    }

    public override void ResetPanel()
    {
        titleField.SetSilently("");
        indexField.SetSilently("");
    }

    public virtual void ClosePanelDialog()
    {
        // Escape closes what was opened last.
        if (Lists.FirstOrDefault(static list => list.IsExpanded) is { } open)
        {
            open.CloseDropList();
            return;
        }
        ClosePanel();
        ResetPanel();
    }

    protected virtual IEnumerable<CustomDropDown> Lists => [chapterTypeDropDown];

    /// <param name="inChosen">Nothing chooses the first.</param>
    protected void InitializeChapterTypeList(int? inChosen)
    {
        if (Models.categoryModels is { Count: > 0 } types)
        {
            if (chapterTypeDropDown.Items.Count == 0) chapterTypeDropDown.SetItems(types.Select(static type => (type.id, type.name)));
            chapterTypeDropDown.SelectById(inChosen ?? types[0].id, true, true);
            return;
        }
        var (models, mine) = (Models, Opening);
        DataBaseManager.SendRequest(DataBaseManager.CreateGetRequest(ApiList.ChapterType()), reply =>
        {
            models.categoryModels = Json.ReadList<CategoryModel>(reply);
            if (!this.IsAlive() || mine != Opening || models.categoryModels.Count == 0) return;
            InitializeChapterTypeList(inChosen);
            ShowWaiting(isWaiting);
        }, error => Host.Log.Info("//. Error Occured " + error), true);
    }

    /// <summary>Says whether an answer is awaited, and lets the form go out only when it is complete.</summary>
    protected void ShowWaiting(bool inIsWaiting)
    {
        isWaiting = inIsWaiting;
        busy.Object.Active = inIsWaiting;
        submitButton.Interactable = !inIsWaiting && IsComplete;
    }

    /// <summary>Closes the form that the answer belongs to, and lets the tree show what is new.</summary>
    /// <param name="inPlace">Opened there, unless the form was closed while the answer was awaited: by now its author is somewhere else.</param>
    protected void End(int inOpening, bool inIsDone, int[] inPlace)
    {
        if (!this.IsAlive()) return;
        var isAwaited = IsOpen && inOpening == Opening;
        if (isAwaited)
        {
            ShowWaiting(false);
            if (inIsDone) ClosePanelDialog();
        }
        if (inIsDone) Need<MainEditorPanel>().Follow(isAwaited ? inPlace : null);
    }
}
