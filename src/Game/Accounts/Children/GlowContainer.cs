using Norvel.App;

namespace Norvel.Accounts.Children;

/// <summary>An area in which stars can twinkle.</summary>
public sealed class GlowContainer : SceneBehaviour
{
    readonly List<GlowElement> children = [];

    public RectTransform holder = null!;
    /// <summary>The number of stars is random: at least the first value, and less than the second.</summary>
    public (int min, int max) capacity = (4, 7);

    /// <summary>True when the owner wants stars to twinkle here.</summary>
    public bool IsActive { get; set; }
    public bool IsRunning { get; private set; }
    public int RequiredElements => Host.Whim.Next(capacity.min, capacity.max);

    static GlowStarsSystem? System => Application.GetSystem<GlowStarsSystem>();

    public static GlowContainer Build(Builder inInside, string inName)
    {
        var container = inInside.Group(inName).Object.Add<GlowContainer>();
        container.holder = container.Rect;
        return container;
    }

    public void StartEffect()
    {
        if (!IsActive || IsRunning || System is not { } system) return;
        system.StartSpecificGroupEffect(this, 4);
        IsRunning = true;
    }

    /// <summary>Allows the effect to be started again. Visible stars stay.</summary>
    public void StopEffect() => IsRunning = false;

    public void AddElement(GlowElement inStar)
    {
        inStar.Object.SetParent(holder.Object);
        inStar.GenerateStartingAttributes(holder);
        inStar.Rect.Scale = default;
        children.Add(inStar);
    }

    public void RemoveElements()
    {
        foreach (var star in children)
        {
            star.StopEffect();
            System?.ReturnElement(star);
        }
        children.Clear();
    }

    public override void ReleaseReferences() => children.Clear();
}
