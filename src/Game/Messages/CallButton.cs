/*
 * Builds a wide button for one way of contact and fills it from the back-end's settings. Build
 * creates the button, puts a CallButton on it and links the two; BindData then picks the address
 * that belongs to the type and decides whether the button is visible, so it has to run before
 * Value is of use. A click hands the CallButton itself to OnClick, and a listener can read the
 * address and the kind from it.
 */
using Norvel.App;
using Norvel.Ui;
using SkiaSharp;

namespace Norvel.Messages;

/// <summary>The ways to contact the team behind the program, as the back-end's settings list them.</summary>
public enum ContactUsButtons
{
    None = 0,
    SalesPhone = 1,
    CustomerPhone = 2,
    Messenger = 3,
    Facebook = 4,
    Youtube = 5
}

/// <summary>A button for one way to contact the team behind the program. It is hidden when the settings have no address for it.</summary>
public sealed class CallButton : SceneBehaviour
{
    Text phoneText = null!;

    public event Action<CallButton>? OnClick;

    public Button button = null!;
    public ContactUsButtons type;

    /// <summary>A web address or a phone number.</summary>
    public string Value { get; private set; } = "";
    public bool IsPhone => type is ContactUsButtons.SalesPhone or ContactUsButtons.CustomerPhone;

    public static CallButton Build(Builder inInside, ContactUsButtons inType, string inTextId, string inPicture, SKColor inPlate)
    {
        var button = inInside.Push(inType.ToString(), UiTexts.Get(inTextId), Look.White, new ButtonSize(128, 32, 8, 38)).Framed().Width(744);
        var call = button.Object.Add(new CallButton { button = button, type = inType });
        var (inside, reading) = (button.Dress().Content.Inside(), Reading.Program);
        // The two phone types keep 46 units free under the title for the number; the others let
        // the title use the full height, because their address is never shown.
        var label = button.Dress().Label!.Fill(reading, 130, call.IsPhone ? 10 : 0, 84, call.IsPhone ? 46 : 0);
        label.Anchor = reading.Start;
        call.phoneText = inside.Text("Phone", "", 30, 600, Look.InkSoft, reading.Start).Fill(reading, 130, 64, 84, 12);
        var plate = inside.Image("Plate").Size(88, 88).At(reading, Anchor.Left, 18).Untouchable();
        plate.Ground = inPlate;
        plate.Corner = 24;
        plate.Inside().Image("Picture", inInside.Host.Pictures.Get(inPicture)).Size(56, 56).Untouchable();
        inside.Image("Onward", inInside.Host.Pictures.Glyph(reading.Onward, Look.InkSoft)).Size(44, 44).At(reading, Anchor.Right, -24).Untouchable();
        // OnClick is read at the time of the click, so handlers that are added after Build are
        // called too, and none after ReleaseReferences.
        button.OnClick += () => call.OnClick?.Invoke(call);
        return call;
    }

    public void BindData(RemoteConfigModel inSettings)
    {
        // A type without a setting, such as None, gets an empty address and is therefore hidden
        // below.
        Value = type switch
        {
            ContactUsButtons.SalesPhone => inSettings.phoneSales,
            ContactUsButtons.CustomerPhone => inSettings.phoneCustomerService,
            ContactUsButtons.Messenger => inSettings.messengerUrl,
            ContactUsButtons.Facebook => inSettings.facebookUrl,
            ContactUsButtons.Youtube => inSettings.youtubeUrl,
            _ => ""
        };
        if (IsPhone) phoneText.Value = Value;
        Object.Active = Value.Length > 0;
    }

    public override void ReleaseReferences() => OnClick = null;
}
