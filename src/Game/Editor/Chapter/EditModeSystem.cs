using Norvel.App;
using Norvel.Editor.Fields;
using Norvel.Editor.Trial;
using Norvel.Exercises;
using Norvel.Presentation;
using Norvel.Server;
using Norvel.Ui;

namespace Norvel.Editor.Chapter;

/// <summary>Opens the chosen question for writing, and changes its exercise kind.</summary>
public sealed partial class EditModeSystem : AppSystem, IAssignable
{
    /// <summary>The exercise kind that a question is to get. The author can choose another one until the back-end has answered.</summary>
    sealed class Choice(TemplateMap inMap)
    {
        public TemplateMap Map = inMap;
        /// <summary>Cancels the change. Returns false if the request may already have reached the back-end.</summary>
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
        // Without this, an author who is still typing would continue in the next question.
        if (Host.Input.Focused is Component typing && typing.Object.IsWithin(panel.Page)) Host.Input.Focus(null);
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
    TemplateMap? TemplateOf(QuestionModel inQuestion) => choices.GetValueOrDefault(inQuestion)?.Map ?? PresentTemplateOf(inQuestion);

    /// <summary>Returns the exercise kind that the question's present fields belong to.</summary>
    /// <returns>Null for a kind that this program doesn't know.</returns>
    static TemplateMap? PresentTemplateOf(QuestionModel inQuestion) => Need<TemplatesSystem>().GetTemplateMap(inQuestion.templateId) is { model.id: > 0 } map ? map : null;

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
                // While the warning was open, a colleague may have deleted the question or changed its exercise kind.
                if (SelectedQuestion == question && TemplateOf(question) == template) ChangeQuestionTemplate(question, map, known);
            }
        }, panel.questionForm.templateBtn);
    }

    /// <summary>
    /// Whether the author has filled in any part of the field. Switches, and the column that a field has from the start, don't count.
    /// </summary>
    internal static bool HoldsSomething(QuizFieldModel inField) =>
        inField.HasTextA && inField.QFType != QuizFieldsType.Toggle || inField.HasTextB || inField.HasIconA || inField.HasIconB || inField.HasAudioA || inField.HasAudioB || inField.HasFont;

    /// <summary>Changes the question's exercise kind. The back-end then deletes the present fields, and new ones are created.</summary>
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
            // The author has cancelled the change before it was sent.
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
            // The author has returned to the present exercise kind meanwhile.
            if (choice.Map == PresentTemplateOf(inQuestion))
            {
                Stay(inDone);
                return;
            }
            var sent = inMap;
            // The additional data hold the layout of the former exercise kind, so they are cleared.
            var request = Records.Change(inQuestion, () => new() { { "templateId", (sent = choice.Map).model.id }, { "additionalData", "" } }, reply =>
            {
                if (!this.IsAlive()) return;
                End();
                // Ends a trial of the question, because its former exercise kind can't be played any more.
                Need<DesignModePanel>().settings.DropChanges();
                Need<DesignModeSystem>().CloseDesignMode();
                Take(inQuestion, Json.Read<QuestionModel>(reply), () =>
                {
                    // The author has chosen yet another kind after this request was sent.
                    if (choice.Map != sent) ChangeQuestionTemplate(inQuestion, choice.Map, inKnown);
                });
                inDone();
            }, error =>
            {
                if (!this.IsAlive()) return;
                Stay(inDone);
                // The question no longer exists. If the author has deleted it, no message is needed.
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

    /// <summary>
    /// Takes over the question with its new exercise kind, and with any fields that a
    /// colleague has already created for it. Text that was typed last is saved first.
    /// </summary>
    /// <param name="inThen">Called before any field is created for the new exercise kind.</param>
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
