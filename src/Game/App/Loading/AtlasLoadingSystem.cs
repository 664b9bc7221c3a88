namespace Norvel.App.Loading;

/// <summary>Loads the sheets of an <see cref="IconModelHolder"/> through the scene's <see cref="CommandSystem"/>, then gives every icon its picture.</summary>
public sealed class AtlasLoadingSystem : AppSystem
{
    CommandSystem? commands;

    CommandSystem Commands => commands = commands.OrNull() ?? Need<CommandSystem>();

    /// <param name="iconType">The name of the icon family in the log.</param>
    /// <param name="modelHolder">If its <c>clearCache</c> is set, the stored sheets are deleted first.</param>
    public void AssignAtlases(IconModelHolder inModelHolder, string iconType, ModelHolder modelHolder, Action? callBack)
    {
        if (modelHolder.clearCache)
        {
            try { Host.Remote.Clear(inModelHolder.atlasReferences.Where(static reference => !string.IsNullOrEmpty(reference))); }
            catch (Exception error) when (error is KeyNotFoundException or IOException or UnauthorizedAccessException)
            {
                Host.Log.Error("Cache Stuck: " + error.Message);
            }
            modelHolder.clearCache = false;
        }
        LoadAtlases(inModelHolder, callBack, iconType);
    }

    public void LoadAtlases(IconModelHolder inModelHolder, Action? onComplete, string iconType)
    {
        foreach (var some in inModelHolder.GetAtlasCommands(default).Chunk(IconLoads.InBackgroundAtOnce)) Commands.AddCommand(new ParallelCommands(default, some));
        Commands.OnComplete += () =>
        {
            ForceAssignIcons(inModelHolder, iconType);
            onComplete?.Invoke();
        };
        Commands.StartInvoker("Load " + iconType + " Atlases", true);
    }

    /// <summary>Gives the icons their pictures from the sheets that are loaded so far.</summary>
    public void ForceAssignIcons(IconModelHolder inModelHolder, string iconType)
    {
        inModelHolder.LinkIcons(iconType);
        inModelHolder.UpdateIconMap();
    }

    public override void ReleaseReferences() => commands = null;
}
