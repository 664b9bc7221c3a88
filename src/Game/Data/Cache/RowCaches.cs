using System.Globalization;
using System.Reflection;

namespace Norvel.Data.Cache;

/// <summary>Stores the records of one kind as rows of a table. The key of a row is the record's id.</summary>
/// <param name="inFields">The fields in the order in which they are stored. "levelName=name" stores the record's field "name" as "levelName".</param>
/// <param name="inFixed">The fields that an update doesn't change.</param>
/// <param name="inUnread">The fields that are stored but not loaded again.</param>
public sealed class RowCache<T>(string inDatabase, string inTable, string inWord, string inFields, string inFixed = "id", string inUnread = "") where T : AppModel
{
    readonly record struct Field(string Name, FieldInfo Info, bool IsFixed, bool IsRead)
    {
        public object ValueOf(T inRecord) => Info.FieldType == typeof(Picture) ? new ResourceReference("") : Info.GetValue(inRecord) ?? "";

        public void Fill(T inRecord, object inValue)
        {
            if (inValue is not ResourceReference resource) Info.SetValue(inRecord, inValue);
            else if (resource.Name.Length > 0 && GameHost.Current.Pictures.Get(resource.Name) is { } picture) Info.SetValue(inRecord, picture);
        }
    }

    readonly List<Field> fields = [.. inFields.Split(' ').Select(field => field.Split('=')).Select(names => new Field(names[0],
        typeof(T).GetField(names[^1]) ?? throw new MissingFieldException(typeof(T).Name, names[^1]), inFixed.Split(' ').Contains(names[0]), !inUnread.Split(' ').Contains(names[0])))];

    /// <summary>Another word for this kind of record, used in the log when a save becomes an update.</summary>
    public string? UpdateWord { get; init; }
    /// <summary>The messages about this kind of record are logged only while debugging.</summary>
    public bool IsQuiet { get; init; }
    public bool IsQuietUpdate { get; init; }

    TableDatabase Database => inDatabase == CacheDataCategories.users ? CachingManager.UserData : CachingManager.LevelData;
    static bool IsSmart => GameHost.Current.Service<AppParameters>().smartCache;
    static string KeyOf(T inRecord) => inRecord.GetId().ToString(CultureInfo.InvariantCulture);

    public void SaveToCache(T inRecord)
    {
        var key = KeyOf(inRecord);
        if (!Database.Has(inTable, key))
        {
            foreach (var field in fields) Database.Add(inTable, key, field.Name, field.ValueOf(inRecord));
        }
        else if (IsSmart)
        {
            Say((UpdateWord ?? inWord) + " already exists => auto update", IsQuiet || IsQuietUpdate);
            UpdateCache(inRecord);
        }
        else Say(inWord + " already exists", IsQuiet);
    }

    public void UpdateCache(T inRecord)
    {
        var key = KeyOf(inRecord);
        if (Database.Has(inTable, key))
        {
            foreach (var field in fields.Where(static field => !field.IsFixed)) Database.Set(inTable, key, field.Name, field.ValueOf(inRecord));
        }
        else if (IsSmart)
        {
            Say(inWord + " doesn't exists => auto create", IsQuiet);
            SaveToCache(inRecord);
        }
        else Say(inWord + " doesn't exists", IsQuiet);
    }

    /// <summary>Fills the record from its row. Without a row it stays as it is.</summary>
    public void LoadFromCache(T inRecord, string? inKey = null)
    {
        if (!CachingManager.IsInitialized) return;
        var key = inKey ?? KeyOf(inRecord);
        foreach (var field in fields.Where(static field => field.IsRead))
            if (Database.Get(inTable, key, field.Name) is { } value) field.Fill(inRecord, value);
    }

    static void Say(string inText, bool inIsQuiet)
    {
        if (inIsQuiet) DataLog.Debug(inText);
        else DataLog.Info(inText);
    }
}

/// <summary>Defines which fields of each record are cached on this device.</summary>
public static class RowCaches
{
    const string Users = CacheDataCategories.users, Levels = CacheDataCategories.level;

    public static readonly RowCache<ChapterModel> ChapterModelCache = new(Levels, TableList.chapter, "chapter", "id index subjectId levelId iconId title") { IsQuietUpdate = true };
    public static readonly RowCache<ExerciseModel> ExerciseModelCache = new(Levels, TableList.exercise, "Exercise", "id chapterId index scoreId title enabled");
    public static readonly RowCache<IconModel> IconModelCache = new(Levels, TableList.icon, "icon",
        "id index iconName=name iconReference=atlasReference iconCategory=category sprite", "")
    { UpdateWord = "Icon" };
    public static readonly RowCache<LevelModel> LevelModelCache = new(Levels, TableList.level, "Level", "id levelName=name index");
    public static readonly RowCache<LevelSubjectModel> LevelSubjectModelCache = new(Levels, TableList.levelSubject, "LevelSubject", "id levelId subjectId", "");
    public static readonly RowCache<QuestionModel> QuestionModelCache = new(Levels, TableList.question, "question",
        "id exerciseId index languageId situationId mainQuestion subQuestion hint time points")
    { IsQuiet = true };
    public static readonly RowCache<QuizFieldModel> QuizFieldModelCache = new(Levels, TableList.quizField, "quizField",
        "id questionId templateId parentId isParent isChild textA textB iconA iconB toggleA toggleB index xPos yPos");
    public static readonly RowCache<SituationModel> SituationModelCache = new(Levels, TableList.situation, "situation", "id questionId text iconId vocalId=vocalTitleId");
    public static readonly RowCache<SubjectModel> SubjectModelCache = new(Levels, TableList.subject, "subject", "id levelId index iconId title");
    public static readonly RowCache<UserModel> UserModelCache = new(Users, TableList.user, "UserModel",
        "id role levelId avatar=avatarId xp coins tumboId parentId firstName lastName fullName username schoolName=school phone address email state=stateId verifiedAt");
    public static readonly RowCache<TumboEquipmentModel> TumboEquipmentModelCache = new(Users, TableList.tumboItem, "TumboEquipmentModel", "id name iconId", inUnread: "iconId");
    public static readonly RowCache<TumboModel> TumboModelCache = new(Users, TableList.tumbo, "Tumbo", "id userId description level happiness energy");
    public static readonly RowCache<RewardCategoryModel> AchievementCategoryModelCache = new(Users, TableList.achievementCategory, "AchievementCategoryModel", "id title description index iconId");
}
