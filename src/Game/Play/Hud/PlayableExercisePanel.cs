using Norvel.App;
using Norvel.Exercises;
using Norvel.Ui;

namespace Norvel.Play.Hud;

/// <summary>The card that a question is played on, and the way to the exercises beside it.</summary>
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

    /// <summary>Takes the card back from whoever borrowed it.</summary>
    public void AttachGroup(RectTransform inPlayableGroup)
    {
        inPlayableGroup.Object.SetParent(Object);
        // Below the button that ends a tutorial.
        inPlayableGroup.Object.SiblingIndex = skipTutorialBtn.Object.SiblingIndex;
        PlaceGroup(inPlayableGroup.Object.Get<CanvasGroup>()!);
    }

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

    /// <summary>Everything but the card lies in the dark.</summary>
    public void EnableTutorialEffect()
    {
        isOnTutorial = true;
        card.LockForTutorial(true);
        blurEffect.Object.Active = true;
        previousExercise.Object.Active = nextExercise.Object.Active = skipTutorialBtn.Object.Active = false;
        Canvas.Order = TutorialOrder;
    }

    /// <summary>Shows the button that ends the tutorial: the pupil has seen enough to take over.</summary>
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

    // The dark ground around the card says the same as the button.
    void IPointerClick.OnPointerClick(PointerEvent inEvent)
    {
        if (inEvent.Pressed == blurEffect.Object) StopTutorial();
    }
}
