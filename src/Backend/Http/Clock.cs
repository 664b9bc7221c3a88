namespace Norvel.Backend.Http;

/// <summary>The server's time. Tests may move it ahead.</summary>
sealed class Clock
{
    public TimeSpan Shift { get; set; }

    public DateTime Now => DateTime.UtcNow + Shift;

    /// <summary>The form in which times are stored, compared and sent.</summary>
    public static string Text(DateTime inTime) => inTime.ToString("yyyy-MM-dd'T'HH:mm:ss'Z'", CultureInfo.InvariantCulture);

    public static DateTime Time(string inText) =>
        DateTime.Parse(inText, CultureInfo.InvariantCulture, DateTimeStyles.AdjustToUniversal | DateTimeStyles.AssumeUniversal);
}
