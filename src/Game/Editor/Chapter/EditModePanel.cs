using Norvel.App;
using Norvel.Editor.Arrange;
using Norvel.Editor.Fields;
using Norvel.Exercises;
using Norvel.Figure;
using Norvel.Ui;
using Norvel.Ui.Staff;

namespace Norvel.Editor.Chapter;

/// <summary>
/// The panel in which a question is written: its form, with its fields below. Without a question, the panel offers to create one.
/// </summary>
public sealed class EditModePanel : AppPanel
{
    /// <summary>Seconds that the screen may be locked before the panel is dimmed.</summary>
    const float Patience = 0.3f;

    CanvasGroup? note;
    float locked;
    ScrollView page = null!;
    CanvasGroup look = null!;
    Component busy = null!;

    public QuestionForm questionForm = null!;

    public QuestionModel? CurrentQuestion { get; private set; }
    public TemplateModel? CurrentTemplate { get; private set; }
    /// <summary>Whether the game can already play questions of this exercise kind.</summary>
    public bool IsTemplateDone => CurrentTemplate is { isDone: true } template && Need<TemplatesSystem>().CanPlay(template.id);

    /// <summary>The scrolling column with the form and, below it, the fields of the question.</summary>
    public SceneObject Page => page.Content.Object;

    public static EditModePanel Build(Builder inScene)
    {
        const float Gap = 20;
        var panel = inScene.Group("Question").Fill(440, PermanentUIPanel.Height, 0, 0).Object.Add<EditModePanel>();
        panel.page = panel.Inside().StaffColumn("Page", Gap, Gap).Fill(Gap, 0, 0, 0);
        panel.look = panel.page.Object.Get<CanvasGroup>() ?? panel.page.Object.Add<CanvasGroup>();
        panel.Page.Get<ColumnGroup>()!.Padding = new(0, Gap, 0, Gap);
        panel.questionForm = QuestionForm.Build(panel.Page.Inside());
        panel.busy = panel.Inside().Group("Going").Hidden();
        panel.busy.Inside().StaffBusyCard("Deleting");
        return panel;
    }

    public void BindQuestion(QuestionModel inQuestion, TemplateMap? inTemplate)
    {
        var isShown = CurrentQuestion == inQuestion && CurrentTemplate == inTemplate?.model;
        (CurrentQuestion, CurrentTemplate) = (inQuestion, inTemplate?.model);
        EnableInput();
        Need<PermanentUIPanel>().designModeBtn.Interactable = inQuestion.id > 0;
        questionForm.BindData(inQuestion, inTemplate);
        if (inTemplate != null) Need<QuizFieldContainerSystem>().BindData(inQuestion, inTemplate.model);
        else Need<FieldsContainer>().ShowUnknownTemplate(questionForm.templateBtn.Click);
        // A new question is shown again when the back-end has created it, and its author may be typing further down.
        if (!isShown) page.VerticalPosition = 1;
        Need<MenuElementEditor>().UpdateTags(inQuestion);
    }

    public void ShowEmptyChapter(Action inCreate)
    {
        DisableInput("This chapter is still empty", "An exercise holds the questions that belong together.", "New exercise", inCreate);
        Need<PermanentUIPanel>().arrangeBtn.Interactable = false;
    }

    public void ShowEmptyExercise(Action inCreate) => DisableInput("This exercise has no question yet", "Pupils see it as soon as a question is complete.", "New question", inCreate);

    public void UpdateQuestionFormSituationButton(SituationElements inElements) => questionForm.ShowSituation(inElements);

    void DisableInput(string inTitle, string inText, string inLabel, Action inCreate)
    {
        EnableInput();
        (CurrentQuestion, CurrentTemplate) = (null, null);
        page.Object.Active = Need<PermanentUIPanel>().designModeBtn.Interactable = false;
        Need<MenuElementEditor>().UpdateTags(null);
        note = this.Inside().StaffNote(TumboState.Asleep, inTitle, inText, inLabel, "plus", StaffLook.Next, inCreate, 620).Scaled(1.25f);
    }

    void EnableInput()
    {
        var bar = Need<PermanentUIPanel>();
        page.Object.Active = bar.designModeBtn.Interactable = bar.arrangeBtn.Interactable = true;
        note?.Object.Destroy();
        note = null;
    }

    /// <summary>
    /// Dims the panel when its input has been blocked for a moment: the screen is locked for a request, or the open question is being deleted.
    /// </summary>
    protected override void OnUpdate()
    {
        var isGoing = Need<MenuSystem>().IsGoing;
        CanvasGroup.Interactable = !isGoing;
        locked = Application.Interactive && !isGoing ? 0 : locked + Host.Clock.UnscaledDelta;
        look.Alpha = locked > Patience ? 0.5f : 1;
        busy.Object.Active = isGoing && locked > Patience;
    }

    public override void ReleaseReferences()
    {
        base.ReleaseReferences();
        note = null;
    }
}
