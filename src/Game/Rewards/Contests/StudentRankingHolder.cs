/*
 * Builds a row of the ranking once and fills it anew for each result that BindData gets. The medal
 * and the numbered place share the left end of the row, and exactly one of them is active.
 */
using Norvel.App;
using Norvel.Pupil;
using Norvel.Ui;
using SkiaSharp;

namespace Norvel.Rewards.Contests;

/// <summary>A row of the ranking: a pupil who takes part, with rank, points and prize.</summary>
public sealed class StudentRankingHolder : Component
{
    public const float Height = 104;

    static readonly SKColor first = new(0xFFFFF8E8);
    /// <summary>
    /// In order of rank, from the first. The length also decides how many ranks get a medal instead
    /// of a number.
    /// </summary>
    static readonly string[] medals = ["1st-place-medal", "2nd-place-medal", "3rd-place-medal"];

    Box ground = null!, place = null!, plate = null!;
    Image medal = null!, studentAvatar = null!;
    Text studentName = null!, studentLevel = null!, nbPoints = null!, rankOrder = null!;
    ClickableGift gift = null!;

    internal static StudentRankingHolder Build(Builder inInside)
    {
        var ground = inInside.Box("Pupil", SKColors.Transparent, 28).Untouchable();
        var (inside, reading) = (ground.Inside(), Reading.Program);
        var place = inside.Box("Place", Look.Sand, 32).Size(64, 64).At(reading, Anchor.Left, 24).Untouchable();
        var plate = inside.Box("Plate", Look.SunPale, 24).Size(80, 80).At(reading, Anchor.Left, 112).Untouchable();
        var row = ground.Object.Add(new StudentRankingHolder
        {
            ground = ground, place = place, plate = plate,
            medal = inside.Image("Medal").Size(72, 72).At(reading, Anchor.Left, 20).Untouchable(),
            studentAvatar = plate.Inside().Image("Avatar").Size(64, 64).Untouchable(),
            studentName = inside.Text("Name", "", 40, 800, Look.Ink, reading.Start).Edge(reading, Anchor.Top, 54, 216, 300, 8),
            studentLevel = inside.Text("Year", "", 27, 600, Look.InkSoft, reading.Start).Edge(reading, Anchor.Bottom, 38, 216, 300, 8),
            nbPoints = inside.Text("Points", "", 44, 800, Look.Ink, reading.End).Size(170, 54).At(reading, Anchor.UpperRight, -120, -8),
            rankOrder = place.Inside().Text("Number", "", 32, 800, Look.Ink).Fill(4, 0, 4, 0),
            gift = ClickableGift.BuildSmall(inside).At(reading, Anchor.Right, -18)
        });
        // No field keeps this label, because its text is the same for every pupil.
        inside.Text("Label", UiTexts.Get("ContestPoints"), 26, 600, Look.InkSoft, reading.End).Size(170, 38).At(reading, Anchor.LowerRight, -120, 8);
        row.studentName.Overflow = row.studentLevel.Overflow = row.nbPoints.Overflow = row.rankOrder.Overflow = TextOverflow.Shrink;
        return row;
    }

    /// <summary>
    /// The check for a positive id comes first, so a result without a pupil is nobody's own and the
    /// player model isn't asked for. When nobody is chosen as the current pupil, the comparison
    /// with null is false.
    /// </summary>
    internal static bool IsOwn(StudentCompetitionData inResult) => inResult.studentId > 0 && inResult.studentId == Application.GetPlayerModel()!.currentStudent?.id;

    /// <summary>
    /// A row can pass from one pupil to another, so every part that shows is set again, including
    /// those that are switched off.
    /// </summary>
    public void BindData(StudentCompetitionData inResult)
    {
        var rank = inResult.studentRank;
        // Ranks 1 to 3 have a medal. Rank 0 and ranks from 4 on show the number.
        var hasMedal = rank > 0 && rank <= medals.Length;
        // The pupil's own row comes before the medal: at rank 2 it has the colour of the own row
        // and still shows its medal.
        ground.Color = IsOwn(inResult) ? Look.LagoonPale : hasMedal ? first : SKColors.Transparent;
        medal.Object.Active = hasMedal;
        place.Object.Active = !hasMedal;
        // Only within the check, since rank 0 would ask for index -1. Rank 3 takes index 2.
        if (hasMedal) medal.Picture = Host.Pictures.Get(medals[rank - 1]);
        rankOrder.Value = Counter.Format(rank);
        // The remainder keeps the index within the list when there are more avatars than subjects:
        // with 6 subjects, avatar 8 would get the colour at index 2.
        plate.Color = Look.Subjects[inResult.avatarId % Look.Subjects.Count].Pale;
        studentAvatar.ShowPortrait(inResult.avatarId);
        studentName.Value = inResult.studentName.Length > 0 ? inResult.studentName : UiTexts.Get("PupilNoName");
        studentLevel.Value = inResult.level;
        nbPoints.Value = Counter.Format(inResult.score);
        gift.Initialize(inResult.gift);
    }
}
