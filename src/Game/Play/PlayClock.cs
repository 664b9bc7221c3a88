using Norvel.App;

namespace Norvel.Play;

/// <summary>The time in which a pupil can play. It stands still behind every message, and while the hand shows something.</summary>
static class PlayClock
{
    /// <summary>Seconds since the last frame.</summary>
    public static float Delta => IsCovered ? 0 : GameHost.Current.Clock.Delta;

    static bool IsCovered => Application.GetSystem<TemplatesTutorialSystem>()?.IsPlaying == true ||
        Application.GetSystem<PlayerPopUpsSystem>()?.IsOpen == true || Application.GetSystem<ServerMessages>()?.IsOpen == true;
}
