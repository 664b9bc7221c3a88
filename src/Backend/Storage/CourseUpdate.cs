using System.Text.RegularExpressions;
using Norvel.Backend.Editing;

namespace Norvel.Backend.Storage;

/// <summary>
/// Replaces the stored course by a newer one. What authors have written stays as it is, and pupils keep all results, also those in deleted
/// exercises.
/// </summary>
static partial class CourseUpdate
{
    // The columns that refer to a voice or a picture.
    static readonly (string Table, string Column)[] Voices =
    [
        ("questions", "mainQuestionVocalId"), ("questions", "subQuestionVocalId"), ("questions", "successVocalId"), ("fields", "textAVocal"),
        ("fields", "textBVocal"), ("situations", "vocalTitleId"), ("situations", "vocalNameId"),
    ];
    static readonly (string Table, string Column)[] Pictures =
    [
        ("subjects", "iconId"), ("chapters", "iconId"), ("questions", "successIconId"), ("fields", "iconA"), ("fields", "iconB"), ("situations", "iconId"),
        ("users", "avatarId"),
    ];

    [GeneratedRegex(@"\d+")]
    private static partial Regex Number();

    public static void Run(Db inDb, Course inCourse, string inStamp, string inNow)
    {
        if (inCourse.edition > 0 && inDb.First<long>("SELECT edition FROM course") > inCourse.edition)
            throw new OtherDataException();
        var own = Shipped.FindOwn(inDb);
        var knownLevels = inDb.Query<int>("SELECT id FROM levels");
        var (levels, subjects, chapters) = (own["levels"].ToHashSet(), own["subjects"].ToHashSet(), own["chapters"].ToHashSet());
        // Chapters that authors have written keep their level and subject, even if the new course no longer has them.
        subjects.UnionWith(Used("SELECT subjectId FROM chapters WHERE id IN @chapters").Except(inCourse.subjects.Select(subject => subject.id)));
        levels.UnionWith(Used("SELECT levelId FROM chapters WHERE id IN @chapters UNION SELECT levelId FROM levelSubjects WHERE subjectId IN @subjects")
            .Except(inCourse.levels.Select(level => level.id)));
        var types = Used("SELECT chapterTypeId FROM chapters WHERE id IN @chapters").Except(inCourse.chapterTypes.Select(type => type.id)).ToList();
        Action[] putBack = [Places.Remember(inDb, "levels", levels), Places.Remember(inDb, "subjects", subjects), Places.Remember(inDb, "chapters", chapters)];
        // A school that has had contests of its own hasn't held those of the course. Adding them after their end would give its children results.
        var held = inDb.Query<int>("SELECT id FROM documents WHERE kind = 'competitions'");
        inCourse.competitions.RemoveAll(contest => string.CompareOrdinal(contest.endDate, inNow[..10]) < 0 && !held.Contains(contest.id));
        var icons = inDb.Query<IconRow>("SELECT * FROM icons");
        var numbers = NewNumbers(icons, inCourse.icons);
        inDb.Execute("""
            PRAGMA defer_foreign_keys = ON;
            DELETE FROM chapters WHERE id NOT IN @chapters;
            DELETE FROM chapterTypes WHERE id NOT IN @types;
            DELETE FROM levelSubjects WHERE subjectId NOT IN @subjects;
            DELETE FROM subjects WHERE id NOT IN @subjects;
            DELETE FROM levels WHERE id NOT IN @levels;
            DELETE FROM course; DELETE FROM shipped; DELETE FROM icons; DELETE FROM clips;
            -- A contest in which pupils take part goes on, also when the new course lacks it. With other secrets, no family or author
            -- could read what their devices have stored.
            DELETE FROM documents WHERE kind <> @FamilySecret AND (kind <> 'competitions' OR id NOT IN (SELECT contestId FROM contestStars))
            """, new { levels, subjects, chapters, types, Documents.FamilySecret });
        // Until the new course is added below, the tables contain only what authors have written.
        DropVoices(inDb, [.. inCourse.clips.Select(clip => clip.id)]);
        MovePictures(inDb, numbers);

        var seeding = new Seeding(inDb, inNow);
        seeding.MarkExams(inCourse);
        // A subject that stays keeps the levels that authors have chosen for it. Only the levels that the new course adds get it, too.
        foreach (var subject in inCourse.subjects.Where(subject => subjects.Contains(subject.id)))
            foreach (var level in subject.levels.Except(knownLevels))
                inDb.Execute("INSERT INTO levelSubjects (levelId, subjectId) VALUES (@level, @id)", new { level, subject.id });
        inCourse.levels.RemoveAll(level => levels.Contains(level.id));
        inCourse.subjects.RemoveAll(subject => subjects.Contains(subject.id));
        inCourse.chapters.RemoveAll(chapter => chapters.Contains(chapter.id));
        seeding.Add(inCourse, inStamp);
        foreach (var put in putBack)
            put();
        foreach (var records in own)
            inDb.Execute("DELETE FROM shipped WHERE kind = @Key AND id IN @ids", new { records.Key, ids = records.AsEnumerable() });
        foreach (var icon in icons)
            inDb.Execute("UPDATE icons SET name = iif(picture <> @picture OR replace(@name, '-', ' ') = replace(@picture, '-', ' '), name, @name), addedAt = @addedAt WHERE id = @number",
                new { icon.name, icon.picture, icon.addedAt, number = numbers[icon.id] });
        // The authors' questions may have lost a voice or a picture. The judge needs the new course's settings, which exist by now.
        Judge.Update(inDb, "exerciseId IN (SELECT id FROM exercises WHERE chapterId IN @chapters)", new { chapters });

        List<int> Used(string inSql) => inDb.Query<int>(inSql, new { chapters, subjects });
    }

    /// <summary>Removes all references to voices that the new course no longer has, which also removes their buttons.</summary>
    static void DropVoices(Db inDb, HashSet<int> inClips)
    {
        foreach (var (table, column) in Voices)
            inDb.Execute($"UPDATE {table} SET {column} = 0 WHERE {column} NOT IN @inClips", new { inClips });
        foreach (var field in inDb.Query<Field>("SELECT * FROM fields WHERE audioData <> ''"))
        {
            field.audioData = Number().Replace(field.audioData, clip => inClips.Contains(Form.ToNumber(clip.Value)) ? clip.Value : "0");
            inDb.Execute("UPDATE fields SET audioData = @audioData WHERE id = @id", new { field.id, field.audioData });
        }
    }

    /// <summary>
    /// Maps the id of each old picture to its id in the new course. A deleted picture is replaced by the one that the new course has added under
    /// the same id. If there is none, it gets 0 (no picture): an old picture that was only renumbered to this id is no replacement.
    /// </summary>
    static Dictionary<int, int> NewNumbers(List<IconRow> inOld, List<CourseIcon> inNew)
    {
        var byName = inNew.ToDictionary(icon => (icon.category, icon.name), icon => icon.id);
        var old = inOld.Select(Picture).ToHashSet();
        var added = inNew.Where(icon => !old.Contains((icon.category, icon.name))).Select(icon => icon.id).ToHashSet();
        return inOld.ToDictionary(icon => icon.id, icon => byName.TryGetValue(Picture(icon), out var number) ? number : added.Contains(icon.id) ? icon.id : 0);

        static (string, string) Picture(IconRow inIcon) => (inIcon.family, inIcon.picture);
    }

    static void MovePictures(Db inDb, Dictionary<int, int> inNumbers)
    {
        var pairs = $"[{string.Join(',', inNumbers.Where(static pair => pair.Key != pair.Value).Select(static pair => $"[{pair.Key},{pair.Value}]"))}]";
        inDb.Execute("CREATE TEMP TABLE moved (old INTEGER PRIMARY KEY, new INTEGER); INSERT INTO moved SELECT value ->> 0, value ->> 1 FROM json_each(@pairs)", new { pairs });
        foreach (var (table, column) in Pictures)
            inDb.Execute($"UPDATE {table} SET {column} = new FROM moved WHERE {column} = old");
        inDb.Execute("DROP TABLE moved");
    }
}
