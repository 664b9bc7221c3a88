/*
 * Checks the real content in TestContent.Folder, not invented samples, so a change to a lesson, a
 * contest or a picture can make these tests fail without any change to the program. Most checks
 * run a CourseBuilder and look at the course or at the faults and missing voices it has gathered.
 * The last test writes the course to disk twice through Build and compares hashes of the files.
 */
using System.Security.Cryptography;
using Norvel.Content;
using Norvel.Content.Building;
using Norvel.Content.Pictures;
using Norvel.Content.Templates;

namespace Norvel.Tests;

public class CourseTests
{
    [Fact]
    public void TheCourseHasNoFaults()
    {
        var builder = new CourseBuilder(TestContent.Folder);
        var course = builder.Build();
        // The faults of these pictures go into the builder's list, so the next assertion covers
        // both them and the lessons.
        UiPictures.Read(TestContent.Folder, builder.Library, builder.Faults);
        Assert.Empty(builder.Faults.Found);
        // A text without a recording doesn't count as a fault, so it needs a check of its own.
        var unspoken = builder.Voices.Missing.Select(static clip => $"\n{clip.File}: \"{clip.Text}\"").ToList();
        Assert.True(unspoken.Count == 0, $"Nobody speaks these texts yet. Read them again, then have them recorded (dotnet run --project src/Recorder):{string.Concat(unspoken)}");
        Assert.NotEmpty(course.chapters);
        // In each year, maths, science, and history and geography have lessons in all three languages. Only the same picture shows that they belong together.
        foreach (var year in course.levels.Where(static level => !level.isDev))
        {
            var taught = course.chapters.Where(chapter => chapter.levelId == year.id && chapter.exercises.Count > 0).Select(static chapter => chapter.subjectId).ToHashSet();
            // Subjects that share an icon are one subject in several languages. A subject whose
            // icon no other taught subject has is left out here.
            var translated = course.subjects.Where(subject => taught.Contains(subject.id)).GroupBy(static subject => subject.iconId).Where(static same => same.Count() > 1).ToList();
            Assert.Equal(3, translated.Count);
            // Each language has to occur exactly once: 14, 1, 10 passes after sorting, but 1, 1,
            // 10 doesn't.
            Assert.All(translated, static same => Assert.Equal([1, 10, 14], same.Select(static subject => subject.language).Order()));
        }
        // In each year and subject, the chapters that can be played come first.
        foreach (var shelf in course.chapters.GroupBy(static chapter => (chapter.levelId, chapter.subjectId)))
            Assert.All(shelf.OrderBy(static chapter => chapter.index).SkipWhile(static chapter => chapter.exercises.Count > 0), static chapter => Assert.True(chapter.exercises.Count == 0, chapter.title));
    }

    /// <summary>Computers with a wrong clock have a contest, too.</summary>
    [Fact]
    public void ThereIsAlwaysAContestAndANextOne()
    {
        var contests = new CourseBuilder(TestContent.Folder).Build().competitions;
        // Dates written as year, month, day sort as text in the order of time, so ordinal
        // comparison is enough, provided the contests use the same form. The early day stands for
        // a clock that was never set.
        foreach (var day in Enumerable.Range(0, 20 * 365).Select(static day => $"{new DateOnly(2026, 9, 1).AddDays(day):yyyy-MM-dd}").Prepend("1970-01-01"))
        {
            // Both ends belong to a contest. A gap gives no match, and a contest that starts on
            // the day another ends gives two; either fails.
            Assert.Single(contests, contest => string.CompareOrdinal(contest.startDate, day) <= 0 && string.CompareOrdinal(contest.endDate, day) >= 0);
            Assert.Contains(contests, contest => string.CompareOrdinal(contest.startDate, day) > 0);
        }
        // Children have results in the contest that had this id.
        Assert.DoesNotContain(contests, static contest => contest.id == 3);
    }

    /// <summary>People who write lessons look up in this list which fields a kind takes.</summary>
    [Fact]
    public void TheListOfExerciseKindsIsUpToDate()
    {
        // Line endings are made equal first, so a checkout with other ones doesn't count as a
        // difference.
        var (now, written) = (KindList.Write(TestContent.Folder, new Faults()).Split('\n'), File.ReadAllText(Path.Combine(TestContent.Folder, KindList.Name)).ReplaceLineEndings("\n").Split('\n'));
        Assert.True(now.SequenceEqual(written), $"content/{KindList.Name} is out of date, write it again with dotnet run --project src/Content -- kinds. These lines differ:\n{string.Join('\n', now.Except(written).Union(written.Except(now)))}");
    }

    [Fact]
    public void EqualContentGivesEqualBytes()
    {
        var (first, second) = (Build(), Build());
        Assert.Equal(first, second);
        // Two empty results would be equal, too.
        Assert.Contains("course.json", first.Keys);
    }

    /// <summary>
    /// Maps each file's path within the output to a hash of its bytes. The paths are relative
    /// because every call has a temporary folder with another name, which would otherwise make the
    /// keys differ.
    /// </summary>
    static SortedDictionary<string, string> Build()
    {
        var folder = Directory.CreateTempSubdirectory("course");
        try
        {
            Assert.True(CourseWriter.Write(new CourseBuilder(TestContent.Folder), TestContent.Folder, folder.FullName));
            return new(Directory.GetFiles(folder.FullName, "*", SearchOption.AllDirectories).ToDictionary(
                file => Path.GetRelativePath(folder.FullName, file), file => Convert.ToHexString(SHA256.HashData(File.ReadAllBytes(file)))));
        }
        finally
        {
            folder.Delete(true);
        }
    }
}
