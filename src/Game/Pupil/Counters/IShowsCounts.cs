namespace Norvel.Pupil.Counters;

/// <summary>A screen or a part of one that shows how much the pupil has, or how many rewards and messages are waiting.</summary>
public interface IShowsCounts
{
    void ShowCounts();

    /// <summary>Updates the pupil's counts on all open screens.</summary>
    static void Update()
    {
        var scenes = GameHost.Current.Scenes;
        foreach (var place in scenes.Additive.Prepend(scenes.Active).SelectMany(static scene => scene.GetAll<IShowsCounts>(inInactive: true)).ToList()) place.ShowCounts();
    }
}
