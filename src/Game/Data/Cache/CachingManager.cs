using System.Collections;
using System.Globalization;

namespace Norvel.Data.Cache;

public static class CacheDataCategories
{
    public const string users = "UsersData", level = "LevelsData", authData = "AuthData";
}

public static class TableList
{
    public const string level = "Level", subject = "Subject", chapter = "Chapter", exercise = "Exercise", question = "Question", situation = "Situation",
        holder = "Holder", quizField = "QuizField", icon = "Icon", levelSubject = "LevelSubject", user = "User", tumbo = "Tumbo", achievement = "Achievement",
        achievementCategory = "AchievementCategory", tumboItem = "TumboItem", exerciseScore = "ExerciseScore", userAccomplishments = "userAccomplishments",
        avatarIcon = "avatarIcon", audio = "audio";
}

/// <summary>The state of the program's cache, which exists from the first scene on.</summary>
sealed class CacheState
{
    public TableStore? Manager;
    public Component? Application;
}

/// <summary>Stores records of the back-end in tables on this device. The files are read and written only on request.</summary>
public static class CachingManager
{
    static CacheState State => GameHost.Current.Service<CacheState>();
    static TableStore Manager => State.Manager ?? throw new InvalidOperationException("The cache begins with the first scene");

    public static TableDatabase UserData => Manager.Get(CacheDataCategories.users);
    public static TableDatabase LevelData => Manager.Get(CacheDataCategories.level);
    public static TableDatabase AuthData => Manager.Get(CacheDataCategories.authData);
    public static bool IsInitialized => GameHost.HasCurrent && State.Manager != null;

    /// <summary>Takes effect at the first call; the calls of later scenes change nothing.</summary>
    /// <param name="app">Runs the routines that take several frames.</param>
    public static void Initialize(Component app, TableStore manager)
    {
        if (IsInitialized) return;
        (State.Application, State.Manager) = (app, manager);
    }

    public static void LoadCache(Action? callback = null) => InTurn(isLoad: true, callback, static database => database.Load());
    public static void SaveCache(Action? callback = null) => InTurn(isLoad: false, callback, static database => database.Save());
    public static void LoadCacheAsync(Action? callback = null) => InTurn(isLoad: true, callback, static database => Run(database.LoadAsync()));
    public static void SaveCacheAsync(Action? callback = null) => InTurn(isLoad: false, callback, static database => Run(database.SaveAsync()));

    static void Run(IEnumerator inSteps) => State.Application!.StartRoutine(inSteps);

    /// <summary>Loads or saves the databases one after the other.</summary>
    static void InTurn(bool isLoad, Action? inDone, Action<TableDatabase> inWork)
    {
        TableDatabase[] all = [AuthData, UserData, LevelData];
        Next(0);

        void Next(int inPlace)
        {
            if (inPlace == all.Length)
            {
                inDone?.Invoke();
                foreach (var database in all)
                    if (isLoad) database.OnLoaded = null;
                    else database.OnSaved = null;
                return;
            }
            if (isLoad) all[inPlace].OnLoaded += () => Next(inPlace + 1);
            else all[inPlace].OnSaved += () => Next(inPlace + 1);
            inWork(all[inPlace]);
        }
    }

    public static bool HasCache(string levelId) => LevelData.Has(TableList.level, levelId);

    /// <summary>Always true: the cache treats no table as out of date.</summary>
    public static bool IsTableUpdated(string tableName, DateTime date) => true;

    public static List<LevelModel> GetAllLevels() =>
        [.. LevelData.Entries(TableList.level).Select(static key => new LevelModel(int.TryParse(key, NumberStyles.Integer, CultureInfo.InvariantCulture, out var id) ? id : 0))];

    public static void CreateEmptyCache()
    {
        CreateUserTable();
        CreateLevelTable();
    }

    public static void CreateUserTable() => UserData.AddTable(TableList.user);
    public static void CreateLevelTable() => LevelData.AddTable(TableList.level);

    public static void ClearAllCache()
    {
        ClearLevelsCache();
        ClearUsersCache();
    }

    public static void ClearLevelsCache() => LevelData.Clear();
    public static void ClearUsersCache() => UserData.Clear();
    public static void Log(string txt) => DataLog.Debug($"{nameof(CachingManager)}: {txt}");
}

/// <summary>Remembers the last user on this device, without the password.</summary>
public static class AutoConnect
{
    const string Table = "Auth", Status = "status", Entry = "0";

    static TableDatabase Data => CachingManager.AuthData;

    public static void SaveConnection(UserModel model, string parentMail) => Write(true, model.id.ToString(CultureInfo.InvariantCulture), model.username, parentMail);
    public static void ClearConnection() => Write(false, "", "", "");

    static void Write(bool inIsThere, string inId, string inName, string inMail)
    {
        foreach (var (entry, field, value) in ((string, string, object)[])[(Status, "value", inIsThere), (Entry, "userId", inId), (Entry, "username", inName), (Entry, "email", inMail)])
        {
            Data.Add(Table, entry, field, value);
            Data.Set(Table, entry, field, value);
        }
    }

    public static bool HasConnection() => Data.Get<bool>(Table, Status, "value");
    public static string GetLastEmail() => HasConnection() ? Data.Get<string>(Table, Entry, "email") ?? "" : "";
    public static UserModel GetLastModel() => throw new NotSupportedException("Only the name and the address of the last user are kept");
}
