namespace Norvel.App.Loading;

/// <summary>
/// Loads icons and their picture sheets. When a list of icons has arrived, the
/// commands for its sheets join the running queue, then the icons get their pictures.
/// </summary>
public static class IconLoads
{
    /// <summary>
    /// How many sheets of a family are loaded at the same time while no screen waits for them. What the user opens next has to wait
    /// for those that are on their way.
    /// </summary>
    internal const int InBackgroundAtOnce = 4;

    extension(IconModelHolder inIcons)
    {
        /// <summary>Returns one command for each sheet that still has to be loaded.</summary>
        public List<ICommand> GetAtlasCommands(AddressableScenesList targetTag) => inIcons.CommandsFor(static _ => true, targetTag);

        /// <summary>Returns one command for each sheet in the list that still has to be loaded.</summary>
        public List<ICommand> GetAtlasCommands2(ICollection<string> targetList, AddressableScenesList targetTag) => inIcons.CommandsFor(targetList.Contains, targetTag);

        /// <summary>Returns one command for each sheet that still has to be loaded and is not in the list.</summary>
        public List<ICommand> GetAtlasCommands3(ICollection<string> exclusionList, AddressableScenesList targetTag) =>
            inIcons.CommandsFor(reference => !exclusionList.Contains(reference), targetTag);

        List<ICommand> CommandsFor(Func<string, bool> inIsWanted, AddressableScenesList inTarget)
        {
            List<ICommand> commands = [.. inIcons.MissingSheets.Where(inIsWanted).Select(reference => new LoadIconCommand(reference, inIcons, inTarget))];
            DataLog.Debug($"IconModelHolder.GetAtlasCommands Creating: {commands.Count} Commands");
            return commands;
        }

        public void Replace(IconData inData)
        {
            inIcons.atlasReferences = inData.atlases;
            inIcons.Icons = inData.icons;
        }

        /// <param name="inLabel">The name of the icon family in the log.</param>
        void LoadSheets(List<ICommand> inSheets, int inAtOnce, AddressableScenesList inTarget, string inLabel, Action? inThen)
        {
            var link = new ActionCommand(() =>
            {
                inIcons.LinkIcons(inLabel);
                inIcons.UpdateIconMap();
                inThen?.Invoke();
            }, inTarget);
            SceneBehaviour.Need<AsyncBackgroundLoader>().AddCommands([.. inSheets.Chunk(inAtOnce).Select(some => new ParallelCommands(inTarget, some)), link]);
        }

        /// <summary>Loads one sheet outside all queues. Calls back when its icons have their pictures, or when loading it has failed.</summary>
        public void LoadSheet(string inSheet, Action inThen)
        {
            void Link()
            {
                inIcons.LinkIcons(inSheet);
                inIcons.UpdateIconMap();
                inThen();
            }
            if (inIcons.IsLoadedAtlas(inSheet))
            {
                Link();
                return;
            }
            var load = new LoadIconCommand(inSheet, inIcons);
            load.OnEnded += Link;
            load.Execute();
        }

        /// <summary>Adds an icon that isn't loaded yet. Calls back when it can be shown, or when loading it has failed.</summary>
        public void Add(IconModel inIcon, Action inThen)
        {
            if (inIcon.atlasReference.Length == 0 || inIcons.HasIcon(inIcon.id))
            {
                inThen();
                return;
            }
            inIcons.Icons.Add(inIcon);
            if (!inIcons.atlasReferences.Contains(inIcon.atlasReference)) inIcons.atlasReferences.Add(inIcon.atlasReference);
            inIcons.LoadSheet(inIcon.atlasReference, inThen);
        }

        /// <summary>Loads the missing sheets, then gives the icons their pictures. New icons need that even if no sheet is missing.</summary>
        public void LoadMissingSheets(AddressableScenesList inTarget, string inLabel, Action? inThen = null)
        {
            var loader = SceneBehaviour.Need<AsyncBackgroundLoader>();
            // Which sheets are stored on this device is known only after the catalogue, for which this target may still be waiting.
            loader.AddCommand(new ActionCommand(() =>
            {
                var isQuick = loader.IsAwaited(inTarget) || RemoteAssets.AreStored(inIcons.MissingSheets);
                inIcons.LoadSheets(inIcons.GetAtlasCommands(inTarget), isQuick ? int.MaxValue : InBackgroundAtOnce, inTarget, inLabel, inThen);
            }, inTarget));
        }

        /// <summary>Loads only the sheets that contain these icons.</summary>
        public void LoadSheetsOf(IEnumerable<int> inIconIds, AddressableScenesList inTarget, string inLabel, Action? inThen = null)
        {
            var wanted = inIconIds.ToHashSet();
            var sheets = inIcons.Icons.Where(icon => wanted.Contains(icon.id)).Select(static icon => icon.atlasReference).ToHashSet();
            inIcons.LoadSheets(inIcons.GetAtlasCommands2(sheets, inTarget), int.MaxValue, inTarget, inLabel, inThen);
        }
    }
}
