namespace Norvel.Backend.Play;

static class Subjects
{
    /// <summary>Levels and subjects that authors create have ids from this one on. Lower ids belong to the course.</summary>
    public const int FirstOfAuthors = 100;

    static readonly Dictionary<int, string> languageNames = new() { [1] = "العربية", [10] = "English", [14] = "Français" };

    /// <summary>
    /// The subjects of a level: for authors (pupil 0) all of them, for a pupil only those that have chapters, with the pupil's stars and progress.
    /// </summary>
    public static List<Subject> OfLevel(Call inCall, int inLevel, int inPupil = 0)
    {
        var subjects = inCall.Db.Query<Subject>("""
            SELECT subjects.*, levelId FROM subjects JOIN levelSubjects ON subjectId = subjects.id
            WHERE levelId = @inLevel
                AND (@inPupil = 0 OR EXISTS (SELECT 1 FROM chapters WHERE subjectId = subjects.id AND chapters.levelId = @inLevel))
            ORDER BY [index], id
            """, new { inLevel, inPupil });
        if (inPupil != 0)
        {
            var chapters = Chapters.Query(inCall.Db, $"levelId = @inLevel AND {Chapters.AreOpen}", new { inLevel, pupil = inPupil }).ToLookup(chapter => chapter.subjectId);
            foreach (var subject in subjects)
            {
                subject.isSpecial = subject.isLanguage && subject.language == inCall.Language;
                subject.isComingSoon = chapters[subject.id].All(chapter => chapter.isComingSoon);
                subject.totalStars = chapters[subject.id].Sum(chapter => chapter.totalStars);
                subject.collectedStars = chapters[subject.id].Sum(chapter => chapter.collectedStars);
                subject.progress = Chapters.Percent(chapters[subject.id].Sum(chapter => chapter.doneExercises), chapters[subject.id].Sum(chapter => chapter.totalExercises));
            }
            // In a level that authors have created, most lessons exist in one language only.
            if (inLevel < FirstOfAuthors)
                RemoveOtherLanguages(inCall.Language, subjects, chapters);
        }
        var names = subjects.CountBy(subject => inCall.Translate(subject.title)).ToDictionary();
        foreach (var subject in subjects)
        {
            var name = inCall.Translate(subject.title);
            // Of several subjects with the same name, those in other languages keep their own name, with the language behind it.
            subject.title = inPupil != 0 && names[name] > 1 && subject.language != inCall.Language ? $"{subject.title} – {languageNames[subject.language]}" : name;
            subject.description = inCall.Translate(subject.description);
        }
        return subjects;
    }

    /// <summary>
    /// The course has some subjects once for each language, with the same picture. The pupil gets the one in the program's language. Another one stays if
    /// the pupil has finished an exercise in it.
    /// </summary>
    static void RemoveOtherLanguages(int inLanguage, List<Subject> inSubjects, ILookup<int, Chapter> inChapters)
    {
        // Subjects that authors create replace none: most of them have no picture (-1) and would hide each other.
        var own = inSubjects.Where(subject => subject is { id: < FirstOfAuthors, isComingSoon: false } && subject.language == inLanguage)
            .Select(static subject => subject.iconId).ToHashSet();
        inSubjects.RemoveAll(subject => subject.language != inLanguage && own.Contains(subject.iconId)
            && inChapters[subject.id].All(static chapter => chapter is { doneExercises: 0, wasFinished: false }));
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
