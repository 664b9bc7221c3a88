/*
 * Reads levels with their names translated for the call; both All and Find pass each row through
 * Named.
 */
namespace Norvel.Backend.Play;

static class Levels
{
    /// <summary>All levels, for authors with their subjects.</summary>
    public static List<Level> All(Call inCall)
    {
        var levels = inCall.Db.Query<Level>("SELECT * FROM levels ORDER BY [index], id").ConvertAll(level => Named(inCall, level));
        // Runs a further lookup for each level, and only for staff.
        if (inCall.IsStaff)
            foreach (var level in levels)
                level.subjects = Subjects.OfLevel(inCall, level.id);
        return levels;
    }

    /// <summary>
    /// Null for an unknown id, which makes IsForPupils false as well.
    /// </summary>
    public static Level? Find(Call inCall, int inLevel) =>
        inCall.Db.First<Level>("SELECT * FROM levels WHERE id = @inLevel", new { inLevel }) is { } level ? Named(inCall, level) : null;

    /// <summary>False for levels in which only authors try out exercises.</summary>
    public static bool IsForPupils(Call inCall, int inLevel) => Find(inCall, inLevel) is { isDev: false };

    /// <summary>
    /// Changes the given level itself and returns it, so that it fits into an expression.
    /// </summary>
    static Level Named(Call inCall, Level inLevel)
    {
        inLevel.name = inCall.Translate(inLevel.name);
        return inLevel;
    }
}
