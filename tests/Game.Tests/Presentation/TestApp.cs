using Norvel.App;
using Norvel.Data;
using Norvel.Engine;
using Norvel.Presentation;

namespace Norvel.Tests;

/// <summary>A running program with one empty scene and the permanent systems that a test names.</summary>
sealed class TestApp : IDisposable
{
    sealed class Entry : AppEntry;

    public GameHost Host { get; }
    public List<string> Lines { get; } = [];
    public PlayerModels Models { get; } = new();

    public TestApp(Action<SceneObject> inSystems, string? inFolder = null)
    {
        Host = new GameHost(inFolder == null ? null : new HostOptions { DataFolder = inFolder });
        Host.Log.OnEntry += entry => Lines.Add($"{entry.Kind}: {entry.Text}");
        PresentationAssets.Register(Host.Assets);
        Host.Assets.AddScene("MainApp", scene => ScenePlan.Begin<Entry>(scene).Permanent(Models, inSystems));
        Host.Assets.LoadScene("MainApp");
        Pass(0.1f);
        Lines.Clear();
    }

    public void Pass(float inSeconds)
    {
        for (var left = inSeconds; left > 1e-4f; left -= 0.05f) Host.Step(MathF.Min(left, 0.05f));
    }

    public T Make<T>(string inName = "thing") where T : Component, new() => Host.Build(null, b => b.Add<T>(inName));

    public void Dispose()
    {
        Host.Settings.Flush();
        Host.Dispose();
    }
}
