using Norvel.App;
using Norvel.Play.OwnJudgement;

namespace Norvel.Play.Situation;

/// <summary>
/// Shows a pupil around the first situation. The hand points at one button after the other, and goes on when the pupil has pressed it;
/// whoever has seen enough reads on alone.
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

    /// <param name="inStory">Opens the situation.</param>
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

    // Lifts the button of the situation over the dark; without an order it goes back.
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
        // At last the Escape key closes the card like everywhere else.
        panel.skipTutorialBtn.IsWayOut = next != Viewer.closeButton;
        PointAt(next);
    }

    // Whoever was too quick to see the situation sees it now.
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

    /// <summary>Ends the tour when the question goes. It will come again.</summary>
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
