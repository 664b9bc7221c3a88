using Norvel.Accounts.Children;
using Norvel.App;
using Norvel.Ui;
using Norvel.Ui.Scenery;

namespace Norvel.Accounts;

/// <summary>The frame of the parent's home. The children's cards lie over it.</summary>
public sealed class ParentHomePanel : AppPanel
{
    Wordmark wordmark = null!;

    public Button closeButton = null!, disconnectButton = null!;

    public static ParentHomePanel Build(Builder inScene)
    {
        var panel = inScene.Add<ParentHomePanel>("Home").Fill();
        panel.Inside().Scenery(SceneryKind.Parent);
        var frame = panel.Inside().Group("Frame").Fill();
        var inside = frame.Inside();
        panel.wordmark = inside.Wordmark(68);
        // Over the children, so that the Tab key comes to them first.
        var tools = inside.Group("Tools").Fill();
        tools.Object.Add<Canvas>().Order = 1;
        panel.disconnectButton = tools.Inside().Tool("Sign out", "exit");
        panel.closeButton = tools.Inside().Tool("Close", "close");
        var words = inside.Group("Words").Edge(Anchor.Center, 1080, StudentListPanel.Edge, StudentListPanel.Edge).Inside();
        words.Line(panel, "ParentHomeTitle", 227, 68, 800, Look.Ink);
        words.Line(panel, "ParentHomeText", 296, 36, 500, Look.InkSoft);
        return panel;
    }

    public override void Initialize(Application app)
    {
        base.Initialize(app);
        closeButton.OnClick += CloseApp;
        disconnectButton.OnClick += Disconnect;
    }

    public override void UpdateLanguageLayout()
    {
        base.UpdateLanguageLayout();
        var reading = Reading.Program;
        wordmark.At(reading, Anchor.UpperLeft, 66, -50);
        disconnectButton.At(reading, Anchor.UpperRight, -152, -40).Dress().Picture!.Mirrored = reading.FromRight;
        closeButton.At(reading, Anchor.UpperRight, -48, -40);
    }

    public void CloseApp() => Need<ParentHomeSystem>().CloseApp();
    public void Disconnect() => Need<ParentHomeSystem>().Disconnect();
}
