using Norvel.App;
using Norvel.Ui;

namespace Norvel.Shell.Hub;

/// <summary>What the pupil has earned. It changes sides with the language, but never its order.</summary>
public sealed class PupilCounters : Component
{
    Counter donuts = null!, cakes = null!, coins = null!, stars = null!;

    /// <summary>In the order in which they are shown.</summary>
    public IReadOnlyList<Counter> All => [donuts, cakes, coins, stars];

    /// <param name="inEdge">From the side of the screen.</param>
    internal static PupilCounters Build(Builder inInside, float inEdge, float inTop)
    {
        var row = inInside.Row("Counters", 16).Height(68).Fitted(inHeight: false);
        var (inside, reading) = (row.Inside(), Reading.Program);
        var counters = row.Object.Add(new PupilCounters
        {
            donuts = inside.Counter("Donuts", "doughnut"), cakes = inside.Counter("Cakes", "shortcake"),
            coins = inside.Counter("Coins", "coin"), stars = inside.Counter("Stars", "star")
        });
        // It grows away from the edge.
        row.Rect.Pivot = new(reading.FromRight ? 0 : 1, 0.5f);
        return counters.At(reading, Anchor.UpperRight, -inEdge, -inTop);
    }

    /// <param name="inOnlyLower">What is higher waits: it may be a present that is on its way here.</param>
    public void Refresh(bool inOnlyLower = false)
    {
        if (Application.GetPlayerModel()?.achievements is not { } earned) return;
        foreach (var (counter, amount) in ((Counter, int)[])[(donuts, earned.donuts), (cakes, earned.cakes), (coins, earned.coins), (stars, earned.stars)])
            if (!inOnlyLower || amount < counter.Amount) counter.Amount = amount;
    }
}
