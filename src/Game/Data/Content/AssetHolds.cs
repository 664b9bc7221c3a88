namespace Norvel.Data;

/// <summary>What a registry has loaded from the asset catalogue and must give back one day.</summary>
sealed class AssetHolds(Action<string> inRelease)
{
    readonly HashSet<string> keys = [];

    /// <summary>Two loads of one asset share its content: the second hold is given back at once.</summary>
    public void Take(string inKey)
    {
        if (!keys.Add(inKey)) inRelease(inKey);
    }

    public void Release(string inKey)
    {
        if (keys.Remove(inKey)) inRelease(inKey);
    }

    /// <summary>Assets to keep stay loaded for whoever shows them; nobody here gives them back later.</summary>
    public void Release(ICollection<string>? inKeep = null)
    {
        foreach (var key in keys)
            if (inKeep?.Contains(key) != true) inRelease(key);
        keys.Clear();
    }
}
