using System.Globalization;

namespace Norvel.Content;

static class Numbers
{
    /// <summary>Blanks part them, in lessons as in drawings.</summary>
    public static double[] Read(string inText) => [.. inText.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(static part => double.Parse(part, CultureInfo.InvariantCulture))];
}
