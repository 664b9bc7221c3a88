using System.Text.Json;

namespace Norvel.Backend.Accounts;

/// <summary>
/// The families that a fresh database starts with, and at every start who writes lessons and the key of the test controls. The
/// owner edits it: once it is made, at the first start, no program writes into it.
/// </summary>
sealed class AccountsFile
{
    public string? devKey;
    public List<SampleParent> parents = [];
    /// <summary>Null when the file says nothing of staff.</summary>
    public List<StaffAccount>? staff;

    /// <summary>What the owner has written. Null without a file, or when it can't be read: then all stays as it was.</summary>
    /// <param name="inIsKnown">Its staff are in the database as they stand there. The key alone is read much quicker.</param>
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

    /// <summary>Made when missing, readable by its owner only.</summary>
    public static AccountsFile Open(string inPath)
    {
        // An empty one is what a full disk left of the first start.
        if (new FileInfo(inPath) is not { Exists: true, Length: > 0 })
        {
            Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(inPath))!);
            using var sample = OpenSample();
            PrivateFile.Replace(inPath, sample.CopyTo);
        }
        return Read(inPath);
    }

    public static Stream OpenSample() => typeof(AccountsFile).Assembly.GetManifestResourceStream("SampleAccounts.json")!;

    static string? ReadKey(string inPath)
    {
        using var file = JsonDocument.Parse(File.ReadAllBytes(inPath));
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
    /// <summary>What the pupil has done before: exercises finished, and treats earned.</summary>
    public int finishedExercises, totalTime, coins, donuts, cakes;
}

sealed class StaffAccount
{
    public string username = "", password = "", fullName = "";
}
