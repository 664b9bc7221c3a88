/*
 * Displays five loading times measured by a BenchmarkSystem. AutomationSystem calls Build, which
 * creates the button and the rows, and then Initialize, which hands over the source of the figures
 * and connects the button. From then on, OnUpdate copies the figures into the texts. It reads the
 * source without a null check, so Initialize must run before the first update.
 */
using System.Globalization;
using Norvel.App;
using Norvel.App.Loading;
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Tools;

/// <summary>Shows the loading times of a measured run above all other screens. Its button hides and shows them.</summary>
public sealed class BenchmarkPanel : AppPanel
{
    const int Order = 41;

    BenchmarkSystem _benchmarkSystem = null!;

    public Button benchmarkButton = null!;
    public Box logsHolder = null!;
    public Text totalLoadingTimeText = null!, mainAppLoadingText = null!, parentHomeLoadingText = null!, inGameEnterLoadingText = null!, inGameLeaveLoadingText = null!;

    public static BenchmarkPanel Build(Builder inOwner)
    {
        inOwner.Object!.CoverScreen();
        var panel = inOwner.Add<BenchmarkPanel>("Benchmark").Fill();
        panel.Canvas.Order = Order;
        panel.benchmarkButton = panel.Inside().Tool("Times", "clock").At(Anchor.LowerLeft, 24, 24);
        panel.logsHolder = panel.Inside().Box("Figures", Look.Ink.WithAlpha(210), 20).Size(560, 276).At(Anchor.LowerLeft, 24, 140).Untouchable();
        var row = 0;
        // Places a label and its figure at the same height, because the row number grows only
        // after the second text is placed. The third call puts both at -14 - 50 * 2 = -114.
        Text Line(string inName)
        {
            var inside = panel.logsHolder.Inside();
            inside.Text(inName + " label", inName, 30, 600, Look.Paper, TextAnchor.MiddleLeft).Size(360, 48).At(Anchor.UpperLeft, 24, -14 - 50 * row);
            return inside.Text(inName, "0", 30, 800, Look.Paper, TextAnchor.MiddleRight).Size(150, 48).At(Anchor.UpperRight, -24, -14 - 50 * row++);
        }
        panel.totalLoadingTimeText = Line("All");
        panel.mainAppLoadingText = Line("Hub");
        panel.parentHomeLoadingText = Line("Parent's home");
        panel.inGameEnterLoadingText = Line("Into play");
        panel.inGameLeaveLoadingText = Line("Out of play");
        return panel;
    }

    public void Initialize(BenchmarkSystem benchmarkSystem)
    {
        _benchmarkSystem = benchmarkSystem;
        // Call this once per panel: with a second subscription, one press would switch the figures
        // twice and seem to do nothing.
        benchmarkButton.OnToggle += ToggleBenchmarkCanvas;
        Host.Log.Info("Benchmark Panel Initialized");
    }

    /// <summary>
    /// The button lies outside the holder, so it stays visible to bring the figures back.
    /// </summary>
    public void ToggleBenchmarkCanvas() => logsHolder.Object.Active = !logsHolder.Object.Active;

    protected override void OnUpdate()
    {
        Write(totalLoadingTimeText, _benchmarkSystem.totalElapsedTime);
        Write(mainAppLoadingText, _benchmarkSystem.MainLoadingDuration);
        Write(parentHomeLoadingText, _benchmarkSystem.ParentHomeLoadingDuration);
        Write(inGameEnterLoadingText, _benchmarkSystem.GameLoadingDuration);
        Write(inGameLeaveLoadingText, _benchmarkSystem.GameUnLoadingDuration);
    }

    static void Write(Text inText, float inSeconds) => inText.Value = inSeconds.ToString("0.00", CultureInfo.InvariantCulture);
}
