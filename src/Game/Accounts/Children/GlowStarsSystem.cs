using System.Collections;
using Norvel.App;

namespace Norvel.Accounts.Children;

/// <summary>Lets stars twinkle in a <see cref="GlowContainer"/> for some seconds. They start in small groups, one after the other.</summary>
public sealed class GlowStarsSystem : AppSystem
{
    const float Delay = 0.4f;
    /// <summary>Seconds until the stars disappear, so that the screen doesn't move all the time.</summary>
    const float Seconds = 12;

    public string glowPoolName = nameof(GlowElement);

    public void StartSpecificGroupEffect(GlowContainer inContainer, int groupBy)
    {
        if (inContainer is { IsActive: true, IsRunning: false }) StartRoutine(ShowStars(inContainer, groupBy));
    }

    IEnumerator ShowStars(GlowContainer inContainer, int inGroups)
    {
        var stars = new List<GlowElement>();
        for (var left = inContainer.RequiredElements; left > 0; left--)
        {
            var star = Need<PoolSystem>().Spawn<GlowElement>(glowPoolName);
            inContainer.AddElement(star);
            stars.Add(star);
        }
        var group = Math.Max(1, stars.Count / inGroups);
        for (var i = 0; i < stars.Count; i++)
        {
            stars[i].StartEffect();
            if ((i + 1) % group == 0) yield return Wait.Seconds(Delay);
        }
        yield return Wait.Seconds(Seconds);
        EndSpecificGroupEffect(inContainer);
    }

    public void EndSpecificGroupEffect(GlowContainer inContainer) => inContainer.RemoveElements();

    public void ReturnElement(GlowElement inStar) => Need<PoolSystem>().Despawn(inStar.Object);

    public override void ReleaseReferences() { }
}
