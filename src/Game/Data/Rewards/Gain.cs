namespace Norvel.Data;

/// <summary>Something that a pupil has earned on this device. The back-end counts it once by its number, however often it is sent.</summary>
public sealed class Gain
{
    public string number = Guid.NewGuid().ToString("N");
    public int donuts, cakes, coins;
    /// <summary>Seconds spent in the program.</summary>
    public int addedTime;
}
