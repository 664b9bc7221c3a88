namespace Norvel.Backend;

/// <summary>Console output for the person who runs a program.</summary>
public static class Lines
{
    /// <summary>Prints a line. If that fails, such as on a full disk, the line is dropped: the program works without it.</summary>
    public static void Print(this TextWriter inWriter, string inLine)
    {
        try
        {
            inWriter.WriteLine(inLine);
        }
        catch (IOException)
        {
            // The console itself has failed, so there is no way to report this.
        }
    }
}
