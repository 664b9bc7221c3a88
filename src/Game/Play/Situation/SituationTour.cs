using Norvel.App;
using Norvel.Play.OwnJudgement;

namespace Norvel.Play.Situation;

/// <summary>
/// The tutorial about situations, shown with a pupil's first one. The hand points at one button after the other, and goes on when the pupil has
/// pressed it. The pupil can also end the tutorial and read on alone.
/// </summary>
sealed class SituationTour
{
    const float SkipDelay = 2.5f;
    const int ButtonOrder = InGameSituationPanel.Order + 1, HandOrder = ButtonOrder + 1;

    readonly InGameSituationPanel panel;
    readonly Button story;
    readonly Action onEnd;
    readonly Queue<Button> ahead = [];
    Button? target;

    static TemplatesTutorialSystem Tutorials => Application.Need<TemplatesTutorialSystem>();

    SituationSimpleViewer Viewer => panel.simpleSituationViewer;

    /// <param name="inStory">The button that opens the situation.</param>
    public SituationTour(InGameSituationPanel inPanel, Button inStory, Action inEnd)
    {
        (panel, story, onEnd) = (inPanel, inStory, inEnd);
        Tutorials.IsSituationTutorialPlaying = true;
        panel.LockExercise();
        Viewer.Allowed = [];
        panel.skipTutorialBtn.IsWayOut = true;
        Viewer.OnUsed += GoOn;
        panel.skipTutorialBtn.OnClick += Skip;
        panel.CallLater(nameof(SkipDelay), () => panel.skipTutorialBtn.Object.Active = true, SkipDelay);
        Lift(ButtonOrder);
        Tutorials.SetIndicatorParent(panel);
        Tutorials.OverrideIndicatorOrder(HandOrder);
        PointAt(story);
    }

    // Draws the button that opens the situation above the dark area; null puts it back into its normal order.
    void Lift(int? inOrder) => (story.Get<Canvas>() ?? story.Object.Add<Canvas>()).Order = inOrder;

    void PointAt(Button inButton)
    {
        target = inButton;
        Tutorials.handIndicator.MoveTo(() => [new(ManualAnswerPanel.LowerEdge(inButton))]);
    }

    public void OpenCard()
    {
        if (target != story) return;
        target = null;
        Tutorials.handIndicator.StopAnimation(false);
        Lift(null);
        panel.OpenSituation(inIsTutorial: true);
        foreach (var button in new[] { Viewer.zoomInButton, Viewer.zoomOutButton, Viewer.AudioPlayBtn, Viewer.closeButton })
            if (button?.Object.Active == true) ahead.Enqueue(button);
        panel.CallLater(nameof(GoOn), () => GoOn(null), panel.animationDuration);
    }

    void GoOn(Button? inUsed)
    {
        if (inUsed != target) return;
        if (!ahead.TryDequeue(out var next))
        {
            End();
            return;
        }
        Viewer.Allowed!.Add(next);
        // Until now the Escape key has ended the tutorial. In the last step it closes the card, as usual.
        panel.skipTutorialBtn.IsWayOut = next != Viewer.closeButton;
        PointAt(next);
    }

    // A pupil who skips the tutorial at once hasn't seen the situation yet, so it is shown now.
    void Skip()
    {
        End();
        panel.OpenSituation();
    }

    void End()
    {
        Tutorials.StopSituationTutorial();
        Cancel();
        onEnd();
    }

    /// <summary>Stops the tutorial. If the pupil hasn't ended it, it is shown again with the next situation.</summary>
    public void Cancel()
    {
        panel.CancelCall(nameof(SkipDelay));
        panel.CancelCall(nameof(GoOn));
        panel.skipTutorialBtn.OnClick -= Skip;
        panel.skipTutorialBtn.Object.Active = false;
        Viewer.OnUsed -= GoOn;
        Viewer.Allowed = null;
        Lift(null);
        if (!Tutorials.IsSituationTutorialPlaying) return;
        Tutorials.IsSituationTutorialPlaying = false;
        Tutorials.ResetIndicator();
    }
}
