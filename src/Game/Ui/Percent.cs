namespace Norvel.Ui;

public static class Percent
{
    /// <summary>Returns a fraction as a percentage for people to read. It is rounded down, so that only what is complete says 100.</summary>
    // A value such as 0.57 is stored as slightly less, which must not become 56.
    public static int Of(float inPart) => (int)(inPart * 100d + 1e-5);
}
