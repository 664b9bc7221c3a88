using Norvel.App;
using Norvel.Ui;

namespace Norvel.Pupil.Counters;

/// <summary>The counters of what the pupil has earned. The row changes sides with the language, but its order stays the same.</summary>
public sealed class PupilCounters : Component, IShowsCounts
{
    Counter donuts = null!, cakes = null!, coins = null!, stars = null!;

    /// <summary>All counters, in the order in which they are shown.</summary>
    public IReadOnlyList<Counter> All => [donuts, cakes, coins, stars];

    /// <param name="inEdge">The distance from the side of the screen.</param>
    internal static PupilCounters Build(Builder inInside, float inEdge, float inTop)
    {
        var row = inInside.Row("Counters", 16).Height(68).Fitted(inHeight: false);
        var (inside, reading) = (row.Inside(), Reading.Program);
        var counters = row.Object.Add(new PupilCounters
        {
            donuts = inside.Counter("Donuts", "doughnut"), cakes = inside.Counter("Cakes", "shortcake"),
            coins = inside.Counter("Coins", "coin"), stars = inside.Counter("Stars", "star")
        });
        // The row grows away from the edge of the screen.
        row.Rect.Pivot = new(reading.FromRight ? 0 : 1, 0.5f);
        return counters.At(reading, Anchor.UpperRight, -inEdge, -inTop);
    }

    void IShowsCounts.ShowCounts() => Refresh();

    /// <param name="inOnlyLower">Whether higher counts are left out: they may include a present whose icons are still flying to the counter.</param>
    public void Refresh(bool inOnlyLower = false)
    {
        if (Application.GetPlayerModel()?.achievements is not { } earned) return;
        foreach (var (counter, amount) in ((Counter, int)[])[(donuts, earned.donuts), (cakes, earned.cakes), (coins, earned.coins), (stars, earned.stars)])
            if (!inOnlyLower || amount < counter.Amount) counter.Amount = amount;
    }
}
