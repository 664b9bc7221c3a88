/*
 * Builds, raises and lowers a card with four digits, and leaves to two subclasses what follows
 * once it is gone. Build must come before Initialize, which wires the button and closes the panel.
 * BindData fills the digits and OpenPanel slides the card up. A press runs Confirm, which slides
 * it down and then calls Leave: one subclass returns to the entry of the code, the other runs an
 * action its caller supplied.
 */
using Norvel.App;
using Norvel.Ui;

namespace Norvel.Accounts.SignUp;

/// <summary>A card that slides up from below and shows four digits.</summary>
public abstract class CodeCard : CardScreen
{
    const float Width = 842, Plate = 122, PlateHeight = 134, Gap = 18, Below = 1000, CloseSeconds = 0.5f;

    readonly List<Text> accessCodeText = [];

    public Button confirmButton = null!;
    public RectTransform codePopUpPanelRect = null!;

    protected abstract (float seconds, EaseType ease) Rise { get; }

    protected static T Build<T>(Builder inScene, string inName, float inHeight, string inTitleId, string inTextId, string inButtonId, string? inGlyph = null) where T : CodeCard, new()
    {
        var card = inScene.CardScreen<T>(inName, 15, Width, inHeight);
        card.codePopUpPanelRect = card.Card.Rect;
        var inside = card.Card.Inside();
        // The offset of the title from the top edge. With a glyph, the sign takes up 48 + 120 =
        // 168, so the title moves down to 184.
        var top = 40f;
        if (inGlyph != null)
        {
            var plate = inside.Box("Sign", Look.LagoonPale, 30).At(Anchor.Top, 0, -48).Size(120, 120).Untouchable();
            plate.Inside().Image("Glyph", inScene.Host.Pictures.Glyph(inGlyph, Look.Lagoon)).Size(68, 68).Untouchable();
            top = 184;
        }
        card.Title.At(Anchor.Top, 0, -top).Value = UiTexts.Get(inTitleId);
        inside.Text("Words", UiTexts.Get(inTextId), 36, 500, Look.InkSoft).At(Anchor.Top, 0, -top - 88).Size(Width - 200, 100);
        for (var i = 0; i < 4; i++)
        {
            // Centres the row: the steps are 122 + 18 = 140 wide, so the four plates lie at -210,
            // -70, 70 and 210.
            var plate = inside.Box("Digit " + i, Look.Sand, 30).At(Anchor.Top, (i - 1.5f) * (Plate + Gap), -top - 212).Size(Plate, PlateHeight).Untouchable();
            card.accessCodeText.Add(plate.Inside().Text("Digit", "", 64, 800, Look.Ink).Fill());
        }
        card.confirmButton = inside.Push("Confirm", UiTexts.Get(inButtonId), Look.Adult).LeadsOut().At(Anchor.Bottom, 0, 48).Width(Width - 96);
        return card;
    }

    public override void Initialize(Application app)
    {
        base.Initialize(app);
        confirmButton.OnClick += Confirm;
        ClosePanelImmediately();
    }

    public void BindData(string inAccessCode)
    {
        // Writes all the plates, so no digit of an earlier code remains: "12" fills two and
        // empties two. Characters after the fourth are dropped.
        for (var i = 0; i < accessCodeText.Count; i++) accessCodeText[i].Value = i < inAccessCode.Length ? inAccessCode[i..(i + 1)] : "";
    }

    public override void OpenPanel(Action? callback = null)
    {
        base.OpenPanel(callback);
        confirmButton.AwaitAnswer();
        // Starts below on each opening, because Confirm and an earlier opening leave the card
        // elsewhere.
        Card.Rect.AnchoredPosition = new(0, -Below);
        Card.Rect.MoveTo(default, Rise.seconds).Ease(Rise.ease);
    }

    void Confirm()
    {
        LetPress(false);
        // Leave runs only when the slide has ended, so closing the panel doesn't cut the movement
        // short.
        Card.Rect.MoveTo(new(0, -Below), CloseSeconds).Ease(EaseType.BackEaseIn).OnComplete(Leave);
    }

    protected abstract void Leave();
}

/// <summary>Shows the last code when no more codes can be sent.</summary>
public sealed class AccessCodePopUpPanel : CodeCard
{
    protected override (float seconds, EaseType ease) Rise => (0.9f, EaseType.BackEaseOut);

    public static AccessCodePopUpPanel Build(Builder inScene) =>
        Build<AccessCodePopUpPanel>(inScene, "Code to read", 640, "SignUpNoMoreTitle", "SignUpNoMoreText", "ButtonOk");

    /// <summary>
    /// Passes HoverGetAccess as the callback of the closing. It focuses the digits again and
    /// schedules the pointing hand.
    /// </summary>
    protected override void Leave() => ClosePanel(Need<EnterCodeSectionPanel>().HoverGetAccess);
}

/// <summary>Shows the code after it was accepted, so that the parent can write it down: from now on it is the password.</summary>
public sealed class SavePasswordPanel : CodeCard
{
    Action? confirmed;

    protected override (float seconds, EaseType ease) Rise => (0.6f, EaseType.BackEaseOut);

    public static SavePasswordPanel Build(Builder inScene) =>
        Build<SavePasswordPanel>(inScene, "Password to keep", 722, "SignUpSavePasswordTitle", "SignUpSavePasswordText", "SignUpPasswordNoted", "lock");

    public void Open(string inAccessCode, Action inConfirmed)
    {
        BindData(inAccessCode);
        confirmed = inConfirmed;
        OpenPanel();
    }

    protected override void Leave()
    {
        // Closes before the action runs, as that action may open the next screen.
        ClosePanelImmediately();
        confirmed?.Invoke();
    }
}
