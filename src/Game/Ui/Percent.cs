namespace Norvel.Ui;

public static class Percent
{
    /// <summary>How much of something is there, as people read it. It is cut: what still lacks a little never says 100.</summary>
    // 0.57 is a little less than that once it is stored.
    public static int Of(float inPart) => (int)(inPart * 100d + 1e-5);
}
