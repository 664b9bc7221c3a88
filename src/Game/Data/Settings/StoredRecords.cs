using System.Globalization;
using System.Text.Json;

namespace Norvel.Data;

/// <summary>Reads records that are stored as JSON in the settings. A record that can't be read counts as missing, and the error is logged.</summary>
public static class StoredRecords
{
    public static T? Read<T>(this SettingsStore inSettings, string inKey) where T : class => Read(inSettings, inKey, Json.Read<T>);

    /// <summary>Returns an empty list when nothing is stored.</summary>
    public static List<T> ReadList<T>(this SettingsStore inSettings, string inKey) => Read(inSettings, inKey, Json.ReadList<T>) ?? [];

    /// <summary>Stores the records. An empty list deletes the key.</summary>
    public static void StoreList<T>(this SettingsStore inSettings, string inKey, IReadOnlyCollection<T> inRecords)
    {
        if (inRecords.Count > 0) inSettings.Set(inKey, Json.WriteList(inRecords));
        else inSettings.Delete(inKey);
    }

    /// <summary>Returns numbers that were stored with commas between them; none if one of them can't be read.</summary>
    public static List<int> ReadNumbers(this SettingsStore inSettings, string inKey)
    {
        var numbers = new List<int>();
        foreach (var text in inSettings.Get(inKey).Split(',', StringSplitOptions.RemoveEmptyEntries))
        {
            if (!int.TryParse(text, NumberStyles.None, CultureInfo.InvariantCulture, out var number)) return [];
            numbers.Add(number);
        }
        return numbers;
    }

    static T? Read<T>(SettingsStore inSettings, string inKey, Func<string, T> inRead) where T : class
    {
        if (inKey.Length == 0 || inSettings.Get(inKey) is not { Length: > 0 } stored) return null;
        try { return inRead(stored); }
        catch (JsonException error)
        {
            GameHost.Current.Log.Error($"What is stored as {inKey} can't be read: {error.Message}");
            return null;
        }
    }
}
