using Norvel.App;
using Norvel.Server;
using Norvel.Ui;
using Norvel.Ui.Staff;

namespace Norvel.Editor.Arrange;

/// <summary>Shows the tags of the chapter's level and subject. The author chooses those of the open question here, and adds new ones.</summary>
public sealed class QuestionTags : SceneBehaviour
{
    const float Top = 48, Gap = 16, AddWidth = 132;
    /// <summary>Seconds until a text says that the tag is still being added.</summary>
    const float Moment = 0.3f;

    readonly List<QuestionTagButton> tags = [];
    QuestionModel? question;
    StaffChips chips = null!;
    Component entry = null!, busy = null!;
    bool isAdding;

    public InputField newTagText = null!;
    public Button addTagBtn = null!;

    new static EditorModels Models => Application.GetEditorModel()!;

    internal static QuestionTags Build(Builder inInside, float inWidth)
    {
        var group = inInside.Group("Tags").Edge(Anchor.Top, Top);
        var section = group.Object.Add<QuestionTags>();
        var inside = group.Inside();
        inside.Heading("Tags");
        section.chips = inside.StaffChips("Chips").At(Anchor.UpperLeft, 0, -Top).Size(inWidth, 0);
        section.chips.Pivot(0, 1);
        var field = inside.StaffEntry("New tag", "New tag").Size(inWidth - AddWidth - 12, StaffLook.Control);
        section.entry = field;
        section.newTagText = field.Field;
        section.newTagText.EndsOnEscape = true;
        section.addTagBtn = inside.StaffPush("Add tag", "Add", StaffLook.Outline, "plus").Size(AddWidth, StaffLook.Control);
        section.addTagBtn.OnClick += section.AddTagToQuestion;
        section.busy = inside.StaffBusy("Adding tag").Hidden();
        section.newTagText.OnSubmitted += _ =>
        {
            section.AddTagToQuestion();
            // The author can type the next tag at once.
            if (section.isAdding) section.newTagText.Focus();
        };
        return section;
    }

    /// <summary>Shows all tags for this question, its own ones first. After a move, they may belong to another subject or level.</summary>
    public void UpdateQuestion(QuestionModel inQuestion)
    {
        question = inQuestion;
        chips.Object.DestroyChildren();
        tags.Clear();
        foreach (var label in (Models.labels ??= []).UnionBy(inQuestion.Tags, static label => label.id).OrderByDescending(label => inQuestion.Tags.Exists(tag => tag.id == label.id))) Add(label);
        Arrange();
    }

    QuestionTagButton Add(LabelModel inLabel)
    {
        var tag = QuestionTagButton.Build(chips.Inside(), inLabel, chips.Rect.Width);
        tag.UpdateQuestion(question!);
        tag.OnChanged += Arrange;
        tag.OnDeleted += DespawnItem;
        tags.Add(tag);
        return tag;
    }

    /// <summary>Shows which tags are being deleted.</summary>
    internal void ShowGoing() => tags.ForEach(static tag => tag.Show());

    void DespawnItem(QuestionTagButton inTag)
    {
        if (!this.IsAlive()) return;
        Models.labels!.RemoveAll(label => label.id == inTag.Model.id);
        // The back-end has removed the tag from all questions.
        foreach (var exercise in Models.selectedChapter!.Exercises)
            foreach (var other in exercise.Questions) other.Tags.RemoveAll(label => label.id == inTag.Model.id);
        if (tags.Find(tag => tag.Model.id == inTag.Model.id) is not { } shown) return;
        tags.Remove(shown);
        shown.Object.Destroy();
        Arrange();
    }

    public void AddTagToQuestion()
    {
        var text = newTagText.Value.Trim();
        var messages = Need<EditorPopupsSystem>();
        if (text.Length == 0) messages.QuickInfo("Tag field is empty !");
        else if (question == null) messages.QuickInfo("Current Question is null !");
        else if (!isAdding) Create(new LabelModel { levelId = Models.selectedLevel!.id, subjectId = Models.selectedSubject!.id, label = text });
    }

    void Create(LabelModel inLabel)
    {
        ShowAdding(true);
        var request = DataBaseManager.CreatePostRequest(ApiList.UpdateLabel(0));
        request.form = inLabel.ToForm();
        DataBaseManager.SendRequest(request, Json.Read<LabelModel>, stored =>
        {
            if (!this.IsAlive()) return;
            ShowAdding(false);
            // Text that was typed while the response was awaited is the beginning of the next tag.
            var written = newTagText.Value.TrimStart();
            if (written.StartsWith(inLabel.label, StringComparison.Ordinal)) newTagText.SetSilently(written[inLabel.label.Length..].TrimStart());
            // If the tag already existed, for example because a colleague has added it, the back-end returns the existing one.
            if (!Models.labels!.Exists(label => label.id == stored.id)) Models.labels.Add(stored);
            (tags.Find(tag => tag.Model.id == stored.id) ?? Add(stored)).Object.SiblingIndex = 0;
            Arrange();
            if (newTagText.HasFocus) KeepInSight(entry);
        }, error =>
        {
            Host.Log.Error("error with msg: " + error);
            if (this.IsAlive()) ShowAdding(false);
        }, true);
    }

    /// <summary>Scrolls to a control that further tags have pushed down, such as the input field for a new tag.</summary>
    void KeepInSight(Component inPart)
    {
        var page = Object.GetUpwards<ScrollView>()!;
        page.Content.Object.Get<ColumnGroup>()!.Layout();
        page.Reveal(inPart.Rect);
    }

    void ShowAdding(bool inIsAdding)
    {
        isAdding = inIsAdding;
        addTagBtn.Interactable = !inIsAdding;
        CancelCall(nameof(ShowBusy));
        if (inIsAdding) CallLater(nameof(ShowBusy), () => ShowBusy(true), Moment);
        else ShowBusy(false);
    }

    void ShowBusy(bool inIsBusy)
    {
        if (busy.Object.Active == inIsBusy) return;
        busy.Object.Active = inIsBusy;
        Arrange();
        if (inIsBusy) KeepInSight(busy);
    }

    void Arrange()
    {
        if (tags.Count > 0) chips.Arrange();
        else chips.Rect.Height = -Gap;
        var below = Top + chips.Rect.Height + Gap;
        entry.At(Anchor.UpperLeft, 0, -below);
        addTagBtn.At(Anchor.UpperRight, 0, -below);
        var end = below + StaffLook.Control + Gap;
        busy.At(Anchor.UpperLeft, 0, -end);
        Rect.Height = busy.Object.Active ? end + busy.Rect.Height + Gap : end;
    }

    public override void ReleaseReferences()
    {
        question = null;
        tags.Clear();
    }
}
