using Norvel.Figure;
using Norvel.Presentation;
using Norvel.Ui;
using Norvel.Ui.Scenery;

namespace Norvel.Shell.Transition;

partial class MainAppTransitionPanel
{
    /// <summary>
    /// Builds the panel as a child of the system that owns it. The system's object and all its parents are stretched, so that the panel covers the
    /// screen.
    /// </summary>
    public static MainAppTransitionPanel Build(Builder inOwner)
    {
        for (var above = inOwner.Object; above != null; above = above.Parent) above.Rect.StretchToParent();
        var panel = inOwner.Add<MainAppTransitionPanel>("Transition").Fill();
        panel.Canvas.Order = 15;
        panel.curtain = panel.Inside().Curtain("Curtain");
        var inside = panel.curtain.Content;
        panel.loadingBar = inside.Add<TurningRing>("Ring").At(Anchor.Center, 0, 100).Size(408, 408);
        panel.night = inside.Box("Night", default, 178).At(Anchor.Center, 0, 100).Size(356, 356).Untouchable();
        inside.BusyLamps(inRadius: 32, inArch: 48).At(Anchor.Center, 0, 100);
        panel.caption = inside.Text("Caption", "", 56, 800, Look.Ink).At(Anchor.Center, 0, -212).Size(1400, 100);
        panel.cancelButton = inside.Tool("Cancel", "close").LeadsOut().At(Anchor.UpperLeft, 48, -36);
        panel.cancelButton.OnClick += panel.CancelLoading;
        panel.ClosePanelImmediately();
        return panel;
    }
}
