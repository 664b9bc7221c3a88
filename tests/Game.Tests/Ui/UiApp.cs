using Norvel.App;
using Norvel.Data;
using Norvel.Engine;
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Tests;

/// <summary>A running program with a single scene, which the test defines and operates with pointer and keys.</summary>
sealed class UiApp : IDisposable
{
    sealed class Entry : AppEntry;

    public GameHost Host { get; } = new();
    public PlayerModels Models { get; } = new();
    public List<string> Problems { get; } = [];

    public UiApp(string inLanguage = "en", string inScene = "MainApp", Action<ScenePlan, Builder>? inContent = null, int inWidth = 1920, int inHeight = 1080, Action<SceneObject>? inSystems = null)
    {
        Host.Log.OnEntry += entry => { if (entry.Kind != LogKind.Log) Problems.Add(entry.Text); };
        Host.Resize(inWidth, inHeight);
        Host.Display.ReadsFromRight = static place => Reading.At(place).FromRight;
        FocusRing.Install(Host);
        Host.Settings.Set("language", inLanguage);
        Host.Assets.AddTable("DataContainer", () => new LanguagesDataContainer(BuiltInTexts.Read(inLanguage)));
        var isEditor = Enum.TryParse<EditorSceneName>(inScene, out _);
        Host.Assets.AddScene(inScene, scene =>
        {
            var plan = isEditor ? ScenePlan.Begin<Entry>(scene, AppSection.Editor) : ScenePlan.Begin<Entry>(scene);
            plan.Permanent(isEditor ? new EditorModels() : Models, inSystems ?? (static _ => { }));
            inContent?.Invoke(plan, scene);
        });
        Host.Assets.LoadScene(inScene);
        Pass(0.5f);
    }

    public void Pass(float inSeconds)
    {
        for (var left = inSeconds; left > 1e-4f; left -= 0.02f) Host.Step(MathF.Min(left, 0.02f));
    }

    public SceneObject Find(string inName) =>
        ((Scene[])[Host.Scenes.Active, .. Host.Scenes.Additive, Host.Scenes.Permanent]).Select(s => s.Find(inName)).FirstOrDefault(static o => o?.ActiveInTree == true)
        ?? throw new InvalidOperationException($"{inName} is not on the screen");

    public void Tap(string inName) => Tap(Find(inName));

    public void Tap(SceneObject inObject)
    {
        Press(inObject);
        Release();
    }

    public void Press(SceneObject inObject)
    {
        point = inObject.Rect.ToWorld(inObject.Rect.Center) * Host.Display.PixelsPerUnit;
        Host.Post(At(InputKind.PointerDown));
        Host.Step(0.01f);
    }

    public void Release()
    {
        Host.Post(At(InputKind.PointerUp));
        Host.Step(0.01f);
    }

    /// <summary>Drags an object by its lower edge, where pieces and keyboards have no buttons.</summary>
    public void Drag(SceneObject inObject, System.Numerics.Vector2 inWay)
    {
        point = (inObject.Rect.ToWorld(new(0, inObject.Rect.Min.Y + 4))) * Host.Display.PixelsPerUnit;
        Host.Post(At(InputKind.PointerDown));
        point += inWay * Host.Display.PixelsPerUnit;
        Host.Post(At(InputKind.PointerMove));
        Release();
    }

    System.Numerics.Vector2 point;
    InputEvent At(InputKind inKind) => new(inKind) { X = point.X, Y = Host.Display.PixelSize.Height - point.Y };

    public void Key(Key inKey, KeyMods inMods = KeyMods.None)
    {
        Host.Post(new InputEvent(InputKind.KeyDown) { Key = inKey, Mods = inMods });
        Host.Step(0.01f);
    }

    public void Type(string inText)
    {
        Host.Post(new InputEvent(InputKind.Text) { Text = inText });
        Host.Step(0.01f);
    }

    public void Picture(string inName) => Sheet.Keep(Host, inName);

    public void Dispose()
    {
        Host.Settings.Flush();
        Host.Dispose();
    }
}
