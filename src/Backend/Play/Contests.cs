using System.Text.Json;

namespace Norvel.Backend.Play;

/// <summary>Competitions: points of the exercises that pupils finish between two dates, beside the guests that the course brings along. When it is over, all stays as it was then.</summary>
static class Contests
{
    public static Competitions Of(Call inCall, User inPupil)
    {
        Close(inCall);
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
    /// Writes down how the contests have ended whose last day is over. That stays, whatever becomes of the contest. Only whoever
    /// brings points later, from a device without a connection, gets a better result.
    /// </summary>
    static void Close(Call inCall)
    {
        foreach (var json in inCall.Db.Query<string>("""
            SELECT json FROM documents WHERE kind = 'competitions' AND json ->> 'endDate' < @today
                AND id IN (SELECT contestId FROM contestStars LEFT JOIN contestResults USING (contestId, pupilId)
                    GROUP BY contestId, pupilId HAVING sum(stars) * @PointsPerStar > ifnull(result ->> 'score', 0))
            """, new { today = inCall.Now[..10], Scores.PointsPerStar }))
        {
            var competition = JsonSerializer.Deserialize(json, Json.Shared.Competition)!;
            foreach (var result in Ranking(inCall.Db, competition, 0).Where(result => result.studentId != 0))
            {
                result.certificateUrl = competition.certificate ?? "";
                inCall.Db.Execute("""
                    INSERT INTO contestResults (contestId, pupilId, result) VALUES (@id, @studentId, @json)
                    ON CONFLICT DO UPDATE SET result = excluded.result WHERE excluded.result ->> 'score' > result ->> 'score'
                    """, new { competition.id, result.studentId, json = JsonSerializer.Serialize(result, Json.Shared.Result) });
            }
        }
    }

    /// <summary>The newest first. One that still goes on was closed while the clock was wrong.</summary>
    static List<Result> Results(Call inCall, User inPupil)
    {
        var results = inCall.Db.Query<string>("SELECT result FROM contestResults WHERE pupilId = @id AND result ->> 'endDate' < @today ORDER BY result ->> 'endDate' DESC",
                new { inPupil.id, today = inCall.Now[..10] })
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
            competition.isOngoing = string.CompareOrdinal(competition.startDate, today) <= 0 && string.CompareOrdinal(competition.endDate, today) >= 0;
        return all;
    }

    /// <summary>Fills in the winners and answers with this pupil's own result.</summary>
    public static Result Rank(Call inCall, Competition inCompetition, User inPupil)
    {
        inCompetition.winners = Ranking(inCall.Db, inCompetition, inPupil.parentId);
        foreach (var result in inCompetition.winners)
            result.level = inCall.Translate(result.level);
        return inCompetition.winners.Find(result => result.studentId == inPupil.id) ?? new Result
        {
            studentId = inPupil.id, studentName = inPupil.fullName, avatarId = inPupil.avatarId,
            displayedTitle = inCompetition.displayedTitle, endDate = inCompetition.endDate,
            level = Levels.Find(inCall, inPupil.levelId)?.name ?? "",
        };
    }

    /// <summary>All who have points, other families' children by their first names.</summary>
    static List<Result> Ranking(Db inDb, Competition inCompetition, int inParent)
    {
        var pupils = inDb.Query<Result>("""
            SELECT users.id, users.id AS studentId, ifnull(levels.name, '') AS level, avatarId,
                iif(parentId = @inParent, fullName, substr(trim(fullName), 1, instr(trim(fullName) || ' ', ' ') - 1)) AS studentName, sum(stars) * @PointsPerStar AS score
            FROM contestStars JOIN users ON users.id = pupilId LEFT JOIN levels ON levels.id = levelId
            WHERE contestId = @id GROUP BY users.id HAVING score > 0
            """, new { inParent, inCompetition.id, Scores.PointsPerStar });
        List<Result> ranking = [.. inCompetition.winners.Concat(pupils).OrderByDescending(result => result.score).ThenBy(result => result.id)];
        foreach (var (i, result) in ranking.Index())
        {
            result.studentRank = i + 1;
            result.displayedTitle = inCompetition.displayedTitle;
            result.endDate = inCompetition.endDate;
            result.gift = inCompetition.gifts.Find(gift => gift.index == result.studentRank) ?? new();
        }
        return ranking;
    }
}
