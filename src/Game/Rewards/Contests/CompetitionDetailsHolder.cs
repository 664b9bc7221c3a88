/*
 * Shows one result of a past contest as a card with medal, place, points, certificate and prize.
 * Build lays out the parts once and connects the certificate button; BindData then fills them from
 * a StudentCompetitionData. It also stores the address that OpenCertificateLink opens, so a tap
 * belongs to the result that was bound last. The prize is a ClickableGift, which handles its own
 * tap.
 */
using System.Globalization;
using Norvel.App;
using Norvel.Ui;
using SkiaSharp;

namespace Norvel.Rewards.Contests;

/// <summary>The result of a child in a past contest.</summary>
public sealed class CompetitionDetailsHolder : SceneBehaviour
{
    /// <summary>
    /// Build doesn't set this height on the card, but the medal's plate relies on it: 404 - 48 =
    /// 356 leaves 24 above and below.
    /// </summary>
    public const float Height = 404;
    /// <summary>
    /// Where the texts begin: the medal's plate ends at 24 + 300 = 324, and 40 stay free.
    /// </summary>
    const float Start = 364;

    static readonly SKColor pale = new(0xFFF3EFFC);

    Image medal = null!;
    Text competitionTitle = null!, student = null!, competitionRank = null!, pointsText = null!, decided = null!;
    Button certificateLink = null!;
    ClickableGift giftButton = null!;
    string certificateURL = "";

    internal static CompetitionDetailsHolder Build(Builder inInside)
    {
        var (card, reading) = (inInside.Card("Result"), Reading.Program);
        var inside = card.Inside();
        // The text is both the name of the object and the key of its label. The returned Text is
        // the value alone, so the size and place go to its parent, the plate.
        Text Fact(string inText, float inStart)
        {
            var fact = inside.Fact(inText, UiTexts.Get(inText), pale, Look.InkSoft, Look.Ink);
            fact.Object.Parent!.Get<Box>()!.Size(210, 108).At(reading, Anchor.UpperLeft, inStart, -164);
            return fact;
        }
        var holder = card.Object.Add(new CompetitionDetailsHolder
        {
            medal = inside.Box("Plate", Look.SunPale, 28).Size(300, Height - 48).At(reading, Anchor.Left, 24).Untouchable().Inside().Image("Medal").Size(200, 200).Untouchable(),
            competitionTitle = inside.Text("Title", "", 52, 800, Look.Ink, reading.Start).Edge(reading, Anchor.Top, 72, Start, 290, 22),
            student = inside.Text("Pupil", "", 32, 600, Look.InkSoft, reading.Start).Edge(reading, Anchor.Top, 46, Start, 290, 96),
            competitionRank = Fact("ContestPlace", Start),
            pointsText = Fact("ContestPoints", Start + 230),
            certificateLink = inside.Push("Certificate", UiTexts.Get("ContestCertificate"), Look.White, new ButtonSize(84, 28, 7, 36)).Framed().At(reading, Anchor.LowerLeft, Start, 28),
            decided = inside.Text("Decided", "", 34, 700, Look.Lagoon, reading.Start).Edge(reading, Anchor.Bottom, 84, Start, 44, 28),
            giftButton = ClickableGift.Build(inside).At(reading, Anchor.UpperRight, -44, -44)
        });
        var dress = holder.certificateLink.Dress();
        // The width follows the label, as its length depends on the language. The label's insets
        // below take 84 + 20 = 104 of the 140, and 36 are spare. The 84 hold the scroll, which
        // ends at 26 + 48 = 74.
        holder.certificateLink.Width(dress.Label!.PreferredWidth + 140);
        dress.Content.Inside().Image("Scroll", inInside.Host.Pictures.Get("scroll")).Size(48, 48).At(reading, Anchor.Left, 26).Untouchable();
        dress.Label.Fill(reading, 84, 0, 20, 0);
        holder.competitionTitle.Overflow = holder.student.Overflow = holder.decided.Overflow = TextOverflow.Shrink;
        holder.certificateLink.OnClick += holder.OpenCertificateLink;
        return holder;
    }

    /// <summary>
    /// Sets all parts that depend on the result, the empty ones too, so nothing of an earlier
    /// result stays on the card.
    /// </summary>
    public void BindData(StudentCompetitionData inResult)
    {
        competitionTitle.Value = inResult.displayedTitle;
        // A contest that is held each year always ends on the same day.
        student.Value = string.Join(" · ", ((string[])[inResult.studentName, inResult.level, UiTexts.Day(inResult.endDate, inWithYear: true)]).Where(static part => part.Length > 0));
        // On a common back-end, results of other computers may still come.
        var isDecided = inResult.decidedOn.Length == 0;
        // A day in decidedOn means that the rank is still open: the card then shows dots and that
        // day instead of a number. The points are shown in both cases.
        competitionRank.Value = isDecided ? Counter.Format(inResult.studentRank) : "…";
        decided.Value = isDecided ? "" : string.Format(CultureInfo.InvariantCulture, UiTexts.Get("ContestDecided"), UiTexts.Day(inResult.decidedOn));
        pointsText.Value = Counter.Format(inResult.score);
        medal.Picture = Host.Pictures.Get(inResult.studentRank switch { 1 => "1st-place-medal", 2 => "2nd-place-medal", 3 => "3rd-place-medal", _ => "sports-medal" });
        certificateURL = inResult.certificateUrl;
        certificateLink.Object.Active = certificateURL.Length > 0;
        // A result without a prize has an index of 0 here, which hides the tile.
        giftButton.Initialize(inResult.gift);
    }

    public void OpenCertificateLink()
    {
        // Open returns false for an address that it refuses. The pupil then gets a message, and
        // the log entry leaves the address out.
        if (ExternalAddress.Open(certificateURL)) return;
        Host.Log.Error("The address of a certificate was refused");
        Need<PlayerPopUpsSystem>().Toast(UiTexts.Get("ContestNoCertificate"), Host.Pictures.Get("warning"));
    }

    public override void ReleaseReferences() { }
}
