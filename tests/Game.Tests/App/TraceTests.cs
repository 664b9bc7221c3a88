using Norvel.App;
using Norvel.Data;
using Norvel.Engine;

namespace Norvel.Tests;

/// <summary>Errors are sent to the back-end together with the user's steps before them.</summary>
public class TraceTests
{
    static List<string> Reports(GameSession inGame) => inGame.Server.Requests().FindAll(static r => r.StartsWith("POST /v2/logs/store", StringComparison.Ordinal));

    [Fact]
    public void AnErrorIsSentWithTheStepBeforeItAtTheNextScene()
    {
        using var game = new GameSession { ExpectsErrors = true };
        game.Host.Log.Error("before anybody did anything");
        game.LeaveIntro();
        game.Pass(0.5f);
        SignInTests.EnterPhone(game);
        game.Type("1234");
        game.Models.ignoredLogs = [new IgnoredError { name = "harmless" }];
        game.Press(Key.Enter);
        game.Host.Log.Error("the first");
        game.Host.Log.Error("the second");
        game.Host.Log.Error("a harmless third");
        game.WaitForScene(PlayerSceneName.ParentHome);
        game.WaitFor(() => game.Models.logs.Count == 0, "the upload");
        var report = Assert.Single(Reports(game));
        Assert.Contains("Submit Password", report, StringComparison.Ordinal);
        Assert.Contains("the second", report, StringComparison.Ordinal);
        Assert.DoesNotContain("1234", report, StringComparison.Ordinal);
        Assert.DoesNotContain("20000001", report, StringComparison.Ordinal);
        Assert.DoesNotContain("studentId", report, StringComparison.Ordinal);
        Assert.Equal(2, Json.Read<LogsContainer>(game.Host.Settings.Get("logs")).logs.Count);
    }

    [Fact]
    public void AReportThatDoesNotArriveIsSentLaterUnchanged()
    {
        using var game = HubGame.Open();
        var crashes = Application.GetSystem<CrashesSystem>()!;
        crashes.LeaveTrace("a step");
        game.Host.Log.Error("the reason");
        game.Server.Fault("/v2/logs/store", inStatus: 500);
        game.Open(PlayerSceneName.SubjectChapterSelection);
        game.WaitFor(() => game.Lines.Exists(static line => line.Contains("Submit Logs Failed", StringComparison.Ordinal)), "the failure");
        game.Open(PlayerSceneName.MainApp);
        game.WaitFor(() => game.Models.logs.Count == 0, "the upload");
        Assert.Contains("the reason", Reports(game)[^1], StringComparison.Ordinal);
        Assert.Contains("studentId", Reports(game)[^1], StringComparison.Ordinal);
    }

    [Fact]
    public void StoredErrorsAreDeletedOnceAllAreSent()
    {
        using var game = HubGame.Open();
        var crashes = Application.GetSystem<CrashesSystem>()!;
        crashes.LeaveTrace("a step");
        game.Host.Log.Error("the first");
        crashes.SendStoredLogs();
        game.Host.Log.Error("the second");
        game.WaitFor(() => Reports(game).Count == 1 && game.Host.Web.UnderWay == 0, "the first report");
        Assert.Equal(2, Json.Read<LogsContainer>(game.Host.Settings.Get("logs")).logs.Count);
        crashes.SendStoredLogs();
        game.WaitFor(() => !game.Host.Settings.Has("logs"), "the second report");
        Assert.Contains("the first", Reports(game)[1], StringComparison.Ordinal);
    }

    [Theory]
    [InlineData(23.9, true)]
    [InlineData(24, false)]
    public void CopiesStayOnTheDeviceForADay(double inHours, bool inIsKept)
    {
        var folder = Directory.CreateTempSubdirectory("lumora-traces-").FullName;
        static void Systems(SceneObject systems) => systems.AddChild("traces").Add<CrashesSystem>();
        using (var app = new TestApp(Systems, folder))
        {
            // An error in every frame must not lead to an endless list.
            for (var i = 0; i < 200; i++)
            {
                Application.GetSystem<CrashesSystem>()!.OnAddTrace(new LogsModel { loggedAt = app.Host.Clock.Now.AddHours(-inHours), action = "step " + i });
                app.Host.Log.Error("error " + i);
            }
            var copies = Json.Read<LogsContainer>(app.Host.Settings.Get("logs")).logs;
            Assert.Equal((50, "error 199"), (copies.Count, copies[^1].log.message));
        }
        using (var app = new TestApp(Systems, folder)) Assert.Equal(inIsKept, app.Host.Settings.Get("logs").Length > 0);
        Directory.Delete(folder, true);
    }
}
