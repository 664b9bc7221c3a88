using System.Reflection;
using Norvel.Data;
using Norvel.Data.Cache;
using Norvel.Engine;
using static Norvel.Data.Cache.RowCaches;

namespace Norvel.Tests;

public sealed class CacheTests : IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory().FullName;
    GameHost host;

    public CacheTests() => host = Start();

    GameHost Start()
    {
        var started = new GameHost(new HostOptions { DataFolder = folder });
        CachingManager.Initialize(started.Build(null, static scene => scene.Group("App")), started.Tables);
        return started;
    }

    public void Dispose()
    {
        host.Dispose();
        Directory.Delete(folder, true);
    }

    /// <summary>Creates a record in which every field has its own value.</summary>
    static T Make<T>(int inId) where T : AppModel, new()
    {
        var record = new T();
        var place = 0;
        foreach (var field in typeof(T).GetFields(BindingFlags.Public | BindingFlags.Instance))
        {
            place++;
            if (field.FieldType == typeof(int)) field.SetValue(record, field.Name == "id" ? inId : place);
            else if (field.FieldType == typeof(string)) field.SetValue(record, "قيمة " + field.Name);
            else if (field.FieldType == typeof(float)) field.SetValue(record, place);
            else if (field.FieldType == typeof(bool)) field.SetValue(record, true);
        }
        return record;
    }

    [Fact]
    public void AllRecordsComeBackAfterARestart()
    {
        var checks = new List<Action>();
        void Keep<T>(RowCache<T> inCache, string inNotKept = "") where T : AppModel, new()
        {
            inCache.SaveToCache(Make<T>(7));
            checks.Add(() =>
            {
                var (kept, back) = (Make<T>(7), new T());
                inCache.LoadFromCache(back, "7");
                var same = typeof(T).GetFields().Where(field => !Equals(field.GetValue(back), field.GetValue(new T()))).ToList();
                Assert.All(same, field => Assert.Equal(field.GetValue(kept), field.GetValue(back)));
                Assert.DoesNotContain(inNotKept, same.Select(static field => field.Name));
                Assert.True(same.Count > 1, typeof(T).Name);
            });
        }
        Keep(ChapterModelCache);
        Keep(ExerciseModelCache);
        Keep(IconModelCache);
        Keep(LevelModelCache);
        Keep(LevelSubjectModelCache);
        Keep(QuestionModelCache);
        Keep(QuizFieldModelCache);
        Keep(SituationModelCache);
        Keep(SubjectModelCache);
        Keep(UserModelCache, "password");
        Keep(TumboEquipmentModelCache, "iconId");
        Keep(TumboModelCache);
        Keep(AchievementCategoryModelCache);
        foreach (var id in (int[])[3, 12]) LevelModelCache.SaveToCache(new LevelModel { id = id, name = "Year " + id });
        AutoConnect.SaveConnection(new UserModel { id = 1, username = "salma" }, "salma@example.org");
        var isSaved = false;
        CachingManager.SaveCache(() => isSaved = true);
        Assert.True(isSaved);

        host.Dispose();
        host = Start();
        Assert.Equal("", new LevelModel(3).name);
        var isLoaded = false;
        CachingManager.LoadCacheAsync(() => isLoaded = true);
        for (var i = 0; i < 10; i++) host.Step(0.02f);
        Assert.True(isLoaded);
        foreach (var check in checks) check();
        Assert.Equal([7, 3, 12], CachingManager.GetAllLevels().Select(static level => level.id));
        Assert.Equal("Year 3", new LevelModel(3).name);
        Assert.Equal("salma@example.org", AutoConnect.GetLastEmail());
        AutoConnect.ClearConnection();
        Assert.Equal("", AutoConnect.GetLastEmail());
    }

    [Theory]
    [InlineData(false, "old", "")]
    [InlineData(true, "new", "new")]
    public void OnlyASmartCacheTurnsASaveIntoAnUpdateAndBack(bool inIsSmart, string inSavedAgain, string inUpdatedWithoutRow)
    {
        host.Service<AppParameters>().smartCache = inIsSmart;
        LevelModelCache.SaveToCache(new LevelModel { id = 1, name = "old", index = 4 });
        LevelModelCache.SaveToCache(new LevelModel { id = 1, name = "new" });
        LevelModelCache.UpdateCache(new LevelModel { id = 2, name = "new" });
        Assert.Equal((inSavedAgain, inUpdatedWithoutRow), (new LevelModel(1).name, new LevelModel(2).name));
        LevelModelCache.UpdateCache(new LevelModel { id = 1, name = "last" });
        Assert.Equal("last", new LevelModel(1).name);
    }
}
