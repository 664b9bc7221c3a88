using System.Numerics;
using Norvel.App;
using Norvel.Figure;
using Norvel.Messages;
using Norvel.Pet;
using Norvel.Shell.Hub;
using Norvel.Ui;

namespace Norvel.Shell.Tour;

/// <summary>A tour in which the pupil's pet explains one button after the other. Meanwhile the rest of the screen is dark.</summary>
public sealed partial class TutorialPanel : AppPanel
{
    readonly Queue<TutorialElement> ahead = new();
    Lesson lesson = null!;
    TumboFigure tumbo = null!;
    SpeechBubble speech = null!;
    Button nextBtn = null!, skipBtn = null!, press = null!;
    TutorialElement? shown;
    Action? onComplete;
    bool isNew;

    public override void Initialize(Application app)
    {
        base.Initialize(app);
        lesson.OnUnderstood += PlayTutorial;
        nextBtn.OnClick += PlayTutorial;
        press.OnClick += PlayTutorial;
        // Before the first explanation is visible, there is nothing to skip.
        skipBtn.OnClick += () =>
        {
            if (shown != null) EndTutorial();
        };
        ClosePanelImmediately();
    }

    /// <param name="inDelay">Seconds until the tour appears. Until then, nothing can be pressed.</param>
    public void Play(List<TutorialElement> inElements, float inDelay, Action inOnComplete)
    {
        ahead.Clear();
        foreach (var element in inElements) ahead.Enqueue(element);
        onComplete = inOnComplete;
        lesson.Begin();
        base.OpenPanelImmediately();
        CanvasGroup.Alpha = 0;
        isNew = true;
        CallLater(nameof(Play), () =>
        {
            isNew = false;
            MakeRoom(inForTour: true);
            tumbo.LookLikePet();
            OpenPanel();
            PlayTutorial();
        }, inDelay);
    }

    /// <summary>
    /// During the tour, hides the pet in the hub, which is the guide now, and the help button, whose place the tour's buttons need.
    /// </summary>
    static void MakeRoom(bool inForTour)
    {
        GetPanel<HomePanel>()?.Pet.Object.Active = !inForTour;
        GetPanel<ChatSupportButton>()?.Object.Active = !inForTour;
    }

    void PlayTutorial()
    {
        if (isNew || !IsOpen) return;
        ResetCurrentElement();
        while (ahead.TryDequeue(out var element))
        {
            if (element.SkipElement) continue;
            InitializeElement(element);
            return;
        }
        EndTutorial();
    }

    void InitializeElement(TutorialElement inElement)
    {
        // Ignores the second half of a double click on the button that led here: it would skip this explanation.
        isNew = true;
        CallLater(nameof(InitializeElement), () => isNew = false, Pressing.DoubleClick);
        var isInSamePlace = shown?.IsAtStart == inElement.IsAtStart;
        shown = inElement;
        Arrange(inElement, inIsLast: ahead.Count == 0);
        if (!isInSamePlace) PopIn(tumbo.Rect);
        PopIn(speech.Rect);
        PopIn(inElement.Target.Rect);
    }

    void PopIn(RectTransform inRect)
    {
        Host.Tweens.Kill(inRect);
        inRect.Scale = new Vector2(0.35f);
        inRect.ScaleTo(1, 0.8f).Ease(EaseType.ElasticEaseOut);
    }

    void ResetCurrentElement()
    {
        if (shown?.Target.IsAlive() != true) return;
        Host.Tweens.Kill(shown.Target.Rect);
        shown.Target.Rect.Scale = Vector2.One;
    }

    void EndTutorial()
    {
        if (!IsOpen) return;
        CancelCall(nameof(InitializeElement));
        ResetCurrentElement();
        shown = null;
        ahead.Clear();
        MakeRoom(inForTour: false);
        ClosePanel(lesson.End);
        var done = onComplete;
        onComplete = null;
        done?.Invoke();
    }

    public override void ReleaseReferences()
    {
        base.ReleaseReferences();
        onComplete = null;
        shown = null;
    }
}
