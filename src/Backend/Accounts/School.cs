using System.Text.Json;

namespace Norvel.Backend.Accounts;

/// <summary>What a school writes into the accounts file of its common back-end: contacts, its part of the privacy policy, and contests.</summary>
static class School
{
    /// <summary>Says what is wrong with the contacts or the contests, or returns null.</summary>
    public static string? FaultOf(SchoolTexts inTexts, List<SchoolContest> inContests)
    {
        if (new[] { inTexts.messengerUrl, inTexts.facebookUrl, inTexts.youtubeUrl }.FirstOrDefault(static page =>
            !string.IsNullOrEmpty(page) && !page.StartsWith("https://", StringComparison.OrdinalIgnoreCase)) is { } wrong)
            return $"The address \"{wrong}\" must begin with https://";
        SchoolContest? previous = null;
        foreach (var contest in inContests.OrderBy(static contest => contest.startDate))
        {
            if (string.IsNullOrWhiteSpace(contest.displayedTitle))
                return $"The contest that begins on {contest.startDate:O} needs a \"displayedTitle\".";
            if (contest.startDate == default || contest.endDate < contest.startDate)
                return $"The contest \"{contest.displayedTitle}\" needs a \"startDate\" and an \"endDate\" that isn't earlier.";
            if (contest.startDate <= previous?.endDate)
                return $"The contest \"{contest.displayedTitle}\" begins before \"{previous.displayedTitle}\" has ended. Children see only one at a time.";
            previous = contest;
        }
        return null;
    }

    public static void Store(Db inDb, AccountsFile inFile, Course inCourse, string inNow)
    {
        // A translation that was removed from the file must not stay.
        inDb.Execute("DELETE FROM translations");
        Translations.Store(inDb, [.. inCourse.translations, .. inFile.translations]);
        var course = inCourse.remoteConfig.ValueKind == JsonValueKind.Object ? inCourse.remoteConfig.GetRawText() : "{}";
        // A text that was left out is missing in this JSON text, and stays that of the course.
        var school = JsonSerializer.Serialize(inFile.school, Json.Shared.SchoolTexts);
        Documents.Set(inDb, Documents.Settings, 0, inDb.First<string>("SELECT json_patch(@course, @school)", new { course, school })!);

        var medals = inCourse.competitions.MaxBy(static contest => contest.startDate, StringComparer.Ordinal)?.gifts ?? [];
        StoreContests(inDb, inFile.contests?.ConvertAll(contest => ToCompetition(inDb, contest, medals)) ?? inCourse.competitions, inNow[..10]);
    }

    /// <summary>The contest that children see, for the administrator: a wrong year would remove it without an error.</summary>
    public static string Describe(Db inDb, string inNow) => inDb.First<string>("""
        SELECT format('Contest: %s, %s to %s.', json ->> 'displayedTitle', json ->> 'startDate', json ->> 'endDate') FROM documents
        WHERE kind = 'competitions' AND json ->> 'endDate' >= @today ORDER BY json ->> 'startDate' LIMIT 1
        """, new { today = inNow[..10] }) ?? "No contest is running or announced.";

    /// <summary>
    /// Stores these contests in place of those that are running or will begin. Contests that have ended stay as they are: children have results there.
    /// </summary>
    static void StoreContests(Db inDb, List<Competition> inContests, string inToday)
    {
        const string Open = "kind = 'competitions' AND json ->> 'endDate' >= @inToday";
        inDb.Execute($"DELETE FROM documents WHERE {Open} AND id NOT IN @ids", new { inToday, ids = inContests.Select(static contest => contest.id) });
        foreach (var contest in inContests)
        {
            var json = JsonSerializer.Serialize(contest, Json.Shared.Competition);
            var isOpen = string.CompareOrdinal(contest.endDate, inToday) >= 0 || inDb.First<bool>($"SELECT 1 FROM documents WHERE {Open} AND id = @id", new { inToday, contest.id });
            // Storing a contest counts all its stars, which takes seconds in a large school.
            if (isOpen && Documents.One(inDb, Documents.Competitions, contest.id)?.Text != json)
                Documents.Set(inDb, Documents.Competitions, contest.id, json);
        }
    }

    /// <summary>The contest's id is its first day: results are stored under it, and the contest's place in the file may change.</summary>
    static Competition ToCompetition(Db inDb, SchoolContest inContest, List<Gift> inMedals) => new()
    {
        id = inContest.startDate.Year * 10_000 + inContest.startDate.Month * 100 + inContest.startDate.Day,
        startDate = $"{inContest.startDate:O}", endDate = $"{inContest.endDate:O}", displayedTitle = inContest.displayedTitle, description = inContest.description,
        gifts = inContest.gifts is null ? inMedals : [.. inContest.gifts.Select((gift, place) => new Gift
        {
            giftName = gift.giftName, index = place + 1, giftOrder = inMedals.ElementAtOrDefault(place)?.giftOrder ?? "",
            giftIconId = inDb.First<int>("SELECT id FROM icons WHERE family = 'prizes' AND picture IN (@picture, 'wrapped-gift') ORDER BY picture = 'wrapped-gift'", new { gift.picture }),
        })],
    };
}

/// <summary>These texts replace those of the course's settings. Null for a text that was left out.</summary>
sealed class SchoolTexts
{
    public string? phoneCustomerService, phoneSales, messengerUrl, facebookUrl, youtubeUrl, privacyText;
}

sealed class SchoolContest
{
    public DateOnly startDate, endDate;
    public string displayedTitle = "", description = "";
    /// <summary>Null for the medals of the course's own contest.</summary>
    public List<SchoolGift>? gifts;
}

sealed class SchoolGift
{
    public string giftName = "", picture = "";
}
