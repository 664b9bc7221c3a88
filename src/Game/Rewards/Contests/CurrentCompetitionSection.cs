/*
 * Shows the running contest in a tab: description and prizes, the pupil's own result below them,
 * and the ranking beside both. Build creates the parts once, and UpdateSection fills them from the
 * player models. It needs a current contest, so IsEmpty has to be false before it is called. It
 * can run again when newer records have come, and leaves the ranking where it is if the pupil has
 * scrolled it. The rows read from the winners field, which UpdateSection replaces before it sets
 * their number.
 */
using Norvel.Figure;
using Norvel.Pages;
using Norvel.Pupil;
using Norvel.Ui;
using SkiaSharp;

namespace Norvel.Rewards.Contests;

/// <summary>The current contest: its description and prizes, the ranking, and the pupil's own result.</summary>
public sealed class CurrentCompetitionSection : CompetitionSectionBase
{
    /// <summary>
    /// The width of the left column, shared by the description and the pupil's own box. The ranking
    /// starts after it, at 48 + 746 + 32 = 826.
    /// </summary>
    const float Left = 746, OwnHeight = 296;

    static readonly SKColor darkPlate = new(0xFF3E4A73), soft = new(0xFFDCE1EF);

    /// <summary>
    /// In the order in which BuildOwn adds them: place, points, last day. ShowOwn fills them by
    /// index, so both have to change together.
    /// </summary>
    readonly List<Text> facts = [];
    Text competitionTitle = null!, competitionDescription = null!, studentRankedState = null!, name = null!, year = null!;
    Image avatar = null!;
    CompetitionGiftsSection giftsSection = null!;
    RecyclingList studentsRankingHolder = null!;
    EmptyNote nobody = null!;
    Button page = null!;
    PageDialog pageDialog = null!;
    List<StudentCompetitionData> winners = [];
    /// <summary>The position to which the program has scrolled the ranking. If the ranking is at another one, the pupil has scrolled since.</summary>
    float? shownAt;

    /// <summary>
    /// A missing contest and one with an id of 0 both count as none.
    /// </summary>
    public override bool IsEmpty => Models.currentCompetition is not { id: > 0 };

    internal static CurrentCompetitionSection Build(Builder inInside)
    {
        var (section, reading) = (inInside.Add<CurrentCompetitionSection>("Now").Fill(), Reading.Program);
        // The inset at the bottom is 44 + 296 + 32 = 372, which leaves a gap of 32 above the
        // pupil's own box.
        var about = section.Inside().Card("About").Edge(reading.Of(Anchor.Left), Left, Foot + OwnHeight + 32, Top, Edge).Inside();
        section.competitionTitle = about.Text("Title", "", 52, 800, Look.Ink, reading.Start).Size(Left - 80, 72).At(reading, Anchor.UpperLeft, 40, -20);
        section.competitionDescription = about.Text("Description", "", 32, 500, Look.InkSoft, reading.Of(TextAnchor.UpperLeft)).Size(Left - 80, 130).At(reading, Anchor.UpperLeft, 40, -96);
        section.competitionTitle.Overflow = TextOverflow.Shrink;
        // The row of prizes is 652 wide, so 47 on each side centres it in the 746 of the card.
        section.giftsSection = CompetitionGiftsSection.Build(about).At(reading, Anchor.UpperLeft, 47, -242);
        section.BuildOwn(section.Inside().Box("Own", Look.Ink, 40).Size(Left, OwnHeight).At(reading, Anchor.LowerLeft, Edge, Foot).Inside());
        var card = section.Inside().Card("Ranking").Fill(reading, Edge + Left + 32, Top, Edge, Foot);
        section.studentsRankingHolder = card.Inside().List("Pupils", 12, inRightToLeft: reading.FromRight).Fill(reading, 24, 24, 18, 24);
        section.nobody = EmptyNote.Build(card.Inside(), "Nobody", TumboState.Idle, UiTexts.Get("ContestNobody"), UiTexts.Get("ContestNobodyText")).At(Anchor.Center, 0, -90);
        section.page = card.Inside().Push("Contest page", UiTexts.Get("ContestPage"), Look.White, Look.Medium).Framed().Edge(Anchor.Bottom, 88, 24, 24, 24);
        section.page.Dress().ShowGlyph("chart");
        section.pageDialog = PageDialog.Build(inInside, "Page about the contest");
        section.pageDialog.Initialize();
        // The contest is looked up at the tap, not here, so the button opens the page of the
        // contest that is current by then.
        section.page.OnClick += () => section.pageDialog.OpenPage(Models.currentCompetition!.url, UiTexts.Get("ContestPageWaiting"));
        // The callback reads the field each time it binds a row, so a new list of winners needs no
        // new Setup.
        section.studentsRankingHolder.Setup(StudentRankingHolder.Height, StudentRankingHolder.Build, (row, place) => row.BindData(section.winners[place]));
        return section;
    }

    void BuildOwn(Builder inInside)
    {
        var reading = Reading.Program;
        var plate = inInside.Box("Plate", new SKColor(0xFFFFE7AE), 28).Size(104, 104).At(reading, Anchor.UpperLeft, 32, -28).Untouchable();
        avatar = plate.Inside().Image("Avatar").Size(84, 84).Untouchable();
        name = inInside.Text("Name", "", 44, 800, Look.Paper, reading.Start).Size(Left - 192, 60).At(reading, Anchor.UpperLeft, 160, -28);
        year = inInside.Text("Year", "", 28, 600, soft, reading.Start).Size(Left - 192, 40).At(reading, Anchor.UpperLeft, 160, -88);
        name.Overflow = year.Overflow = TextOverflow.Shrink;
        studentRankedState = inInside.Text("Not in", UiTexts.Get("ContestNotIn"), 34, 700, Look.Paper, reading.Start).Edge(Anchor.Bottom, 112, 36, 36, 28);
        studentRankedState.PreferLines();
        // The plates fill the box of 746 with 32 at both ends and 18 between them: 32 + 196 + 18 =
        // 246, 246 + 196 + 18 = 460, and 460 + 254 = 714.
        foreach (var (text, width, start) in ((string, float, float)[])[("ContestPlace", 196, 32), ("ContestPoints", 196, 246), ("ContestUntil", 254, 460)])
        {
            var fact = inInside.Fact(text, UiTexts.Get(text), darkPlate, soft, Look.Paper);
            fact.Object.Parent!.Get<Box>()!.Size(width, 112).At(reading, Anchor.LowerLeft, start, 28);
            facts.Add(fact);
        }
    }

    public override void UpdateSection()
    {
        var contest = Models.currentCompetition!;
        competitionTitle.Value = contest.displayedTitle;
        competitionDescription.Value = contest.description;
        competitionDescription.PreferLines();
        giftsSection.Initialize(contest.gifts);
        // Has to be found out before the list gets its new size and number of rows, as these can
        // move the ranking without the pupil. At the first call shownAt is null, which counts as
        // not scrolled.
        var hasScrolled = shownAt is { } place && place != studentsRankingHolder.View.VerticalPosition;
        // Some contests have a web page that lists all pupils who take part.
        page.Object.Active = contest.url.Length > 0;
        // With the button for the page, the list ends above it: 24 below the button, 88 for its
        // height and 24 above make 136.
        studentsRankingHolder.Fill(Reading.Program, 24, 24, 18, page.Object.Active ? 136 : 24);
        // Must come before Count, so that rows bound for the new number find their entries in the
        // new list.
        winners = contest.winners;
        studentsRankingHolder.Count = winners.Count;
        if (!hasScrolled) ShowOwnRow();
        nobody.Object.Active = winners.Count == 0;
        nobody.Tumbo.LookLikePet();
        ShowOwn(contest, Models.currentStudent);
    }

    /// <summary>
    /// Scrolls to the pupil's own row in the ranking. If it is visible together with the first rows, the ranking starts at the top.
    /// </summary>
    void ShowOwnRow()
    {
        // FindIndex gives -1 for a pupil who isn't in the ranking. Then (-1 + 1) * height is 0,
        // which always fits, and the ranking starts at the top. At index 4, five rows with their
        // gaps have to fit into the view; otherwise the list scrolls to the pupil's row.
        var (own, view) = (winners.FindIndex(StudentRankingHolder.IsOwn), studentsRankingHolder.View);
        if ((own + 1) * (StudentRankingHolder.Height + studentsRankingHolder.Gap) > view.Rect.Height) studentsRankingHolder.ScrollTo(own);
        else view.VerticalPosition = 1;
        // Read back from the view instead of taken from the wanted value, because UpdateSection
        // compares the two for exact equality.
        shownAt = view.VerticalPosition;
    }

    /// <summary>Shows the pupil's rank and points. A pupil without points reads how to get some.</summary>
    void ShowOwn(CompetitionModel inContest, UserModel? inPupil)
    {
        // No pupil, no record and a score of 0 all give null, and the three are treated alike
        // below.
        var result = inPupil?.currentCompetitionData is { score: > 0 } own ? own : null;
        var level = inPupil.Year();
        (name.Value, year.Value) = (inPupil is { fullName.Length: > 0 } ? inPupil.fullName : UiTexts.Get("HubNoName"), level);
        avatar.ShowPortrait(inPupil?.avatarId ?? 0);
        studentRankedState.Object.Active = result == null;
        // Hides the whole plate, as the label would stay if only the value were hidden. The hint
        // and the plates share the lower part of the box, so only one of them is active.
        foreach (var fact in facts) fact.Object.Parent!.Active = result != null;
        if (result == null) return;
        facts[0].Value = Counter.Format(result.studentRank);
        facts[1].Value = Counter.Format(result.score);
        // The last day comes from the contest and not from the pupil's record.
        facts[2].Value = UiTexts.Day(inContest.endDate);
    }
}
