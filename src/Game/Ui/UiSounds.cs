using Norvel.App;
using Norvel.Presentation;

namespace Norvel.Ui;

public static class UiSounds
{
    /// <summary>Plays a short sound of buttons and pop-ups. In the authoring tool, and in scenes without an audio system, it does nothing.</summary>
    public static void Play(AudioList inSound)
    {
        if (Application.GetSystem<AudioSystem>() != null && Application.Section == AppSection.Player) AudioSystem.Play(inSound);
    }
}
