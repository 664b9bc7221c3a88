using Norvel.App;
using Norvel.App.Loading;
using Norvel.Data;

namespace Norvel.Shell.Loading;

/// <summary>What follows when a list of icons has arrived: its sheets join the running queue, then the icons get their pictures.</summary>
static class IconLoads
{
    public static void Replace(this IconModelHolder inIcons, IconData inData)
    {
        inIcons.atlasReferences = inData.atlases;
        inIcons.Icons = inData.icons;
    }

    /// <param name="inLabel">Names the family in the log.</param>
    public static void LoadSheets(this IconModelHolder inIcons, List<ICommand> inSheets, AddressableScenesList inTarget, string inLabel, Action? inThen = null)
    {
        var link = new ActionCommand(() =>
        {
            inIcons.LinkIcons(inLabel);
            inIcons.UpdateIconMap();
            inThen?.Invoke();
        }, inTarget);
        Application.GetSystem<AsyncBackgroundLoader>()?.AddCommands([new ParallelCommands(inTarget, inSheets), link]);
    }

    /// <summary>Nothing to load, nothing to do.</summary>
    public static void LoadMissingSheets(this IconModelHolder inIcons, AddressableScenesList inTarget, string inLabel)
    {
        if (inIcons.GetAtlasCommands(inTarget) is { Count: > 0 } sheets) inIcons.LoadSheets(sheets, inTarget, inLabel);
    }

    /// <summary>Only the sheets that hold these icons.</summary>
    public static void LoadSheetsOf(this IconModelHolder inIcons, IEnumerable<int> inIconIds, AddressableScenesList inTarget, string inLabel, Action? inThen = null)
    {
        var wanted = inIconIds.ToHashSet();
        var sheets = inIcons.Icons.Where(icon => wanted.Contains(icon.id)).Select(static icon => icon.atlasReference).ToHashSet();
        inIcons.LoadSheets(inIcons.GetAtlasCommands2(sheets, inTarget), inTarget, inLabel, inThen);
    }
}
