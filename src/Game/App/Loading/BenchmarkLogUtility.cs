using System.Text.Json;

namespace Norvel.App.Loading;

/// <summary>The file with the benchmark results of all runs.</summary>
static class BenchmarkLogUtility
{
    sealed class Results<T>
    {
        public List<T>? Items = null;
    }

    public static void SaveData(string filePath, string dataString) => File.WriteAllText(filePath, dataString);

    /// <summary>Returns the stored results, or none if the file can't be read.</summary>
    public static List<T> LoadObjectListData<T>(string filePath)
    {
        if (!File.Exists(filePath)) return [];
        try { return Json.Read<Results<T>>(File.ReadAllText(filePath)).Items ?? throw new JsonException("There are no items"); }
        catch (JsonException)
        {
            GameHost.Current.Log.Error("Failed To Parse Json");
            return [];
        }
    }
}
