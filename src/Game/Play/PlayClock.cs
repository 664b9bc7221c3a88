using Norvel.App;
using Norvel.Messages.Chat;
using Norvel.Play.Situation;
using Norvel.Pupil;
using Norvel.Shell.Settings;

namespace Norvel.Play;

/// <summary>Measures the time in which the pupil can play. It stops while a message or the settings are open, and while a tutorial is shown.</summary>
static class PlayClock
{
    /// <summary>Seconds since the last frame; 0 while a message, the settings or a tutorial keep the pupil from playing.</summary>
    public static float Delta => IsCovered ? 0 : SessionTimer.Awake;

    /// <summary>Like <see cref="Delta"/>, for the countdown of a question: also 0 until the pupil has closed the situation that opens first.</summary>
    public static float QuestionDelta => Application.GetSystem<InGameSituationSystem>()?.ComesFirst == true ? 0 : Delta;

    static bool IsCovered => Application.GetSystem<TemplatesTutorialSystem>() is { IsPlaying: true } or { IsSituationTutorialPlaying: true } ||
        PopupsView.IsSpeaking || Application.GetSystem<ServerMessages>()?.IsOpen == true || Application.GetSystem<ChatSupportSystem>() is { IsTalking: true } ||
        Application.GetPanel<SettingsControlsPanel>() is { IsOpen: true };
}
