using SkiaSharp;

namespace Norvel.Ui.Scenery;

/// <summary>Three lamps that light up one after the other and go out together, as long as they are active. Shown while the user waits.</summary>
public sealed class BusyLamps : Component
{
    const float Apart = 0.3f, Round = 1.5f, Dim = 0.28f;

    readonly List<(Lamp lamp, CanvasGroup group)> lamps = [];
    float time;

    internal static BusyLamps Build(Builder inInside, LampLook inLook, float inRadius, float inArch)
    {
        var busy = inInside.Add<BusyLamps>("busy").Size(9.5f * inRadius, 3 * inRadius + inArch);
        for (var i = 0; i < 3; i++)
        {
            var lamp = busy.Inside().Add<Lamp>("lamp").At(Anchor.Center, (i - 1) * 3.33f * inRadius, i == 1 ? inArch / 2 : -inArch / 2).Size(2 * inRadius, 2 * inRadius);
            lamp.Style = inLook;
            busy.lamps.Add((lamp, lamp.Object.Add<CanvasGroup>()));
        }
        return busy;
    }

    protected override void OnEnabled()
    {
        time = 0;
        Show();
    }

    protected override void OnUpdate()
    {
        time = (time + Host.Clock.UnscaledDelta) % Round;
        Show();
    }

    void Show()
    {
        for (var i = 0; i < lamps.Count; i++)
        {
            var light = Math.Clamp(Math.Min((time - Apart * i) / 0.2f, (Round - time) / 0.25f), 0, 1);
            lamps[i].group.Alpha = Dim + (1 - Dim) * light;
        }
    }
}

/// <summary>Covers a form or a whole screen while a response is awaited. What is behind the cover stays visible, but takes no taps.</summary>
public sealed class BusyCover : Component
{
    Button cancel = null!;

    public Text Label { get; private set; } = null!;

    /// <summary>Raised when the user cancels. They can do so once <see cref="OfferToCancel"/> was called.</summary>
    public event Action? OnCancel;

    public bool IsShown
    {
        get => Object.Active;
        set
        {
            Object.Active = value;
            cancel.Object.Active = false;
        }
    }

    /// <summary>Shows the button to cancel, for users who have waited long.</summary>
    public void OfferToCancel()
    {
        cancel.Dress().Label!.Value = UiTexts.Get("ButtonCancel");
        cancel.Object.Active = true;
    }

    internal static BusyCover Build(Builder inInside, string inText, SKColor inPage)
    {
        var cover = inInside.Box("busy cover", inPage.WithAlpha(204)).Fill().Hidden().Object.Add<BusyCover>();
        var card = cover.Inside().Card("card", 40, inFloats: true).Size(440, 272);
        card.Inside().BusyLamps().At(Anchor.Center, 0, 32);
        cover.Label = card.Inside().Text("label", inText, 36, 700, Look.Ink).At(Anchor.Bottom, 0, 44).Size(400, 56);
        cover.Label.Overflow = TextOverflow.Shrink;
        cover.cancel = cover.Inside().Push("Give up", "", Look.White).Framed().LeadsOut().At(Anchor.Center, 0, -230).Width(440).Hidden();
        cover.cancel.OnClick += () => cover.OnCancel?.Invoke();
        return cover;
    }
}
