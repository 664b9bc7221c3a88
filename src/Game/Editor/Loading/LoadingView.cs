using System.Globalization;
using Norvel.App;
using Norvel.Server;
using Norvel.Ui;

namespace Norvel.Editor.Loading;

/// <summary>Shown while staff wait for data: how far it is, and for a chapter what it is about and which part is on its way.</summary>
public sealed partial class LoadingView : AppPanel
{
    /// <summary>How fast the bar follows the progress: with 12 it has caught up in about a quarter of a second.</summary>
    const float Filling = 12;

    float progress;

    public Text loadingTitle = null!, yearText = null!;
    public Progress progressFill = null!;

    public override void Initialize(Application app)
    {
        base.Initialize(app);
        UpdateProgression(0);
        SetLoadingTitle("");
        yearText.Value = Host.Clock.Now.Year.ToString(CultureInfo.InvariantCulture);
    }

    /// <summary>At once: fading in, the scene would begin with an empty screen.</summary>
    public override void OpenPanel(Action? callback = null)
    {
        OpenPanelImmediately();
        callback?.Invoke();
    }

    public void UpdateProgression(float inProgressAmount) => progress = inProgressAmount;

    public void SetLoadingTitle(string inTitle) => loadingTitle.Value = string.IsNullOrEmpty(inTitle) ? "" : "Loading : " + inTitle;

    /// <summary>Fills the bar little by little, and offers the way back as long as there is one.</summary>
    protected override void OnUpdate()
    {
        // Many small steps may follow each other closely: each goes on from where the bar is.
        if (progressFill.Value != progress)
            progressFill.Value = MathF.Abs(progress - progressFill.Value) < 0.002f ? progress : float.Lerp(progressFill.Value, progress, MathF.Min(1, Host.Clock.Delta * Filling));
        waiting.Object.Active = !failure.Object.Active && Application.GetSystem<SavingDesk>() is { IsOffline: true };
        leave.Object.Active = goBack != null;
    }

    /// <summary>Names the chapter in place of the tool.</summary>
    public void ShowChapter(EditorModels inModels, Action inGoBack)
    {
        goBack = inGoBack;
        name.Object.Active = loadingTitle.Object.Active = false;
        chapter.Object.Active = true;
        title.Value = inModels.selectedChapter!.title;
        place.Show(inModels.selectedLevel?.name, inModels.selectedSubject?.title, inModels.selectedChapterType?.name);
    }

    public void ShowPicture(Picture? inPicture) => picture.Picture = inPicture;

    /// <summary>What is done keeps its tick.</summary>
    /// <param name="inStep">The part that is on its way; all before it are done.</param>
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
