using System.Text.Json;

namespace Norvel.Backend.Accounts;

/// <summary>
/// The accounts file: the families of a new database, the staff accounts and the key for the test controls under /dev/. The key is read at every
/// start, the staff accounts only when the file has changed. The owner edits the file: after creating it at the first start, no program writes to it.
/// </summary>
sealed class AccountsFile
{
    public string? devKey;
    public List<SampleParent> parents = [];
    /// <summary>Null when the file has no list of staff, or when only the key was read.</summary>
    public List<StaffAccount>? staff;

    /// <summary>Reads the file. Null when it is missing or can't be read: then the staff accounts stay as they are.</summary>
    /// <param name="inIsKnown">True when the staff accounts in the database already match the file. Then only the key is read, which is much quicker.</param>
    public static AccountsFile? Find(string inPath, bool inIsKnown, Action<string>? inLog)
    {
        try
        {
            return !File.Exists(inPath) ? null : inIsKnown ? new() { devKey = ReadKey(inPath) } : Read(inPath);
        }
        catch (Exception fault) when (fault is JsonException or IOException or UnauthorizedAccessException)
        {
            inLog?.Invoke($"{inPath} can't be read, so staff and their passwords stay as they were: {fault.Message}");
            return null;
        }
    }

    /// <summary>Reads the file. A missing one is created first, readable only by its owner.</summary>
    /// <param name="inMayCreate">False where strangers could sign in with the sample accounts.</param>
    public static AccountsFile Open(string inPath, bool inMayCreate)
    {
        // An empty file is replaced like a missing one, because it contains no accounts that could get lost.
        if (new FileInfo(inPath) is not { Exists: true, Length: > 0 })
        {
            if (!inMayCreate)
                throw new FileNotFoundException($"{inPath} is missing or empty. It must contain the accounts of staff and families.");
            Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(inPath))!);
            using var sample = OpenSample();
            PrivateFile.Replace(inPath, sample.CopyTo);
        }
        try { return Read(inPath); }
        catch (JsonException fault) { throw new JsonException($"{inPath} can't be read: {fault.Message}", fault); }
    }

    public static Stream OpenSample() => typeof(AccountsFile).Assembly.GetManifestResourceStream("SampleAccounts.json")!;

    static string? ReadKey(string inPath)
    {
        using var file = JsonDocument.Parse(File.ReadAllBytes(inPath), new() { AllowTrailingCommas = true });
        return file.RootElement.TryGetProperty("devKey", out var key) ? key.GetString() : null;
    }

    static AccountsFile Read(string inPath)
    {
        using var file = File.OpenRead(inPath);
        var accounts = JsonSerializer.Deserialize(file, Json.Shared.AccountsFile) ?? new();
        if (accounts.staff is { } staff && (staff.Exists(static one => one is not { username.Length: > 0, password.Length: > 0, fullName: not null })
            || staff.DistinctBy(static one => one.username).Count() < staff.Count))
            throw new JsonException("everybody in \"staff\" needs a password and a username of their own");
        return accounts;
    }
}

sealed class SampleParent
{
    public string phone = "", password = "", fullName = "", email = "", address = "";
    public int gender, stateId;
    public int countryId = 1;
    public bool verified, fixStudents;
    public List<SamplePupil> pupils = [];
}

sealed class SamplePupil
{
    public string fullName = "", birthDate = "", school = "";
    public int gender, levelId, avatarId, tumboId;
    /// <summary>Progress that the sample pupil starts with: exercises finished, time played and rewards earned.</summary>
    public int finishedExercises, totalTime, coins, donuts, cakes;
}

sealed class StaffAccount
{
    public string username = "", password = "", fullName = "";
}
