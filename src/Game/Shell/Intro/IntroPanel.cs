using System.Collections;
using Norvel.App;
using Norvel.App.Loading;
using Norvel.Figure;
using Norvel.Ui;
using Timer = Norvel.App.Timer;

namespace Norvel.Shell.Intro;

/// <summary>
/// The first screen, which shows the intro. At the first start of the program the intro plays to its end, but can be skipped once the next
/// scene is loaded. At later starts it ends by itself as soon as that scene is loaded.
/// </summary>
public sealed partial class IntroPanel : AppPanel, IWaitingScreen
{
    /// <summary>Seconds after the end of the intro in which nothing says that data are still loading.</summary>
    const float Patience = 0.5f;
    /// <summary>The sort order of the intro while it fades out over the next scene: above everything in that scene, below messages.</summary>
    const int OverNextScene = 17;
    /// <summary>Seconds in which the intro's last picture fades out.</summary>
    const float Leave = 0.15f;

    Button showSkipButton = null!, skipButton = null!;
    IntroShow introPlayer = null!;
    Text skipLabel = null!;
    CanvasGroup skipGroup = null!;
    SceneObject waiting = null!;
    Text waitingLabel = null!;
    bool skipButtonShown, isKnown;

    public EaseType fadeEase = EaseType.SineEaseInOut;
    /// <summary>All in seconds.</summary>
    public float fadeDuration = 0.3f, autoSkipDuration = 10, hideAfterDuration = 2;
    public bool hideAfter;

    public bool CanSkip { get; private set; }
    public bool IsWaiting => !CanSkip;
    public Action? GoBack => null;
    protected override bool FadesIn => false;

    static string SeenKey => Application.GetPlayerModel()!.playerPrefKeys.introSeenKey;

    public override void Initialize(Application app)
    {
        base.Initialize(app);
        showSkipButton.OnClick += ShowSkipButton;
        skipButton.OnClick += OnIntroComplete;
    }

    public void PlayIntro()
    {
        isKnown = Host.Settings.Get(SeenKey).Length > 0;
        introPlayer.OnOver += () =>
        {
            OnIntroComplete();
            Host.Tweens.After(this, Patience, SayThatItTakesLonger);
        };
        new Timer(autoSkipDuration, OnIntroComplete).StartTimer(this);
    }

    void SayThatItTakesLonger()
    {
        if (CanSkip) return;
        waitingLabel.Value = UiTexts.Get("LoadingReady");
        waiting.Active = true;
    }

    public void OnIntroComplete()
    {
        Host.Settings.Set(SeenKey, "yes");
        GetSystem<IntroLoadingSystem>()?.ActivateScene();
    }

    /// <summary>Called when the next scene is loaded. From now on, the intro can be skipped.</summary>
    public void AllowSkip()
    {
        CanSkip = true;
        Host.Log.Info("The intro may be left");
        if (isKnown) OnIntroComplete();
    }

    /// <summary>Called when the next scene opens. The intro's last picture stays above it and fades out.</summary>
    public void GiveWay()
    {
        var picture = introPlayer.Object;
        introPlayer.Enabled = false;
        picture.SurviveSceneChanges();
        picture.Add<Canvas>().Order = OverNextScene;
        var group = picture.Add<CanvasGroup>();
        group.LetPress(false);
        group.StartRoutine(Fade());

        IEnumerator Fade()
        {
            if (Application.CurrentScene == PlayerSceneName.ParentHomeLoading)
            {
                // A signed-in family doesn't see the loading screen if its home opens within a moment.
                var latest = Host.Clock.Seconds + Patience;
                while (Application.CurrentScene == PlayerSceneName.ParentHomeLoading && Host.Clock.Seconds < latest) yield return null;
            }
            // The first frame of the next scene takes so long that the fade would be over before anything is seen of it.
            else for (var i = 0; i < 3; i++) yield return null;
            group.FadeTo(0, Leave).OnComplete(picture.Destroy);
        }
    }

    public void SetSkipText()
    {
        ArrangeSkip();
        if (Application.GetPlayerModel() is { } store && Host.Settings.Get(store.playerPrefKeys.skipTextKey) is { Length: > 0 } text) skipLabel.Value = text;
    }

    public void ShowSkipButton()
    {
        if (skipButtonShown || !CanSkip) return;
        skipButtonShown = true;
        // By now the texts are loaded, also that of the button.
        SetSkipText();
        skipGroup.LetPress(true);
        skipGroup.FadeTo(1, fadeDuration).Ease(fadeEase);
        if (hideAfter) new Timer(hideAfterDuration, HideSkipButton).StartTimer(this);
    }

    public void HideSkipButton() => skipGroup.FadeTo(0, fadeDuration).Ease(fadeEase).OnComplete(() =>
    {
        skipGroup.LetPress(false);
        skipButtonShown = false;
    });
}
