using System.Numerics;
using Norvel.App;
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Accounts;

/// <summary>
/// The program's own server sends no real text messages. The codes appear on a telephone in the lower corner of the screen, until
/// they are used or ten minutes old, or the user taps on the telephone.
/// </summary>
public sealed class SampleTelephone : AppSystem
{
    /// <summary>The sort order: above messages and everything else that covers the screen.</summary>
    const int Order = 35;
    const float Width = 320, Height = 328, Frame = 20, Edge = 40, Seconds = 0.4f, Lifetime = 600;

    Box? body;
    Text title = null!, code = null!, owner = null!;
    string phone = "";

    /// <param name="inPhone">The phone number, with the prefix of its country.</param>
    /// <param name="inCode">The code; empty once it was used.</param>
    public void Show(string inPhone, string inCode)
    {
        if (inCode.Length == 0)
        {
            PutAway();
            return;
        }
        if (!body.IsAlive()) body = Host.Build(Object, Build);
        code.Value = inCode;
        phone = inPhone;
        body.Object.Active = true;
        Speak();
        var place = body.Rect.AnchoredPosition;
        body.Rect.AnchoredPosition = place - new Vector2(0, Height);
        body.Rect.MoveTo(place, Seconds).Ease(EaseType.SineEaseOut);
        CallLater(nameof(Lifetime), PutAway, Lifetime);
    }

    /// <summary>
    /// Updates texts and position to the current language. The telephone belongs to no scene, so a change of language must call this.
    /// </summary>
    public void Speak()
    {
        if (!body.IsAlive() || !body.Object.Active) return;
        Host.Tweens.Kill(body.Rect);
        title.Value = UiTexts.Get("SignUpCodeTitle");
        owner.Value = UiTexts.Get("SampleMessage") + "\n" + PhoneText.Write(phone);
        title.Anchor = Reading.Program.Start;
        body.At(Reading.Program, Anchor.LowerLeft, Edge);
    }

    public void PutAway()
    {
        CancelCall(nameof(Lifetime));
        if (!body.IsAlive() || !body.Object.Active) return;
        body.Rect.MoveTo(body.Rect.AnchoredPosition - new Vector2(0, Height), Seconds).OnComplete(() => body.Object.Active = false);
    }

    Box Build(Builder inOwner)
    {
        inOwner.Object!.CoverScreen();
        var telephone = inOwner.Box("Telephone", Look.Ink, 50).Size(Width, Height);
        telephone.Shadow = Look.Lifted;
        telephone.Object.Add<Canvas>().Order = Order;
        // The telephone's display continues below the edge of the window.
        var screen = telephone.Inside().Box("Screen", Look.Cream, 32).Fill(Frame, Frame, Frame, -60).Untouchable();
        telephone.Inside().Box("Ear", Look.Ink, 6).At(Anchor.Top, 0, -32).Size(80, 12).Untouchable();
        var message = screen.Inside().Box("Message", Look.LagoonPale, 30).Edge(Anchor.Top, 164, 16, 16, 42).Untouchable();
        title = message.Inside().Text("Title", "", 28, 600, Look.Ink).Edge(Anchor.Top, 40, 24, 24, 10);
        title.Overflow = TextOverflow.Shrink;
        code = message.Inside().Text("Code", "", 72, 800, Look.Ink).Edge(Anchor.Top, 92, 16, 16, 50);
        owner = screen.Inside().Text("Owner", "", 26, 600, Look.InkSoft).Edge(Anchor.Top, 72, 8, 8, 214);
        owner.Overflow = TextOverflow.Shrink;
        var button = telephone.Object.Add<Button>();
        // A tap on the telephone must not take the focus from the field in which the parent types the code.
        button.TakesFocus = false;
        button.OnClick += PutAway;
        return telephone;
    }

    public override void ReleaseReferences() => body = null;
}
