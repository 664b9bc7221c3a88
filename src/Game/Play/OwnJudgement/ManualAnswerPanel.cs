using Norvel.App;
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Play.OwnJudgement;

/// <summary>Lets pupils judge their own answer. Its three pages show this answer, the authors' answers, and the judgements to choose from.</summary>
public sealed partial class ManualAnswerPanel : AppPanel, IReadsWithChapter, IPointerClick
{
    const int Order = 9, TutorialOrder = 10, HandOrder = 11;
    const float SkipDelay = 2;

    EvaluateAnswerManualPanel evaluation = null!;
    ManualPanelNavigationButton selected = null!;
    ManualPanelBase? current;
    Box card = null!;

    public ManualPanelNavigationButton[] panelSelectButtons = [];
    public ManualPanelBase[] manualPanels = [];
    public Button submitButton = null!, skipTutorialBtn = null!;
    /// <summary>Blocks input on the pages during the tutorial.</summary>
    public Box exerciseLock = null!;
    public Box blurEffect = null!;

    public override void Initialize(Application app)
    {
        base.Initialize(app);
        selected = panelSelectButtons[0];
        foreach (var page in manualPanels) page.PrimalInitialize(this);
        foreach (var tab in panelSelectButtons) tab.OnSelectManualPanel += OpenManualPanel;
        submitButton.OnClick += SubmitScore;
        skipTutorialBtn.OnClick += StopTutorial;
        ClosePanelImmediately();
    }

    protected override void OnEnabled()
    {
        Host.Display.OnResized += FitCard;
        FitCard();
    }

    protected override void OnDisabled() => Host.Display.OnResized -= FitCard;

    T Page<T>() where T : ManualPanelBase => manualPanels.OfType<T>().First();

    public void DisplayData(string inUserAnswer, List<string> inCorrectAnswer, List<int> audiosId)
    {
        SetLayout();
        Page<MyAnswerManualPanel>().BindData(inUserAnswer);
        Page<CorrectAnswerManualPanel>().BindData(inCorrectAnswer, audiosId);
        evaluation.BindData();
        ResetManualAnswerPanel();
        OpenPanel();
    }

    public void OpenManualPanel(ManualPanelNavigationButton inButton)
    {
        selected = inButton;
        var page = manualPanels.First(page => page.PanelTarget == inButton.TargetPanel);
        if (page != current)
        {
            current?.ClosePanel();
            current = page;
            page.OpenPanel();
        }
        UpdateSubmitButton();
    }

    /// <summary>Marks the pages that are finished. The button works once the pupil has seen both answers and chosen a face.</summary>
    public void UpdateSubmitButton()
    {
        foreach (var tab in panelSelectButtons)
        {
            var isVisited = manualPanels.First(page => page.PanelTarget == tab.TargetPanel).IsVisited;
            tab.Show(tab == selected, isVisited, !isVisited && evaluation.Chosen != null);
        }
        submitButton.Interactable = Array.TrueForAll(manualPanels, static page => page.IsVisited);
    }

    public void SubmitScore()
    {
        if (!IsOpen || evaluation.Chosen is not { } face) return;
        AudioSystem.StopAudio();
        ClosePanel();
        IQuestionHost.Current.TakeOwnJudgement(ManualEvaluationScore.VeryGood - face.ScoreValue);
    }

    /// <summary>Returns to the first page and clears the choice.</summary>
    public void ResetManualAnswerPanel()
    {
        evaluation.ClearChoice();
        foreach (var page in manualPanels)
        {
            page.ClosePanelImmediately();
            page.IsVisited = false;
        }
        current = null;
        OpenManualPanel(panelSelectButtons[0]);
    }

    /// <summary>Closes the panel without a judgement.</summary>
    public void Cancel()
    {
        if (exerciseLock.Object.Active)
        {
            Need<TemplatesTutorialSystem>().ResetIndicator();
            DisableTutorialEffect();
        }
        AudioSystem.StopAudio();
        ClosePanel();
    }

    /// <summary>Starts the tutorial: the hand opens the pages, chooses two of the faces and points at the button.</summary>
    public void StartTutorial()
    {
        Canvas.Order = TutorialOrder;
        exerciseLock.Object.Active = blurEffect.Object.Active = true;
        submitButton.Object.Active = false;
        // This button appears later, because it lies where the pupil has just submitted the answer: a second press must not skip the tutorial.
        CallLater(nameof(skipTutorialBtn), () => skipTutorialBtn.Object.Active = true, SkipDelay);
        var tutorials = Need<TemplatesTutorialSystem>();
        tutorials.SetIndicatorParent(this);
        tutorials.OverrideIndicatorOrder(HandOrder);
        tutorials.handIndicator.MoveTo(() => [.. panelSelectButtons.Select(static tab => tab.TutorialPosition), .. evaluation.GetTutorialPositions(), new(LowerEdge(submitButton))]);
    }

    public void StopTutorial()
    {
        if (!skipTutorialBtn.Object.Active) return;
        Need<TemplatesTutorialSystem>().StopManualAnswerTutorial();
        DisableTutorialEffect();
        ResetManualAnswerPanel();
    }

    void DisableTutorialEffect()
    {
        CancelCall(nameof(skipTutorialBtn));
        Canvas.Order = Order;
        exerciseLock.Object.Active = blurEffect.Object.Active = skipTutorialBtn.Object.Active = false;
        submitButton.Object.Active = true;
    }

    // A press on the dark area around the card ends the tutorial, like the button.
    void IPointerClick.OnPointerClick(PointerEvent inEvent)
    {
        if (inEvent.Pressed == blurEffect.Object) StopTutorial();
    }
}
