using System.Net;
using System.Text;

namespace Norvel.Backend.Requests;

/// <summary>A plain web page about one pupil for the parent, with only headings, text and one table.</summary>
static class DashboardRequests
{
    public static void Map(Api inApi) => inApi.Get("/{s}/dashboard", Rights.Public, Show);

    // A web page is opened by its address alone, so the address contains the token.
    static Page Show(Call inCall)
    {
        var parent = Tokens.Owner(inCall.Site, inCall.Db, inCall.Query.Text("token", "")) ?? throw new Refused(401);
        var pupil = Pupils.Find(inCall.Db, parent.id, inCall.Id("s")) ?? throw Refused.NotFound();
        var (noName, time, hour, minute, level, subject, stars, done) = inCall.Locale switch
        {
            "fr" => ("Pas de nom", "Temps avec Lumora\u00a0", "h", "min", "Classe\u00a0", "Matière", "Étoiles", "Progression"),
            "en" => ("No name yet", "Time with Lumora", "h", "min", "School year", "Subject", "Stars", "Progress"),
            _ => ("بلا اسم بعد", "الوقت مع لومورا", "س", "د", "القسم", "المادة", "النجوم", "التقدّم"),
        };
        var name = Text(string.IsNullOrWhiteSpace(pupil.fullName) ? noName : pupil.fullName);
        var minutes = Counters.Read(inCall.Db, pupil.id).totalTime / 60;
        var page = new StringBuilder($"""
            <!DOCTYPE html>
            <html dir="{(inCall.Locale is "fr" or "en" ? "ltr" : "rtl")}"><head><meta charset="utf-8"><title>{name}</title></head><body>
            <h1>{name}</h1>
            <p>{level}: {Text(Pupils.WithLevel(inCall, pupil).level!.name)}</p>
            <p>{time}: {(minutes < 60 ? "" : $"{minutes / 60} {hour} ")}{minutes % 60} {minute}</p>
            <table><tr><th>{subject}</th><th>{stars}</th><th>{done}</th></tr>

            """);
        // The percentage is rounded down, as on the pupil's screen: a subject has 100% only once all of it is done.
        foreach (var row in Subjects.OfLevel(inCall, pupil.levelId, pupil.id).Where(row => !row.isComingSoon))
            page.Append(CultureInfo.InvariantCulture,
                $"<tr><td>{Text(row.title)}</td><td>{(row.totalStars > 0 ? $"{row.collectedStars}/{row.totalStars}" : "")}</td><td>{Math.Floor(row.progress)}%</td></tr>\n");
        return new(page.Append("</table></body></html>\n").ToString());
    }

    static string Text(string inText) => WebUtility.HtmlEncode(inText);
}
