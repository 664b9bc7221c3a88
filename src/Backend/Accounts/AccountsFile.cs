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

    /// <summary>Only the key: all that a start with a filled database needs, and much quicker than the whole file.</summary>
    public static string? ReadKey(string inPath)
    {
        using var file = JsonDocument.Parse(File.ReadAllBytes(inPath));
        return file.RootElement.TryGetProperty("devKey", out var key) ? key.GetString() : null;
    }

    public static AccountsFile Open(string inPath, string? inDevKey)
    {
        var isNew = !File.Exists(inPath);
        using var stream = isNew ? typeof(AccountsFile).Assembly.GetManifestResourceStream("SampleAccounts.json")! : File.OpenRead(inPath);
        var accounts = JsonSerializer.Deserialize(stream, Json.Shared.AccountsFile) ?? new();
        stream.Dispose();
        if (isNew || (inDevKey is not null && inDevKey != accounts.devKey))
        {
            accounts.devKey = inDevKey ?? accounts.devKey;
            accounts.Save(inPath);
        }
        return accounts;
    }

    void Save(string inPath)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(inPath))!);
        using var stream = PrivateFile.Open(inPath);
        stream.SetLength(0);
        using var writer = new Utf8JsonWriter(stream, new JsonWriterOptions { Indented = true, Encoder = Json.Shared.Options.Encoder });
        JsonSerializer.Serialize(writer, this, Json.Shared.AccountsFile);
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
