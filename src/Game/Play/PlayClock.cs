using Norvel.App;
using Norvel.Messages.Chat;
using Norvel.Play.Situation;

namespace Norvel.Play;

/// <summary>Measures the time in which the pupil can play. It stops while a message is open, and while a tutorial is shown.</summary>
static class PlayClock
{
    const float LongestFrame = 5;
    /// <summary>Seconds without input after which a pupil no longer counts as learning: 15 minutes, because an exam paper is solved with a pencil.</summary>
    const float LongestPause = 15 * 60;

    /// <summary>Seconds since the last frame; 0 if they are more than 5, because the computer was asleep or the program hung.</summary>
    public static float Awake => GameHost.Current.Clock.Delta is <= LongestFrame and var passed ? passed : 0;

    /// <summary>Like <see cref="Awake"/>, but also 0 after 15 minutes without a key or a pointer event.</summary>
    public static float Attended => GameHost.Current.Input.SecondsSinceEvent <= LongestPause ? Awake : 0;

    /// <summary>Seconds since the last frame; 0 while a message or a tutorial keeps the pupil from playing.</summary>
    public static float Delta => IsCovered ? 0 : Awake;

    /// <summary>Like <see cref="Delta"/>, for the countdown of a question: also 0 until the pupil has closed the situation that opens first.</summary>
    public static float QuestionDelta => Application.GetSystem<InGameSituationSystem>()?.ComesFirst == true ? 0 : Delta;

    static bool IsCovered => Application.GetSystem<TemplatesTutorialSystem>() is { IsPlaying: true } or { IsSituationTutorialPlaying: true } ||
        PopupsView.IsSpeaking || Application.GetSystem<ServerMessages>()?.IsOpen == true || Application.GetSystem<ChatSupportSystem>() is { IsTalking: true };
}
