using System.Numerics;
using Norvel.App;
using Norvel.Engine;
using Norvel.Exercises.Pieces;
using Norvel.Exercises.Settings;

namespace Norvel.Tests;

public sealed class SettingsTests : IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory("lumora-settings-").FullName;

    public void Dispose() => Directory.Delete(folder, recursive: true);

    [Fact]
    public void AnAuthorLaysAQuestionOutAndSavesIt()
    {
        using var server = GameServer.InFolder(folder);
        using var app = new ExerciseApp(inEditor: true);
        ExerciseApp.SignInAsAuthor(server);

        var question = app.Course.First(static q => q.templateId == 1);
        var option = app.Open(question)!.Object.GetAll<SelectablePhraseBlock>().First();
        var panel = app.Layout!;
        app.Tap(panel.settingsButton);
        var slider = panel.Object.GetAll<Slider>().Single(static s => s.Object.Parent!.Name == "SettingFontSize");
        app.Drag(slider.Handle!.Object.Get<Box>()!, slider.Rect.ToWorld(slider.Rect.Min + new Vector2(0.6f, 0.5f) * slider.Rect.Size));
        Assert.Equal(60, option.mlText.GetFontSize(), 1f);

        Assert.Equal("Not saved yet", panel.saveMessage.Value);
        Save("Saved");
        Assert.Contains(server.Requests(), r => r.StartsWith($"PUT /v2/questions/{question.id}", StringComparison.Ordinal) && r.Contains("additionalData", StringComparison.Ordinal));
        server.Fault("/v2/questions/*", inStatus: 500);
        Save("Not saved");

        // The next look at the question shows what was stored.
        option = app.Open(question)!.Object.GetAll<SelectablePhraseBlock>().First();
        Assert.Equal(60, option.mlText.GetFontSize(), 1f);

        void Save(string inMessage)
        {
            app.Tap(panel.saveButton);
            app.WaitFor(() => panel.saveMessage.Value != "Saving");
            Assert.Equal(inMessage, panel.saveMessage.Value);
        }
    }
}
