/*
 * Builds the panel for a lost connection and gives it its words. Build creates the scrim, card,
 * figure and button with empty texts. Speak fills these in and picks the look for children or
 * grown-ups, so it has to run after Build and before the panel is seen.
 */
using Norvel.App;
using Norvel.Engine;
using Norvel.Pet.Figure;
using Norvel.Ui;

namespace Norvel.Shell.PopUps;

public sealed partial class InternetLostPanel
{
    const int Order = 30;

    /// <summary>Made below the system that owns it; that object and those above it then cover the screen as well.</summary>
    public static InternetLostPanel Build(Builder inOwner)
    {
        // Goes up to the root, because the scrim fills its parent: a single small object on the
        // way would limit what it covers.
        for (var above = inOwner.Object; above != null; above = above.Parent) above.Rect.StretchToParent();
        // Starts fully transparent, so the screen isn't darkened until the scrim gets another
        // alpha.
        var scrim = inOwner.Box("InternetLost", Look.Scrim.WithAlpha(0)).Fill();
        var panel = scrim.Object.Add<InternetLostPanel>();
        panel.scrim = scrim;
        panel.Canvas.Order = Order;
        var card = scrim.Inside().Card("Card", 48).At(Anchor.Bottom).Size(1000, 440);
        card.Shadow = Look.Lifted;
        card.Object.Add<CanvasGroup>().LetPress(false);
        panel.popup = card.Rect;
        var inside = card.Inside();
        panel.tumbo = PopupLayout.Tumbo(inside);
        panel.title = inside.Text("Title", "", 60, 800, Look.Ink).At(Anchor.Top, 0, -62).Size(904, 80);
        panel.message = inside.Text("Message", "", 36, 500, Look.InkSoft).At(Anchor.Top, 0, -146).Size(904, 60);
        panel.title.Overflow = panel.message.Overflow = TextOverflow.Shrink;
        panel.retryBtn = inside.Push("Retry", "", Look.Primary, Look.Huge).At(Anchor.Bottom, 0, 50).Size(500, 128);
        return panel;
    }

    /// <summary>Children hear about their stars, grown-ups what to do.</summary>
    void Speak()
    {
        var isForChildren = PopupStyle.IsForChildren;
        // Set in both cases, so a panel that last spoke to a child loses the figure for a
        // grown-up.
        tumbo.Object.Active = isForChildren;
        if (isForChildren)
        {
            // Without a player model or a current student, variant 1 is shown.
            tumbo.Variant = Application.GetPlayerModel()?.currentStudent?.tumboId ?? 1;
            tumbo.Play(TumboState.Sad);
        }
        title.Value = UiTexts.Get("ConnectionLostTitle");
        message.Value = UiTexts.Get(isForChildren ? "ConnectionLostText" : "ConnectionLostTextAdult");
        var dress = retryBtn.Dress();
        dress.Colours = isForChildren ? Look.Primary : Look.Adult;
        dress.Label!.Value = UiTexts.Get("ButtonTryAgain");
        dress.ShowGlyph("retry", inSize: 48);
    }
}
