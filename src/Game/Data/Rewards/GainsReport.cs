namespace Norvel.Data;

/// <summary>
/// Gains on their way to the back-end. When no answer comes, nobody knows whether they have arrived. So they go out again
/// under the same number, with whatever was earned since, and the back-end books only what is new under that number.
/// </summary>
public sealed class GainsReport(string? inNumber = null)
{
    public readonly string number = inNumber is { Length: > 0 } ? inNumber : Guid.NewGuid().ToString("N");

    /// <summary>Not confirmed yet, and no longer among the gains of the pupil's counters.</summary>
    public int donuts, cakes, coins;

    AchievementsModel? source;
    Action? next;

    public bool IsOut { get; private set; }
    /// <summary>Kept from an earlier start and refused in this one: the pupil's counters may lack these gains.</summary>
    public bool IsLeftOver { get; private set; }
    public bool IsOpen => IsOut || donuts + cakes + coins > 0;

    /// <summary>For a report that would overtake this one.</summary>
    public void Then(Action inNext) => next += inNext;

    public void Take(AchievementsModel inCounters)
    {
        source = inCounters;
        donuts += inCounters.gainedDonuts;
        cakes += inCounters.gainedCakes;
        coins += inCounters.gainedCoins;
    }

    public void GiveBack(AchievementsModel inCounters)
    {
        foreach (var (type, amount) in (ReadOnlySpan<(RewardTypes, int)>)[(RewardTypes.Donuts, donuts), (RewardTypes.Cakes, cakes), (RewardTypes.Coins, coins)])
        {
            // Counters that came from the server meanwhile don't hold the amount yet.
            if (inCounters == source) inCounters.AddGains(type, amount);
            else inCounters.AddCollectables(type, amount);
        }
        donuts = cakes = coins = 0;
    }

    public void Leave() => IsOut = true;

    public void End(bool inIsLeftOver = false)
    {
        (IsOut, IsLeftOver) = (false, inIsLeftOver);
        var waiting = next;
        next = null;
        waiting?.Invoke();
    }

    /// <summary>The next try.</summary>
    public GainsReport Again() => new(number) { donuts = donuts, cakes = cakes, coins = coins, source = source };
}
