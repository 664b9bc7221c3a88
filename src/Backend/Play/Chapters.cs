namespace Norvel.Backend.Play;

static class Chapters
{
    public const int StarsPerExercise = 3;

    /// <summary>The SQL condition for chapters that pupils can open. Only these count towards their progress and rewards.</summary>
    public const string AreOpen = "chapters.isUnlocked";

    /// <summary>Returns chapters without their exercises. The condition is constant SQL; the values contain its parameters and the pupil's id.</summary>
    public static List<Chapter> Query(Db inDb, string inCondition, object inValues)
    {
        var chapters = inDb.Query<Chapter>($"""
            SELECT chapters.*, subjects.language, count(playable.id) AS totalExercises,
                sum(EXISTS (SELECT 1 FROM questions WHERE exerciseId = playable.id AND isComplete AND templateId NOT IN ({Kinds.Pages}))) * {StarsPerExercise} AS totalStars,
                total(stars) AS collectedStars, total(isDone) AS doneExercises, total(time) AS totalTime, total(totalMistakes) AS nbMistakes,
                chapters.id IN (SELECT chapterId FROM finishedChapters WHERE pupilId = @pupil) AS wasFinished
            FROM chapters JOIN subjects ON subjects.id = subjectId
            LEFT JOIN playable ON chapterId = chapters.id
            LEFT JOIN scores ON exerciseId = playable.id AND pupilId = @pupil
            WHERE {inCondition}
            GROUP BY chapters.id ORDER BY chapters.[index], chapters.id
            """, inValues);
        foreach (var chapter in chapters)
        {
            chapter.progress = Percent(chapter.doneExercises, chapter.totalExercises);
            chapter.isDone = chapter.totalExercises > 0 && chapter.doneExercises == chapter.totalExercises;
            chapter.isComingSoon = chapter.totalExercises == 0;
        }
        return chapters;
    }

    public static Chapter? Find(Db inDb, int inChapter, int inPupil = 0) =>
        Query(inDb, "chapters.id = @inChapter", new { inChapter, pupil = inPupil }).FirstOrDefault();

    /// <summary>The chapter as a pupil plays it.</summary>
    public static Chapter ForPlay(Call inCall, int inChapter)
    {
        var chapter = Find(inCall.Db, inChapter, inCall.Pupil.id);
        if (chapter is null || chapter.levelId != inCall.Pupil.levelId)
            throw Refused.NotFound();
        chapter.exercises = Exercises.Query(inCall, "id IN (SELECT id FROM playable WHERE chapterId = @inChapter)", new { inChapter });
        foreach (var exercise in chapter.exercises)
            exercise.score = Scores.Of(inCall, exercise.id);
        return chapter;
    }

    /// <summary>The chapter as authors edit it, including disabled and empty exercises.</summary>
    public static Chapter ForEditing(Call inCall, int inChapter)
    {
        var chapter = Find(inCall.Db, inChapter) ?? throw Refused.NotFound();
        chapter.exercises = Exercises.Query(inCall, "chapterId = @inChapter", new { inChapter });
        return chapter;
    }

    /// <summary>Rounds down to one decimal, so that only a complete chapter or subject has 100.</summary>
    public static double Percent(int inDone, int inAll) => inAll == 0 ? 0 : 1000L * inDone / inAll / 10.0;
}
