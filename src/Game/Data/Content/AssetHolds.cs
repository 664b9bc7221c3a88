namespace Norvel.Data;

/// <summary>The loaded assets that an <see cref="IconModelHolder"/> or <see cref="AudioModelHolder"/> must release later.</summary>
sealed class AssetHolds(Action<string> inRelease)
{
    readonly HashSet<string> keys = [];

    /// <summary>Remembers a loaded asset. If it was loaded twice, it is released once right away, because both loads share one content.</summary>
    public void Take(string inKey)
    {
        if (!keys.Add(inKey)) inRelease(inKey);
    }

    public void Release(string inKey)
    {
        if (keys.Remove(inKey)) inRelease(inKey);
    }

    /// <summary>Releases all assets, except those to keep. These stay loaded for the screens that show them, and are not released later.</summary>
    public void Release(ICollection<string>? inKeep = null)
    {
        foreach (var key in keys)
            if (inKeep?.Contains(key) != true) inRelease(key);
        keys.Clear();
    }
}
