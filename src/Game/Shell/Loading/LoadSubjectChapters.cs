/*
 * Fetches the chapter groups of the selected subject for the current pupil in one of two ways.
 * With useParallel, the first reply brings the groups and StartLoadChapters then queues one
 * request per group; otherwise a single reply is taken as groups that already hold their chapters.
 * Both ways store the groups through Take and end in GenerateLoadGroupIconsCommand, which needs
 * the chapters because it collects their icon ids. A pupil and a subject must be selected before
 * GetCommands is called.
 */
using Norvel.App;
using Norvel.App.Loading;

namespace Norvel.Shell.Loading;

/// <summary>Loads the chapters of the selected subject, in their groups, with their pictures.</summary>
public static class LoadSubjectChapters
{
    const AddressableScenesList Browser = AddressableScenesList.SubjectChapterSelection;

    static PlayerModels Models => Application.GetPlayerModel()!;
    static GameHost Host => GameHost.Current;

    public static List<ICommand> GetCommands()
    {
        var userId = Models.currentStudent!.id;
        // Captured here, so a late reply fills this subject even if the selection has changed
        // meanwhile.
        var subject = Models.selectedSubject!;
        // Counts from the building of the command, so the logged time includes any wait in the
        // queue.
        var startTime = Host.Clock.Seconds;
        return Application.Parameters.useParallel
            ? [new LoadingCommand<ChapterTypeModel>(ApiList.ChapterTypesExclusively(userId, subject.id),
                (List<ChapterTypeModel> groups) => StartLoadChapters(userId, subject, groups), Browser).Optional()]
            : [new LoadingCommand<ChapterTypeModel>(ApiList.GetSubjectGroupedChapters(userId, subject.id), (List<ChapterTypeModel> groups) =>
            {
                Host.Log.Info($"<color=green>Completed Loading Chapters in {Host.Clock.Seconds - startTime}</color>");
                Take(subject, groups);
                GenerateLoadGroupIconsCommand();
            }, Browser).Optional()];
    }

    static void Take(SubjectModel inSubject, List<ChapterTypeModel> inGroups)
    {
        // With parallel loading this is set as soon as the groups are known, while their chapters
        // are still to come.
        inSubject.isLoaded = true;
        // OrderBy is stable, so groups with the same index keep the order of the reply.
        inSubject.ChapterTypes = [.. inGroups.OrderBy(static group => group.index)];
    }

    static void StartLoadChapters(int inUserId, SubjectModel inSubject, List<ChapterTypeModel> inGroups)
    {
        var startTime = Host.Clock.Seconds;
        Take(inSubject, inGroups);
        // The callback holds its own group, so replies may arrive in any order. A reply without
        // data adds nothing.
        var loads = inSubject.ChapterTypes.ConvertAll(group => new ParallelLoad<ChapterModel>(ApiList.GroupChapters(inUserId, inSubject.id, group.id),
            reply => group.chapters.AddRange(reply.data ?? [])));
        Application.GetSystem<AsyncBackgroundLoader>()?.AddCommand(new ParallelLoadingCommand<ChapterModel>(loads, Browser, () =>
        {
            Host.Log.Info($"<color=green>Completed Loading {loads.Count} Chapters in {Host.Clock.Seconds - startTime}</color>");
            GenerateLoadGroupIconsCommand();
        }));
    }

    /// <summary>Adds commands to the running queue that load the pictures of the selected subject's chapters.</summary>
    public static void GenerateLoadGroupIconsCommand(Action? inThen = null)
    {
        var subject = Models.selectedSubject!;
        LoadIcons(subject.ChapterTypes.SelectMany(static group => group.chapters).Select(static chapter => chapter.iconId), $"Subject[{subject.title}] Chapter", () =>
        {
            subject.isAtlasesLoaded = true;
            inThen?.Invoke();
        });
    }

    /// <summary>Adds commands to the running queue that load pictures of subjects or chapters. Authors may have chosen them since the hub was loaded.</summary>
    /// <param name="inLabel">What the pictures belong to, for the log.</param>
    public static void LoadIcons(IEnumerable<int> inIcons, string inLabel, Action inThen)
    {
        // Ids of 0 or less are dropped and duplicates merged: 4, 0, 4, 7 becomes {4, 7}.
        var (icons, pictures, loader) = (inIcons.Where(static icon => icon > 0).ToHashSet(), Models.levelIconsHolder, Application.Need<AsyncBackgroundLoader>());
        // Asks the back-end only if an id is unknown. An empty set is a subset of anything, so it
        // causes no request.
        if (!icons.IsSubsetOf(pictures.Icons.Select(static icon => icon.id)))
            loader.AddCommand(new LoadingCommand<IconData>(ApiList.LevelIcons(Models.currentStudent!.levelId, true, false, -1, null, 0), data =>
            {
                // Known icons keep their entries, and an id that the reply repeats is added once:
                // with 4 known, a reply of 4, 7, 7 adds a single 7.
                pictures.Icons.AddRange(data.icons.ExceptBy(pictures.Icons.Select(static icon => icon.id), static icon => icon.id).ToList());
                pictures.atlasReferences = data.atlases;
            }, Browser).Optional());
        // Queued and not called directly, so that it comes after the request above and can find
        // the icons which that adds.
        loader.AddCommand(new ActionCommand(() => pictures.LoadSheetsOf(icons, Browser, inLabel, inThen), Browser));
    }
}
