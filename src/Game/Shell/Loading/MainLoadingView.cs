using System.Collections;
using System.Numerics;
using Norvel.App;
using Norvel.App.Loading;
using Norvel.Figure;
using Norvel.Ui;

namespace Norvel.Shell.Loading;

/// <summary>The loading screen with the program's name, whose letters shrink away one after the other and pop in again.</summary>
public sealed partial class MainLoadingView : AppPanel, IWaitingScreen
{
    bool isPlaying;

    public string cancelMessage => UiTexts.Get("LoadingCancelQuestion");
    public Progress progressFill = null!;
    public TumboFigure pet = null!;
    public Button cancelButton = null!;
    /// <summary>The group of data that the next scene still needs after the main data are loaded.</summary>
    public AddressableScenesList? awaited;
    /// <summary>The letters of the program's name, in reading order.</summary>
    public RectTransform[] letters = [];
    /// <summary>All in seconds.</summary>
    public float tweenDuration = 0.9f, waitDuration = 0.1f, displayDuration = 0.5f, resetDuration = 1;
    public EaseType showEase = EaseType.ElasticEaseOut, hideEase = EaseType.ElasticEaseIn;
    public Vector2 smallScale = new(0.2f), largeScale = Vector2.One;

    public override void Initialize(Application app)
    {
        base.Initialize(app);
        cancelButton.OnClick += OnCancelLoading;
        UpdateProgression(0.1f);
        StartLettersAnimation();
    }

    protected override bool FadesIn => false;

    public override void OpenPanelImmediately()
    {
        StartLettersAnimation();
        base.OpenPanelImmediately();
    }

    public void UpdateProgression(float inProgressAmount) => progressFill.GoTo(inProgressAmount, 0.25f);

    public void StartLettersAnimation()
    {
        if (isPlaying) return;
        isPlaying = true;
        foreach (var letter in letters) letter.Scale = largeScale;
        StartRoutine(PlayLetters());
    }

    // Repeats the animation for as long as the view is shown.
    IEnumerator PlayLetters()
    {
        while (isPlaying)
        {
            // The complete name is seen first, because loading often takes less than a second.
            yield return Wait.Seconds(displayDuration);
            if (!(isPlaying = Canvas.Enabled)) yield break;
            foreach (var letter in letters.Reverse())
            {
                letter.Scale = largeScale;
                letter.ScaleTo(smallScale, tweenDuration).Ease(hideEase).OnComplete(() => letter.Scale = Vector2.Zero);
                yield return Wait.Seconds(waitDuration);
            }
            yield return Wait.Seconds(resetDuration);
            foreach (var letter in letters)
            {
                letter.Scale = smallScale;
                letter.ScaleTo(largeScale, tweenDuration).Ease(showEase);
                yield return Wait.Seconds(waitDuration);
            }
            isPlaying = Canvas.Enabled;
        }
    }

    public bool IsWaiting => awaited != null || Application.GetSystem<AsyncBackgroundLoader>() is not { IsInBackground: true };
    public bool WaitsFor(AddressableScenesList inGroup) => inGroup == awaited || Need<AsyncBackgroundLoader>().IsAwaited(inGroup);
    public Action? GoBack => () => CancelQuestion.Leave(Leave);

    public void OnCancelLoading() => CancelQuestion.Ask(cancelMessage, Leave);

    void Leave()
    {
        // The commands that are left would load data for a pupil who doesn't enter any more.
        Need<AsyncBackgroundLoader>().ClearLoader();
        ((LoadingEntry)Application.entryPoint).Leave();
    }
}
