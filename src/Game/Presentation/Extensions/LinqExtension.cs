using System.Runtime.CompilerServices;

namespace Norvel.Presentation.Extensions;

/// <summary>
/// Loops and filters for sequences. If the sequence is null, some methods log an error, some throw an exception, and those with "NullCheck"
/// in their names do nothing.
/// </summary>
public static class LinqExtension
{
    static bool IsThere(object? inArgument, [CallerArgumentExpression(nameof(inArgument))] string inName = "")
    {
        if (inArgument == null) GameHost.Current.Log.Exception(new ArgumentNullException(inName));
        return inArgument != null;
    }

    public static void AddIfNotContains<T>(this ICollection<T>? collection, T item)
    {
        if (IsThere(collection) && item != null && !collection!.Contains(item)) collection.Add(item);
    }

    public static void RemoveIfContains<T>(this ICollection<T>? collection, T item)
    {
        if (IsThere(collection)) collection!.Remove(item);
    }

    public static void ForEach<T>(this IEnumerable<T>? source, Action<T>? action)
    {
        if (!IsThere(source) || !IsThere(action)) return;
        foreach (var item in source!) action!(item);
    }

    public static void ForEachReversed<T>(this IReadOnlyList<T> source, Action<T> action)
    {
        ArgumentNullException.ThrowIfNull(source);
        ArgumentNullException.ThrowIfNull(action);
        for (var i = source.Count - 1; i >= 0; i--) action(source[i]);
    }

    public static void ForEachWithCondition<T>(this IEnumerable<T>? source, Action<T>? action, Func<T, bool>? predicate)
    {
        if (!IsThere(source) || !IsThere(action) || !IsThere(predicate)) return;
        foreach (var item in source!.Where(predicate!)) action!(item);
    }

    public static void ForEachWithNullCheck<T>(this IEnumerable<T>? source, Action<T> action) => source?.ForEach(action);
    /// <summary>Also skips elements that are null.</summary>
    public static void ForEachWithRecursiveNullCheck<T>(this IEnumerable<T?>? source, Action<T> action) where T : class => source?.OfType<T>().ForEach(action);

    /// <summary>Returns the elements, and throws an exception at the first one that fails the test.</summary>
    public static IEnumerable<T> Assert<T>(this IEnumerable<T> source, Func<T, bool> predicate, Func<T, Exception?>? errorSelector = null)
    {
        ArgumentNullException.ThrowIfNull(source);
        ArgumentNullException.ThrowIfNull(predicate);
        return source.Select(item => predicate(item) ? item : throw errorSelector?.Invoke(item) ?? new InvalidOperationException("Sequence contains an invalid item."));
    }

    /// <summary>Filters and converts in one step.</summary>
    public static IEnumerable<TResult> Choose<T, TResult>(this IEnumerable<T> source, Func<T, (bool, TResult)> chooser)
    {
        ArgumentNullException.ThrowIfNull(source);
        ArgumentNullException.ThrowIfNull(chooser);
        return source.Select(chooser).Where(static choice => choice.Item1).Select(static choice => choice.Item2);
    }
}
