/*
 * Build creates the card's parts and connects its buttons, and OpenStorePanel then fills them for
 * each announcement, so Build has to come first. The address is only stored at that point. A press
 * on the store button passes it on, and a failure is logged and shown in a pop-up.
 */
using Norvel.Figure;
using Norvel.Ui;

namespace Norvel.PopUps;

/// <summary>Announces a new version. If the current one is too old, the panel can't be closed.</summary>
public sealed class VersionComparerPanel : CardScreen
{
    const float Width = 840, Height = 560;

    Text message = null!;
    TumboFigure tumbo = null!;
    Button checkStore = null!, closeBtn = null!;
    string _storeURL = "";

    public static VersionComparerPanel Build(Builder inScene)
    {
        var panel = inScene.CardScreen<VersionComparerPanel>("Version", 16, Width, Height);
        panel.Card.At(Anchor.Center, 0, -60);
        var inside = panel.Card.Inside();
        panel.tumbo = inside.Tumbo("Tumbo").Size(210, 220).At(Anchor.Top, 0, 174);
        panel.tumbo.TakesTaps = false;
        panel.tumbo.Object.Find("shadow")!.Active = false;
        panel.message = inside.Text("Message", "", 36, 500, Look.InkSoft, TextAnchor.UpperCenter).Edge(Anchor.Top, 130, 100, 100, 164);
        panel.message.Overflow = TextOverflow.Shrink;
        panel.checkStore = inside.Push("Get", "", Look.Adult).At(Anchor.Bottom, 0, 64).Width(600);
        panel.checkStore.OnClick += panel.OpenStore;
        panel.closeBtn = panel.CloseWith(() => panel.ClosePanel());
        return panel;
    }

    public void OpenStorePanel(string inAddress, string inMessage, bool inIsOutdated)
    {
        _storeURL = inAddress;
        // Splits only at the first line break: "A\nB\nC" gives the title "A" and the message
        // "B\nC". Without a line break, the message stays empty.
        var lines = inMessage.Split('\n', 2);
        Title.Value = lines[0];
        // The title is 744 wide when the close button is hidden, and 540 when it is shown.
        Title.Size(Width - (inIsOutdated ? 96 : 300), 84).At(Anchor.Top, 0, -76);
        message.Value = lines.Length > 1 ? lines[1] : "";
        checkStore.Dress().Label!.Value = UiTexts.Get(inIsOutdated ? "VersionGet" : "VersionLook");
        closeBtn.Object.Active = !inIsOutdated;
        tumbo.Play(inIsOutdated ? TumboState.Idle : TumboState.Happy);
        OpenPanel(() => checkStore.AwaitAnswer());
    }

    /// <summary>
    /// Neither result closes the card, so the user can press the button again.
    /// </summary>
    void OpenStore()
    {
        if (ExternalAddress.Open(_storeURL)) return;
        Host.Log.Error("The address of the new version was refused, or nothing opens it");
        Need<PlayerPopUpsSystem>().QuickError(UiTexts.Get("AddressFailed"));
    }
}
