using Norvel.Accounts.Care;
using Norvel.Accounts.Children;
using Norvel.App;
using Norvel.Messages;
using Norvel.Ui;
using Norvel.Ui.Scenery;

namespace Norvel.Accounts;

/// <summary>The background, title and header of the parent's home. The children are shown by <see cref="StudentListPanel"/>.</summary>
public sealed class ParentHomePanel : AppPanel
{
    /// <summary>The sort order of the header: above the forms that the parent has to complete before seeing the children.</summary>
    public const int HeadOrder = 3;
    const float ToolEdge = 48, ToolStep = 104, ToolTop = -40;

    Text title = null!, text = null!;
    Badge settingsBubble = null!;

    public Button closeButton = null!, disconnectButton = null!, accountSettingsButton = null!;

    protected override bool FadesIn => false;

    /// <summary>The position of the header in the order of the Tab key: after the children.</summary>
    public static TabGroup HeadTabs => new() { Order = TabGroup.Others + 1 };

    public static ParentHomePanel Build(Builder inScene)
    {
        var panel = inScene.Add<ParentHomePanel>("Home").Fill();
        panel.Inside().Scenery(SceneryKind.Parent);
        var frame = panel.Inside().Group("Frame").Fill();
        var inside = frame.Inside();
        var head = inside.Group("Head").Fill();
        head.Object.Add<Canvas>().Order = HeadOrder;
        var reading = Reading.Program;
        head.Inside().Wordmark(68).At(reading, Anchor.UpperLeft, 66, -50);
        var row = head.Inside().Group("Tools").Fill();
        row.Object.Add(HeadTabs);
        var tools = row.Inside();
        panel.accountSettingsButton = tools.Push("Account", UiTexts.Get("ParentHomeAccount"), Look.White, new ButtonSize(88, 28, 7, 32));
        var account = panel.accountSettingsButton.Dress();
        // The buttons for help and settings need room between the account button and those to sign out and close.
        panel.accountSettingsButton.Width(account.Label!.PreferredWidth + 110).At(reading, Anchor.UpperRight, -ToolEdge - 2 * ToolStep - ChatSupportButton.Width, ToolTop);
        account.ShowGlyph("user");
        panel.settingsBubble = panel.accountSettingsButton.Badge();
        panel.disconnectButton = tools.Tool("Sign out", "exit").At(reading, Anchor.UpperRight, -ToolEdge - ToolStep, ToolTop);
        panel.disconnectButton.Dress().Picture!.Mirrored = reading.FromRight;
        panel.closeButton = tools.Tool("Close", "close").At(reading, Anchor.UpperRight, -ToolEdge, ToolTop);
        var words = inside.Group("Words").Edge(Anchor.Center, 1080, StudentListPanel.Edge, StudentListPanel.Edge).Inside();
        panel.title = words.Line("ParentHomeTitle", 227, 68, 800, Look.Ink);
        panel.text = words.Line("ParentHomeText", 296, 36, 500, Look.InkSoft);
        return panel;
    }

    public override void Initialize(Application app)
    {
        base.Initialize(app);
        closeButton.OnClick += CloseApp;
        disconnectButton.OnClick += Disconnect;
        accountSettingsButton.OnClick += OpenAccountSettings;
        UpdateDataNotification(Application.GetPlayerModel()?.parentUser);
    }

    /// <param name="inIsNew">Whether the family has no children yet.</param>
    public void Greet(bool inIsNew)
    {
        title.Value = UiTexts.Get(inIsNew ? "ParentHomeWelcome" : "ParentHomeTitle");
        text.Value = UiTexts.Get(inIsNew ? "ParentHomeNoChildren" : "ParentHomeText");
    }

    /// <summary>Marks the account button while the parent's details are incomplete.</summary>
    public void UpdateDataNotification(UserModel? inParentData) => settingsBubble.Warn(inParentData?.HasValidParentData != true);

    public static void OpenAccountSettings() =>
        AddressableScenesSystem.OpenScene(AddressableScenesList.ParentAccountSettings, static () => Need<ParentAccountSettingsSystem>().Open());

    public void CloseApp() => Need<ParentHomeSystem>().CloseApp();
    public void Disconnect() => Need<ParentHomeSystem>().Disconnect();
}
