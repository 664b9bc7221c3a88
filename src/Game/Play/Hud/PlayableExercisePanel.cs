using Norvel.App;
using Norvel.Exercises;
using Norvel.Ui;

namespace Norvel.Play.Hud;

/// <summary>Contains the card that shows the question, and the buttons for the previous and the next exercise.</summary>
public sealed partial class PlayableExercisePanel : AppPanel, IReadsWithChapter, IPointerClick
{
    const int Order = 1, TutorialOrder = 4;

    bool isOnTutorial;

    public RectTransform playableGroup = null!;
    public QuestionCard card = null!;
    public Box blurEffect = null!;
    public Button skipTutorialBtn = null!, nextExercise = null!, previousExercise = null!;

    public RectTransform PlayableGroup => playableGroup;
    public SceneObject SkipBtn => skipTutorialBtn.Object;

    public override void Initialize(Application app)
    {
        base.Initialize(app);
        skipTutorialBtn.OnClick += StopTutorial;
        nextExercise.OnClick += NextExercise;
        previousExercise.OnClick += PreviousExercise;
    }

    /// <summary>Puts the card back into this panel after the pupil has zoomed into the question.</summary>
    public void AttachGroup(RectTransform inPlayableGroup)
    {
        inPlayableGroup.Object.SetParent(Object);
        // The card must be drawn below the button that ends a tutorial.
        inPlayableGroup.Object.SiblingIndex = skipTutorialBtn.Object.SiblingIndex;
        Arrange();
    }

    protected override void OnEnabled()
    {
        Host.Display.OnResized += Arrange;
        Arrange();
    }

    protected override void OnDisabled() => Host.Display.OnResized -= Arrange;

    public void NextExercise()
    {
        nextExercise.Interactable = false;
        Need<GameplaySystem>().NextExercise();
    }

    public void PreviousExercise()
    {
        previousExercise.Interactable = false;
        Need<GameplaySystem>().PreviousExercise();
    }

    public void UpdatePreviousButtonState(bool isActive) => previousExercise.Interactable = isActive;
    public void UpdateNextButtonState(bool isActive) => nextExercise.Interactable = isActive;

    /// <summary>Darkens everything except the card, and locks the question while the tutorial plays it.</summary>
    public void EnableTutorialEffect()
    {
        isOnTutorial = true;
        card.LockForTutorial(true);
        blurEffect.Object.Active = true;
        previousExercise.Object.Active = nextExercise.Object.Active = skipTutorialBtn.Object.Active = false;
        Canvas.Order = TutorialOrder;
    }

    /// <summary>Shows the button with which the pupil ends the tutorial and takes over.</summary>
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
        card.LockForTutorial(false);
        blurEffect.Object.Active = skipTutorialBtn.Object.Active = false;
        previousExercise.Object.Active = nextExercise.Object.Active = true;
        Canvas.Order = Order;
    }

    public void StopTutorial()
    {
        if (!isOnTutorial || Need<TemplatesTutorialSystem>() is not { CanSkipTutorial: true } tutorials) return;
        IQuestionHost.Current.Stage.Template?.StopTutorial();
        tutorials.StopTutorial();
    }

    // A press on the dark area around the card ends the tutorial, like the button.
    void IPointerClick.OnPointerClick(PointerEvent inEvent)
    {
        if (inEvent.Pressed == blurEffect.Object) StopTutorial();
    }
}
