/*
 * Lets a parent pick one phone account from a list. Build lays out the card and Initialize wires
 * its two fixed ways out. Open then fills in the rows and callbacks for the current question, so
 * it must come after both. A tap leads through Leave, which closes the panel and runs the matching
 * callback.
 */
using Norvel.App;
using Norvel.Ui;

namespace Norvel.Accounts.SignIn;

/// <summary>The digits of a phone have accounts in several countries. The parent says which number is theirs, or that it isn't among them.</summary>
public sealed class AccountChoicePanel : CardScreen
{
    const float Width = 842, Edge = 48, Top = 204, Row = 128, Below = 172;
    /// <summary>The room for it beside the rows, on both sides.</summary>
    const float Bar = 30;
    const int MostRows = 4;

    ScrollView accounts = null!;
    Text words = null!;
    Button none = null!;
    Action? signUp, back;

    public static AccountChoicePanel Build(Builder inScene)
    {
        var panel = inScene.CardScreen<AccountChoicePanel>("Several accounts", 14, Width, 900);
        var inside = panel.Card.Inside();
        panel.words = inside.Text("Words", "", 34, 500, Look.InkSoft).Edge(Anchor.Top, 52, 56, 56, 120);
        panel.words.Overflow = TextOverflow.Shrink;
        panel.accounts = inside.Scroll("Accounts");
        panel.none = inside.Link("None").At(Anchor.Bottom, 0, 48).Width(Width - 2 * Edge);
        return panel;
    }

    public override void Initialize(Application app)
    {
        base.Initialize(app);
        // The lambdas read the fields when they run, so handlers added once here use the callbacks
        // of the latest Open.
        CloseWith(() => Leave(back));
        none.OnClick += () => Leave(signUp);
        ClosePanelImmediately();
    }

    /// <param name="inSignUp">None of them is the parent's.</param>
    /// <param name="inBack">The number may need correcting.</param>
    public void Open(List<PhoneAccount> inAccounts, Action<PhoneAccount> inChosen, Action inSignUp, Action inBack)
    {
        (signUp, back) = (inSignUp, inBack);
        // ToList makes a copy, so removing the rows of an earlier call can't disturb the loop.
        foreach (var old in accounts.Content.Object.Children.ToList()) old.Destroy();
        for (var i = 0; i < inAccounts.Count; i++)
        {
            // Each pass needs a local of its own: the click handler runs after the loop, when i
            // already equals inAccounts.Count.
            var account = inAccounts[i];
            accounts.Content.Object.Inside().Push("Account " + i, PhoneText.Write(account.phone, account.countryId), Look.White).Framed()
                .Edge(Anchor.Top, 104, Bar, 0, i * Row + 4).OnClick += () => Leave(() => inChosen(account));
        }
        accounts.Content.Height = inAccounts.Count * Row;
        // With two accounts, 256 units show and the card is 204 + 256 + 172 = 632 high. With six,
        // the view stops at 512 and the card at 888, and the content of 768 scrolls.
        var shown = MathF.Min(inAccounts.Count, MostRows) * Row;
        accounts.Edge(Anchor.Top, shown, Edge - Bar, Edge - Bar, Top);
        Card.Rect.Height = Top + shown + Below;
        accounts.VerticalPosition = 1;
        OpenPanel();
    }

    /// <summary>
    /// Closes first, so that a panel opened by the callback isn't followed by this closing. Without
    /// a callback it only closes.
    /// </summary>
    void Leave(Action? inThen)
    {
        ClosePanel();
        inThen?.Invoke();
    }

    public override void UpdateLanguageLayout()
    {
        base.UpdateLanguageLayout();
        Head(UiTexts.Get("SignInWhich"));
        words.Value = UiTexts.Get("SignInWhichText");
        words.Anchor = Reading.Program.Start;
        none.Dress().Label!.Value = UiTexts.Get("SignInWhichNone");
    }

    public override void ReleaseReferences()
    {
        base.ReleaseReferences();
        signUp = back = null;
    }
}
