using System.Collections;
using System.Diagnostics;
using System.Globalization;
using System.Runtime.InteropServices;

namespace Norvel.App.Loading;

/// <summary>
/// Measures how long pupils and parents wait for scenes, requests, pictures, clips and screens. The loading
/// code reports its times here; unless the program was started to measure them, these calls do nothing.
/// </summary>
public sealed class BenchmarkSystem : AppSystem, ITick
{
    readonly BenchmarkResult currentBenchmark = new();

    public bool isBenchmarkCounting;
    public string benchmarkLogFile = "BenchmarkLog.json";
    public float totalElapsedTime;

    // The seconds that each loading scene has taken so far, for the benchmark panel.
    public float ParentHomeLoadingDuration { get; private set; }
    public float MainLoadingDuration { get; private set; }
    public float GameLoadingDuration { get; private set; }
    public float GameUnLoadingDuration { get; private set; }
    public float NavigationLoadingDuration { get; private set; }

    public string FilePath => Path.Combine(Host.Options.DataFolder, benchmarkLogFile);

    static string SceneName => Application.CurrentScene.ToString();

    public override void Initialize()
    {
        base.Initialize();
        isBenchmarkCounting = Host.Service<ProgramSettings>().Script?.IsMeasured == true;
    }

    public void Tick()
    {
        if (isBenchmarkCounting) totalElapsedTime += Host.Clock.Delta;
    }

    /// <summary>Returns the real time that has passed. The game's clock would not do, because it stands still within a frame.</summary>
    /// <param name="inStart">A timestamp of <see cref="Stopwatch"/>.</param>
    internal static float SecondsSince(long inStart) => (float)Stopwatch.GetElapsedTime(inStart).TotalSeconds;

    /// <summary>In every frame, calls back with the seconds since the start, until the caller stops the routine.</summary>
    public IEnumerator TimeCountRoutine(Action<float> setDuration)
    {
        for (var seconds = 0f; isBenchmarkCounting; setDuration(seconds))
        {
            yield return null;
            seconds += Host.Clock.Delta;
        }
    }

    /// <summary>Measures the time of a loading scene until its main data are loaded.</summary>
    public void TimeLoading(Component inScene, AsyncBackgroundLoader inLoader)
    {
        if (!isBenchmarkCounting) return;
        var start = Host.Clock.Seconds;
        var isWayBack = Application.PreviousScene == PlayerSceneName.InGame;
        var running = inScene.StartRoutine(TimeCountRoutine(seconds => ShowLoading(isWayBack, seconds)));
        inLoader.OnMainCommandsCompleted += () =>
        {
            running.Stop();
            SaveLoadingSceneTime(Application.CurrentScene, (float)(Host.Clock.Seconds - start));
        };
    }

    void ShowLoading(bool inIsWayBack, float inSeconds)
    {
        switch (Application.CurrentScene)
        {
            case PlayerSceneName.ParentHomeLoading: ParentHomeLoadingDuration = inSeconds; break;
            case PlayerSceneName.MainLoading: MainLoadingDuration = inSeconds; break;
            case PlayerSceneName.NavigationScene: NavigationLoadingDuration = inSeconds; break;
            case PlayerSceneName.GameLoading when inIsWayBack: GameUnLoadingDuration = inSeconds; break;
            case PlayerSceneName.GameLoading: GameLoadingDuration = inSeconds; break;
        }
    }

    public void SaveLoadingSceneTime(PlayerSceneName sceneName, float duration)
    {
        if (!isBenchmarkCounting) return;
        switch (sceneName)
        {
            case PlayerSceneName.NavigationScene: currentBenchmark.navigationLoadingDuration = duration; break;
            case PlayerSceneName.MainLoading: currentBenchmark.mainLoadingDuration = duration; break;
            case PlayerSceneName.ParentHomeLoading: currentBenchmark.parentHomeLoadingDuration = duration; break;
            // Used when the pupil returns from play, and after the first return also when play is entered again.
            case PlayerSceneName.GameLoading when GameUnLoadingDuration > 0: currentBenchmark.gameUnLoadingDuration = duration; break;
            case PlayerSceneName.GameLoading: currentBenchmark.gameLoadingDuration = duration; break;
        }
    }

    public void AddApiTime(string endPoint, float duration)
    {
        if (isBenchmarkCounting) currentBenchmark.apiBenchmarks.Add(new ApiBenchmark { sceneName = SceneName, endPoint = endPoint, duration = duration });
    }

    public void AddAddressableTime(AddressableBenchmark benchmark)
    {
        if (!isBenchmarkCounting) return;
        benchmark.sceneName = SceneName;
        benchmark.totalDuration = benchmark.checkCacheDuration + benchmark.downloadToCacheDuration + benchmark.loadDuration;
        currentBenchmark.addressableBenchmarks.Add(benchmark);
    }

    public void AddAddressableSceneTime(AddressableScenesList sceneName, float duration)
    {
        if (!isBenchmarkCounting) return;
        currentBenchmark.addressableScenesBenchmarks.Add(new AddressableScenesBenchmark { name = sceneName.ToString(), duration = duration });
        Host.Log.Info($"added addressable scene : {sceneName} with duration : {duration}");
    }

    public void AddSubjectTime(string inSubjectName, float inDuration)
    {
        if (isBenchmarkCounting)
            currentBenchmark.subjectBenchmarks.Add(new LoadSubjectBenchmark { subjectName = inSubjectName, duration = inDuration, date = Host.Clock.Now.ToString(CultureInfo.InvariantCulture) });
    }

    public void AddCustomScenarioTime(CustomNavigationStates state, float duration)
    {
        if (isBenchmarkCounting) currentBenchmark.CustomScenarioBenchmarks.Add(new CustomScenarioBenchmark { stateName = state.ToString(), duration = duration });
    }

    /// <summary>Ends the measurement and adds this run to those in the file.</summary>
    public void FinishAndLogBenchmark()
    {
        if (!isBenchmarkCounting) return;
        isBenchmarkCounting = false;
        currentBenchmark.clockTime = Host.Clock.Now.ToString(CultureInfo.InvariantCulture);
        currentBenchmark.processorInfo = $"{RuntimeInformation.ProcessArchitecture}, {Environment.ProcessorCount} cores";
        currentBenchmark.totalDuration = totalElapsedTime;
        BenchmarkLogUtility.SaveData(FilePath, Json.WriteList([.. BenchmarkLogUtility.LoadObjectListData<BenchmarkResult>(FilePath), currentBenchmark]));
        Host.Log.Info("The times are in " + FilePath);
    }

    public override void ReleaseReferences() { }
}
