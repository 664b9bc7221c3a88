namespace Norvel.Ui.Keyboard;

/// <summary>Marks an object that the floating keyboard and short messages don't cover, as long as there is room elsewhere.</summary>
public sealed class KeptInSight : Component
{
    sealed class Shown
    {
        public readonly List<KeptInSight> Things = [];
    }

    internal static IReadOnlyList<KeptInSight> All => GameHost.Current.Service<Shown>().Things;

    protected override void OnEnabled() => Host.Service<Shown>().Things.Add(this);
    protected override void OnDisabled() => Host.Service<Shown>().Things.Remove(this);
}
