using Norvel.App;
using Norvel.Data;
using Norvel.Engine;
using Norvel.Ui;

namespace Norvel.Tests;

/// <summary>Exercises for pupils who use only the keyboard.</summary>
public class KeyTests
{
    /// <summary>
    /// Enter takes, drops or chooses a piece, ends the typing or plays a sound. Where it has no such effect, it presses the large button.
    /// </summary>
    [Fact]
    public void InEveryKindTheFocusIsVisibleAndEnterHasAnEffect()
    {
        var checks = 0;
        using var app = new ExerciseApp(960, 540);
        var check = app.Host.Build(null, static scene => scene.Push("Check", "Check", Look.Primary).At(Anchor.Bottom, 0, 20));
        check.TakesEnter = true;
        check.OnClick += () => checks++;
        Application.GetDataModel()!.chapterIconsHolder.Icons = [new IconModel(1) { sprite = app.Host.Pictures.Get("tumbo") }];
        var voice = AudioTests.Clip("voice", 3);
        Application.GetDataModel()!.audioModelHolder.AudioClips = [.. Enumerable.Range(1, 999).Select(id => new AudioModel { id = id, audioClip = voice })];
        var faults = new List<string>();
        foreach (var question in ExerciseApp.EveryKind())
        {
            foreach (var field in question.Fields) (field.iconA, field.iconB) = (Math.Min(field.iconA, 1), Math.Min(field.iconB, 1));
            var template = app.Open(question)!;
            var stops = new List<Component>();
            for (app.Press(Key.Tab); app.Host.Keyboard.Focused is Component { Name: not "Check" } next && !stops.Contains(next); app.Press(Key.Tab)) stops.Add(next);
            // Enlarging a picture needs a screen that doesn't exist here, and there is nothing to delete yet.
            foreach (var stop in stops.Where(static stop => stop.Name is not ("ZoomPicture" or "Delete")))
            {
                template.RestartTemplate();
                app.Pass(0.5f);
                var (bare, before) = (Seen(null), checks);
                var shown = Seen(stop);
                app.Press(Key.Enter);
                app.Pass(0.1f);
                if (shown == bare) faults.Add($"{template.GetType().Name}: nobody sees that {stop.Name} has the keyboard");
                if (checks == before && Seen(app.Host.Keyboard.Focused) == shown) faults.Add($"{template.GetType().Name}: Enter does nothing on {stop.Name}");
            }
        }
        Assert.True(faults.Count == 0, string.Join('\n', faults));

        string Seen(object? inFocused)
        {
            app.Host.Keyboard.Focus((IFocusable?)inFocused, true);
            using var picture = Sheet.Paint(app.Host);
            return Convert.ToHexString(System.Security.Cryptography.SHA256.HashData(picture.GetPixelSpan()));
        }
    }
}
