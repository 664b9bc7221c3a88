using Norvel.App;
using Norvel.Ui;

namespace Norvel.Messages;

/// <summary>The phone numbers and web pages of the team behind the program.</summary>
public sealed class ContactUsPanel : CardScreen
{
    const float Top = 152, Gap = 24, Below = 48;

    static readonly Dictionary<ContactUsButtons, string> texts = new()
    {
        [ContactUsButtons.CustomerPhone] = "ContactHelpPhone", [ContactUsButtons.SalesPhone] = "ContactSalesPhone", [ContactUsButtons.Messenger] = "ContactMessenger",
        [ContactUsButtons.Facebook] = "ContactPage", [ContactUsButtons.Youtube] = "ContactVideos"
    };

    readonly List<CallButton> callOptions = [];
    ColumnGroup objectsHolder = null!;

    public static ContactUsPanel Build(Builder inScene)
    {
        // The panel also opens over the chat, so its order is higher.
        var panel = inScene.CardScreen<ContactUsPanel>("Contact", 15, 840, 600);
        panel.objectsHolder = panel.Card.Inside().Column("Ways", Gap).Fill(48, Top, 48, Below);
        var ways = panel.objectsHolder.Inside();
        panel.callOptions.AddRange(
        [
            CallButton.Build(ways, ContactUsButtons.CustomerPhone, "telephone-receiver", Look.LeafPale),
            CallButton.Build(ways, ContactUsButtons.SalesPhone, "telephone-receiver", Look.SunPale),
            CallButton.Build(ways, ContactUsButtons.Messenger, "speech-balloon", Look.LagoonPale),
            CallButton.Build(ways, ContactUsButtons.Facebook, "newspaper", Look.Subject(10).Pale),
            CallButton.Build(ways, ContactUsButtons.Youtube, "clapper-board", Look.Subject(1).Pale)
        ]);
        foreach (var way in panel.callOptions) way.OnClick += panel.Follow;
        panel.CloseWith(() => panel.ClosePanel(), inAlsoBeside: true);
        return panel;
    }

    public override void UpdateLanguageLayout()
    {
        base.UpdateLanguageLayout();
        Head(UiTexts.Get("ContactTitle"), 48);
        var settings = Application.GetPlayerModel()?.remoteConfig ?? new RemoteConfigModel();
        foreach (var way in callOptions)
        {
            way.BindData(settings);
            way.Arrange(UiTexts.Get(texts[way.type]));
        }
        var shown = callOptions.Count(static way => way.Object.Active);
        Card.Height(Top + shown * (128 + Gap) - Gap + Below);
        objectsHolder.Layout();
    }

    /// <summary>Opens a web page, or copies a phone number, because computers rarely make calls.</summary>
    void Follow(CallButton inWay)
    {
        var popups = Need<PlayerPopUpsSystem>();
        if (inWay.IsPhone)
        {
            Host.WriteClipboard(inWay.Value);
            popups.Toast(UiTexts.Get("ContactCopied"), Host.Pictures.Glyph("check", Look.Paper));
        }
        else OpenUrl(inWay.Value);
    }

    void OpenUrl(string inAddress)
    {
        if (ExternalAddress.Open(inAddress)) return;
        Host.Log.Error("The address of a contact was refused, or nothing opens it");
        Need<PlayerPopUpsSystem>().QuickError(UiTexts.Get("AddressFailed"));
    }
}
