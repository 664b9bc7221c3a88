using System.Text.Json;

namespace Norvel.Backend.Accounts;

/// <summary>
/// The accounts that a fresh database starts with, and the key of the test controls. The file is made at the first start
/// and readable by its owner only.
/// </summary>
sealed class AccountsFile
{
    public string? devKey;
    public List<SampleParent> parents = [];
    public List<SampleStaff> staff = [];

    /// <summary>
    /// The key of the test controls: all that a start with a filled database wants to know. The accounts are in there, so it
    /// goes on without this file, and leaves a damaged one as it is.
    /// </summary>
    public static string? FindKey(string inPath, BackendOptions inOptions)
    {
        try
        {
            var key = File.Exists(inPath) ? ReadKey(inPath) : null;
            return inOptions.DevKey is { } wanted && wanted != key ? Open(inPath, wanted).devKey : key;
        }
        catch (Exception fault) when (fault is JsonException or IOException or UnauthorizedAccessException)
        {
            inOptions.Log?.Invoke($"{inPath} is left as it is: {fault.Message}");
            return inOptions.DevKey;
        }
    }

    // Much quicker than the whole file.
    static string? ReadKey(string inPath)
    {
        using var file = JsonDocument.Parse(File.ReadAllBytes(inPath));
        return file.RootElement.TryGetProperty("devKey", out var key) ? key.GetString() : null;
    }

    public static AccountsFile Open(string inPath, string? inDevKey)
    {
        // An empty one is what a full disk left of the first start.
        var isNew = new FileInfo(inPath) is not { Exists: true, Length: > 0 };
        using var stream = isNew ? OpenSample() : File.OpenRead(inPath);
        var accounts = JsonSerializer.Deserialize(stream, Json.Shared.AccountsFile) ?? new();
        stream.Dispose();
        if (isNew || (inDevKey is not null && inDevKey != accounts.devKey))
        {
            accounts.devKey = inDevKey ?? accounts.devKey;
            accounts.Save(inPath);
        }
        return accounts;
    }

    public static Stream OpenSample() => typeof(AccountsFile).Assembly.GetManifestResourceStream("SampleAccounts.json")!;

    void Save(string inPath)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(inPath))!);
        PrivateFile.Replace(inPath, stream =>
        {
            using var writer = new Utf8JsonWriter(stream, new JsonWriterOptions { Indented = true, Encoder = Json.Shared.Options.Encoder });
            JsonSerializer.Serialize(writer, this, Json.Shared.AccountsFile);
        });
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

sealed class SampleStaff
{
    public string username = "", password = "", fullName = "";
}
