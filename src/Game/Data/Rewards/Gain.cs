namespace Norvel.Data;

/// <summary>Something that a pupil has earned on this device. The back-end books it once under its number, however often it comes.</summary>
public sealed class Gain
{
    public string number = Guid.NewGuid().ToString("N");
    public int donuts, cakes, coins;
    /// <summary>Seconds in the program.</summary>
    public int addedTime;
}
