using System.Globalization;

namespace Norvel.Data;

/// <summary>
/// The rules for results that a device sends days later, when another device may have started the exam again. With them
/// the back-end decides which attempt at the exam a result counts for, and the device knows what to show until then.
/// </summary>
static class LateResult
{
    // Longer than the summer holidays.
    static readonly TimeSpan LongestWait = TimeSpan.FromDays(100);

    /// <summary>
    /// Returns when something was done that had to wait for the connection. The device's
    /// clock measures how long it waited, which is right even if its time is wrong.
    /// </summary>
    /// <param name="inNow">The present time by the back-end's clock. The returned time is by the same clock.</param>
    public static DateTime Before(DateTime inNow, double inSeconds) =>
        // If the waiting time makes no sense, the device's clock was changed in between.
        inSeconds > 0 && inSeconds < LongestWait.TotalSeconds ? inNow.AddSeconds(-inSeconds) : inNow;

    /// <summary>
    /// Returns when an exercise was finished, by the back-end's clock. Devices send whole seconds, so the
    /// latest possible time is used: what belongs to a new exam must not count for the old one.
    /// </summary>
    /// <param name="inEndedAt">When the exercise was finished, by the device's clock, as <paramref name="inDeviceNow"/> is.</param>
    public static DateTime EndOf(long inEndedAt, double inDeviceNow, DateTime inNow) => Before(inNow, inDeviceNow - inEndedAt - 1);

    /// <summary>
    /// Returns the round of the exam that was under way when the exercise was finished, even if the device was still showing
    /// an earlier one. Times aren't exact, but a result never belongs to a round before the one that it names.
    /// </summary>
    /// <param name="inBegun">The start times of the present round and, as far as they matter, of those before it.</param>
    public static int RoundOf(int inNamed, DateTime inEnd, int inPresent, IEnumerable<string> inBegun) =>
        Math.Max(Math.Min(inNamed, inPresent), inPresent - inBegun.Count(begun =>
            DateTime.TryParse(begun, CultureInfo.InvariantCulture, DateTimeStyles.AdjustToUniversal | DateTimeStyles.AssumeUniversal, out var time) && time > inEnd));

    /// <summary>
    /// Whether the device was still showing an earlier round. What was finished there counts, but not its time, because that exam was over.
    /// </summary>
    public static bool IsBehind(int inNamed, int inRound) => inNamed > 0 && inNamed < inRound;
}
