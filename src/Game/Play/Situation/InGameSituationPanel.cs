using System.Numerics;
using Norvel.Play.Hud;
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Play.Situation;

/// <summary>The card with the situation of a question. It slides in over the exercise, and out when the pupil closes it.</summary>
public sealed class InGameSituationPanel : CardScreen, IReadsWithChapter
{
    // Above the panel on which pupils judge their own answer, because they may read the situation again there.
    internal const int Order = 10;

    /// <summary>The distance from the highest card to the upper and the lower edge of the screen.</summary>
    const float Margin = 120;

    static readonly Vector2 resting = new(0, 10), raised = new(0, 54);

    SituationModel? bound;

    public SituationSimpleViewer simpleSituationViewer = null!;
    /// <summary>Ends the tutorial about situations.</summary>
    public Button skipTutorialBtn = null!;
    /// <summary>Seconds that the card takes to slide in or out.</summary>
    public float animationDuration = 0.4f;

    /// <summary>Raised when the pupil closes the card.</summary>
    public event Action? OnClosed;

    /// <summary>True when the card is visible or sliding in.</summary>
    public bool IsCardOpen { get; private set; }

    public static InGameSituationPanel Build(Builder inScene)
    {
        var panel = inScene.CardScreen<InGameSituationPanel>("SituationScreen", Order, SituationSimpleViewer.Width, SituationSimpleViewer.Height);
        panel.simpleSituationViewer = SituationSimpleViewer.Build(panel.Card.Inside(), panel.CloseSituation);
        panel.CloseBeside(panel.CloseFromBeside);
        // The card that follows has a button "My turn!" of its own.
        panel.skipTutorialBtn = ValidationButton.BuildTutorialEnd(panel.Inside(), "SkipTour", "PlayNext");
        return panel;
    }

    /// <summary>Sets the situation to show. Does nothing if it is the same as before.</summary>
    public void BindData(SituationModel inSituation)
    {
        if (bound == inSituation) return;
        bound = inSituation;
        // The viewer chooses smaller letters only if the highest card is too small for the text.
        Card.Height(inSituation.hasText ? HighestCard : SituationSimpleViewer.Height);
        simpleSituationViewer.BindData(inSituation);
        FitCard();
    }

    float ScreenHeight => Host.Display.ScreenOf(Object).Size.Y;
    float HighestCard => ScreenHeight - 2 * Margin;
    /// <summary>The place outside the screen from which a card of any height slides in.</summary>
    Vector2 Below => new(0, 80 - ScreenHeight);

    /// <summary>Makes the card as high as its text needs, if the screen is high enough.</summary>
    void FitCard()
    {
        // Without a text, the viewer still contains the one of the last situation.
        if (bound is not { hasText: true }) return;
        var text = simpleSituationViewer.description;
        Card.Height(HighestCard);
        text.Arrange();
        Card.Height(Math.Clamp(HighestCard + text.Needs - text.Rect.Height, SituationSimpleViewer.Height, HighestCard));
        text.Arrange();
    }

    protected override void OnEnabled() => Host.Display.OnResized += FitCard;
    protected override void OnDisabled() => Host.Display.OnResized -= FitCard;

    /// <summary>Darkens the exercise and blocks input on it. The card isn't shown yet.</summary>
    public void LockExercise()
    {
        Card.Rect.AnchoredPosition = Below;
        Card.Object.Active = false;
        base.OpenPanel();
    }

    /// <param name="inIsTutorial">Whether to leave room for the button that ends the tutorial.</param>
    public void OpenSituation(bool inIsTutorial = false)
    {
        if (!IsCardOpen)
        {
            IsCardOpen = true;
            if (!IsOpen) LockExercise();
            else LetPressSoon();
            Card.Object.Active = true;
            simpleSituationViewer.AutoScrollToTheTop();
        }
        Host.Tweens.Kill(Card.Rect);
        Card.Rect.MoveTo(inIsTutorial ? raised : resting, animationDuration).Ease(EaseType.QuadEaseOut);
    }

    // During the tutorial, a press on the dark area does the same as the button that ends it.
    void CloseFromBeside()
    {
        if (simpleSituationViewer.Allowed == null) CloseSituation();
        else if (skipTutorialBtn.Object.Active) skipTutorialBtn.Click();
    }

    /// <summary>Lets the card slide out after the pupil has read it.</summary>
    public void CloseSituation()
    {
        if (!IsCardOpen) return;
        AudioSystem.StopAudio();
        Host.Tweens.Kill(Card.Rect);
        Card.Rect.MoveTo(Below, animationDuration).Ease(EaseType.QuadEaseIn);
        ClosePanel();
        IsCardOpen = false;
        OnClosed?.Invoke();
    }

    /// <summary>Hides the card without an animation, for example because another question is opened.</summary>
    public void CloseSituationImmediately()
    {
        if (IsCardOpen) AudioSystem.StopAudio();
        Host.Tweens.Kill(Card.Rect);
        IsCardOpen = false;
        ClosePanelImmediately();
    }

    public override void ReleaseReferences()
    {
        base.ReleaseReferences();
        bound = null;
        OnClosed = null;
    }
}
