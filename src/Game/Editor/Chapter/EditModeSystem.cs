using Norvel.App;
using Norvel.Editor.Fields;
using Norvel.Exercises;
using Norvel.Presentation;
using Norvel.Server;
using Norvel.Ui;

namespace Norvel.Editor.Chapter;

/// <summary>Opens the chosen question for writing, and changes its exercise kind.</summary>
public sealed partial class EditModeSystem : AppSystem, IAssignable
{
    readonly Dictionary<QuestionModel, TemplateChange> templateChanges = new(ReferenceEqualityComparer.Instance);
    EditModePanel panel = null!;
    QuizFieldContainerSystem fields = null!;
    SavingDesk desk = null!;

    public string changeMessage = "All answers and other fields of this question will be deleted. Change the template?";

    public QuestionModel? SelectedQuestion { get; private set; }

    public void Assign()
    {
        panel = Need<EditModePanel>();
        fields = Need<QuizFieldContainerSystem>();
        desk = Need<SavingDesk>();
        panel.questionForm.mlDropDown.Initialize(Need<MLSystem>().CurrentLanguage!);
        panel.questionForm.templateBtn.OnClick += ChooseAnother;
        desk.OnOutdated += OnOutdated;
        EventsManager.AddEvent(MenuEvents.OnSelectQuestion, OnSelectQuestion);
        EventsManager.AddEvent(MenuEvents.OnUnselectQuestion, OnUnselectQuestion);
    }

    void OnSelectQuestion(CallbackEvent inEvent)
    {
        if (inEvent.Params[0] is QuestionModel question) Bind(question);
    }

    void OnUnselectQuestion(CallbackEvent inEvent)
    {
        // Without this, an author who is still typing would continue in the next question.
        if (Host.Keyboard.Focused is Component typing && typing.Object.IsWithin(panel.Page)) Host.Keyboard.Focus(null);
        panel.questionForm.TakeTime();
        // Closes open pickers, whose choice would otherwise go to the next question.
        CardScreen.CloseFrom(panel.questionForm.Object);
        SelectedQuestion = null;
        fields.ClearAllFields();
    }

    /// <summary>Shows the open question again after it was changed outside its form.</summary>
    public void Refresh()
    {
        if (SelectedQuestion is { } question) Bind(question);
    }

    void Bind(QuestionModel inQuestion)
    {
        SelectedQuestion = inQuestion;
        var template = TemplateOf(inQuestion);
        // Closes the open dialog for exercise kinds, because it marks the former kind as being in use.
        if (panel.CurrentTemplate != template?.model) CardScreen.CloseFrom(panel.questionForm.templateBtn.Object);
        panel.BindQuestion(inQuestion, template);
    }

    /// <summary>Returns the exercise kind that the author has chosen last, stored or not.</summary>
    TemplateMap? TemplateOf(QuestionModel inQuestion) => templateChanges.GetValueOrDefault(inQuestion)?.Map ?? PresentTemplateOf(inQuestion);

    /// <summary>Returns the exercise kind that the question's present fields belong to.</summary>
    /// <returns>Null for a kind that this program doesn't know.</returns>
    internal static TemplateMap? PresentTemplateOf(QuestionModel inQuestion) => Need<TemplatesSystem>().GetTemplateMap(inQuestion.templateId) is { model.id: > 0 } map ? map : null;

    void ChooseAnother()
    {
        if (SelectedQuestion is not { } question) return;
        var (template, known) = (TemplateOf(question), KnownIn(question));
        Need<SelectTemplateSystem>().InitiateChangeTemplateDialog(template, map =>
        {
            // An author who returns to the present kind keeps the fields, so no warning is needed.
            if (map != PresentTemplateOf(question) && question.Fields.Exists(HoldsSomething)) Need<EditorPopupsSystem>().YesOrNoWarning(changeMessage, Change, null);
            else Change();

            void Change()
            {
                // While the warning was open, the question may have been moved, or an earlier change of its exercise kind may have failed.
                if (SelectedQuestion == question && TemplateOf(question) == template) ChangeQuestionTemplate(question, map, known);
            }
        }, panel.questionForm.templateBtn);
    }

    /// <summary>
    /// Whether the author has filled in any part of the field. Switches, and the column that a field has from the start, don't count.
    /// </summary>
    internal static bool HoldsSomething(QuizFieldModel inField) =>
        inField.HasTextA && inField.QFType != QuizFieldsType.Toggle || inField.HasTextB || inField.HasIconA || inField.HasIconB || inField.HasAudioA || inField.HasAudioB || inField.HasFont;

    /// <summary>
    /// Gives the question another template: the steps stand in <see cref="TemplateChange"/>. The author can choose again before they have ended.
    /// </summary>
    internal void ChangeQuestionTemplate(QuestionModel inQuestion, TemplateMap inMap, KnownTexts inKnown)
    {
        if (templateChanges.TryGetValue(inQuestion, out var change)) change.Choose(inMap);
        else (templateChanges[inQuestion] = new TemplateChange(this, inQuestion, inMap, inKnown)).Begin();
    }

    /// <summary>True from the author's choice of another template until the back-end's response.</summary>
    internal bool IsChangingTemplate(QuestionModel inQuestion) => templateChanges.ContainsKey(inQuestion);

    internal void EndTemplateChange(QuestionModel inQuestion) => templateChanges.Remove(inQuestion);

    public override void ReleaseReferences()
    {
        SelectedQuestion = null;
        if (desk.IsAlive()) desk.OnOutdated -= OnOutdated;
    }
}
