using System.Collections;
using System.Globalization;
using Norvel.Server;
using Norvel.Ui;
using SkiaSharp;

namespace Norvel.Play.Feedback;

/// <summary>Shows how long it takes until the exercise can earn stars again.</summary>
public sealed class ResetCountdown : Component
{
    static readonly SKColor ground = new(0xFF15502D);

    Text remaining = null!;

    public static ResetCountdown Build(Builder inInside)
    {
        var pill = inInside.Box("NewStars", ground, 30).Size(440, 112).Untouchable().Hidden();
        var countdown = pill.Object.Add<ResetCountdown>();
        var reading = Reading.Chapter;
        pill.Inside().Image("Star", inInside.Host.Pictures.Get("star")).Size(56, 56).At(reading, Anchor.Left, 28).Untouchable();
        pill.Inside().Text("Title", PlayLanguage.Text("FeedbackNewStars"), 26, 600, Look.Paper, reading.Start).Size(320, 40).At(reading, Anchor.UpperLeft, 104, -14).Overflow = TextOverflow.Shrink;
        countdown.remaining = pill.Inside().Text("Time", "", 36, 800, Look.Paper, reading.Start).Size(320, 48).At(reading, Anchor.UpperLeft, 104, -52);
        countdown.remaining.Overflow = TextOverflow.Shrink;
        return countdown;
    }

    /// <summary>Returns the time until the exercise can earn stars again, by the back-end's clock; null if the date is missing or can't be read.</summary>
    public static TimeSpan? TimeTo(string? inUntil) =>
        DateTime.TryParse(inUntil, CultureInfo.InvariantCulture, DateTimeStyles.AdjustToUniversal | DateTimeStyles.AssumeLocal, out var until) ? until - DataBaseManager.Now : null;

    /// <summary>Starts the countdown. It stays hidden if the time is past or can't be read.</summary>
    public void Play(string? inUntil)
    {
        StopAllRoutines();
        Object.Active = TimeTo(inUntil) > TimeSpan.Zero;
        if (Object.Active) StartRoutine(CountdownRoutine(inUntil));
    }

    IEnumerator CountdownRoutine(string? inUntil)
    {
        // The remaining time is calculated again each second, because the device may sleep in between.
        while (TimeTo(inUntil) is { } left && left > TimeSpan.Zero)
        {
            remaining.Value = string.Format(CultureInfo.InvariantCulture, PlayLanguage.Text(left.Days > 0 ? "FeedbackTimeLeft" : "FeedbackHoursLeft"), left.Days, left.Hours, left.Minutes, left.Seconds);
            yield return Wait.Seconds(1);
        }
        Object.Active = false;
    }
}
