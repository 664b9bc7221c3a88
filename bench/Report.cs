/*
 * Prints one line per measurement and keeps in Failed whether one exceeded its limit, which the
 * program turns into its exit code.
 */
namespace Norvel.Bench;

/// <summary>Prints each measurement beside its limit.</summary>
sealed class Report
{
    public bool Failed { get; private set; }

    public void Add(string inWhat, double inValue, string inUnit, double inMost = double.PositiveInfinity)
    {
        // A value equal to the limit still passes.
        var isOver = inValue > inMost;
        Failed |= isOver;
        var limit = double.IsPositiveInfinity(inMost) ? "" : $"  (at most {inMost:0.###} {inUnit})";
        Console.WriteLine($"{(isOver ? "OVER" : "  ok")}  {inWhat,-62} {inValue,9:0.###} {inUnit}{limit}");
    }
}
