using System.Security.Cryptography;
using Norvel.Content.Building;
using Norvel.Content.Pictures;

namespace Norvel.Tests;

public class CourseTests
{
    [Fact]
    public void TheCourseHasNoFaults()
    {
        var builder = new CourseBuilder(TestContent.Folder);
        var course = builder.Build();
        UiPictures.Read(TestContent.Folder, builder.Library, builder.Faults);
        Assert.Empty(builder.Faults.Found);
        Assert.Empty(builder.Voices.Missing);
        Assert.NotEmpty(course.chapters);
    }

    [Fact]
    public void EqualContentGivesEqualBytes()
    {
        var (first, second) = (Build(), Build());
        Assert.Equal(first, second);
        Assert.Contains("course.json", first.Keys);
    }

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
