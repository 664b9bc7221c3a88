using System.Net;
using System.Net.Sockets;
using Norvel.Data;

namespace Norvel.Backend.Http;

/// <summary>One request while its handler runs, inside its transaction.</summary>
sealed class Call(Site site, HttpContext context, Db db, Form form, Hashes hashes)
{
    Form? query;
    User? user, pupil;

    public Site Site => site;
    public Db Db => db;
    public Form Form => form;
    public Hashes Hashes => hashes;
    public Form Query => query ??= new Form(context.Request.QueryString.Value ?? "");
    public DateTime Time { get; } = site.Clock.Now;
    public string Now => Clock.Text(Time);

    /// <summary>The time of an action that the device could report only <c>inSeconds</c> later.</summary>
    public DateTime TimeBefore(double inSeconds) => LateResult.Before(Time, inSeconds);

    /// <summary>The status of a successful response.</summary>
    public int Status { get; set; } = 200;

    /// <summary>Runs after the commit, outside the caller's turn at the database.</summary>
    public Action? Afterwards { get; set; }

    /// <summary>"ar", "fr" or "en".</summary>
    public string Locale => context.Request.Headers["Lumora-locale"].ToString().Trim() is { Length: > 0 } locale ? locale : "ar";

    /// <summary>The program's language, as subjects and questions store it.</summary>
    public int Language => Locale switch { "fr" => 14, "en" => 10, _ => 1 };

    /// <summary>The secret number of the calling device; "" if it sent none.</summary>
    public string Device => Devices.NumberOf(context);

    /// <summary>Translates a name into the caller's language. Authors get the stored text, because their tool may send it back.</summary>
    public string Translate(string inText) => IsStaff ? inText : site.Translations.Translate(db, inText, Locale);

    public string TranslateJson(string inJson) => IsStaff ? inJson : site.Translations.TranslateJson(db, inJson, Locale);

    public bool IsStaff => user?.role == Role.Staff;

    /// <summary>The network address of the caller. One line of an Internet provider may have 2^80 addresses of IPv6, so their common part is returned, such as 2001:db8:1::/48.</summary>
    public string Sender => SenderOf(context);

    public static string SenderOf(HttpContext inContext) => inContext.Connection.RemoteIpAddress is not { } address ? ""
        : address.IsIPv4MappedToIPv6 || address.AddressFamily == AddressFamily.InterNetwork ? address.MapToIPv4().ToString()
        : $"{new IPAddress([.. address.GetAddressBytes()[..6], .. new byte[10]])}/48";

    /// <summary>The access token that was sent with the request; "" without one.</summary>
    public string Token => Tokens.FromHeader(context.Request.Headers.Authorization.ToString());

    /// <summary>The signed-in user. Requests that don't require a sign-in use <see cref="Visitor"/> instead.</summary>
    public User User => user ?? throw new InvalidOperationException("This request has no user");

    public User? Visitor => user;

    /// <summary>The pupil named in the path, who belongs to the calling parent.</summary>
    public User Pupil => pupil ?? throw new InvalidOperationException("This request has no pupil");

    /// <summary>A number in the path. Any other text there results in 404.</summary>
    public int Id(string inName) =>
        int.TryParse(context.Request.RouteValues[inName] as string, NumberStyles.None, CultureInfo.InvariantCulture, out var id)
            ? id : throw Refused.NotFound();

    public string Path => context.Request.Path.ToUriComponent();

    public string PathText(string inName) => (string)context.Request.RouteValues[inName]!;

    /// <summary>Refuses the request when it refers to a record that doesn't exist. The table must be a constant name.</summary>
    public void RequireExisting(string inTable, int inId)
    {
        if (db.First<int>($"SELECT id FROM {inTable} WHERE id = @inId", new { inId }) == 0)
            throw Refused.NotFound();
    }

    /// <summary>
    /// Creates or changes a record once. If the response got lost and the request is sent again with the same "number", the id of that
    /// record is returned. A request without a number is always carried out.
    /// </summary>
    public int Once(Func<int> inCreate)
    {
        var number = form.Text("number", "");
        if (number == "")
            return inCreate();
        var key = new { accountId = User.id, number };
        var id = db.First<int>("SELECT recordId FROM creations WHERE accountId = @accountId AND number = @number", key);
        if (id != 0)
            return id;
        id = inCreate();
        db.Execute("INSERT INTO creations (accountId, number, recordId) VALUES (@accountId, @number, @id)", new { key.accountId, number, id });
        return id;
    }

    public void Authorize(Rights inRights)
    {
        if (inRights == Rights.Public)
            return;
        user = Tokens.Owner(site, db, Token);
        // A caller with a copied access token must not keep the family from reading.
        if (user is { role: Role.Parent } && context.Request.Method != "GET")
            site.Allowance?.Take($"family {user.id}", form);
        if (inRights == Rights.Optional)
            return;
        if (user is null)
            throw new Refused(401);
        if ((inRights is Rights.Parent or Rights.OwnPupil && user.role != Role.Parent) || (inRights == Rights.Staff && user.role != Role.Staff))
            throw new Refused(403);
        if (inRights == Rights.OwnPupil)
            pupil = Pupils.Find(db, user.id, Id("s")) ?? throw Refused.NotFound();
    }
}
