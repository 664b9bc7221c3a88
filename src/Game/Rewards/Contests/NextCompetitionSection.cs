/*
 * Lays out the card of the next contest once, with empty texts, and fills it from
 * Models.nextCompetition at each UpdateSection. EventsPanel asks IsEmpty first and updates the
 * section only when a contest is there, so both have to keep to the same condition.
 */
using System.Globalization;
using Norvel.Figure;
using Norvel.Ui;
using SkiaSharp;

namespace Norvel.Rewards.Contests;

/// <summary>The next contest: what it is about, when it starts, and its prizes.</summary>
public sealed class NextCompetitionSection : CompetitionSectionBase
{
    Text competitionTitle = null!, competitionDescription = null!, starts = null!, giftsTitle = null!;
    TumboFigure tumbo = null!;
    CompetitionGiftsSection giftsSection = null!;

    /// <summary>
    /// True for null as well as for a contest whose id is 0 or less, since the pattern fits
    /// neither.
    /// </summary>
    public override bool IsEmpty => Models.nextCompetition is not { id: > 0 };

    internal static NextCompetitionSection Build(Builder inInside)
    {
        var (section, reading) = (inInside.Add<NextCompetitionSection>("Soon").Fill(0, Top, 0, Foot), Reading.Program);
        var inside = section.Inside().Card("Card", 48).Size(1324, 850).Inside();
        var plate = inside.Box("Plate", Look.Subjects[4].Pale, 32).Size(426, 802).At(reading, Anchor.Left, 24).Untouchable();
        // The hills are up to 1000 wide on a plate of 426. Without the clipping they would spill
        // over the card and its texts.
        plate.Object.Add<ClipArea>().Corner = 32;
        plate.Inside().Box("Halo", SKColors.White.WithAlpha(190), 170).Size(340, 340).At(Anchor.Top, 0, -110);
        plate.Inside().Box("Far hill", new SKColor(0xFFA8DDB2), 420).Size(900, 840).At(Anchor.Bottom, 120, -590);
        plate.Inside().Box("Hill", new SKColor(0xFF85CB93), 420).Size(1000, 840).At(Anchor.Bottom, -140, -650);
        section.tumbo = plate.Inside().Tumbo("Tumbo").At(Anchor.Top, 0, -250).Size(340, 358);
        section.competitionTitle = inside.Text("Title", "", 56, 800, Look.Ink, reading.Start).Size(780, 80).At(reading, Anchor.UpperLeft, 498, -28);
        section.starts = inside.Text("Starts", "", 34, 700, Look.Lagoon, reading.Start).Size(780, 50).At(reading, Anchor.UpperLeft, 498, -108);
        section.competitionDescription = inside.Text("Description", "", 36, 500, Look.InkSoft, reading.Of(TextAnchor.UpperLeft)).Size(780, 260).At(reading, Anchor.UpperLeft, 498, -176);
        section.giftsTitle = inside.Text("Gifts title", UiTexts.Get("ContestGifts"), 40, 800, Look.Ink, reading.Start).Size(780, 56).At(reading, Anchor.LowerLeft, 498, 324);
        section.giftsSection = CompetitionGiftsSection.Build(inside).At(reading, Anchor.LowerLeft, 506, 48);
        // Title and start have a box of fixed size, so a long text gets smaller instead of running
        // into what lies below.
        section.competitionTitle.Overflow = section.starts.Overflow = TextOverflow.Shrink;
        return section;
    }

    public override void UpdateSection()
    {
        // Not null here, because IsEmpty was false when EventsPanel made the call.
        var contest = Models.nextCompetition!;
        // Repeated at each update, so the figure follows a pet whose look has changed since the
        // card was built.
        tumbo.LookLikePet();
        competitionTitle.Value = contest.displayedTitle;
        starts.Value = string.Format(CultureInfo.InvariantCulture, UiTexts.Get("ContestStarts"), UiTexts.Day(contest.startDate, inWithYear: true));
        // A contest without a start date hides the whole line, as the sentence would have a gap
        // where the day belongs.
        starts.Object.Active = contest.startDate.Length > 0;
        competitionDescription.Value = contest.description;
        competitionDescription.PreferLines();
        // Without gifts the heading goes too. The section below gets the list even when it is
        // empty, so that it doesn't depend on this check.
        giftsTitle.Object.Active = contest.gifts.Count > 0;
        giftsSection.Initialize(contest.gifts);
    }
}
