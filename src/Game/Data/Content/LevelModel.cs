using System.Text.Json.Serialization;
using Norvel.Data.Cache;

namespace Norvel.Data;

/// <summary>A school level with its subjects.</summary>
public sealed class LevelModel : AppModel
{
    public int id;
    public string name = "";
    public int index;
    /// <summary>Kept for content staff; lists for pupils and parents leave it out.</summary>
    public bool isDev;
    public List<SubjectModel> subjects = [];
    /// <summary>The subjects have arrived, also when there are none.</summary>
    [JsonIgnore] public bool hasSubjects;

    public LevelModel() { }

    /// <summary>Stands in for the pupil's level until its name and subjects have been loaded.</summary>
    public LevelModel(int inLevelId)
    {
        id = inLevelId;
        RowCaches.LevelModelCache.LoadFromCache(this);
    }

    public LevelModel(int inIndex, string inName)
    {
        index = inIndex;
        name = inName;
    }

    public List<SubjectModel> Subjects { get => subjects; set => subjects = value; }

    public void Clear() => (subjects, hasSubjects) = ([], false);

    public override string ToJson() => Json.WriteIndented(this);
    public override Form ToForm() => new() { { "id", id }, { "index", index }, { "levelName", name } };
    public override int GetId() => id;
    public override int GetIndex() => index;
    public override string GetUri(bool includeBase) => ApiList.Level(includeBase);
}

/// <summary>Links a subject to a level.</summary>
public sealed class LevelSubjectModel : AppModel
{
    public int id;
    public int levelId;
    public int subjectId;

    public LevelSubjectModel() { }
    public LevelSubjectModel(int inId) => id = inId;

    public LevelSubjectModel(int inLevelId, int inSubjectId)
    {
        levelId = inLevelId;
        subjectId = inSubjectId;
    }

    public override string ToJson() => Json.WriteIndented(this);
    public override Form ToForm() => new() { { "id", id }, { "levelId", levelId }, { "subjectId", subjectId } };
    public override int GetId() => id;
    public override string GetUri(bool includeBase) => ApiList.LevelSubject(includeBase);
}
