/*
 * Shows the privacy policy in a card and hands the parent's decision to the callback given to
 * Open. Initialize connects both buttons to Answer, which closes the dialog and passes on true or
 * false. The callback is kept in a field until the next Open replaces it.
 */
using Norvel.App;
using Norvel.Exercises;
using Norvel.Ui;

namespace Norvel.Accounts.SignUp;

/// <summary>Shows the privacy policy, which the parent accepts or refuses.</summary>
public sealed class PolicyDialog : CardScreen
{
    const float Width = 842, Height = 920, Edge = 48;

    Action<bool>? answered;
    LongText text = null!;

    public Button agree = null!, disagree = null!;

    public static PolicyDialog Build(Builder inScene)
    {
        var dialog = inScene.CardScreen<PolicyDialog>("Privacy policy", 14, Width, Height);
        var (inside, reading) = (dialog.Card.Inside(), Reading.Program);
        dialog.Head(UiTexts.Get("SignUpPrivacyTitle"), Edge);
        dialog.text = LongText.Build(inside, "Policy", 34, 500, Look.Ink).Fill(Edge, 132, Edge, 200);
        dialog.disagree = inside.Push("Disagree", UiTexts.Get("SignUpPrivacyRefuse"), Look.White).Framed().At(reading, Anchor.LowerLeft, Edge, Edge).Width(356);
        dialog.agree = inside.Push("Agree", UiTexts.Get("SignUpPrivacyAccept"), Look.Adult).At(reading, Anchor.LowerRight, -Edge, Edge).Width(366);
        // Closing this way bypasses Answer, so the callback isn't called and the caller learns of
        // no decision.
        dialog.CloseWith(() => dialog.ClosePanel());
        return dialog;
    }

    public override void Initialize(Application app)
    {
        base.Initialize(app);
        agree.OnClick += () => Answer(true);
        disagree.OnClick += () => Answer(false);
        ClosePanelImmediately();
    }

    public void Open(Action<bool> inAnswered)
    {
        answered = inAnswered;
        OpenPanel();
        var ofSchool = Application.GetPlayerModel()!.remoteConfig?.privacyText;
        // Puts the configured text after the general one, separated by an empty line. If it is
        // null or empty, the general text stands alone, without trailing line breaks.
        text.Show(UiTexts.Get("SignUpPrivacyText") + (string.IsNullOrEmpty(ofSchool) ? "" : "\n\n" + ofSchool), inReading: Reading.Program);
    }

    void Answer(bool inIsAgreed)
    {
        ClosePanel();
        answered?.Invoke(inIsAgreed);
    }
}
