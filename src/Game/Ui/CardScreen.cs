using Norvel.App;
using SkiaSharp;

namespace Norvel.Ui;

/// <summary>
/// A screen on a card, over the darkened one behind it. It fades like every panel, and can be pressed once it has come.
/// Its layout begins with <see cref="CardScreenVerb.CardScreen{T}"/>.
/// </summary>
public abstract class CardScreen : AppPanel
{
    const float Edge = 56;

    CanvasGroup front = null!;
    Button? cross;
    SceneObject? opener;

    /// <summary>Darkens the screen behind and takes the taps on it.</summary>
    protected Box Ground { get; private set; } = null!;
    protected Box Card { get; private set; } = null!;
    protected Text Title { get; private set; } = null!;

    internal void PutTogether(Box inGround, float inWidth, float inHeight)
    {
        Ground = inGround;
        front = inGround.Inside().Group("Front").Fill();
        Card = front.Inside().Card("Card", 48).At(Anchor.Center).Size(inWidth, inHeight);
        Card.Shadow = Look.Lifted;
        Title = Card.Inside().Text("Title", "", 60, 800, Look.Ink).At(Anchor.Top, 0, -30).Size(inWidth - 2 * Edge, 84);
        Title.Overflow = TextOverflow.Shrink;
    }

    /// <summary>Gives the card a cross, which the Escape key presses too. It lies over what the card holds by then.</summary>
    /// <param name="inAlsoBeside">A tap beside the card does the same.</param>
    protected Button CloseWith(Action inLeave, bool inAlsoBeside = false)
    {
        cross = Card.Inside().Tool("Close", "close").LeadsOut().Framed();
        cross.OnClick += inLeave;
        PlaceCross();
        if (inAlsoBeside) CloseBeside(inLeave);
        return cross;
    }

    protected void CloseBeside(Action inLeave)
    {
        var beside = front.Inside().Button("Beside", SKColors.Transparent).Fill();
        beside.Object.SiblingIndex = 0;
        beside.TakesFocus = false;
        beside.OnClick += inLeave;
    }

    void PlaceCross() => cross?.At(Reading.Program, Anchor.UpperRight, -40, -36);

    /// <summary>Puts the title where reading begins and the cross opposite, in the direction of the moment.</summary>
    /// <param name="inStart">Leaves room for a picture before the title.</param>
    protected void Head(string inTitle, float inStart = Edge)
    {
        var reading = Reading.Program;
        Title.Value = inTitle;
        Title.Anchor = reading.Start;
        Title.Size(Card.Rect.Width - inStart - 152, 84).At(reading, Anchor.UpperLeft, inStart, -30);
        PlaceCross();
    }

    /// <summary>Whether the card can be pressed, for screens that bring it and take it away in their own manner.</summary>
    protected void LetPress(bool inMay) => front.LetPress(inMay);
    protected void LetPressSoon() => front.LetPressSoon();

    public override void OpenPanelImmediately()
    {
        base.OpenPanelImmediately();
        front.LetPressSoon();
    }

    public override void OpenPanel(Action? callback = null)
    {
        base.OpenPanel(callback);
        front.LetPressSoon();
    }

    /// <summary>Opens it from something, with which it goes.</summary>
    public void OpenFrom(Component? inOpener, Action? callback = null)
    {
        opener = inOpener?.Object;
        OpenPanel(callback);
    }

    public override void ClosePanel(Action? callback = null)
    {
        front.LetPress(false);
        base.ClosePanel(callback);
    }

    /// <summary>Closes what was opened from here, and from that again. Whatever goes, or shows something else from now on, calls it first.</summary>
    public static void CloseFrom(SceneObject inPlace)
    {
        foreach (var screen in Application.Panels.OfType<CardScreen>().Where(screen => screen.IsOpen && screen.opener?.IsWithin(inPlace) == true))
        {
            screen.ClosePanel();
            CloseFrom(screen.Object);
        }
    }
}

public static class CardScreenVerb
{
    /// <summary>Ground, card, title and order of a screen that lies over others.</summary>
    /// <param name="inOrder">Above 5 for what opens over a scene's own panels, above 20 only for what covers the pop-ups too.</param>
    public static T CardScreen<T>(this Builder inScene, string inName, int inOrder, float inWidth, float inHeight) where T : CardScreen, new()
    {
        var ground = inScene.Box(inName, Look.Scrim).Fill();
        var screen = ground.Object.Add<T>();
        screen.Canvas.Order = inOrder;
        screen.PutTogether(ground, inWidth, inHeight);
        return screen;
    }
}
