namespace Norvel.Backend.Play;

static class Subjects
{
    /// <summary>The subjects of a level, with the stars and progress of one pupil, or without them if the pupil is 0.</summary>
    public static List<Subject> OfLevel(Call inCall, int inLevel, int inPupil = 0)
    {
        var subjects = inCall.Db.Query<Subject>("""
            SELECT subjects.*, levelId FROM subjects JOIN levelSubjects ON subjectId = subjects.id
            WHERE levelId = @inLevel ORDER BY [index], id
            """, new { inLevel });
        foreach (var subject in subjects)
            (subject.title, subject.description) = (inCall.Translate(subject.title), inCall.Translate(subject.description));
        if (inPupil == 0)
            return subjects;
        var chapters = Chapters.Query(inCall.Db, $"levelId = @inLevel AND {Chapters.AreOpen}", new { inLevel, pupil = inPupil }).ToLookup(chapter => chapter.subjectId);
        foreach (var subject in subjects)
        {
            subject.isComingSoon = chapters[subject.id].All(chapter => chapter.isComingSoon);
            subject.totalStars = chapters[subject.id].Sum(chapter => chapter.totalStars);
            subject.collectedStars = chapters[subject.id].Sum(chapter => chapter.collectedStars);
            subject.progress = Chapters.Percent(chapters[subject.id].Sum(chapter => chapter.doneExercises), chapters[subject.id].Sum(chapter => chapter.totalExercises));
        }
        return subjects;
    }

    // When no level is asked for, a subject gets the first level that teaches it.
    const string WithFirstLevel = "SELECT subjects.*, ifnull((SELECT min(levelId) FROM levelSubjects WHERE subjectId = subjects.id), 0) AS levelId FROM subjects ";

    public static List<Subject> All(Db inDb) => inDb.Query<Subject>(WithFirstLevel + "ORDER BY [index], id");

    public static Subject? Find(Db inDb, int inSubject) => inDb.First<Subject>(WithFirstLevel + "WHERE id = @inSubject", new { inSubject });

    /// <summary>The chapter groups of a subject, with their chapters.</summary>
    public static List<ChapterType> Groups(Call inCall, int inLevel, int inSubject, int inPupil = 0)
    {
        var types = inCall.Db.Query<ChapterType>("SELECT * FROM chapterTypes ORDER BY [index], id");
        foreach (var type in types)
        {
            type.name = inCall.Translate(type.name);
            type.chapters = ChaptersOfGroup(inCall.Db, inLevel, inSubject, type.id, inPupil);
        }
        return types;
    }

    public static List<Chapter> ChaptersOfGroup(Db inDb, int inLevel, int inSubject, int inType, int inPupil = 0) =>
        Chapters.Query(inDb, "levelId = @inLevel AND subjectId = @inSubject AND chapterTypeId = @inType", new { inLevel, inSubject, inType, pupil = inPupil });
}
