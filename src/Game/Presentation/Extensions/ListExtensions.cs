/*
 * Adds null-tolerant tests, element edits, access at both ends and random picks to lists and
 * dictionaries. The edits change the caller's collection in place and find elements by default
 * equality. Methods whose receiver may be null treat null as empty, while the others need a
 * collection. The two clearing methods return the collection to go on with, which is a new one
 * only if null came in.
 */
using System.Diagnostics.CodeAnalysis;

namespace Norvel.Presentation.Extensions;

public static class ListExtensions
{
    public static bool IsNullOrEmpty<T>([NotNullWhen(false)] this IReadOnlyCollection<T>? inList) => inList is not { Count: > 0 };

    /// <summary>Calls the action for each element, then clears the list. If the list is null, returns a new one.</summary>
    public static List<T> ClearCollection<T>(this List<T>? inList, Action<T>? inAction = null)
    {
        DataLog.Debug("++ clear collection called");
        if (inList == null) return [];
        // The action must not add or remove elements: List.ForEach throws then, and the list isn't
        // cleared.
        if (inAction != null) inList.ForEach(inAction);
        inList.Clear();
        return inList;
    }

    public static void AddIfNotExists<T>(this List<T> list, T value)
    {
        ArgumentNullException.ThrowIfNull(list);
        if (!list.Contains(value)) list.Add(value);
    }

    public static void DeleteIfExists<T>(this List<T> list, T value)
    {
        ArgumentNullException.ThrowIfNull(list);
        ArgumentNullException.ThrowIfNull(value);
        // Removes only the first equal element, and does nothing if there is none.
        list.Remove(value);
    }

    /// <summary>Replaces the first element that equals the old value.</summary>
    public static void UpdateValue<T>(this List<T> list, T value, T newValue)
    {
        ArgumentNullException.ThrowIfNull(list);
        ArgumentNullException.ThrowIfNull(value);
        ArgumentNullException.ThrowIfNull(newValue);
        // IndexOf gives -1 for a missing value, and then the list stays as it is.
        if (list.IndexOf(value) is >= 0 and var place) list[place] = newValue;
    }

    /// <summary>Replaces all elements that equal the old value.</summary>
    public static void Swap<T>(this List<T> inList, T inOldValue, T inNewValue)
    {
        for (var i = 0; i < inList.Count; i++)
            if (EqualityComparer<T>.Default.Equals(inList[i], inOldValue)) inList[i] = inNewValue;
    }

    /// <summary>Exchanges two elements.</summary>
    public static void Permutation<T>(this List<T> inList, T a, T b)
    {
        // Both elements must be in the list, as the indexer throws for the -1 of a missing one.
        // With duplicates, the first of each is exchanged.
        var (first, second) = (inList.IndexOf(a), inList.IndexOf(b));
        (inList[first], inList[second]) = (inList[second], inList[first]);
    }

    public static T PopFirst<T>(this List<T> inList)
    {
        // Throws on an empty list, so callers check the count first.
        var first = inList[0];
        inList.RemoveAt(0);
        return first;
    }

    public static void PushFirst<T>(this List<T> inList, T inElement) => inList.Insert(0, inElement);
    public static void PushLast<T>(this List<T> inList, T inElement) => inList.Add(inElement);

    public static T? PickRandom<T>(this IEnumerable<T> inSequence)
    {
        // A sequence that already has an index is used directly. Any other is copied once, so that
        // it isn't enumerated a second time for the count and the pick.
        var list = inSequence as IReadOnlyList<T> ?? [.. inSequence];
        if (list.Count > 0) return list[GameHost.Current.Random.Next(list.Count)];
        GameHost.Current.Log.Error("Range is zero!");
        return default;
    }

    public static void Shuffle<T>(this List<T>? inList)
    {
        // The span is the list's own storage, so the shuffle changes the list itself without a
        // copy.
        if (inList != null) GameHost.Current.Random.Shuffle(System.Runtime.InteropServices.CollectionsMarshal.AsSpan(inList));
    }

    public static string ToString<T>(this IEnumerable<T>? inList, string inSeparator) => inList == null ? "" : string.Join(inSeparator, inList);
}

public static class DictionaryExtensions
{
    public static bool IsNullOrEmpty<TKey, TValue>([NotNullWhen(false)] this Dictionary<TKey, TValue>? inMap) where TKey : notnull => inMap is not { Count: > 0 };

    /// <summary>
    /// Each entry ends with a line break, the last one too: a single pair a and 1 gives "a: 1" and
    /// a break.
    /// </summary>
    public static string GetAsString(this Dictionary<string, string>? inMap) =>
        inMap.IsNullOrEmpty() ? "Dictionary is Null or Empty" : string.Concat(inMap.Select(static entry => $"{entry.Key}: {entry.Value}\n"));

    public static Dictionary<TKey, TValue> ClearDictionary<TKey, TValue>(this Dictionary<TKey, TValue>? inMap, Action<TValue>? inAction = null) where TKey : notnull
    {
        if (inMap == null) return [];
        if (inAction != null)
            foreach (var value in inMap.Values) inAction(value);
        inMap.Clear();
        return inMap;
    }
}
