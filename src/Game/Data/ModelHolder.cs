namespace Norvel.Data;

/// <summary>The records that the program holds in memory: levels, pictures and clips. There is one such object as long as the process runs.</summary>
public abstract class ModelHolder
{
    public List<LevelModel> levels = [];
    public readonly IconModelHolder levelIconsHolder = new(Release);
    public readonly IconModelHolder chapterIconsHolder = new(Release);
    public readonly IconModelHolder tumboItemsIconsHolder = new(Release);
    public readonly AudioModelHolder audioModelHolder = new(Release);
    /// <summary>When true, the next load of picture sheets first deletes their copies on this device.</summary>
    public bool clearCache;

    protected static void Release(string inKey) => GameHost.Current.Remote.Release(inKey);
}
