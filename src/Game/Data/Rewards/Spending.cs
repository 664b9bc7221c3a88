namespace Norvel.Data;

/// <summary>
/// What the pet has eaten on this device, as running totals with a unique number. The device can send them any
/// number of times: the back-end subtracts only what is new, and returns the totals that it has subtracted so far.
/// </summary>
public sealed class Spending(string? inNumber = null)
{
    public readonly string number = inNumber is { Length: > 0 } ? inNumber : Guid.NewGuid().ToString("N");
    public int donuts, cakes;

    /// <summary>Restores the totals that are stored on this device, because the back-end may not know them yet.</summary>
    public static Spending Of(TumboModel? inStored) => new(inStored?.spending) { donuts = inStored?.spentDonuts ?? 0, cakes = inStored?.spentCakes ?? 0 };

    /// <summary>Subtracts from the back-end's counters what the pet has eaten and the back-end hasn't subtracted yet.</summary>
    public void TakeOff(AchievementsModel inTold)
    {
        var (knownDonuts, knownCakes) = inTold.spending == number ? (inTold.spentDonuts, inTold.spentCakes) : (0, 0);
        inTold.donuts = Math.Max(0, inTold.donuts - donuts + knownDonuts);
        inTold.cakes = Math.Max(0, inTold.cakes - cakes + knownCakes);
    }
}
