using Norvel.App;
using Norvel.Server;

namespace Norvel.Scenes;

/// <summary>What all scenes of pupils and parents have in common.</summary>
static class PlayerScene
{
    /// <summary>Begins a scene with the systems that all these scenes need.</summary>
    public static ScenePlan Begin<TEntry>(Builder inScene, SoundClip? inMusic = null) where TEntry : AppEntry, new()
    {
        var plan = ScenePlan.Begin<TEntry>(inScene);
        plan.Entry<TEntry>().musicBackground = inMusic;
        plan.System<AddressableScenesSystem>();
        plan.System<PlayerPopUpsSystem>();
        plan.System<PoolSystem>();
        plan.LastSystem<SceneLifeTimeSystem>();
        return plan;
    }
}
