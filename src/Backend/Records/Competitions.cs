/*
 * Groups competitions with results; each field starts as an empty list or new object, not as null.
 */
namespace Norvel.Backend.Records;

sealed class Competitions
{
    public List<Result> previousCompetitions = [];
    public Competition currentCompetition = new(), nextCompetition = new();
    public Result currentCompetitionData = new();
}

sealed class CompetitionUpdate
{
    public Competition currentCompetition = new();
    public Result currentCompetitionData = new();
}
