using Norvel.App;
using Norvel.Messages.Chat;
using Norvel.Play.Situation;

namespace Norvel.Play;

/// <summary>The time in which a pupil can play. It stands still behind every message, and while the hand shows something.</summary>
static class PlayClock
{
    const float LongestFrame = 5;

    /// <summary>Seconds since the last frame. A computer that slept, or hung for longer, was no place to learn.</summary>
    public static float Awake => GameHost.Current.Clock.Delta is <= LongestFrame and var passed ? passed : 0;

    /// <summary>The same while nothing keeps the pupil from playing.</summary>
    public static float Delta => IsCovered ? 0 : Awake;

    /// <summary>The same for a time that a question is given: it begins once the pupil has read the situation that comes with it.</summary>
    public static float QuestionDelta => Application.GetSystem<InGameSituationSystem>()?.ComesFirst == true ? 0 : Delta;

    static bool IsCovered => Application.GetSystem<TemplatesTutorialSystem>() is { IsPlaying: true } or { IsSituationTutorialPlaying: true } ||
        PopupsView.IsSpeaking || Application.GetSystem<ServerMessages>()?.IsOpen == true || Application.GetSystem<ChatSupportSystem>() is { IsTalking: true };
}
