namespace Norvel.App.Loading;

/// <summary>The times that one run measured, in seconds. The names are the keys in the file.</summary>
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

/// <summary>The time of one request to the back-end.</summary>
public sealed class ApiBenchmark
{
    public string sceneName = "";
    public string endPoint = "";
    public float duration;
}

/// <summary>The times for loading one picture sheet, one voice clip, or several clips together.</summary>
public sealed class AddressableBenchmark
{
    public string sceneName = "";
    public string reference = "";
    public float totalDuration, downloadToCacheDuration, checkCacheDuration, loadDuration;
}

/// <summary>The time for opening one screen over another.</summary>
public sealed class AddressableScenesBenchmark
{
    public string name = "";
    public float duration;
}

/// <summary>The time for loading the chapters of one subject.</summary>
public sealed class LoadSubjectBenchmark
{
    public string subjectName = "";
    public float duration;
    public string date = "";
}

/// <summary>The time of one step in a scripted run.</summary>
public sealed class CustomScenarioBenchmark
{
    public string stateName = "";
    public float duration;
}
