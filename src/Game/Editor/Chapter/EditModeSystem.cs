using Norvel.App;
using Norvel.Editor.Fields;
using Norvel.Exercises;
using Norvel.Presentation;
using Norvel.Server;
using Norvel.Ui;

namespace Norvel.Editor.Chapter;

/// <summary>Opens the chosen question for writing, and gives it another template.</summary>
public sealed partial class EditModeSystem : AppSystem, IAssignable
{
    EditModePanel panel = null!;
    QuizFieldContainerSystem fields = null!;
    SavingDesk desk = null!;

    public string changeMessage = "All that this question holds will be deleted. Change the template?";

    public QuestionModel? SelectedQuestion { get; private set; }

    public void Assign()
    {
        panel = Need<EditModePanel>();
        fields = Need<QuizFieldContainerSystem>();
        desk = Need<SavingDesk>();
        panel.questionForm.mlDropDown.Initialize(Need<MLSystem>().CurrentLanguage!);
        panel.questionForm.templateBtn.OnClick += ChooseAnother;
        desk.OnOutdated += LoadAgain;
        EventsManager.AddEvent(MenuEvents.OnSelectQuestion, OnSelectQuestion);
        EventsManager.AddEvent(MenuEvents.OnUnselectQuestion, OnUnselectQuestion);
    }

    void OnSelectQuestion(CallbackEvent inEvent) => Bind((QuestionModel)inEvent.Params[0]);

    void OnUnselectQuestion(CallbackEvent inEvent)
    {
        TakeKeyboard();
        panel.questionForm.TakeTime();
        // What is still being chosen for it would go to the next question.
        CardScreen.CloseFrom(panel.questionForm.Object);
        SelectedQuestion = null;
        fields.ClearAllFields();
    }

    /// <summary>Whoever is still typing would go on in words that they have not seen yet: those of the next question, or of a colleague.</summary>
    void TakeKeyboard()
    {
        if (Host.Input.Focused is Component typing && typing.Object.IsWithin(panel.Page)) Host.Input.Focus(null);
    }

    /// <summary>Shows the open question anew: it was changed elsewhere.</summary>
    public void Refresh()
    {
        if (SelectedQuestion is { } question) Bind(question);
    }

    void Bind(QuestionModel inQuestion)
    {
        SelectedQuestion = inQuestion;
        panel.BindQuestion(inQuestion, TemplateOf(inQuestion));
    }

    /// <returns>Nothing for a template that this program doesn't know.</returns>
    static TemplateMap? TemplateOf(QuestionModel inQuestion) => Need<TemplatesSystem>().GetTemplateMap(inQuestion.templateId) is { model.id: > 0 } map ? map : null;

    void ChooseAnother()
    {
        if (SelectedQuestion is not { } question) return;
        var (template, seen) = (question.templateId, SeenIn(question));
        Need<SelectTemplateSystem>().InitiateChangeTemplateDialog(TemplateOf(question), map =>
        {
            if (question.Fields.Exists(HoldsSomething)) Need<EditorPopupsSystem>().YesOrNoWarning(changeMessage, Change, null);
            else Change();

            void Change()
            {
                // While the author was asked, a colleague may have deleted it or made something else of it.
                if (SelectedQuestion == question && question.templateId == template) ChangeQuestionTemplate(question, map, seen);
            }
        }, panel.questionForm.templateBtn);
    }

    /// <summary>Of two columns one is chosen from the start.</summary>
    internal static bool HoldsSomething(QuizFieldModel inField) =>
        inField.HasTextA && inField.QFType != QuizFieldsType.Toggle || inField.HasTextB || inField.HasIconA || inField.HasIconB || inField.HasAudioA || inField.HasAudioB || inField.HasFont;

    /// <summary>The fields belong to the template: the back-end deletes them, and new ones are made.</summary>
    void ChangeQuestionTemplate(QuestionModel inQuestion, TemplateMap inMap, SeenContent inSeen)
    {
        fields.GiveUp(inQuestion);
        // The layout was that of the former one.
        fields.WhenMade(inQuestion, done => Records.Change(inQuestion, new() { { "templateId", inMap.model.id }, { "additionalData", "" } }, reply =>
        {
            fields.EndGivingUp(inQuestion);
            if (this.IsAlive())
            {
                EndTrial(inKeepsLayout: false);
                // A colleague may have chosen the same one, and written in it.
                Change(inQuestion, () => Take(inQuestion, Read(reply)));
            }
            done();
        }, error =>
        {
            fields.EndGivingUp(inQuestion);
            done();
            if (!this.IsAlive()) return;
            if (SelectedQuestion == inQuestion) Refresh();
            if (DataBaseManager.IsGone(error)) LoadAgain(inQuestion, inIsTold: true);
            if (DataBaseManager.IsTaken(error)) AskAgain(inQuestion, static record => record is QuizFieldModel, inSeen, changeMessage, () => ChangeQuestionTemplate(inQuestion, inMap, inSeen));
        }, inSeen));
    }

    /// <summary>A question as the back-end has it by now.</summary>
    static QuestionModel Read(string inReply)
    {
        var question = Json.Read<QuestionModel>(inReply);
        new ConvertOldDataToNew().FixData(Application.GetEditorModel()!, question);
        return question;
    }

    /// <summary>What was typed last goes into the question before it changes, and its form follows.</summary>
    void Change(QuestionModel inQuestion, Action inChange)
    {
        var (isOpen, template) = (SelectedQuestion == inQuestion, inQuestion.templateId);
        if (isOpen)
        {
            panel.questionForm.TakeTime();
            fields.ClearAllFields();
        }
        inChange();
        Need<MenuSystem>().Number();
        if (!isOpen) return;
        // Another one is in use than is shown there.
        if (inQuestion.templateId != template) CardScreen.CloseFrom(panel.questionForm.templateBtn.Object);
        panel.questionForm.ShowTime();
        Bind(inQuestion);
    }

    /// <summary>The question has the template of the other one now, with its layout and its fields.</summary>
    void Take(QuestionModel inQuestion, QuestionModel inOther)
    {
        TakeFields(inQuestion, inOther);
        (inQuestion.templateId, inQuestion.additionalData) = (inOther.templateId, inOther.additionalData);
    }

    void TakeFields(QuestionModel inQuestion, QuestionModel inOther)
    {
        foreach (var field in inQuestion.Fields.Where(field => !Has(inOther, field))) desk.Forget(field);
        // Answers that both have may hold changes that are still on their way.
        inQuestion.Fields = inOther.Fields.ConvertAll(field => inQuestion.Fields.Find(own => own.id == field.id) ?? field);
    }

    static bool Has(QuestionModel inQuestion, QuizFieldModel inField) => inQuestion.Fields.Exists(field => field.id == inField.id);

    public override void ReleaseReferences()
    {
        SelectedQuestion = null;
        if (desk.IsAlive()) desk.OnOutdated -= LoadAgain;
    }
}
