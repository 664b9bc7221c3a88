namespace Norvel.Engine;

/// <summary>
/// Makes the Tab key go through the controls below this object in reading order. Groups with
/// the same <see cref="Order"/> count as one, wherever they are.
/// </summary>
public sealed class TabGroup : Component
{
    /// <summary>The order of controls without a group. Among themselves they follow the drawing order.</summary>
    public const int Others = 100;

    /// <summary>Groups with a lower number come first.</summary>
    public int Order { get; init; }

    internal bool FromRight => Host.Display.ReadsFromRight?.Invoke(Object) == true;

    /// <summary>Sorts components row by row, in reading order.</summary>
    /// <param name="inThings">The components in drawing order.</param>
    public static List<T> InReadingOrder<T>(IEnumerable<T> inThings, bool inFromRight) where T : Component
    {
        var left = inThings.Select(static thing => (thing, min: thing.Rect.ToWorld(thing.Rect.Min), max: thing.Rect.ToWorld(thing.Rect.Max))).OrderByDescending(static t => t.min.Y + t.max.Y).ToList();
        var sorted = new List<T>(left.Count);
        while (left.Count > 0)
        {
            var (_, low, high) = left[0];
            // Two components are in one row only if the middle of each lies within the height of the other. So a tall one doesn't join several rows.
            var row = left.FindAll(t => (t.min.Y + t.max.Y) / 2 > low.Y && (low.Y + high.Y) / 2 < t.max.Y);
            sorted.AddRange(row.OrderBy(t => inFromRight ? -t.max.X : t.min.X).Select(static t => t.thing));
            left.RemoveAll(row.Contains);
        }
        foreach (var text in inThings.GroupBy(static thing => thing.Object.GetUpwards<TextOrder>()).Where(static text => text.Key != null))
            foreach (var (place, thing) in text.Select(one => sorted.IndexOf(one)).Order().ToList().Zip(text)) sorted[place] = thing;
        return sorted;
    }
}

/// <summary>Marks an object whose pieces form one text: <see cref="TabGroup.InReadingOrder{T}"/> keeps their order, whichever side it is read from.</summary>
public sealed class TextOrder : Component;
