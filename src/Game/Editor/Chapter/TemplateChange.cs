using Norvel.App;
using Norvel.Editor.Fields;
using Norvel.Editor.Trial;
using Norvel.Server;

namespace Norvel.Editor.Chapter;

/// <summary>
/// Gives a question another template. The methods stand in the order of the steps: <see cref="Begin"/>,
/// <see cref="Look"/>, <see cref="Send"/>, <see cref="TakeOver"/>. <see cref="Choose"/> and <see cref="Fail"/> handle what can happen in between.
/// </summary>
/// <param name="inKnown">The texts of the question that the author has seen.</param>
sealed class TemplateChange(EditModeSystem inEditor, QuestionModel inQuestion, TemplateMap inMap, KnownTexts inKnown)
{
    TemplateMap sent = inMap;
    /// <summary>The last request of this change.</summary>
    RestRequest? request;
    Action? unlock;
    bool isCancelled;

    /// <summary>The template that the author has chosen last.</summary>
    public TemplateMap Map { get; private set; } = inMap;

    static QuizFieldContainerSystem Fields => SceneBehaviour.Need<QuizFieldContainerSystem>();
    static SavingDesk Desk => SceneBehaviour.Need<SavingDesk>();

    /// <summary>Hides the present fields, and waits until all earlier changes of the question have ended.</summary>
    public void Begin()
    {
        // The change counts as unsaved from now on.
        Desk.Plan(inQuestion);
        Fields.LockOf(inQuestion).Change(end =>
        {
            unlock = end;
            if (isCancelled) end();
            else Look();
        });
        ShowQuestion();
    }

    /// <summary>Reads the question again. If a colleague has written in its fields since, the author is asked once more.</summary>
    void Look() => request = inEditor.CheckBeforeDeleting(inQuestion, inQuestion, inKnown, static record => record is QuizFieldModel, inEditor.changeMessage, Send, Cancel);

    /// <summary>Sends the template. The back-end then deletes the present fields.</summary>
    void Send()
    {
        if (Map == EditModeSystem.PresentTemplateOf(inQuestion))
        {
            Cancel();
            return;
        }
        // The additional data hold the layout of the former template, so they are cleared.
        request = Records.Change(inQuestion, () => new() { { "templateId", (sent = Map).model.id }, { "additionalData", "" } }, TakeOver, Fail);
        request.seesTo = DataBaseManager.IsGone;
    }

    /// <summary>Takes over the new template from the response. The question's first fields are created when it is shown.</summary>
    void TakeOver(string inReply)
    {
        if (!inEditor.IsAlive()) return;
        End();
        // The former template can't be played any more.
        SceneBehaviour.Need<DesignModeSystem>().Leave(inQuestion);
        var isOpen = inEditor.SelectedQuestion == inQuestion;
        var form = SceneBehaviour.Need<EditModePanel>().questionForm;
        if (isOpen)
        {
            // These calls save the text that was typed last.
            form.TakeTime();
            Fields.ClearAllFields();
        }
        Store(Json.Read<QuestionModel>(inReply));
        // If the author has chosen again after this template was sent, the next change begins now, before any field is created for this one.
        if (Map != sent) inEditor.ChangeQuestionTemplate(inQuestion, Map, inKnown);
        SceneBehaviour.Need<MenuSystem>().Number();
        if (isOpen) form.ShowTime();
        ShowQuestion();
        unlock!();
    }

    /// <summary>
    /// Copies the template, its layout and the fields from the response. If a colleague has already chosen the same template, these are the colleague's fields.
    /// </summary>
    void Store(QuestionModel inNow)
    {
        // The colleague's tool may still be creating these fields. As long as nothing is written in them, this
        // tool requests each field again: the back-end returns the field if it exists, and creates it otherwise.
        if (!inNow.Fields.Exists(EditModeSystem.HoldsSomething)) inNow.Fields.Clear();
        inQuestion.Fields.ForEach(Desk.Forget);
        EditModeSystem.Receive(inNow);
        (inQuestion.Fields, inQuestion.templateId, inQuestion.additionalData) = (inNow.Fields, inNow.templateId, inNow.additionalData);
        var form = inQuestion.ToForm();
        inQuestion.MarkStored(new() { { "templateId", form["templateId"] }, { "additionalData", form["additionalData"] } });
    }

    /// <summary>Called when the author chooses again before the change has ended.</summary>
    public void Choose(TemplateMap inMap)
    {
        Map = inMap;
        // If the author returns to the present template, the change is cancelled, unless its request may already
        // have reached the back-end. Then Send or TakeOver handles the new choice when the response arrives.
        if (inMap == EditModeSystem.PresentTemplateOf(inQuestion) && (request == null || DataBaseManager.TakeBack(request))) Cancel();
        else ShowQuestion();
    }

    /// <summary>The question keeps its template and its fields.</summary>
    void Cancel()
    {
        isCancelled = true;
        End();
        unlock?.Invoke();
        ShowQuestion();
    }

    void Fail(string inError)
    {
        if (!inEditor.IsAlive()) return;
        Cancel();
        // The question no longer exists. If the author has deleted it, no message is needed.
        if (DataBaseManager.IsGone(inError) && !SceneBehaviour.Need<MenuSystem>().IsLeaving(inQuestion)) inEditor.OpenAnew();
    }

    void End()
    {
        inEditor.EndTemplateChange(inQuestion);
        Desk.EndPlan(inQuestion);
    }

    void ShowQuestion()
    {
        if (inEditor.SelectedQuestion == inQuestion) inEditor.Refresh();
    }
}
