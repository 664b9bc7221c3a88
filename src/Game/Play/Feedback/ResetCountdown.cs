using System.Collections;
using System.Globalization;
using Norvel.Ui;
using SkiaSharp;

namespace Norvel.Play.Feedback;

/// <summary>Tells when the exercise brings new stars.</summary>
public sealed class ResetCountdown : Component
{
    static readonly SKColor ground = new(0xFF15502D);

    Text remaining = null!;
    TimeSpan timeRemaining;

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

    /// <summary>A time that is past, or that nobody can read, is not shown.</summary>
    public void Play(string? inUntil)
    {
        StopAllRoutines();
        var isKnown = DateTime.TryParse(inUntil, CultureInfo.InvariantCulture, DateTimeStyles.AdjustToUniversal | DateTimeStyles.AssumeLocal, out var until);
        timeRemaining = isKnown ? until - Host.Clock.Now.ToUniversalTime() : TimeSpan.Zero;
        Object.Active = timeRemaining > TimeSpan.Zero;
        if (Object.Active) StartRoutine(CountdownRoutine());
    }

    IEnumerator CountdownRoutine()
    {
        while (timeRemaining > TimeSpan.Zero)
        {
            remaining.Value = string.Format(CultureInfo.InvariantCulture, PlayLanguage.Text("FeedbackTimeLeft"), timeRemaining.Days, timeRemaining.Hours, timeRemaining.Minutes, timeRemaining.Seconds);
            yield return Wait.Seconds(1);
            timeRemaining -= TimeSpan.FromSeconds(1);
        }
        Object.Active = false;
    }
}
