using System.Globalization;

namespace Norvel.Content;

static class Numbers
{
    /// <summary>Reads numbers that are separated by spaces, as in lessons and drawings.</summary>
    public static double[] Read(string inText) => [.. inText.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(static part => double.Parse(part, CultureInfo.InvariantCulture))];
}
