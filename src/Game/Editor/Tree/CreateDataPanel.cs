/*
 * Collects the name, the place and, depending on the type, the language or chapter type of a new
 * record, and has CreateDataSystem create it. Open sets CreationType first, because the layout,
 * the completeness check and the submission all branch on it. Submitting then hands End the
 * outcome and the ids that lead to the new record.
 */
using Norvel.App;

namespace Norvel.Editor.Tree;

/// <summary>The form for a new level, subject or chapter.</summary>
public sealed partial class CreateDataPanel : TreeDialog
{
    /// <summary>
    /// The last place that the form proposed itself. While Index still equals it, a new proposal
    /// may replace it; otherwise the author's own number stays.
    /// </summary>
    int proposedIndex;
    /// <summary>
    /// Set by a click on a language button; from then on the name no longer changes the language,
    /// until ResetPanel.
    /// </summary>
    bool hasChosenLanguage;

    public CreationSectionType CreationType { get; private set; }

    /// <summary>
    /// An empty Language keeps a subject incomplete, which is what makes the author choose one
    /// after a name without Arabic.
    /// </summary>
    protected override bool IsComplete => base.IsComplete && CreationType switch
    {
        CreationSectionType.Subject => Language.Length > 0,
        CreationSectionType.Chapter => chapterTypeDropDown.SelectedItem != null,
        _ => true,
    };

    static CreateDataSystem Creator => Need<CreateDataSystem>();

    public override void Initialize(Application app)
    {
        base.Initialize(app);
        foreach (var language in (Button[])[arabicToggle, francaisToggle, englishToggle]) language.OnClick += () => hasChosenLanguage = true;
        // Arabic is proposed for an Arabic name. Any other name may be taught in any language, so its author has to choose one.
        titleField.OnChanged += name =>
        {
            if (!hasChosenLanguage) Language = ArabicText.HasArabic(name) ? "ar" : "";
        };
        chapterTypeDropDown.OnSelectNewElement += type =>
        {
            var mine = Opening;
            Creator.LoadChapters(type.Id, chapters =>
            {
                // The answer counts only if the form is still in the same opening with the same
                // type selected, the request succeeded and the proposed place is untouched. With 4
                // chapters, Index becomes 5.
                if (this.IsAlive() && mine == Opening && chapterTypeDropDown.SelectedItem == type && chapters != null && Index == proposedIndex) ProposePlaceAfter(chapters);
            });
        };
    }

    /// <summary>Proposes the position after all present records. The author can change it.</summary>
    void ProposePlaceAfter(IEnumerable<AppModel> inPresent) => Index = proposedIndex = inPresent.Count() + 1;

    public void Open(CreationSectionType inType)
    {
        CreationType = inType;
        var models = Models;
        var isChapter = inType == CreationSectionType.Chapter;
        languageHolder.Active = inType == CreationSectionType.Subject;
        chapterTypeHolder.Active = isChapter;
        Arrange();
        // Without a selected chapter type the list counts as empty, so the proposal is 1 until a
        // type is chosen and its chapters have arrived.
        ProposePlaceAfter(inType switch
        {
            CreationSectionType.Level => models.levels,
            CreationSectionType.Subject => models.selectedLevel!.subjects,
            _ => models.selectedChapterType?.chapters ?? [],
        });
        Begin();
        // The new chapter most likely has the type that is chosen in the tree.
        if (isChapter) InitializeChapterTypeList(models.selectedChapterType?.id);
    }

    public override void ResetPanel()
    {
        base.ResetPanel();
        (Language, hasChosenLanguage) = ("ar", false);
    }

    public string LanguageType() => Language;

    protected override void Submit() => SubmitCreateData();

    public void SubmitCreateData()
    {
        ShowWaiting(true);
        // Read once, so that the request and the path given to End name the same type. Levels and
        // subjects don't use it.
        var (mine, type) = (Opening, chapterTypeDropDown.SelectedItem?.Id ?? -1);
        // The ids from the level down to the parent. CompleteCreation appends the new id: subject
        // 7 in level 3 gives [3, 7], a failed request [3, -1].
        int[] place = CreationType switch
        {
            CreationSectionType.Level => [],
            CreationSectionType.Subject => [Models.selectedLevel!.id],
            _ => [Models.selectedLevel!.id, Models.selectedSubject!.id, type],
        };
        // The tree then opens the new record.
        void CompleteCreation(AppModel? inNew) => End(mine, inNew != null, [.. place, inNew?.GetId() ?? -1]);
        switch (CreationType)
        {
            case CreationSectionType.Level: Creator.CreateLevel(titleField.Value, Index, CompleteCreation); break;
            case CreationSectionType.Subject: Creator.CreateSubject(titleField.Value, Index, LanguageType(), [Models.selectedLevel!.id], CompleteCreation); break;
            case CreationSectionType.Chapter: Creator.CreateChapter(titleField.Value, Index, type, CompleteCreation); break;
        }
    }
}
