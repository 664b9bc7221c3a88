using System.Collections;
using Norvel.App;
using Norvel.App.Loading;
using Norvel.Play.List;
using Norvel.Shell.Browser;
using Norvel.Shell.Intro;
using Norvel.Shell.Transition;
using Norvel.Ui;

namespace Norvel.Tools;

/// <summary>
/// Runs through the program and presses the buttons that a user would press, to measure the same path repeatedly or to reach a screen
/// quickly. No timer starts its steps: every screen that opens passes its buttons, and the next step is done there.
/// </summary>
public sealed partial class AutomationSystem : AppSystem, IAssignable, IScriptRunner
{
    BenchmarkSystem? _benchmarkSystem;
    bool _customScenarioFinished;

    public bool isAutomatingCustomScenario;
    public bool IsRunning => isAutomatingCustomScenario;
    public bool SkipsTutorials => isAutomatingCustomScenario && destination == null;
    public List<CustomNavigationStates> benchmarkCustomNavigationStates = [];
    /// <summary>The pause before each step, in seconds.</summary>
    public float timeBeforeNextState;
    public string phoneNumberForSignIn = "", passwordForSignIn = "";
    public int customScenarioListIndex;

    public override void Initialize()
    {
        base.Initialize();
        if (Host.Service<ProgramSettings>().Script is not { } script) return;
        isAutomatingCustomScenario = true;
        benchmarkCustomNavigationStates = [.. script.Steps];
        timeBeforeNextState = script.Pause;
        (phoneNumberForSignIn, passwordForSignIn) = (script.Phone, script.Password);
        destination = script.Destination;
        if (destination is { IsForStrangers: true }) Host.Settings.Delete(Application.GetPlayerModel()!.playerPrefKeys.accessToken);
        // A run that leads to a certain place loads all voices in one batch, without progress for each of them.
        Application.Parameters.useBatch |= destination != null;
    }

    public void Assign()
    {
        _benchmarkSystem = GetSystem<BenchmarkSystem>();
        if (_benchmarkSystem is { isBenchmarkCounting: true }) Host.Build(_benchmarkSystem.Object, BenchmarkPanel.Build).Initialize(_benchmarkSystem);
        SkipIntro();
    }

    public void SkipIntro()
    {
        if (!isAutomatingCustomScenario) return;
        DataLog.Debug("BenchmarkSystem. Benchmark.SkipIntro");
        GetPanel<IntroPanel>()?.OnIntroComplete();
    }

    public void GoOn(Component inScreen, IReadOnlyList<Component> inButtons)
    {
        if (inButtons is [MultiStateButton confirm]) TapConfirmButton(confirm);
        else
            inScreen.StartRoutine(HandleCustomScenarioCase([.. inButtons.OfType<NavigationButton>()], [.. inButtons.OfType<SubjectButton>()],
                inButtons.OfType<ChapterButton>().FirstOrDefault(), inButtons.OfType<ExerciseButton>().FirstOrDefault()));
    }

    /// <summary>Does the next step, on the screen that has opened.</summary>
    public IEnumerator HandleCustomScenarioCase(NavigationButton[]? homeButtons, List<SubjectButton>? subjectButtons, ChapterButton? chapterButton, ExerciseButton? exerciseButton)
    {
        if (_customScenarioFinished || !isAutomatingCustomScenario || benchmarkCustomNavigationStates.Count == 0) yield break;
        DataLog.Debug("AUTOMATION BENCHMARK");
        var start = Host.Clock.Seconds;
        // Waits at least until the next frame, because the screen may still be opening.
        yield return Wait.Seconds(timeBeforeNextState);
        // While the curtain is closed, no button can be pressed. If the run left this screen now, the curtain would stay closed.
        while (GetSystem<MainAppTransitionSystem>() is { IsWaiting: true }) yield return null;
        SkipSignIn();
        // If two screens opened together, the last step may have been done on the other one meanwhile.
        if (_customScenarioFinished) yield break;
        DataLog.Debug("customScenarioListIndex " + customScenarioListIndex);
        var step = benchmarkCustomNavigationStates[customScenarioListIndex];
        if (!Do(step, homeButtons, subjectButtons, chapterButton, exerciseButton)) yield break;
        _benchmarkSystem?.AddCustomScenarioTime(step, (float)(Host.Clock.Seconds - start) - timeBeforeNextState);
        Pass();
    }

    void Pass()
    {
        if (++customScenarioListIndex < benchmarkCustomNavigationStates.Count) return;
        _customScenarioFinished = true;
        _benchmarkSystem?.FinishAndLogBenchmark();
        if (destination is { Beyond.Length: > 0 }) StartRoutine(GoBeyond(destination.Beyond));
    }

    /// <summary>Presses the button of a card that has opened.</summary>
    public void TapConfirmButton(MultiStateButton confirmButton)
    {
        if (isAutomatingCustomScenario && !_customScenarioFinished) CallLater(nameof(TapConfirmButton), confirmButton.TestClickMultiStateBtn, timeBeforeNextState);
    }

    public override void ReleaseReferences()
    {
        _benchmarkSystem = null;
        benchmarkCustomNavigationStates = [];
    }
}
