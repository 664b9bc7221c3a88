using Norvel.App;
using Norvel.Exercises;
using Norvel.Presentation;
using Norvel.Templates;
using Norvel.Ui;

namespace Norvel.Play.Situation;

/// <summary>One situation on a card: its title, and what it has of text, picture and voice. Pupils and authors see the same.</summary>
public sealed partial class SituationSimpleViewer : SceneBehaviour
{
    const float StartSize = 54;

    float currentZoom = StartSize;
    SituationModel? situation;

    public PageHead head = null!;
    public LongText description = null!;
    public PictureFrame mainIcon = null!;
    public Button closeButton = null!, zoomInButton = null!, zoomOutButton = null!;
    /// <summary>In the middle of a card that has nothing but a voice.</summary>
    public Button onlyVoice = null!;
    /// <summary>Sizes of the text.</summary>
    public float zoomAmount = 6, minZoom = 42, maxZoom = 72;

    /// <summary>While somebody is shown around, only these buttons do anything.</summary>
    public HashSet<Button>? Allowed { get; set; }
    public event Action<Button>? OnUsed;

    /// <summary>The voice button that is seen; none when nobody speaks.</summary>
    public Button? AudioPlayBtn => situation is not { vocalNameId: > 0 } ? null : IsOnlyVoice ? onlyVoice : head.titleAudioBtn;

    bool IsOnlyVoice => situation is { hasText: false, hasIcon: false };

    /// <summary>Shows another situation. The same one again keeps the size of its text.</summary>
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

    public void AutoScrollToTheTop() => description.ScrollToTop();

    public void PlayAudio()
    {
        if (AudioPlayBtn is { } button) AudioSystem.PlayAudio(Application.GetAudioClip(situation!.vocalNameId), button.Get<AudioAnimation>(), false);
    }

    public void OnZoomIn() => ZoomBy(zoomAmount);
    public void OnZoomOut() => ZoomBy(-zoomAmount);

    void ZoomBy(float inAmount)
    {
        currentZoom += inAmount;
        description.FontSize = currentZoom;
        UpdateButtons();
    }

    // One step beyond the largest size is still possible.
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
