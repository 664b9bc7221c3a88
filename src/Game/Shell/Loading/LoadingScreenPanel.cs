/*
 * Shows the progress of loading a chapter, a note when that fails, and the ways to leave. BindData
 * must run before ShowFailure or Leave, because it sets the pet that both use, and it also starts
 * the hills. A failure hides the pet, bar and caption until ShowProgress brings them back, either
 * for a retry or for the way out. Leaving is handed to the scene's GameLoadingEP, and the previous
 * scene decides which of its methods is called.
 */
using System.Numerics;
using Norvel.App;
using Norvel.App.Loading;
using Norvel.Figure;
using Norvel.Ui;

namespace Norvel.Shell.Loading;

/// <summary>The loading screen between the chapters and play: the pupil's pet in front of hills that pass by.</summary>
public sealed partial class LoadingScreenPanel : AppPanel, IWaitingScreen
{
    /// <summary>
    /// Must equal the width and spacing of the strips in Build and the section width in
    /// PassingHills, or gaps and jumps would show.
    /// </summary>
    const int Step = 800;

    /// <summary>
    /// Set by the first Leave. From then on, leaving again goes straight to the hub.
    /// </summary>
    bool isLeaving;
    TumboFigure? pet;
    EmptyNote? failure;

    public Box loadingBar = null!, ground = null!;
    public Progress progressBar = null!;
    public Text loadingText = null!;
    public Button? cancelButton;
    public List<PassingHills> animatedBackgrounds = [];
    /// <summary>Seconds in which a strip of hills moves by its own width.</summary>
    public float animationSpeed = 8;
    public EaseType animationEase = EaseType.Linear;

    public override void Initialize(Application app)
    {
        base.Initialize(app);
        UpdateProgression(0);
        if (cancelButton != null) cancelButton.OnClick += OnCancelLoading;
    }

    protected override bool FadesIn => false;

    public void UpdateProgression(float inProgressAmount) => progressBar.GoTo(inProgressAmount, 0.25f);

    public void BindData(LoadingScreenData inData)
    {
        loadingBar.BorderColor = progressBar.Fill.Color = inData.loadingBarColor;
        ground.Color = inData.tumbo.Colours.Inner;
        pet = inData.tumbo;
        pet.Object.Active = true;
        loadingText.Color = inData.textColor;
        foreach (var strip in animatedBackgrounds)
        {
            strip.Color = inData.textColor;
            AnimateBackground(strip.Rect);
        }
    }

    /// <summary>Called when the chapter couldn't be loaded. Replaces the progress with a button to retry.</summary>
    public void ShowFailure(Action inTryAgain)
    {
        failure = EmptyNote.BuildFailure(this.Inside()).At(Anchor.Center, 0, -60);
        failure.Tumbo.Variant = pet!.Variant;
        // Handlers run in the order they were added, so the progress is visible again before the
        // new attempt starts.
        failure.Button.OnClick += ShowProgress;
        failure.Button.OnClick += inTryAgain;
        pet.Object.Active = loadingBar.Object.Active = loadingText.Object.Active = false;
    }

    void ShowProgress()
    {
        // Leave also calls this when nothing has failed; failure is then null and there is no note
        // to remove.
        failure?.Object.Destroy();
        failure = null;
        pet!.Object.Active = loadingBar.Object.Active = loadingText.Object.Active = true;
    }

    void AnimateBackground(RectTransform inStrip)
    {
        // A strip at 800 moves to 0, then to -800, jumps back to 800 and starts again. The other
        // one begins at 0 and so runs one step ahead, which keeps the view covered.
        var target = (int)inStrip.AnchoredPosition.X - Step;
        inStrip.MoveTo(new Vector2(target, 0), animationSpeed).Ease(animationEase).OnComplete(() =>
        {
            // The jump spans 1600 units, exactly the distance after which the drawing repeats.
            if (target == -Step) inStrip.AnchoredPosition = new Vector2(Step, 0);
            AnimateBackground(inStrip);
        });
    }

    /// <summary>
    /// Also true when there is no loader at all.
    /// </summary>
    public bool IsWaiting => Application.GetSystem<AsyncBackgroundLoader>() is not { IsInBackground: true };
    /// <summary>
    /// Skips the question if the pupil is already leaving or came from play. The cancel button asks
    /// in those cases too.
    /// </summary>
    public Action? GoBack => isLeaving || Application.PreviousScene == PlayerSceneName.InGame ? Entry.LeaveForHub : () => CancelQuestion.Leave(Leave);

    /// <summary>
    /// The cast fails in a scene with another entry point, so this panel belongs only in that of
    /// GameLoadingEP.
    /// </summary>
    GameLoadingEP Entry => (GameLoadingEP)Application.entryPoint;

    public void OnCancelLoading() => CancelQuestion.Ask(UiTexts.Get("LoadingLeaveQuestion"), Leave);

    void Leave()
    {
        ShowProgress();
        UpdateProgression(0.01f);
        // If the pupil doesn't want to wait for the way back either, the hub opens.
        Action leave = isLeaving ? Entry.LeaveForHub : Application.PreviousScene switch
        {
            PlayerSceneName.SubjectChapterSelection => Entry.UnloadInGameData,
            PlayerSceneName.InGame => Entry.LoadInGameData,
            _ => Entry.LeaveForHub
        };
        // Set after the choice above, which needs the old value: coming from the chapters, the
        // first call picks UnloadInGameData and a second one LeaveForHub.
        isLeaving = true;
        leave();
    }

    public override void ReleaseReferences()
    {
        animatedBackgrounds = [];
        base.ReleaseReferences();
    }
}
