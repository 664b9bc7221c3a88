using Norvel.Accounts.Care;
using Norvel.Accounts.Children;
using Norvel.App;
using Norvel.Messages;
using Norvel.Presentation;
using Norvel.Ui;
using Norvel.Ui.Scenery;

namespace Norvel.Accounts;

/// <summary>The background, title and header of the parent's home. The children are shown by <see cref="StudentListPanel"/>.</summary>
public sealed class ParentHomePanel : AppPanel
{
    /// <summary>The sort order of the header: above the forms that the parent has to complete before seeing the children.</summary>
    public const int HeadOrder = 3;
    const float ToolEdge = 48, ToolGap = 16;

    Wordmark wordmark = null!;
    CanvasGroup tools = null!;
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
        panel.wordmark = head.Inside().Wordmark(68);
        panel.tools = head.Inside().Group("Tools").Fill();
        panel.tools.Object.Add(HeadTabs);
        // The buttons are added in reading order. Their row ends at the edge of the screen, so UpdateLanguageLayout places the last one first.
        panel.accountSettingsButton = panel.tools.Inside().Push("Account", "", Look.White, new ButtonSize(88, 28, 7, 32));
        panel.settingsBubble = panel.accountSettingsButton.Badge();
        panel.disconnectButton = panel.tools.Inside().Tool("Sign out", "exit");
        panel.closeButton = panel.tools.Inside().Tool("Close", "close");
        var words = inside.Group("Words").Edge(Anchor.Center, 1080, StudentListPanel.Edge, StudentListPanel.Edge).Inside();
        panel.title = words.Line(panel, "ParentHomeTitle", 227, 68, 800, Look.Ink);
        panel.text = words.Line(panel, "ParentHomeText", 296, 36, 500, Look.InkSoft);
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
        title.Get<LanguageSetter>()!.textId = inIsNew ? "ParentHomeWelcome" : "ParentHomeTitle";
        text.Get<LanguageSetter>()!.textId = inIsNew ? "ParentHomeNoChildren" : "ParentHomeText";
        UpdateLanguageLayout();
    }

    /// <summary>Marks the account button while the parent's details are incomplete.</summary>
    public void UpdateDataNotification(UserModel? inParentData) => settingsBubble.Warn(inParentData?.HasValidParentData != true);

    public static void OpenAccountSettings() =>
        AddressableScenesSystem.OpenScene(AddressableScenesList.ParentAccountSettings, static () => Need<ParentAccountSettingsSystem>().Open());

    public override void UpdateLanguageLayout()
    {
        base.UpdateLanguageLayout();
        var reading = Reading.Program;
        wordmark.At(reading, Anchor.UpperLeft, 66, -50);
        settingsBubble.Arrange();
        disconnectButton.Dress().Picture!.Mirrored = reading.FromRight;
        var account = accountSettingsButton.Dress();
        account.Label!.Value = UiTexts.Get("ParentHomeAccount");
        accountSettingsButton.Width(account.Label.PreferredWidth + 110);
        account.ShowGlyph("user");
        var end = ToolEdge;
        foreach (var tool in tools.Object.Children.Reverse())
        {
            // The buttons for help and settings need room between the account button and those to sign out and close.
            if (tool == accountSettingsButton.Object) end += ChatSupportButton.Width;
            tool.Rect.Object.Get<Button>()!.At(reading, Anchor.UpperRight, -end, -40);
            end += tool.Rect.Width + ToolGap;
        }
    }

    public void CloseApp() => Need<ParentHomeSystem>().CloseApp();
    public void Disconnect() => Need<ParentHomeSystem>().Disconnect();
}
