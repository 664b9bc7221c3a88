using System.Net;
using System.Text;

namespace Norvel.Backend.Requests;

/// <summary>A plain web page about one pupil for the parent: how much the pupil has practised this week, what went well, and what to practise together.</summary>
static class DashboardRequests
{
    const int Days = 7, EnoughStars = 2;

    public static void Map(Api inApi) => inApi.Get("/{s}/dashboard", Rights.Public, Show);

    // A web page is opened by its address alone, so the address contains the token.
    static Page Show(Call inCall)
    {
        var parent = Tokens.Owner(inCall.Site, inCall.Db, inCall.Query.Text("token", "")) ?? throw new Refused(401);
        var pupil = Pupils.Find(inCall.Db, parent.id, inCall.Id("s")) ?? throw Refused.NotFound();
        var (noName, exercises, days, time, hour, minute, good, hard, stars, done) = inCall.Locale switch
        {
            "fr" => ("Pas de nom", "Exercices des 7 derniers jours\u00a0", "Jours d’exercice, sur 7\u00a0", "Temps total\u00a0", "h", "min",
                "Bons résultats", "À revoir ensemble", "Étoiles", "Progression"),
            "en" => ("No name yet", "Exercises in the last 7 days", "Days practised, out of 7", "Total time", "h", "min",
                "Went well", "Practise together", "Stars", "Progress"),
            _ => ("بلا اسم بعد", "التمارين في آخر 7 أيام", "أيام التمارين من أصل 7", "مجموع الوقت", "س", "د",
                "نتائج جيّدة", "للمراجعة معًا", "النجوم", "التقدّم"),
        };
        var name = Text(string.IsNullOrWhiteSpace(pupil.fullName) ? noName : pupil.fullName);
        var week = DaysOfResults(inCall, pupil.id);
        var minutes = inCall.Db.First<int>("SELECT totalTime FROM counters WHERE pupilId = @id", new { pupil.id }) / 60;
        var page = new StringBuilder($"""
            <!DOCTYPE html>
            <html dir="{(inCall.Locale is "fr" or "en" ? "ltr" : "rtl")}"><head><meta charset="utf-8"><title>{name}</title></head><body>
            <h1>{name}</h1>
            <p>{exercises}: {week.Count}</p>
            <p>{days}: {week.Distinct().Count()}</p>
            <p>{time}: {(minutes < 60 ? "" : $"{minutes / 60} {hour} ")}{minutes % 60} {minute}</p>
            <table><tr><th>{Text(Pupils.WithLevel(inCall, pupil).level!.name)}</th><th>{good}</th><th>{hard}</th><th>{stars}</th><th>{done}</th></tr>

            """);
        var played = PlayedChapters(inCall, pupil).ToLookup(static chapter => chapter.subjectId);
        foreach (var row in Subjects.OfLevel(inCall, pupil.levelId, pupil.id).Where(row => !row.isComingSoon))
        {
            var (wentWell, toPractise) = (played[row.id].FirstOrDefault(static chapter => !chapter.isHard), played[row.id].FirstOrDefault(static chapter => chapter.isHard));
            page.Append($"<tr><td>{Text(row.title)}</td><td>{Text(wentWell?.title ?? "")}</td>")
                // The parent finds the chapter on the tab of its group.
                .Append($"<td>{(toPractise is null ? "" : $"<mark>{Text($"{inCall.Translate(toPractise.type)} – {toPractise.title}")}</mark>")}</td>")
                // The percentage is rounded down, as on the pupil's screen: a subject has 100% only once all of it is done.
                .Append(CultureInfo.InvariantCulture, $"<td>{(row.totalStars > 0 ? $"{row.collectedStars}/{row.totalStars}" : "")}</td><td>{Math.Floor(row.progress)}%</td></tr>\n");
        }
        return new(page.Append("</table></body></html>\n").ToString());
    }

    /// <summary>
    /// The day of each exercise that the pupil has finished in the last seven days, today included. The times that devices report can't be used:
    /// they arrive late, and include the time in which the parent reads this page. Exercises that are only read have no stars and don't count.
    /// </summary>
    static List<string> DaysOfResults(Call inCall, int inPupil) => inCall.Db.Query<string>(
        "SELECT substr(finishedAt, 1, 10) FROM finishes WHERE pupilId = @inPupil AND finishedAt BETWEEN @first AND @Now AND stars > 0",
        new { inPupil, first = Clock.Text(inCall.Time.AddDays(1 - Days))[..10], inCall.Now });

    /// <summary>
    /// The chapters of the pupil's year in which the pupil has earned stars, the latest first. An exam with few stars is left out: the parent can't
    /// practise it with the child, because a restart deletes its stars.
    /// </summary>
    static List<PlayedChapter> PlayedChapters(Call inCall, User inPupil) => inCall.Db.Query<PlayedChapter>($"""
        SELECT subjectId, title, (SELECT name FROM chapterTypes WHERE id = chapterTypeId) AS type, avg(stars) < {EnoughStars} AS isHard
        FROM scores JOIN (SELECT id AS exerciseId, chapterId FROM playable) USING (exerciseId) JOIN chapters ON chapters.id = chapterId
        WHERE pupilId = @id AND stars > 0 AND levelId = @levelId AND {Chapters.AreOpen}
        GROUP BY chapterId HAVING NOT isHard OR chapterCategory <> 2
        -- With max(finishedAt), SQLite would choose the index by day and read most results of the pupil, for each exercise.
        ORDER BY max((SELECT finishedAt FROM finishes WHERE pupilId = @id AND exerciseId = scores.exerciseId ORDER BY round DESC, finishedAt DESC LIMIT 1)) DESC,
            chapters.[index] DESC, chapterId
        """, new { inPupil.id, inPupil.levelId });

    static string Text(string inText) => WebUtility.HtmlEncode(inText);

    sealed class PlayedChapter
    {
        public int subjectId = 0;
        public string title = "", type = "";
        public bool isHard = false;
    }
}
