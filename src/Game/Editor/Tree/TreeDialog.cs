using System.Globalization;
using Norvel.App;
using Norvel.Server;
using Norvel.Ui;
using Norvel.Ui.Staff;

namespace Norvel.Editor.Tree;

/// <summary>
/// The base of the forms for levels, subjects and chapters. If the back-end refuses a form, the form stays open with the typed text.
/// </summary>
public abstract partial class TreeDialog : StaffDialog
{
    bool isWaiting;

    public InputField titleField = null!, indexField = null!;
    public Button closeButton = null!, submitButton = null!, arabicToggle = null!, francaisToggle = null!, englishToggle = null!;
    public SceneObject languageHolder = null!, chapterTypeHolder = null!;
    public CustomDropDown chapterTypeDropDown = null!;

    protected new static EditorModels Models => Application.GetEditorModel()!;

    /// <summary>Counts how often the form was opened, so that a response for an earlier opening can be recognised.</summary>
    protected int Opening { get; private set; }

    /// <summary>The back-end's code for the language of a subject; "" while none is chosen.</summary>
    protected string Language
    {
        get;
        set
        {
            field = value;
            arabicToggle.ShowChosen(value == "ar");
            francaisToggle.ShowChosen(value == "fr");
            englishToggle.ShowChosen(value == "en");
            ShowWaiting(isWaiting);
        }
    } = "";

    /// <summary>The typed position, or 0 if it isn't a number.</summary>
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
        englishToggle.OnClick += () => Language = "en";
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
        // With the keyboard, the close button can be pressed while a list is open. The first press then closes only the list.
        if (Lists.FirstOrDefault(static list => list.IsExpanded) is { } open)
        {
            open.CloseDropList();
            return;
        }
        ClosePanel();
        ResetPanel();
    }

    protected virtual IEnumerable<CustomDropDown> Lists => [chapterTypeDropDown];

    /// <param name="inChosen">The id of the chapter type to choose; null for the first one.</param>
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

    /// <summary>Shows whether a response is awaited. The form can only be sent if it is complete and no response is awaited.</summary>
    protected void ShowWaiting(bool inIsWaiting)
    {
        isWaiting = inIsWaiting;
        busy.Object.Active = inIsWaiting;
        submitButton.Interactable = !inIsWaiting && IsComplete;
    }

    /// <summary>Called when the request of a form has ended. If the change was stored, the form closes and the tree shows the change.</summary>
    /// <param name="inPlace">
    /// The ids of the records to open in the tree. If the author has already closed the form, the present choice in the tree stays instead.
    /// </param>
    protected void End(int inOpening, bool inIsDone, int[] inPlace)
    {
        if (!this.IsAlive()) return;
        var isAwaited = IsOpen && inOpening == Opening;
        if (isAwaited)
        {
            ShowWaiting(false);
            if (inIsDone)
            {
                foreach (var list in Lists) list.CloseDropList();
                ClosePanelDialog();
            }
        }
        if (inIsDone) Need<MainEditorPanel>().RebuildWhenFree(isAwaited ? inPlace : null);
    }
}
