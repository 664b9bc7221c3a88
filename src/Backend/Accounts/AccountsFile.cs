using System.Text.Json;
using System.Text.Json.Serialization;
using System.Text.Unicode;

namespace Norvel.Backend.Accounts;

/// <summary>
/// The accounts file: the families of a new database, the staff accounts, the key for the test controls under /dev/, and what a school says on a common
/// back-end (<see cref="School"/>). The key is read at every start, the rest only when the file has changed. The owner edits the file: after creating
/// it at the first start, no program writes to it.
/// </summary>
sealed class AccountsFile
{
    // In this file, an unknown name and null in place of a text or a list are errors, and the message names their line.
    static readonly Json strict = new(new JsonSerializerOptions(Json.Shared.Options)
    {
        TypeInfoResolver = null, RespectNullableAnnotations = true, UnmappedMemberHandling = JsonUnmappedMemberHandling.Disallow,
    });

    public string? devKey;
    public List<SampleParent> parents = [];
    /// <summary>Null when the file has no list of staff, or when only the key was read.</summary>
    public List<StaffAccount>? staff;
    public SchoolTexts school = new();
    /// <summary>Null for the contests of the course.</summary>
    public List<SchoolContest>? contests;
    /// <summary>Translations of the texts in <see cref="school"/> and <see cref="contests"/>.</summary>
    public List<Translation> translations = [];

    /// <summary>True for the unchanged sample accounts. They may not fit a course that was changed, and must not stop its first start.</summary>
    [JsonIgnore]
    public bool IsSample { get; private set; }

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
            inLog?.Invoke($"{inPath} can't be read, so staff, their passwords, contacts and contests stay as they were. {fault.Message}");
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
        catch (JsonException fault) { throw new JsonException($"{inPath} can't be read. {fault.Message}", fault); }
    }

    public static Stream OpenSample() => typeof(AccountsFile).Assembly.GetManifestResourceStream("SampleAccounts.json")!;

    static string? ReadKey(string inPath)
    {
        // Unlike an array of bytes, a stream may begin with a byte order mark.
        using var stream = File.OpenRead(inPath);
        using var file = JsonDocument.Parse(stream, new() { AllowTrailingCommas = true });
        return file.RootElement.TryGetProperty("devKey", out var key) ? key.GetString() : null;
    }

    static AccountsFile Read(string inPath)
    {
        var bytes = File.ReadAllBytes(inPath);
        if (!Utf8.IsValid(bytes))
            throw new JsonException("Save it again with the encoding UTF-8.");
        AccountsFile accounts;
        try { accounts = JsonSerializer.Deserialize(new MemoryStream(bytes), strict.AccountsFile) ?? new(); }
        catch (JsonException fault) { throw new JsonException(Describe(fault), fault); }
        // The serializer accepts null as an entry of a list.
        if (accounts.staff?.Contains(null!) == true || accounts.parents.Contains(null!) || accounts.parents.Exists(static family => family.pupils.Contains(null!))
            || accounts.contests?.Exists(static contest => contest?.gifts?.Contains(null!) ?? contest is null) == true || accounts.translations.Contains(null!))
            throw new JsonException("null stands in place of a teacher, a family, a pupil, a contest, a prize or a translation.");
        // The empty text is translated, too: the entry would appear wherever there is none.
        if (accounts.translations.Exists(static one => one.text == ""))
            throw new JsonException("Each entry of \"translations\" needs the \"text\" that it translates.");
        if (School.FaultOf(accounts.school, accounts.contests ?? []) is { } mistake)
            throw new JsonException(mistake);
        foreach (var one in accounts.staff ?? [])
            (one.username, one.password) = (one.username.Trim(), one.password.Trim());
        if (accounts.staff is { } staff && (staff.Exists(static one => one is not { username.Length: > 0, password.Length: > 0 })
            || staff.DistinctBy(static one => one.username).Count() < staff.Count))
            throw new JsonException("Everybody in \"staff\" needs a password and a username of their own.");
        using var sample = OpenSample();
        accounts.IsSample = bytes.Length == sample.Length && bytes.AsSpan().SequenceEqual(new BinaryReader(sample).ReadBytes(bytes.Length));
        return accounts;
    }

    /// <summary>Says in one sentence what to correct, with the line as text editors count it.</summary>
    static string Describe(JsonException inFault)
    {
        var (line, name) = (inFault.LineNumber + 1, inFault.Path?.Split('.')[^1]);
        return $"Line {line}: " + (inFault.InnerException is JsonException ? "a comma, a bracket or a quotation mark is missing or too many, here or shortly before."
            : inFault.Message.Contains("mapped", StringComparison.Ordinal) ? $"the name \"{name}\" isn't known here. Look for a typing error, or for a bracket in the wrong place."
            : $"the value of \"{name}\" has the wrong form. Names, passwords and phone numbers stand in quotation marks, other numbers don't, days look like \"2027-01-11\", and nothing may be null.");
    }
}

sealed class SampleParent
{
    public string phone = "", password = "", fullName = "", email = "", address = "";
    public int gender, stateId;
    public int countryId = 1;
    public bool verified = true, fixStudents;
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
