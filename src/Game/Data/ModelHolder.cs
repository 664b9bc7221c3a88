namespace Norvel.Data;

/// <summary>What the program holds in memory: levels, pictures and clips. There is one store for the life of the process.</summary>
public abstract class ModelHolder
{
    public List<LevelModel> levels = [];
    public readonly IconModelHolder levelIconsHolder = new(Release);
    public readonly IconModelHolder chapterIconsHolder = new(Release);
    public readonly IconModelHolder tumboItemsIconsHolder = new(Release);
    public readonly AudioModelHolder audioModelHolder = new(Release);
    /// <summary>The next load of sheets or clips first drops their copies on the device.</summary>
    public bool clearCache;

    protected static void Release(string inKey) => GameHost.Current.Remote.Release(inKey);
}
