using System.Globalization;
using Norvel.App;
using Norvel.Server;
using Norvel.Ui;

namespace Norvel.Editor.Loading;

/// <summary>The loading screen for staff: it shows the progress, and for a chapter also its name and the part that is being loaded.</summary>
public sealed partial class LoadingView : AppPanel
{
    /// <summary>How fast the bar follows the progress: with 12 it has caught up in about a quarter of a second.</summary>
    const float Filling = 12;
    /// <summary>Seconds after which the author can leave a chapter that is still loading.</summary>
    const float Patience = 2;

    float progress;
    double leaveFrom;

    public Text loadingTitle = null!, yearText = null!;
    public Progress progressFill = null!;

    public override void Initialize(Application app)
    {
        base.Initialize(app);
        UpdateProgression(0);
        SetLoadingTitle("");
        yearText.Value = Host.Clock.Now.Year.ToString(CultureInfo.InvariantCulture);
    }

    /// <summary>Opens the panel without fading in, so that the scene doesn't begin with an empty screen.</summary>
    public override void OpenPanel(Action? callback = null)
    {
        OpenPanelImmediately();
        callback?.Invoke();
    }

    public void UpdateProgression(float inProgressAmount) => progress = inProgressAmount;

    public void SetLoadingTitle(string inTitle) => loadingTitle.Value = string.IsNullOrEmpty(inTitle) ? "" : "Loading : " + inTitle;

    /// <summary>Fills the bar gradually. Without a connection, a text says so.</summary>
    protected override void OnUpdate()
    {
        // Progress may arrive in many small steps: each continues from the present length of the bar.
        if (progressFill.Value != progress)
            progressFill.Value = MathF.Abs(progress - progressFill.Value) < 0.002f ? progress : float.Lerp(progressFill.Value, progress, MathF.Min(1, Host.Clock.Delta * Filling));
        waiting.Object.Active = !failure.Object.Active && Application.GetSystem<SavingDesk>() is { IsOffline: true };
        leave.Object.Active = goBack != null && !failure.Object.Active && Host.Clock.Seconds >= leaveFrom;
    }

    /// <summary>Shows the chapter's name and picture in place of the program's name.</summary>
    public void ShowChapter(EditorModels inModels, Action inGoBack)
    {
        (goBack, leaveFrom) = (inGoBack, Host.Clock.Seconds + Patience);
        name.Object.Active = loadingTitle.Object.Active = false;
        chapter.Object.Active = true;
        title.Value = inModels.selectedChapter!.title;
        place.Show(inModels.selectedLevel?.name, inModels.selectedSubject?.title, inModels.selectedChapterType?.name);
    }

    public void ShowPicture(Picture? inPicture) => picture.Picture = inPicture;

    /// <summary>Shows which part is being loaded, and marks the parts before it as done.</summary>
    /// <param name="inStep">The index of the part that is being loaded.</param>
    public void ShowStep(int inStep, int inDone = 0, int inOf = 0)
    {
        for (var i = 0; i < steps.Count; i++) steps[i].Show(i < inStep ? LoadingStepState.Done : i == inStep ? LoadingStepState.Now : LoadingStepState.ToCome);
        if (inStep < steps.Count) steps[inStep].Count = inOf > 0 ? $"{inDone} of {inOf}" : "";
    }

    public void ShowFailure(int inStep, Action inTryAgain)
    {
        steps[inStep].Show(LoadingStepState.Failed);
        progressFill.Fill.Color = Look.Locked;
        tryAgain = inTryAgain;
        failure.Object.Active = true;
    }

    public void HideFailure()
    {
        failure.Object.Active = false;
        progressFill.Value = progress = 0;
        progressFill.Fill.Color = Look.Lagoon;
        foreach (var step in steps) step.Count = "";
    }

    public override void ReleaseReferences()
    {
        tryAgain = goBack = null;
        base.ReleaseReferences();
    }
}
