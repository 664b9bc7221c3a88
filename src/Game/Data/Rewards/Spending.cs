namespace Norvel.Data;

/// <summary>
/// What the pet has eaten since its pupil came in, as a running sum under a number of its own. However often the device tells
/// it, the back-end takes only what is new; and its counters say how much of it they hold already.
/// </summary>
public sealed class Spending(string? inNumber = null)
{
    public readonly string number = inNumber is { Length: > 0 } ? inNumber : Guid.NewGuid().ToString("N");
    public int donuts, cakes;

    /// <summary>How the device left it, when the back-end may not know it yet.</summary>
    public static Spending Of(TumboModel? inStored) => new(inStored?.spending) { donuts = inStored?.spentDonuts ?? 0, cakes = inStored?.spentCakes ?? 0 };

    /// <summary>Takes the last meals off counters that have just come from the back-end and don't know of them.</summary>
    public void TakeOff(AchievementsModel inTold)
    {
        var (knownDonuts, knownCakes) = inTold.spending == number ? (inTold.spentDonuts, inTold.spentCakes) : (0, 0);
        inTold.donuts = Math.Max(0, inTold.donuts - donuts + knownDonuts);
        inTold.cakes = Math.Max(0, inTold.cakes - cakes + knownCakes);
    }
}
