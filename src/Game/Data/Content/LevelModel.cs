using System.Text.Json.Serialization;
using Norvel.Data.Cache;

namespace Norvel.Data;

/// <summary>A school level with its subjects.</summary>
public sealed class LevelModel : AppModel
{
    public int id;
    public string name = "";
    public int index;
    /// <summary>True for a level that only content staff can see.</summary>
    public bool isDev;
    public List<SubjectModel> subjects = [];
    /// <summary>True once the subjects are loaded, even if there are none.</summary>
    [JsonIgnore] public bool hasSubjects;

    public LevelModel() { }

    /// <summary>Creates a placeholder for the pupil's level, until its name and subjects are loaded.</summary>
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
