namespace Norvel.App.Loading;

/// <summary>What one run measured, in seconds. The names are the keys of the file.</summary>
public sealed class BenchmarkResult
{
    public string clockTime = "";
    public string processorInfo = "";
    public float totalDuration;
    public float parentHomeLoadingDuration;
    public float mainLoadingDuration;
    public float gameLoadingDuration;
    public float gameUnLoadingDuration;
    public float navigationLoadingDuration;
    public List<ApiBenchmark> apiBenchmarks = [];
    public List<AddressableBenchmark> addressableBenchmarks = [];
    public List<AddressableScenesBenchmark> addressableScenesBenchmarks = [];
    public List<LoadSubjectBenchmark> subjectBenchmarks = [];
    public List<CustomScenarioBenchmark> CustomScenarioBenchmarks = [];
}

/// <summary>One request to the back-end.</summary>
public sealed class ApiBenchmark
{
    public string sceneName = "";
    public string endPoint = "";
    public float duration;
}

/// <summary>One picture sheet or voice clip.</summary>
public sealed class AddressableBenchmark
{
    public string sceneName = "";
    public string reference = "";
    public float totalDuration, downloadToCacheDuration, checkCacheDuration, loadDuration;
}

/// <summary>One screen that opened over another.</summary>
public sealed class AddressableScenesBenchmark
{
    public string name = "";
    public float duration;
}

/// <summary>The chapters of one subject.</summary>
public sealed class LoadSubjectBenchmark
{
    public string subjectName = "";
    public float duration;
    public string date = "";
}

/// <summary>One step of a scripted run.</summary>
public sealed class CustomScenarioBenchmark
{
    public string stateName = "";
    public float duration;
}
