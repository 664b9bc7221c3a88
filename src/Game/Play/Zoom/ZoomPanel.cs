using System.Numerics;
using Norvel.App;
using Norvel.Play.Hud;
using Norvel.Presentation;
using Norvel.Ui;
using Norvel.Ui.Keyboard;

namespace Norvel.Play.Zoom;

/// <summary>Shows the question card enlarged, in steps, and lets the pupil scroll it. The card is moved here from its own panel and back.</summary>
public sealed partial class ZoomPanel : AppPanel, IReadsWithChapter
{
    const float Seconds = 0.3f;

    float currentZoom;
    RectTransform? playableGroup;

    public ScrollView window = null!;
    public RectTransform scrollContent = null!;
    public Button closeBtn = null!, zoomInBtn = null!, zoomOutBtn = null!;
    public Box timer = null!;
    public Text timerText = null!;
    /// <summary>At the smallest zoom, the card is as wide as the window.</summary>
    public float minZoom = 1.125f, maxZoom = 1.875f, zoomAmount = 0.375f;

    public override void Initialize(Application app)
    {
        base.Initialize(app);
        closeBtn.OnClick += static () => Need<ZoomSystem>().ExitZoomMode();
        zoomInBtn.OnClick += ZoomIn;
        zoomOutBtn.OnClick += ZoomOut;
    }

    public void EnterZoomMode()
    {
        Arrange();
        timer.Object.Active = false;
        // The smallest zoom is hardly larger than a card that has grown on a tall screen.
        currentZoom = Need<PlayableExercisePanel>().PlayableGroup.Scale.X > 1 ? minZoom + zoomAmount : minZoom;
        AttachTemplate();
        Scale = currentZoom;
        UpdateButtons();
        OpenPanel();
        CanvasGroup.LetPressSoon();
    }

    void AttachTemplate()
    {
        playableGroup = Need<PlayableExercisePanel>().PlayableGroup;
        var (size, reading) = (playableGroup.Size, Reading.Chapter);
        scrollContent.Pivot = new(reading.FromRight ? 1 : 0, 1);
        scrollContent.Object.Get<CanvasGroup>()!.At(reading, Anchor.UpperLeft).Size(size.X, size.Y);
        playableGroup.Object.SetParent(scrollContent.Object);
        playableGroup.Scale = Vector2.One;
        playableGroup.StretchToParent();
    }

    /// <summary>Moves the card back to its own panel.</summary>
    public void ResetTemplate()
    {
        Host.Tweens.Kill(scrollContent);
        Need<VirtualKeyboardSystem>().CloseKeyboardDialog();
        if (playableGroup.IsAlive()) Need<PlayableExercisePanel>().AttachGroup(playableGroup);
        playableGroup = null;
    }

    // The zoom of the card. When it changes, the part that is visible in the corner where reading starts stays there.
    float Scale
    {
        get => scrollContent.Scale.X;
        set
        {
            scrollContent.AnchoredPosition *= value / scrollContent.Scale.X;
            scrollContent.Scale = new Vector2(value);
            window.StayInside();
        }
    }

    public void ZoomIn() => ZoomBy(zoomAmount);
    public void ZoomOut() => ZoomBy(-zoomAmount);

    void ZoomBy(float inAmount)
    {
        if (currentZoom + inAmount < minZoom || currentZoom + inAmount > maxZoom) return;
        Need<VirtualKeyboardSystem>().CloseKeyboardDialog();
        currentZoom += inAmount;
        zoomInBtn.Interactable = zoomOutBtn.Interactable = false;
        Host.Tweens.To(scrollContent, () => Scale, value => Scale = value, currentZoom, Seconds).OnComplete(UpdateButtons);
    }

    void UpdateButtons()
    {
        zoomInBtn.Interactable = currentZoom + zoomAmount <= maxZoom;
        zoomOutBtn.Interactable = currentZoom > minZoom;
    }

    public void ShowTime(int inSeconds)
    {
        // Hidden at 0, because the question may go on: some countdowns only keep the pupil from checking the answer too early.
        timer.Object.Active = inSeconds > 0;
        timerText.Value = ValidationButton.Clock(inSeconds);
    }

    public override void ReleaseReferences()
    {
        base.ReleaseReferences();
        playableGroup = null;
    }
}
