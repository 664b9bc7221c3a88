using Norvel.App;
using Norvel.Ui;

namespace Norvel.Accounts;

/// <summary>The button that requests another code, once the last one has had time to arrive. The seconds until then are shown beside it.</summary>
public sealed class ResendButton : SceneBehaviour
{
    const float Height = 68;

    Image clock = null!;
    Text seconds = null!;
    float left, locked;

    /// <summary>Raised at the end of the countdown. The button can sometimes be pressed earlier.</summary>
    public event Action? OnTimeUp;

    public Button button = null!;

    public bool IsWaiting { get; private set; }

    public static ResendButton Build(Builder inInside, string inName)
    {
        var resend = inInside.Add<ResendButton>(inName).Size(AccountVerbs.FormWidth, Height);
        var (inside, reading) = (resend.Inside(), Reading.Program);
        resend.button = inside.Push("New code", UiTexts.Get("SignUpCodeResend"), Look.White, new(Height, 22, 6, 30)).Framed();
        var dress = resend.button.Dress();
        var width = dress.Label!.PreferredWidth + 112;
        resend.button.Width(width).At(reading, Anchor.Left);
        dress.ShowGlyph("retry", inSize: 36);
        resend.clock = inside.Image("Clock", inInside.Host.Pictures.Glyph("clock", Look.InkSoft)).Size(36, 36).At(reading, Anchor.Left, width + 24).Untouchable();
        resend.seconds = inside.Text("Seconds", "", 30, 700, Look.InkSoft, reading.Start).Size(120, Height).At(reading, Anchor.Left, width + 70);
        resend.ShowSeconds();
        return resend;
    }

    /// <param name="inSeconds">The length of the countdown.</param>
    /// <param name="inLocked">Seconds until the button can be pressed.</param>
    public void Wait(float inSeconds, float inLocked)
    {
        (left, locked) = (inSeconds, inSeconds - inLocked);
        IsWaiting = true;
        button.Interactable = false;
        ShowSeconds();
    }

    public void Stop()
    {
        IsWaiting = false;
        button.Interactable = true;
        ShowSeconds();
    }

    protected override void OnUpdate()
    {
        if (!IsWaiting) return;
        left -= Host.Clock.UnscaledDelta;
        if (left <= locked) button.Interactable = true;
        ShowSeconds();
        if (left >= 0) return;
        Stop();
        OnTimeUp?.Invoke();
    }

    void ShowSeconds()
    {
        clock.Object.Active = seconds.Object.Active = !button.Interactable;
        var text = $"{MathF.Ceiling(left - locked)} {UiTexts.Get("TimeSecondsShort")}";
        if (!button.Interactable && seconds.Value != text) seconds.Value = text;
    }

    public override void ReleaseReferences() => OnTimeUp = null;
}
