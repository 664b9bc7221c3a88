using System.Text.Json;

namespace Norvel.Backend.Play;

/// <summary>
/// Competitions: pupils get points for the exercises that they finish between two dates, and are ranked together with the sample players of
/// the course. After the last day the results are stored and stay.
/// </summary>
static class Contests
{
    /// <summary>Thousands may take part, so a pupil gets only the first places and those next to their own.</summary>
    const int FirstPlaces = 100, Neighbours = 2;
    /// <summary>After the end of a competition, results that come within this time can still win it.</summary>
    static readonly TimeSpan TimeToReport = TimeSpan.FromDays(7);

    public static Competitions Of(Call inCall, User inPupil)
    {
        Close(inCall, inPupil);
        var (answer, today) = (new Competitions { previousCompetitions = Results(inCall, inPupil) }, inCall.Now[..10]);
        foreach (var competition in All(inCall).OrderBy(competition => competition.startDate, StringComparer.Ordinal))
            if (competition.isOngoing && answer.currentCompetition.id == 0)
            {
                answer.currentCompetitionData = Rank(inCall, competition, inPupil);
                answer.currentCompetition = competition;
            }
            else if (string.CompareOrdinal(competition.startDate, today) > 0 && answer.nextCompetition.id == 0)
                answer.nextCompetition = competition;
        return answer;
    }

    /// <summary>
    /// Stores the results of competitions whose last day is over. They stay, even when the competition is deleted later. Ranking everybody
    /// is slow, so it happens only at the first request after the end, and when the calling pupil has more points than stored: a device
    /// without a connection may send results late. A week after the end, the prizes are handed out: from then on, late results bring points and a
    /// certificate, but no better place and no prize.
    /// </summary>
    static void Close(Call inCall, User inPupil)
    {
        foreach (var json in inCall.Db.Query<string>("""
            SELECT json FROM documents WHERE kind = 'competitions' AND json ->> 'endDate' < @today AND (
                NOT EXISTS (SELECT 1 FROM contestResults WHERE contestId = documents.id) AND EXISTS (SELECT 1 FROM contestStars WHERE contestId = documents.id AND stars > 0)
                OR (SELECT stars * @PointsPerStar FROM contestStars WHERE contestId = documents.id AND pupilId = @pupil)
                    > ifnull((SELECT result ->> 'score' FROM contestResults WHERE contestId = documents.id AND pupilId = @pupil), 0))
            """, new { today = inCall.Now[..10], pupil = inPupil.id, Scores.PointsPerStar }))
        {
            var competition = JsonSerializer.Deserialize(json, Json.Shared.Competition)!;
            var known = inCall.Db.Query<Result>("""
                SELECT pupilId AS studentId, result ->> 'score' AS score, result ->> 'studentRank' AS studentRank FROM contestResults WHERE contestId = @id
                """, new { competition.id }).ToDictionary(result => result.studentId);
            var ranking = Ranking(inCall.Db, competition, int.MaxValue);
            var better = ranking.FindAll(result => result.studentId != 0 && result.score > (known.GetValueOrDefault(result.studentId)?.score ?? 0));
            var isFinal = known.Count > 0 && string.CompareOrdinal(competition.endDate, Clock.Text(inCall.Time - TimeToReport)[..10]) < 0;
            if (isFinal)
                better.ForEach(result => result.studentRank = known.GetValueOrDefault(result.studentId)?.studentRank ?? ranking.Count);
            Describe(inCall.Db, competition, better, 0);
            foreach (var result in better)
            {
                // Among few participants, even the last place could have a prize.
                if (isFinal && !known.ContainsKey(result.studentId))
                    result.gift = new();
                result.certificateUrl = competition.certificate ?? "";
                inCall.Db.Execute("INSERT OR REPLACE INTO contestResults (contestId, pupilId, result) VALUES (@id, @studentId, @json)",
                    new { competition.id, result.studentId, json = JsonSerializer.Serialize(result, Json.Shared.Result) });
            }
        }
    }

    /// <summary>The pupil's results, newest first. Those of competitions that haven't ended are left out: the clock was wrong when they were stored.</summary>
    static List<Result> Results(Call inCall, User inPupil)
    {
        // This jumps from one competition's id to the next, because reading all rows would read the results of thousands of pupils.
        var results = inCall.Db.Query<string>("""
                WITH RECURSIVE closed(id) AS (
                    SELECT min(contestId) FROM contestResults UNION SELECT (SELECT min(contestId) FROM contestResults WHERE contestId > closed.id) FROM closed)
                SELECT result FROM closed JOIN contestResults ON contestId = closed.id AND pupilId = @id
                    WHERE result ->> 'endDate' < @today ORDER BY result ->> 'endDate' DESC
                """, new { inPupil.id, today = inCall.Now[..10] })
            .ConvertAll(json => JsonSerializer.Deserialize(inCall.TranslateJson(json), Json.Shared.Result)!);
        foreach (var result in results)
        {
            (result.studentName, result.avatarId) = (inPupil.fullName, inPupil.avatarId);
            result.certificateUrl = Exercises.ToAddress(inCall, result.certificateUrl);
        }
        return results;
    }

    public static List<Competition> All(Call inCall)
    {
        var (all, today) = (Documents.All(inCall, Documents.Competitions, Json.Shared.Competition), inCall.Now[..10]);
        foreach (var competition in all)
        {
            competition.url = Exercises.ToAddress(inCall, competition.url);
            competition.isOngoing = string.CompareOrdinal(competition.startDate, today) <= 0 && string.CompareOrdinal(competition.endDate, today) >= 0;
        }
        return all;
    }

    /// <summary>Fills in the competition's winners and returns this pupil's own result.</summary>
    public static Result Rank(Call inCall, Competition inCompetition, User inPupil)
    {
        inCompetition.winners = Ranking(inCall.Db, inCompetition, FirstPlaces, inPupil.id);
        Describe(inCall.Db, inCompetition, inCompetition.winners, inPupil.parentId);
        foreach (var result in inCompetition.winners)
            result.level = inCall.Translate(result.level);
        return inCompetition.winners.Find(result => result.studentId == inPupil.id) ?? new Result
        {
            studentId = inPupil.id, studentName = inPupil.fullName, avatarId = inPupil.avatarId,
            displayedTitle = inCompetition.displayedTitle, endDate = inCompetition.endDate,
            level = Levels.Find(inCall, inPupil.levelId)?.name ?? "",
        };
    }

    /// <summary>Ranks the sample players and all pupils that have points. Returns the first places and those next to the given pupil.</summary>
    static List<Result> Ranking(Db inDb, Competition inCompetition, int inPlaces, int inPupil = 0)
    {
        var ranking = inDb.Query<Result>("""
            WITH ranking AS (SELECT *, row_number() OVER (ORDER BY score DESC, id) AS studentRank FROM (
                SELECT value ->> 'id' AS id, 0 AS studentId, value ->> 'score' AS score
                FROM documents JOIN json_each(documents.json, '$.winners') WHERE kind = 'competitions' AND documents.id = @id
                UNION ALL SELECT pupilId, pupilId, stars * @PointsPerStar FROM contestStars WHERE contestId = @id AND stars > 0))
            SELECT * FROM ranking WHERE studentRank <= @inPlaces OR abs(studentRank - (SELECT studentRank FROM ranking WHERE studentId = @inPupil)) <= @Neighbours
            ORDER BY studentRank
            """, new { inCompetition.id, Scores.PointsPerStar, inPlaces, inPupil, Neighbours });
        foreach (var sample in inCompetition.winners)
            if (ranking.FindIndex(result => result.studentId == 0 && result.id == sample.id) is >= 0 and var i)
                (sample.studentRank, ranking[i]) = (ranking[i].studentRank, sample);
        return ranking;
    }

    /// <summary>
    /// Fills in the participants' names and levels, and their prizes. Other families see only the first names of a family's first four children, because
    /// more names could form a sentence.
    /// </summary>
    static void Describe(Db inDb, Competition inCompetition, List<Result> inResults, int inParent)
    {
        var pupils = inDb.Query<Result>("""
            SELECT users.id, ifnull(levels.name, '') AS level, avatarId,
                iif(parentId = @inParent, fullName, iif((SELECT count(*) FROM users AS older
                    WHERE older.parentId = users.parentId AND older.id < users.id) < 4, firstName(fullName), '')) AS studentName
            FROM users LEFT JOIN levels ON levels.id = levelId WHERE users.id IN @ids
            """, new { inParent, ids = inResults.Select(result => result.studentId) }).ToDictionary(pupil => pupil.id);
        foreach (var result in inResults)
        {
            if (pupils.GetValueOrDefault(result.studentId) is { } pupil)
                (result.studentName, result.level, result.avatarId) = (pupil.studentName, pupil.level, pupil.avatarId);
            result.displayedTitle = inCompetition.displayedTitle;
            result.endDate = inCompetition.endDate;
            result.gift = inCompetition.gifts.Find(gift => gift.index == result.studentRank) ?? new();
        }
    }
}
