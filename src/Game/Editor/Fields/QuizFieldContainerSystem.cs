using Norvel.App;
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
    /// <summary>The back-end doesn't have it yet.</summary>
    QuestionModel? unmade;
    TemplateModel? template;
    FieldsContainer view = null!;
    SavingDesk desk = null!;

    /// <summary>All fields on the screen, those inside others too, in the order in which they came.</summary>
    public List<QuizFieldBase> AllFields { get; } = [];

    /// <summary>Of all switches of the bound question only one may be on.</summary>
    internal ToggleGroup? ToggleGroup => template is { toggleGroup: true } ? view.ToggleGroup : null;

    IEnumerable<ComposedQuizFieldBase> ParentsFields => AllFields.OfType<ComposedQuizFieldBase>();

    public void Assign()
    {
        // Without it no change would ever be saved.
        Need<EventSystem>();
        view = Need<FieldsContainer>();
        desk = Need<SavingDesk>();
        desk.OnChanged += UpdateQuestionStatusMark;
        foreach (var edit in edits) EventsManager.AddEvent(edit, OnEdit);
    }

    /// <summary>Shows the fields of this question. One that has none yet gets those that its template begins with.</summary>
    public void BindData(QuestionModel inQuestion, TemplateModel inTemplate)
    {
        if (question == inQuestion && template?.id == inTemplate.id) return;
        // While the question itself was still to come, its author may have begun to type.
        if (unmade != inQuestion) ClearAllFields();
        unmade = null;
        view.OpenPanelImmediately();
        if (givenUp.Contains(inQuestion))
        {
            view.ShowMaking(0, Math.Max(1, inTemplate.fieldsBoundaries.x), null);
            return;
        }
        if (inQuestion.id == 0)
        {
            unmade = inQuestion;
            ShowFirst(inQuestion, inTemplate);
            return;
        }
        (question, template) = (inQuestion, inTemplate);
        if (inQuestion.Fields.Count == 0 || beingMade.Contains(inQuestion)) MakeFirstFields(inQuestion, inTemplate);
        else ShowFields();
    }

    /// <summary>Takes the fields from the screen; the question keeps them. What was typed last is saved.</summary>
    public void ClearAllFields()
    {
        EndEdit();
        (question, template, unmade) = (null, null, null);
        foreach (var field in AllFields.Where(static field => field.parent == null)) TakeDown(field);
        AllFields.Clear();
        view.HideMaking();
        view.CanAdd = false;
        view.Arrange([], 0, null);
    }

    static void TakeDown(QuizFieldBase inField)
    {
        // Whatever is chosen there would be for nobody.
        CardScreen.CloseFrom(inField.Object);
        inField.Object.Destroy();
    }

    /// <summary>Saves what was typed a moment ago, but not into fields that their question has lost.</summary>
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
        // Whether an answer is right matters to the others as well.
        AllFields.ForEach(static field => field.CheckData());
        if (question != null) view.ShowMissing(TemplatesSystem.WhatIsLeftToDo(question));
    }

    public bool CanAddField => (template!.fieldCategory == FieldCategory.Composed ? ParentsFields.Count() : AllFields.Count) + AwaitedIn(null) < template.fieldsBoundaries.y;
    /// <summary>What authors read above a field at this place.</summary>
    internal FieldHeading HeadingAt(int inPlace, bool inIsInside) => FieldHeading.Of(template!.templateName, inPlace, inIsInside);

    bool HasRoomIn(ComposedQuizFieldBase inParent) => inParent.children.Count + AwaitedIn(inParent.model) < MostInside;

    public int MostInside => template!.childrenFieldsBoundaries.y;
    public bool CanRemoveField => template!.simpleTypes.Count(static slot => slot.isPermanent) < AllFields.Count;

    /// <summary>The back-end has deleted the field, and with it those inside.</summary>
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
        // Late answers still go to their records, but to no screen.
        question = null;
        AllFields.Clear();
        if (desk.IsAlive()) desk.OnChanged -= UpdateQuestionStatusMark;
    }
}
