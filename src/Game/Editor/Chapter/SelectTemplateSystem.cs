/*
 * Fills the dialog with category buttons and, for the selected category, with one button per
 * template. Both ways of opening it end in Open, which keeps the caller's callback, builds the
 * categories if there are none yet and selects one. SelectCategory then spawns the template
 * buttons from a pool, a click on one goes through Ask to SelectTemplate, and the button's own
 * submit ends in Submit, which hands the template to the callback. One category and at most one
 * template are remembered as selected, so that the former button can be unselected when another is
 * chosen.
 */
using Norvel.App;
using Norvel.Exercises;
using Norvel.Presentation;

namespace Norvel.Editor.Chapter;

/// <summary>Lets the author choose an exercise kind from one of the categories, and warns of kinds that aren't ready.</summary>
public sealed class SelectTemplateSystem : AppSystem
{
    readonly List<TemplateCategoryBtn> categories = [];
    readonly List<TemplateBtn> templates = [];
    TemplateCategoryBtn? selectedCategory;
    TemplateBtn? selectedTemplate;
    /// <summary>
    /// The template that the question has now, or null for a new question. SelectCategory passes it
    /// on, so that its button is bound as in use.
    /// </summary>
    TemplateMap? inUse;
    Action<TemplateMap>? onSubmitTemplate;

    static SelectTemplateView View => Need<SelectTemplateView>();
    static TemplatesSystem Templates => Need<TemplatesSystem>();

    /// <summary>Opens the dialog for a new question, with the category that was open last.</summary>
    public void InitiateSelectionDialog(Action<TemplateMap> inSubmit, Component inOpener) => Open(null, inSubmit, inOpener);

    /// <summary>Opens the dialog for a question that is to get another exercise kind. Its present kind can't be chosen.</summary>
    public void InitiateChangeTemplateDialog(TemplateMap? inSelectedMap, Action<TemplateMap> inSubmit, Component inOpener) => Open(inSelectedMap, inSubmit, inOpener);

    void Open(TemplateMap? inUsed, Action<TemplateMap> inSubmit, Component inOpener)
    {
        (inUse, onSubmitTemplate) = (inUsed, inSubmit);
        if (categories.Count == 0) BuildCategories();
        // A new question reopens the last category, a question with a template opens that
        // template's category. If neither gives a button, the first category is taken, and without
        // any categories nothing is selected.
        var open = inUsed == null ? selectedCategory : categories.Find(button => button.Data.category == inUsed.model.category);
        if ((open ?? categories.FirstOrDefault()) is { } category) SelectCategory(category);
        View.OpenFrom(inOpener);
    }

    void BuildCategories()
    {
        foreach (var category in Templates.Categories)
        {
            // The flag tells whether at least one template belongs to the category. Without one,
            // the button is built disabled.
            var button = View.AddCategory(category, Templates.Templates.Any(map => map.model.category == category.category));
            button.OnSelect += chosen => SelectCategory((TemplateCategoryBtn)chosen);
            categories.Add(button);
        }
    }

    void SelectCategory(TemplateCategoryBtn inCategory)
    {
        selectedCategory?.Unselect();
        selectedCategory = inCategory;
        inCategory.Select();
        var pool = Need<PoolSystem>();
        // The buttons go back to the pool before the list is cleared, because the list is what
        // tells which ones are on display.
        foreach (var old in templates) pool.Despawn(old.Object);
        templates.Clear();
        selectedTemplate = null;
        var language = (ContentLanguage)Need<MLSystem>().CurrentLanguage!.language;
        foreach (var map in Templates.Templates.Where(map => map.model.category == inCategory.Data.category))
        {
            var button = pool.Spawn<TemplateBtn>("TemplateButton", View.Templates);
            button.Bind(map, map.model.GetName(language), map == inUse);
            // A pooled button may still carry the handlers of its last use. They are removed
            // before new ones are added, otherwise one click would be handled twice.
            button.RemoveAllListeners();
            button.OnSelect += chosen => Ask((TemplateBtn)chosen);
            button.OnSubmit += Submit;
            templates.Add(button);
        }
        View.Arrange(templates);
        View.ShowCount(null);
    }

    /// <summary>Selects an exercise kind. If it isn't ready, only a message appears; if it is unstable, the author has to confirm first.</summary>
    void Ask(TemplateBtn inButton)
    {
        var (model, messages) = (inButton.Data.model, Need<EditorPopupsSystem>());
        switch (model.templateStatus)
        {
            case TemplateStatus.CannotUse: messages.QuickWarning(model.cannotUseTemplateText); break;
            case TemplateStatus.ResponsibleUse: messages.YesOrNoInfo(model.unstableTemplateText, () => SelectTemplate(inButton), null); break;
            default: SelectTemplate(inButton); break;
        }
    }

    void SelectTemplate(TemplateBtn inButton)
    {
        selectedTemplate?.Unselect();
        selectedTemplate = inButton;
        var (models, model) = (Application.GetEditorModel()!, inButton.Data.model);
        // The count is stored in the model before the button is selected, because
        // TemplateBtn.Select reads it from there. It adds up the questions with this template over
        // all exercises: two in one exercise and three in another give 5.
        model.countTemplateInChapter = models.selectedChapter!.Exercises.Sum(exercise => exercise.Questions.Count(question => question.templateId == model.id));
        inButton.Select();
        View.ShowCount(models.templateCounter.Find(counter => counter.templateId == model.id));
    }

    void Submit(TemplateBtn inButton)
    {
        View.ClosePanel();
        onSubmitTemplate?.Invoke(inButton.Data);
    }

    public override void ReleaseReferences()
    {
        categories.Clear();
        templates.Clear();
        onSubmitTemplate = null;
    }
}
