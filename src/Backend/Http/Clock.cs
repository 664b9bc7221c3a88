namespace Norvel.Backend.Http;

/// <summary>The server's time, which tests may move ahead.</summary>
sealed class Clock(TimeProvider time)
{
    public TimeProvider Source => time;

    public TimeSpan Shift { get; set; }

    public DateTime Now => time.GetUtcNow().UtcDateTime + Shift;

    /// <summary>The format in which times are stored, compared and sent.</summary>
    public static string Text(DateTime inTime) => inTime.ToString("yyyy-MM-dd'T'HH:mm:ss'Z'", CultureInfo.InvariantCulture);

    /// <summary>
    /// True while something that began at the given time is still valid. If that time is further ahead than the lifetime, it was stored while the
    /// clock was wrong, and the result is false.
    /// </summary>
    public static bool Holds(string inSince, TimeSpan inLifetime, DateTime inNow) =>
        Time(inSince) is var since && inNow < since + inLifetime && since <= inNow + inLifetime;

    public static bool IsDate(string inText) =>
        DateOnly.TryParseExact(inText, "yyyy-MM-dd", CultureInfo.InvariantCulture, DateTimeStyles.None, out _);

    public static DateTime Time(string inText) =>
        DateTime.Parse(inText, CultureInfo.InvariantCulture, DateTimeStyles.AdjustToUniversal | DateTimeStyles.AssumeUniversal);
}
