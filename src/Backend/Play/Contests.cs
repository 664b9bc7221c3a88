using System.Text.Json;

namespace Norvel.Backend.Play;

/// <summary>
/// Competitions: pupils get points for the exercises that they finish between two dates, and are ranked together with the sample players of
/// the course. Some time after the last day, the results of all are stored, and stay.
/// </summary>
static class Contests
{
    /// <summary>Thousands may take part, so a pupil gets only the first places and those next to their own.</summary>
    const int FirstPlaces = 100, Neighbours = 2;

    /// <summary>
    /// The days from the last day of a competition to its results. A school's computer that had no connection can send what its pupils have finished
    /// until then. A family's own back-end runs on the same computer as the game, so nothing comes late there.
    /// </summary>
    static int DaysToReport(bool inIsShared) => inIsShared ? 7 : 1;

    public static Competitions Of(Call inCall, User inPupil)
    {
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
    /// Stores the results of competitions for all pupils, once the time for late results is over. They stay, even when the competition is deleted later.
    /// Results that were stored too early, because the clock or the last day was wrong, are deleted first: otherwise, two pupils could win the same prize.
    /// </summary>
    public static void Close(Db inDb, DateTime inNow, bool inIsShared)
    {
        var last = Clock.Text(inNow.AddDays(-DaysToReport(inIsShared)))[..10];
        inDb.Execute("DELETE FROM contestResults WHERE contestId IN (SELECT id FROM documents WHERE kind = 'competitions' AND json ->> 'endDate' > @last)", new { last });
        foreach (var json in inDb.Query<string>("""
            SELECT json FROM documents WHERE kind = 'competitions' AND json ->> 'endDate' <= @last
                AND NOT EXISTS (SELECT 1 FROM contestResults WHERE contestId = documents.id) AND EXISTS (SELECT 1 FROM contestStars WHERE contestId = documents.id AND stars > 0)
            """, new { last }))
        {
            var competition = JsonSerializer.Deserialize(json, Json.Shared.Competition)!;
            var results = Ranking(inDb, competition, int.MaxValue).FindAll(static result => result.studentId != 0);
            Describe(inDb, competition, results, 0);
            foreach (var result in results)
            {
                result.certificateUrl = competition.certificate ?? "";
                inDb.Execute("INSERT INTO contestResults (contestId, pupilId, result) VALUES (@id, @studentId, @json)",
                    new { competition.id, result.studentId, json = JsonSerializer.Serialize(result, Json.Shared.Result) });
            }
        }
    }

    /// <summary>The pupil's results, newest first. Those of competitions that aren't decided yet have only points, and the day of the decision.</summary>
    static List<Result> Results(Call inCall, User inPupil)
    {
        var results = inCall.Db.Query<Result>("""
            SELECT pupilId AS id, pupilId AS studentId, stars * @PointsPerStar AS score, json ->> 'displayedTitle' AS displayedTitle, json ->> 'endDate' AS endDate,
                date(json ->> 'endDate', @days || ' days') AS decidedOn, ifnull((SELECT name FROM levels WHERE id = @levelId), '') AS level
            FROM contestStars JOIN documents ON kind = 'competitions' AND documents.id = contestId
            WHERE pupilId = @id AND stars > 0 AND json ->> 'endDate' < @today AND NOT EXISTS (SELECT 1 FROM contestResults WHERE contestId = documents.id)
            ORDER BY json ->> 'endDate' DESC
            """, new { inPupil.id, inPupil.levelId, Scores.PointsPerStar, days = DaysToReport(inCall.Site.IsShared), today = inCall.Now[..10] });
        foreach (var result in results)
            (result.displayedTitle, result.level) = (inCall.Translate(result.displayedTitle), inCall.Translate(result.level));
        // This jumps from one competition's id to the next, because reading all rows would read the results of thousands of pupils.
        results.AddRange(inCall.Db.Query<string>("""
                WITH RECURSIVE closed(id) AS (
                    SELECT min(contestId) FROM contestResults UNION SELECT (SELECT min(contestId) FROM contestResults WHERE contestId > closed.id) FROM closed)
                SELECT result FROM closed JOIN contestResults ON contestId = closed.id AND pupilId = @id ORDER BY result ->> 'endDate' DESC
                """, new { inPupil.id }).Select(json => JsonSerializer.Deserialize(inCall.TranslateJson(json), Json.Shared.Result)!));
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
