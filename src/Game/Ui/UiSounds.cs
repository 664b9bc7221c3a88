using Norvel.App;
using Norvel.Presentation;

namespace Norvel.Ui;

public static class UiSounds
{
    /// <summary>The small sounds of buttons and pop-ups. The authoring tool has none, nor has a scene that comes before all sound.</summary>
    public static void Play(AudioList inSound)
    {
        if (Application.GetSystem<AudioSystem>() != null && Application.Section == AppSection.Player) AudioSystem.Play(inSound);
    }
}
