/*
 * Lists the ways to reach the people behind the program and sizes its card to fit them. Build
 * creates a button for each possible way, binds them to the settings, and derives the height of
 * the card from those that stay active. A press goes to Follow, which copies a phone number or
 * passes an address on to OpenUrl.
 */
using Norvel.App;
using Norvel.Ui;

namespace Norvel.Messages;

/// <summary>The phone numbers and web pages of the school or the team behind the program, if the settings name any.</summary>
public sealed class ContactUsPanel : CardScreen
{
    const float Top = 152, Gap = 24, Below = 48;

    public static ContactUsPanel Build(Builder inScene)
    {
        // The panel also opens over the chat, so its order is higher.
        var panel = inScene.CardScreen<ContactUsPanel>("Contact", 15, 840, 600);
        panel.Head(UiTexts.Get("ContactTitle"), 48);
        var column = panel.Card.Inside().Column("Ways", Gap).Fill(48, Top, 48, Below);
        // Without a player model, an empty configuration is bound, so the panel can still be
        // built.
        var (inside, settings) = (column.Inside(), Application.GetPlayerModel()?.remoteConfig ?? new RemoteConfigModel());
        CallButton[] ways =
        [
            CallButton.Build(inside, ContactUsButtons.CustomerPhone, "ContactHelpPhone", "telephone-receiver", Look.LeafPale),
            CallButton.Build(inside, ContactUsButtons.SalesPhone, "ContactSalesPhone", "telephone-receiver", Look.SunPale),
            CallButton.Build(inside, ContactUsButtons.Messenger, "ContactMessenger", "speech-balloon", Look.LagoonPale),
            CallButton.Build(inside, ContactUsButtons.Facebook, "ContactPage", "newspaper", Look.Subject(10).Pale),
            CallButton.Build(inside, ContactUsButtons.Youtube, "ContactVideos", "clapper-board", Look.Subject(1).Pale)
        ];
        foreach (var way in ways)
        {
            way.OnClick += panel.Follow;
            way.BindData(settings);
        }
        // There is one gap fewer than there are buttons: two give 2 * 152 - 24 = 280. None gives
        // -24, so a negative height means that there is nothing to show.
        var height = ways.Count(static way => way.Object.Active) * (128 + Gap) - Gap;
        if (height < 0)
        {
            height = 64;
            panel.Card.Inside().Text("Nobody", UiTexts.Get("ContactNone"), 36, 500, Look.Ink, Reading.Program.Start).Edge(Anchor.Top, height, 48, 48, Top).Overflow = TextOverflow.Shrink;
        }
        // With two buttons the card is 152 + 280 + 48 = 480 high.
        panel.Card.Height(Top + height + Below);
        // The column fills the card, so it is laid out after the card has its final height.
        column.Layout();
        panel.CloseWith(() => panel.ClosePanel(), inAlsoBeside: true);
        return panel;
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
        // A false result is logged and also shown, as otherwise the press would seem to do
        // nothing.
        if (ExternalAddress.Open(inAddress)) return;
        Host.Log.Error("The address of a contact was refused, or nothing opens it");
        Need<PlayerPopUpsSystem>().QuickError(UiTexts.Get("AddressFailed"));
    }
}
