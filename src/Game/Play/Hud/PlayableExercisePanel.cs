using Norvel.App;
using Norvel.Data;
using Norvel.Engine;
using Norvel.Exercises;
using Norvel.Pet.Figure;
using Norvel.Ui;

namespace Norvel.Play.Hud;

/// <summary>The card that a question is played on, and the way to the exercises beside it.</summary>
public sealed partial class PlayableExercisePanel : AppPanel, IPointerClick
{
    const int Order = 1, TutorialOrder = 4;

    bool isOnTutorial;

    public RectTransform playableGroup = null!, templateHolder = null!;
    public QuestionHeader questionHeader = null!;
    /// <summary>Lies over the exercise while a tutorial runs or its answer is shown.</summary>
    public Box exerciseLock = null!;
    public Box blurEffect = null!;
    public Button skipTutorialBtn = null!, nextExercise = null!, previousExercise = null!;
    public SceneObject brokenMessage = null!;
    public TumboFigure brokenTumbo = null!;

    public RectTransform PlayableGroup => playableGroup;
    public SceneObject SkipBtn => skipTutorialBtn.Object;
    public TemplateBase? CurrentTemplate { get; set; }

    public override void Initialize(Application app)
    {
        base.Initialize(app);
        skipTutorialBtn.OnClick += StopTutorial;
        nextExercise.OnClick += NextExercise;
        previousExercise.OnClick += PreviousExercise;
    }

    public void BindData(QuestionModel inQuestion)
    {
        brokenMessage.Active = false;
        questionHeader.Object.Active = true;
        questionHeader.Initialize(inQuestion);
        UnlockExercise();
    }

    public void AttachTemplate(TemplateBase inTemplate)
    {
        CurrentTemplate = inTemplate;
        inTemplate.Object.SetParent(templateHolder.Object);
        inTemplate.Rect.Scale = System.Numerics.Vector2.One;
        inTemplate.Rect.StretchToParent();
        exerciseLock.Object.Active = false;
    }

    /// <summary>In place of a question that can't be shown.</summary>
    public void ShowBroken()
    {
        questionHeader.Object.Active = false;
        brokenMessage.Active = true;
        brokenTumbo.Variant = Application.GetPlayerModel()?.currentStudent?.tumboId ?? 1;
        brokenTumbo.Play(TumboState.WrongAnswer);
    }

    public void NextExercise()
    {
        nextExercise.Interactable = false;
        Application.GetSystem<GameplaySystem>()?.NextExercise();
    }

    public void PreviousExercise()
    {
        previousExercise.Interactable = false;
        Application.GetSystem<GameplaySystem>()?.PreviousExercise();
    }

    public void UpdatePreviousButtonState(bool isActive) => previousExercise.Interactable = isActive;
    public void UpdateNextButtonState(bool isActive) => nextExercise.Interactable = isActive;

    public void LockExercise() => exerciseLock.Object.Active = true;

    public void UnlockExercise()
    {
        if (!isOnTutorial) exerciseLock.Object.Active = false;
    }

    /// <summary>Everything but the card lies in the dark.</summary>
    public void EnableTutorialEffect()
    {
        isOnTutorial = true;
        exerciseLock.Object.Active = blurEffect.Object.Active = true;
        previousExercise.Object.Active = nextExercise.Object.Active = skipTutorialBtn.Object.Active = false;
        Canvas.Order = TutorialOrder;
    }

    /// <summary>The pupil has seen enough to take over.</summary>
    public void AllowSkip()
    {
        if (!isOnTutorial) return;
        skipTutorialBtn.Object.Active = true;
        skipTutorialBtn.Rect.Scale = new System.Numerics.Vector2(0.8f);
        skipTutorialBtn.Rect.ScaleTo(1, 0.24f).Ease(EaseType.BackEaseOut);
    }

    public void DisableTutorialEffect()
    {
        isOnTutorial = false;
        UnlockExercise();
        blurEffect.Object.Active = skipTutorialBtn.Object.Active = false;
        previousExercise.Object.Active = nextExercise.Object.Active = true;
        Canvas.Order = Order;
    }

    public void StopTutorial()
    {
        if (!isOnTutorial || Application.GetSystem<TemplatesTutorialSystem>() is not { CanSkipTutorial: true } tutorials) return;
        CurrentTemplate?.StopTutorial();
        tutorials.StopTutorial();
    }

    // The dark ground around the card says the same as the button.
    void IPointerClick.OnPointerClick(PointerEvent inEvent)
    {
        if (inEvent.Pressed == blurEffect.Object) StopTutorial();
    }

    /// <summary>A story hides the question while its text is read.</summary>
    public void EnableMainQuestion(bool inState) => questionHeader.MainQuestion.Object.Active = inState;

    public override void ReleaseReferences()
    {
        CurrentTemplate = null;
        base.ReleaseReferences();
    }
}
