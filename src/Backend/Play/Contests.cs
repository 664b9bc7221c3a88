namespace Norvel.Backend.Play;

/// <summary>Competitions: points of the exercises that pupils finish between two dates, beside the guests that the course brings along.</summary>
static class Contests
{
    public static Competitions Of(Call inCall, User inPupil)
    {
        var today = inCall.Now[..10];
        var answer = new Competitions();
        foreach (var competition in All(inCall).OrderBy(competition => competition.startDate, StringComparer.Ordinal))
        {
            var isOver = string.CompareOrdinal(competition.endDate, today) < 0;
            if (isOver && Rank(inCall, competition, inPupil) is { score: > 0 } result)
            {
                result.certificateUrl = Exercises.ToAddress(inCall, competition.certificate ?? "");
                answer.previousCompetitions.Insert(0, result);
            }
            else if (competition.isOngoing && answer.currentCompetition.id == 0)
            {
                answer.currentCompetitionData = Rank(inCall, competition, inPupil);
                answer.currentCompetition = competition;
            }
            else if (!isOver && !competition.isOngoing && answer.nextCompetition.id == 0)
                answer.nextCompetition = competition;
        }
        return answer;
    }

    public static List<Competition> All(Call inCall)
    {
        var (all, today) = (Documents.All(inCall, Documents.Competitions, Json.Shared.Competition), inCall.Now[..10]);
        foreach (var competition in all)
            competition.isOngoing = string.CompareOrdinal(competition.startDate, today) <= 0 && string.CompareOrdinal(competition.endDate, today) >= 0;
        return all;
    }

    /// <summary>Fills in the winners, other families' children by their first names, and answers with this pupil's own result.</summary>
    public static Result Rank(Call inCall, Competition inCompetition, User inPupil)
    {
        var pupils = inCall.Db.Query<Result>("""
            SELECT users.id, users.id AS studentId, levels.name AS level, avatarId,
                iif(parentId = @parentId, fullName, substr(trim(fullName), 1, instr(trim(fullName) || ' ', ' ') - 1)) AS studentName, sum(stars) * @PointsPerStar AS score
            FROM scores JOIN users ON users.id = pupilId JOIN levels ON levels.id = levelId
            WHERE finishedAt >= @startDate AND substr(finishedAt, 1, 10) <= @endDate
            GROUP BY users.id HAVING score > 0
            """, new { inPupil.parentId, inCompetition.startDate, inCompetition.endDate, Scores.PointsPerStar });
        inCompetition.winners = [.. inCompetition.winners.Concat(pupils).OrderByDescending(result => result.score).ThenBy(result => result.id)];
        for (var i = 0; i < inCompetition.winners.Count; i++)
        {
            var result = inCompetition.winners[i];
            result.studentRank = i + 1;
            result.displayedTitle = inCompetition.displayedTitle;
            result.endDate = inCompetition.endDate;
            result.level = inCall.Translate(result.level);
            result.gift = inCompetition.gifts.Find(gift => gift.index == result.studentRank) ?? new();
        }
        return inCompetition.winners.Find(result => result.studentId == inPupil.id) ?? new Result
        {
            studentId = inPupil.id, studentName = inPupil.fullName, avatarId = inPupil.avatarId,
            displayedTitle = inCompetition.displayedTitle, endDate = inCompetition.endDate,
            level = Levels.Find(inCall, inPupil.levelId)?.name ?? "",
        };
    }
}
