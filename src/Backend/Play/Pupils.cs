using System.Text;
using System.Text.RegularExpressions;

namespace Norvel.Backend.Play;

static partial class Pupils
{
    const int LongestName = 100, LongestFirstName = 20;

    /// <summary>Limits a name to 100 characters, and replaces unusual spaces and control characters by plain spaces.</summary>
    public static string NameOf(string inText) =>
        string.Concat(inText.EnumerateRunes().Where(static letter => !IsMark(letter)).Take(LongestName).Select(static letter => IsSpace(letter) ? " " : $"{letter}"));

    /// <summary>Returns what children of other families see of a name: its first word of at most 20 letters, because a longer one could be a message.</summary>
    public static string FirstNameOf(string inName) =>
        string.Concat(FirstWord().Match(inName).Value.EnumerateRunes().Take(LongestFirstName));

    // With more than three marks, a letter would cover the names above and below it.
    [GeneratedRegex(@"(\p{L}\p{M}{0,3}[\u200C\u200D]*)+([-'’]\p{L}+)?")]
    private static partial Regex FirstWord();

    /// <summary>True for invisible marks, some of which change the direction of the text around a name. Joiners are part of some names.</summary>
    static bool IsMark(Rune inLetter) => Rune.GetUnicodeCategory(inLetter) == UnicodeCategory.Format && inLetter.Value is not (0x200C or 0x200D);

    /// <summary>Also true for the empty Braille and Hangul letters, which look like spaces, and for control characters, which would change the administrator's terminal.</summary>
    static bool IsSpace(Rune inLetter) => Rune.IsWhiteSpace(inLetter) || Rune.IsControl(inLetter) || inLetter.Value is 0x2800 or 0x115F or 0x1160 or 0x3164 or 0xFFA0;

    public static List<User> OfParent(Call inCall, int inParent) =>
        [.. inCall.Db.Query<User>("SELECT * FROM users WHERE role = 2 AND parentId = @inParent ORDER BY id", new { inParent })
            .Select(pupil => WithLevel(inCall, pupil))];

    public static User? Find(Db inDb, int inParent, int inPupil) =>
        inDb.First<User>("SELECT * FROM users WHERE role = 2 AND id = @inPupil AND parentId = @inParent", new { inPupil, inParent });

    /// <summary>The calendar year in which the school year ends. The summer belongs to the school year that follows.</summary>
    static int SchoolYear(DateTime inTime) => inTime.AddMonths(6).Year;

    /// <summary>Adds a pupil without a pet. If no avatar was chosen, the pupil gets the one for the gender.</summary>
    public static void Add(Call inCall, User inPupil)
    {
        inPupil.role = Role.Pupil;
        inPupil.yearChosenAt = inCall.Now;
        if (inPupil.avatarId == 0)
            inPupil.avatarId = inPupil.gender;
        inCall.Db.Insert("users", inPupil);
        inCall.Db.Execute("UPDATE users SET createdAt = @Now WHERE id = @id", new { inPupil.id, inCall.Now });
        inCall.Db.Execute("INSERT INTO pets (pupilId) VALUES (@id)", new { inPupil.id });
        inCall.Db.Execute("INSERT INTO counters (pupilId) VALUES (@id)", new { inPupil.id });
    }

    public static User WithLevel(Call inCall, User inPupil)
    {
        inPupil.level = Levels.Find(inCall, inPupil.levelId) ?? new Level();
        inPupil.isUpdated = inPupil.levelUpdated = inPupil.yearChosenAt != "" && HoldsYear(Clock.Time(inPupil.yearChosenAt), inCall.Time);
        return inPupil;
    }

    /// <summary>
    /// True when a pupil's year was chosen for the present school year: then devices don't offer the next one yet. A choice in June also counts for the
    /// school year that follows.
    /// </summary>
    public static bool HoldsYear(DateTime inChosenAt, DateTime inNow) =>
        SchoolYear(inChosenAt) == SchoolYear(inNow) || SchoolYear(inChosenAt.AddMonths(1)) == SchoolYear(inNow);
}
