using Norvel.App;
using Norvel.Editor.Chapter;
using Norvel.Exercises;
using Norvel.Server;
using Norvel.Ui;

namespace Norvel.Editor.Fields;

/// <summary>Shows the fields of one question, saves what authors change in them, and adds and removes fields.</summary>
public sealed partial class QuizFieldContainerSystem : AppSystem, IAssignable
{
    static readonly QuizFieldEvents[] edits =
    [
        QuizFieldEvents.OnTextAChanged, QuizFieldEvents.OnTextBChanged, QuizFieldEvents.OnSpriteAChanged, QuizFieldEvents.OnSpriteBChanged,
        QuizFieldEvents.OnToggleAChanged, QuizFieldEvents.OnToggleBChanged,
    ];

    QuestionModel? question;
    TemplateModel? template;
    FieldsContainer view = null!;
    SavingDesk desk = null!;

    /// <summary>All fields on the screen, including those inside others, in the order in which they were added.</summary>
    public List<QuizFieldBase> AllFields { get; } = [];

    /// <summary>The group that allows only one of the question's switches to be on; null if several may be on.</summary>
    internal ToggleGroup? ToggleGroup => template is { toggleGroup: true } ? view.ToggleGroup : null;

    IEnumerable<ComposedQuizFieldBase> ParentsFields => AllFields.OfType<ComposedQuizFieldBase>();

    public void Assign()
    {
        // Throws if the scene has no event system, because no change of a field would be saved without it.
        Need<EventSystem>();
        view = Need<FieldsContainer>();
        desk = Need<SavingDesk>();
        desk.OnChanged += UpdateQuestionStatusMark;
        foreach (var edit in edits) EventsManager.AddEvent(edit, OnEdit);
    }

    /// <summary>Shows the fields of this question. If it has none, it gets those that its exercise kind begins with.</summary>
    public void BindData(QuestionModel inQuestion, TemplateModel inTemplate)
    {
        if (question == inQuestion && template?.id == inTemplate.id) return;
        ClearAllFields();
        view.OpenPanelImmediately();
        if (Need<EditModeSystem>().IsChangingTemplate(inQuestion))
        {
            // The present fields will be deleted, so nothing can be typed there any more.
            view.ShowMaking(Math.Max(1, inTemplate.fieldsBoundaries.x));
            return;
        }
        (question, template) = (inQuestion, inTemplate);
        if (LacksFirstFields(inQuestion, inTemplate))
            while (inQuestion.Fields.Count < inTemplate.fieldsBoundaries.x) first.Add(AddTo(null));
        ShowFields();
        MakeNew(inQuestion);
    }

    /// <summary>Saves the text that was typed last, and removes the fields from the screen. The question keeps them.</summary>
    public void ClearAllFields()
    {
        EndEdit();
        (question, template) = (null, null);
        foreach (var field in AllFields.Where(static field => field.parent == null)) TakeDown(field);
        AllFields.Clear();
        view.HideMaking();
        view.CanAdd = false;
        view.Arrange([], 0, null);
    }

    static void TakeDown(QuizFieldBase inField)
    {
        // Closes the pickers that were opened from this field, because their choice would have no effect.
        CardScreen.CloseFrom(inField.Object);
        inField.Object.Destroy();
    }

    /// <summary>Saves the text that was typed last, except in fields that were deleted.</summary>
    public void EndEdit()
    {
        foreach (var field in AllFields)
            if (question!.Fields.Contains(field.model)) field.EndEdit();
            else desk.Forget(field.model);
        desk.SaveTyped();
    }

    void OnEdit(CallbackEvent inEvent)
    {
        var field = (QuizFieldBase)inEvent.target;
        field.UpdateDataBase();
        UpdateQuestionStatusMark();
    }

    public void UpdateQuestionStatusMark()
    {
        // All fields are checked, because one answer can decide whether the others are complete.
        AllFields.ForEach(static field => field.CheckData());
        if (question != null) view.ShowMissing(TemplatesSystem.WhatIsLeftToDo(question));
    }

    public bool CanAddField => (template!.fieldCategory == FieldCategory.Composed ? ParentsFields.Count() : AllFields.Count) < template.fieldsBoundaries.y;
    internal FieldHeading HeadingAt(int inPlace, bool inIsInside) => FieldHeading.Of(template!.templateName, inPlace, inIsInside);

    bool HasRoomIn(ComposedQuizFieldBase inParent) => inParent.children.Count < MostInside;

    public int MostInside => template!.childrenFieldsBoundaries.y;
    public bool CanRemoveField => FewestFields(template!) < AllFields.Count;

    static int FewestFields(TemplateModel inTemplate) => inTemplate.simpleTypes.Count(static slot => slot.isPermanent);

    /// <summary>
    /// True if the question has fewer fields than its exercise kind requires, and nothing is written in them. The question
    /// is then new, or its author has left the chapter before the back-end had created all fields.
    /// </summary>
    static bool LacksFirstFields(QuestionModel inQuestion, TemplateModel inTemplate) =>
        inQuestion.Fields.Count < Math.Max(1, FewestFields(inTemplate)) && !inQuestion.Fields.Exists(EditModeSystem.HoldsSomething);

    /// <summary>Removes a field that the back-end has deleted or not created, together with the fields inside it.</summary>
    internal void RemoveField(QuestionModel inQuestion, QuizFieldModel inField)
    {
        foreach (var gone in inQuestion.Fields.FindAll(field => field == inField || field.isChild && field.parentId == inField.id))
        {
            inQuestion.Fields.Remove(gone);
            desk.Forget(gone);
        }
        if (AllFields.Find(field => field.model == inField) is not { } shown) return;
        AllFields.RemoveAll(field => field == shown || field.parent == shown);
        TakeDown(shown);
        if (shown.parent is { } parent) parent.RemoveChildField(shown);
        else Arrange();
        UpdateQuestionStatusMark();
    }

    public override void ReleaseReferences()
    {
        // Responses that arrive later still change their records, but nothing on the screen.
        question = null;
        AllFields.Clear();
        if (desk.IsAlive()) desk.OnChanged -= UpdateQuestionStatusMark;
    }
}
