namespace Norvel.Backend;

/// <summary>Lines for whoever runs a program.</summary>
public static class Lines
{
    /// <summary>What can't be printed is dropped, as on a full disk: nobody's game depends on it.</summary>
    public static void Print(this TextWriter inWriter, string inLine)
    {
        try
        {
            inWriter.WriteLine(inLine);
        }
        catch (IOException)
        {
            // There is no other place to say so.
        }
    }
}
