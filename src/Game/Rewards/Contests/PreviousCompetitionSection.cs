/*
 * Lists the pupil's past results in cards that are reused while scrolling. Build tells the list
 * how high a card is, how to make one and how to fill it, so UpdateSection only has to set the
 * count.
 */
using Norvel.Ui;

namespace Norvel.Rewards.Contests;

/// <summary>The pupil's results in past contests.</summary>
public sealed class PreviousCompetitionSection : CompetitionSectionBase
{
    RecyclingList mainHolder = null!;

    /// <summary>
    /// Read anew at each use. Without a pupil or a list it is empty, which makes IsEmpty true.
    /// </summary>
    static List<StudentCompetitionData> Results => Models.currentStudent?.previousCompetitions ?? [];
    public override bool IsEmpty => Results.Count == 0;

    internal static PreviousCompetitionSection Build(Builder inInside)
    {
        var (section, reading) = (inInside.Add<PreviousCompetitionSection>("Before").Edge(Anchor.Bottom, 0).Fill(0, Top, 0, 0), Reading.Program);
        section.mainHolder = section.Inside().List("Results", 32, inRightToLeft: reading.FromRight).Edge(Anchor.Center, 0);
        section.mainHolder.Fill(reading, 160, 0, 130, Foot);
        section.mainHolder.Setup(CompetitionDetailsHolder.Height, CompetitionDetailsHolder.Build, static (card, place) => card.BindData(Results[place]));
        return section;
    }

    public override void UpdateSection() => mainHolder.Count = Results.Count;
}
