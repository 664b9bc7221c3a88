using System.Globalization;

namespace Norvel.Data;

/// <summary>
/// A device may bring a result days later, and by then another one may have begun the exam anew. Which exam it counts for, the back-end decides by
/// these rules, and the device shows by them until the result has gone up.
/// </summary>
static class LateResult
{
    // Longer than the summer holidays.
    static readonly TimeSpan LongestWait = TimeSpan.FromDays(100);

    /// <summary>When something was done that had to wait for the connection. How long, the device's clock knows, also when it is wrong.</summary>
    /// <param name="inNow">By the back-end's clock, like the answer.</param>
    public static DateTime Before(DateTime inNow, double inSeconds) =>
        // Else that clock was set in between.
        inSeconds > 0 && inSeconds < LongestWait.TotalSeconds ? inNow.AddSeconds(-inSeconds) : inNow;

    /// <summary>Devices say whole seconds. It was rather later than earlier: what belongs to a new exam must not count for the old one.</summary>
    /// <param name="inEndedAt">By the device's clock, like its present time.</param>
    public static DateTime EndOf(long inEndedAt, double inDeviceNow, DateTime inNow) => Before(inNow, inDeviceNow - inEndedAt - 1);

    /// <summary>
    /// The one that went on when it ended, also when somebody still played in an earlier one on a device that had been left lying. Times are
    /// not exact, but no result comes from before the round that it names.
    /// </summary>
    /// <param name="inBegun">When the present round began, and those before it as far as they matter.</param>
    public static int RoundOf(int inNamed, DateTime inEnd, int inPresent, IEnumerable<string> inBegun) =>
        Math.Max(Math.Min(inNamed, inPresent), inPresent - inBegun.Count(begun =>
            DateTime.TryParse(begun, CultureInfo.InvariantCulture, DateTimeStyles.AdjustToUniversal | DateTimeStyles.AssumeUniversal, out var time) && time > inEnd));

    /// <summary>The device was left lying in an earlier round. What is finished there counts, but its clock ran on in an exam that is over.</summary>
    public static bool IsBehind(int inNamed, int inRound) => inNamed > 0 && inNamed < inRound;
}
