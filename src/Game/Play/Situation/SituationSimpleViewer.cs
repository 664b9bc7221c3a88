using Norvel.App;
using Norvel.Exercises;
using Norvel.Presentation;
using Norvel.Templates;
using Norvel.Ui;

namespace Norvel.Play.Situation;

/// <summary>Shows the title, text, picture and voice of a situation, in the same way to pupils and authors.</summary>
public sealed partial class SituationSimpleViewer : SceneBehaviour
{
    const float StartSize = 54;

    float currentZoom = StartSize;
    // The font size that the pupil has chosen for all texts.
    float? chosenZoom;
    SituationModel? situation;

    public PageHead head = null!;
    public LongText description = null!;
    public PictureFrame mainIcon = null!;
    public Button closeButton = null!, zoomInButton = null!, zoomOutButton = null!;
    /// <summary>Closes the card, too. It stands below the picture: without a picture, the text needs the whole card.</summary>
    public Button myTurnButton = null!;
    /// <summary>The voice button in the middle of a card that has neither text nor picture.</summary>
    public Button onlyVoice = null!;
    /// <summary>The step of the font size, the smallest size, and the largest size from which the text can still grow by a step.</summary>
    public float zoomAmount = 6, minZoom = 42, maxZoom = 72;

    /// <summary>The only buttons that work during the tutorial; null if all of them do.</summary>
    public HashSet<Button>? Allowed { get; set { field = value; ShowMyTurn(); } }
    public event Action<Button>? OnUsed;

    /// <summary>The voice button that is visible; null if the situation has no voice.</summary>
    public Button? AudioPlayBtn => situation is not { vocalNameId: > 0 } ? null : IsOnlyVoice ? onlyVoice : head.titleAudioBtn;

    bool IsOnlyVoice => situation is { hasText: false, hasIcon: false };

    /// <summary>Shows a situation from its beginning. The text stays larger or smaller if the pupil has made it so.</summary>
    public void BindData(SituationModel inSituation)
    {
        situation = inSituation;
        var layout = Reading.Chapter.Layout;
        head.SetTitle(string.IsNullOrWhiteSpace(inSituation.title) ? PlayLanguage.Text("PlayStory") : inSituation.title, layout);
        Arrange();
        AutoScrollToTheTop();
    }

    void Wire(Button inButton, Action inDo) => inButton.OnClick += () =>
    {
        if (Allowed?.Contains(inButton) == false) return;
        inDo();
        OnUsed?.Invoke(inButton);
    };

    // During the tutorial, the only way on is the button that ends the tutorial.
    void ShowMyTurn() => myTurnButton.Object.Active = mainIcon.Object.Active && Allowed == null;

    public void AutoScrollToTheTop() => description.ScrollToTop();

    public void PlayAudio()
    {
        if (AudioPlayBtn is { } button) AudioSystem.PlayAudio(Application.GetAudioClip(situation!.vocalNameId), button.Get<AudioAnimation>(), false);
    }

    public void OnZoomIn() => ZoomBy(zoomAmount);
    public void OnZoomOut() => ZoomBy(-zoomAmount);

    void ZoomBy(float inAmount)
    {
        description.FontSize = currentZoom += inAmount;
        // During the tutorial, the pupil only tries the buttons.
        if (Allowed == null) chosenZoom = currentZoom;
        UpdateButtons();
    }

    // A text that would scroll begins smaller, until the pupil has chosen a size.
    void FitText()
    {
        description.FontSize = currentZoom = chosenZoom ?? StartSize;
        while (chosenZoom == null && description.Scrolls && currentZoom > minZoom) description.FontSize = currentZoom -= zoomAmount;
    }

    // The text can grow to one step above maxZoom.
    void UpdateButtons()
    {
        zoomInButton.Interactable = currentZoom <= maxZoom;
        zoomOutButton.Interactable = currentZoom > minZoom;
    }

    public override void ReleaseReferences()
    {
        situation = null;
        OnUsed = null;
    }
}
