using Norvel.App;
using Norvel.Editor.Fields;
using Norvel.Editor.Trial;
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
        // Whoever is still typing would go on in the words of the next question.
        if (Host.Input.Focused is Component typing && typing.Object.IsWithin(panel.Page)) Host.Input.Focus(null);
        panel.questionForm.TakeTime();
        // What is still being chosen for it would go to the next question.
        CardScreen.CloseFrom(panel.questionForm.Object);
        SelectedQuestion = null;
        fields.ClearAllFields();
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
            var look = Look(inQuestion, inQuestion, inKnown, static record => record is QuizFieldModel, changeMessage, () => Go(inDone), () => Stay(inDone));
            choice.TakeBack = () =>
            {
                if (!DataBaseManager.TakeBack(look)) return false;
                inDone();
                return true;
            };
        }

        void Stay(Action inDone)
        {
            End();
            inDone();
            if (SelectedQuestion == inQuestion) Refresh();
        }

        void Go(Action inDone)
        {
            // Its author has gone back meanwhile.
            if (choice.Map == PresentTemplateOf(inQuestion))
            {
                Stay(inDone);
                return;
            }
            var sent = inMap;
            // The layout was that of the former one.
            var request = Records.Change(inQuestion, () => new() { { "templateId", (sent = choice.Map).model.id }, { "additionalData", "" } }, reply =>
            {
                if (!this.IsAlive()) return;
                End();
                // What is played there is no longer what there is.
                Need<DesignModePanel>().settings.DropChanges();
                Need<DesignModeSystem>().CloseDesignMode();
                Take(inQuestion, Json.Read<QuestionModel>(reply), () =>
                {
                    // Its author has chosen another one since this left.
                    if (choice.Map != sent) ChangeQuestionTemplate(inQuestion, choice.Map, inKnown);
                });
                inDone();
            }, error =>
            {
                if (!this.IsAlive()) return;
                Stay(inDone);
                // Whoever has deleted the question knows.
                if (DataBaseManager.IsGone(error) && !Need<MenuSystem>().IsLeaving(inQuestion)) OpenAnew();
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

    /// <summary>The question has its new template, with the fields that a colleague may have made for it. What was typed last goes into it before, and its form follows.</summary>
    /// <param name="inThen">Called before anything is made for the template.</param>
    void Take(QuestionModel inQuestion, QuestionModel inNow, Action inThen)
    {
        var isOpen = SelectedQuestion == inQuestion;
        if (isOpen)
        {
            panel.questionForm.TakeTime();
            fields.ClearAllFields();
        }
        inQuestion.Fields.ForEach(desk.Forget);
        Receive(inNow);
        (inQuestion.Fields, inQuestion.templateId, inQuestion.additionalData) = (inNow.Fields, inNow.templateId, inNow.additionalData);
        var form = inQuestion.ToForm();
        inQuestion.KnowStored(new() { { "templateId", form["templateId"] }, { "additionalData", form["additionalData"] } });
        inThen();
        Need<MenuSystem>().Number();
        if (!isOpen) return;
        panel.questionForm.ShowTime();
        Bind(inQuestion);
    }

    public override void ReleaseReferences()
    {
        SelectedQuestion = null;
        if (desk.IsAlive()) desk.OnOutdated -= OnOutdated;
    }
}
