/*
 * Selects icons by where they are used: in a family, a level or a chapter. Each selection is a
 * condition on the icons table that goes through Query, and most are wrapped in an IconData.
 * Avatars also decides for each icon whether it is unlocked.
 */
namespace Norvel.Backend.Play;

static class Icons
{
    public static IconData OfFamily(Db inDb, string inFamily) => new(Query(inDb, "family = @inFamily", new { inFamily }));

    /// <summary>
    /// Covers the icons of the level's subjects and those of its chapters.
    /// </summary>
    public static IconData OfLevel(Db inDb, int inLevel) => new(Query(inDb, """
        id IN (SELECT iconId FROM subjects JOIN levelSubjects ON subjectId = subjects.id WHERE levelId = @inLevel
            UNION SELECT iconId FROM chapters WHERE levelId = @inLevel)
        """, new { inLevel }));

    /// <summary>
    /// The questions of the chapter are picked once as "asked"; their success icons, both icons of
    /// their fields and those of their situations are then collected.
    /// </summary>
    public static IconData OfChapter(Db inDb, int inChapter) => new(Query(inDb, """
        id IN (WITH asked AS (SELECT questions.* FROM questions JOIN exercises ON exercises.id = exerciseId WHERE chapterId = @inChapter)
            SELECT successIconId FROM asked
            UNION SELECT iconA FROM fields JOIN asked ON asked.id = questionId
            UNION SELECT iconB FROM fields JOIN asked ON asked.id = questionId
            UNION SELECT iconId FROM situations JOIN asked ON asked.id = questionId)
        """, new { inChapter }));

    /// <summary>All avatars. With a pupil's counters, those that the pupil has earned are unlocked, too.</summary>
    public static IconData Avatars(Db inDb, Achievements? inPupil = null)
    {
        // Requirement type 0 is open to everyone. Other types need counters and a progress of at
        // least 1; without counters they stay locked.
        var avatars = OfFamily(inDb, "avatars");
        foreach (var avatar in avatars.icons)
            avatar.isUnlocked = avatar.requirementType == 0
                || (inPupil is not null && Requirements.Progress(inPupil, avatar.requirementType, avatar.requiredAmount) >= 1);
        return avatars;
    }

    public static Dictionary<int, Icon> ById(Db inDb, string inFamily) =>
        Query(inDb, "family = @inFamily", new { inFamily }).ToDictionary(icon => icon.id);

    /// <param name="inFirst">What the icons are sorted by before their id, such as "name, ".</param>
    public static List<Icon> Query(Db inDb, string inCondition, object inValues, string inEnd = "", string inFirst = "") =>
        inDb.Query<Icon>($"SELECT * FROM icons WHERE {inCondition} ORDER BY {inFirst}id {inEnd}", inValues);
}
