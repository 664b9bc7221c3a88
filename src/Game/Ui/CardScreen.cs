using Norvel.App;
using SkiaSharp;

namespace Norvel.Ui;

/// <summary>
/// A screen on a card, over a darkened background. It fades like every panel, and ignores presses
/// for a moment when it opens. Its layout begins with <see cref="CardScreenVerb.CardScreen{T}"/>.
/// </summary>
public abstract class CardScreen : AppPanel
{
    const float Edge = 56;

    CanvasGroup front = null!;
    Button? cross;
    SceneObject? opener;

    /// <summary>Darkens the screen behind the card, and takes the taps on it.</summary>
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

    /// <summary>
    /// Adds a close button to the card, which the Escape key presses, too. It is drawn above everything that the card contains so far.
    /// </summary>
    /// <param name="inAlsoBeside">Whether a tap beside the card does the same.</param>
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

    /// <summary>
    /// Sets the title, and places it where reading begins, with the close button on the other side. Uses the current reading direction.
    /// </summary>
    /// <param name="inStart">The distance from the edge to the title, which is larger if a picture comes first.</param>
    protected void Head(string inTitle, float inStart = Edge)
    {
        var reading = Reading.Program;
        Title.Value = inTitle;
        Title.Anchor = reading.Start;
        Title.Size(Card.Rect.Width - inStart - 152, 84).At(reading, Anchor.UpperLeft, inStart, -30);
        PlaceCross();
    }

    /// <summary>Sets whether the card can be pressed. For screens that open and close with an animation of their own.</summary>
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

    /// <summary>Opens the screen from an object, so that <see cref="CloseFrom"/> can close it together with that object.</summary>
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

    /// <summary>
    /// Closes the screens that were opened from this object or from a part of it, and those opened from them.
    /// Call it before the object is closed or shows something else.
    /// </summary>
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
    /// <summary>Creates a screen that lies over others, with its background, card, title and drawing order.</summary>
    /// <param name="inOrder">
    /// The drawing order: 10 or more for a screen over a scene's own panels, above 20 only for one that covers the pop-ups, too.
    /// </param>
    public static T CardScreen<T>(this Builder inScene, string inName, int inOrder, float inWidth, float inHeight) where T : CardScreen, new()
    {
        var ground = inScene.Box(inName, Look.Scrim).Fill();
        var screen = ground.Object.Add<T>();
        screen.Canvas.Order = inOrder;
        screen.PutTogether(ground, inWidth, inHeight);
        return screen;
    }
}
