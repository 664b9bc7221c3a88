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
    /// <summary>The template that a question is to get. Until the back-end has answered, its author may choose yet another one.</summary>
    sealed class Choice(TemplateMap inMap)
    {
        public TemplateMap Map = inMap;
        /// <summary>Gives it up, unless the back-end may have heard of it.</summary>
        public Func<bool> TakeBack = static () => true;
    }

    readonly Dictionary<QuestionModel, Choice> choices = new(ReferenceEqualityComparer.Instance);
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
        desk.OnOutdated += LoadAgain;
        EventsManager.AddEvent(MenuEvents.OnSelectQuestion, OnSelectQuestion);
        EventsManager.AddEvent(MenuEvents.OnUnselectQuestion, OnUnselectQuestion);
    }

    void OnSelectQuestion(CallbackEvent inEvent)
    {
        if (inEvent.Params[0] is QuestionModel question) Bind(question);
    }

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
        var template = TemplateOf(inQuestion);
        // Another one is in use than is shown there.
        if (panel.CurrentTemplate != template?.model) CardScreen.CloseFrom(panel.questionForm.templateBtn.Object);
        panel.BindQuestion(inQuestion, template);
    }

    /// <summary>The one that its author has chosen last.</summary>
    TemplateMap? TemplateOf(QuestionModel inQuestion) => choices.GetValueOrDefault(inQuestion)?.Map ?? PresentTemplateOf(inQuestion);

    /// <summary>The one that its fields belong to.</summary>
    /// <returns>Nothing for a template that this program doesn't know.</returns>
    static TemplateMap? PresentTemplateOf(QuestionModel inQuestion) => Need<TemplatesSystem>().GetTemplateMap(inQuestion.templateId) is { model.id: > 0 } map ? map : null;

    void ChooseAnother()
    {
        if (SelectedQuestion is not { } question) return;
        var (template, known) = (TemplateOf(question), KnownIn(question));
        Need<SelectTemplateSystem>().InitiateChangeTemplateDialog(template, map =>
        {
            // Whoever goes back wants to keep it.
            if (map != PresentTemplateOf(question) && question.Fields.Exists(HoldsSomething)) Need<EditorPopupsSystem>().YesOrNoWarning(changeMessage, Change, null);
            else Change();

            void Change()
            {
                // While the author was asked, a colleague may have deleted it or made something else of it.
                if (SelectedQuestion == question && TemplateOf(question) == template) ChangeQuestionTemplate(question, map, known);
            }
        }, panel.questionForm.templateBtn);
    }

    /// <summary>Of two columns one is chosen from the start.</summary>
    internal static bool HoldsSomething(QuizFieldModel inField) =>
        inField.HasTextA && inField.QFType != QuizFieldsType.Toggle || inField.HasTextB || inField.HasIconA || inField.HasIconB || inField.HasAudioA || inField.HasAudioB || inField.HasFont;

    /// <summary>The fields belong to the template: the back-end deletes them, and new ones are made.</summary>
    void ChangeQuestionTemplate(QuestionModel inQuestion, TemplateMap inMap, KnownTexts inKnown)
    {
        if (choices.TryGetValue(inQuestion, out var choice))
        {
            choice.Map = inMap;
            if (inMap == PresentTemplateOf(inQuestion) && choice.TakeBack()) End();
        }
        else
        {
            choice = choices[inQuestion] = new(inMap);
            fields.GiveUp(inQuestion);
            fields.WhenMade(inQuestion, Send);
        }
        if (SelectedQuestion == inQuestion) Refresh();

        void Send(Action inDone)
        {
            // Taken back before.
            if (choices.GetValueOrDefault(inQuestion) != choice)
            {
                inDone();
                return;
            }
            var look = Look(inQuestion, inQuestion, inKnown, static record => record is QuizFieldModel, changeMessage, () => Change(inDone), () => Leave(inDone));
            choice.TakeBack = () =>
            {
                if (!DataBaseManager.TakeBack(look)) return false;
                inDone();
                return true;
            };
        }

        void Leave(Action inDone)
        {
            End();
            inDone();
            if (SelectedQuestion == inQuestion) Refresh();
        }

        void Change(Action inDone)
        {
            // Its author has gone back meanwhile.
            if (choice.Map == PresentTemplateOf(inQuestion))
            {
                Leave(inDone);
                return;
            }
            var sent = inMap;
            // The layout was that of the former one.
            var request = Records.Change(inQuestion, () => new() { { "templateId", (sent = choice.Map).model.id }, { "additionalData", "" } }, reply =>
            {
                End();
                if (this.IsAlive())
                {
                    EndTrial(inKeepsLayout: false);
                    this.Change(inQuestion, () =>
                    {
                        // A colleague may have chosen the same one, and written in it.
                        Take(inQuestion, Read(reply));
                        // Its author has chosen another one since this left.
                        if (choice.Map != sent) ChangeQuestionTemplate(inQuestion, choice.Map, inKnown);
                    });
                }
                else Application.GetSystem<EditModeSystem>()?.FollowLate(inQuestion.id);
                inDone();
            }, error =>
            {
                if (!this.IsAlive()) return;
                Leave(inDone);
                // Whoever has deleted the question knows.
                if (DataBaseManager.IsGone(error) && !Need<MenuSystem>().IsLeaving(inQuestion)) LoadAgain(inQuestion);
            });
            request.seesTo = DataBaseManager.IsGone;
            choice.TakeBack = () =>
            {
                if (!DataBaseManager.TakeBack(request)) return false;
                inDone();
                return true;
            };
        }

        void End()
        {
            choices.Remove(inQuestion);
            fields.EndGivingUp(inQuestion);
        }
    }

    /// <summary>The chapter was left and opened again before the template came that was chosen there.</summary>
    void FollowLate(int inQuestion)
    {
        if (Exercises.SelectMany(static exercise => exercise.Questions).FirstOrDefault(question => question.id == inQuestion) is { } shown) LoadAgain(shown);
    }

    /// <summary>What was typed last goes into the question before it changes, and its form follows.</summary>
    void Change(QuestionModel inQuestion, Action inChange)
    {
        var isOpen = SelectedQuestion == inQuestion;
        if (isOpen)
        {
            panel.questionForm.TakeTime();
            fields.ClearAllFields();
        }
        inChange();
        Need<MenuSystem>().Number();
        if (!isOpen) return;
        panel.questionForm.ShowTime();
        Bind(inQuestion);
    }

    /// <summary>The question has the template of the other one now, with its layout and its fields.</summary>
    void Take(QuestionModel inQuestion, QuestionModel inOther)
    {
        TakeFields(inQuestion, inOther);
        (inQuestion.templateId, inQuestion.additionalData) = (inOther.templateId, inOther.additionalData);
        var form = inQuestion.ToForm();
        inQuestion.KnowStored(new() { { "templateId", form["templateId"] }, { "additionalData", form["additionalData"] } });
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
        foreach (var (question, choice) in choices) Application.GetEditorModel()?.lateTemplates[question.id] = choice.Map.model.id;
        SelectedQuestion = null;
        if (desk.IsAlive()) desk.OnOutdated -= LoadAgain;
    }
}
