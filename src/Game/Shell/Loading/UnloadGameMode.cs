/*
 * Builds the commands that fetch the pupil's subjects and level icons side by side, then request
 * the picture sheets. LoadIcons stands last because it reads the subjects and the icon holder that
 * the two downloads fill.
 */
using Norvel.App;
using Norvel.App.Loading;

namespace Norvel.Shell.Loading;

/// <summary>Loads the data of the chapter browser again after play, because the pupil's progress may have changed.</summary>
public static class UnloadGameMode
{
    const AddressableScenesList Browser = AddressableScenesList.SubjectMenuSelection;

    static PlayerModels Models => Application.GetPlayerModel()!;

    /// <summary>
    /// Needs a current student and a selected level when it is called: both ids are read while the
    /// list is built.
    /// </summary>
    public static List<ICommand> GetCommands() =>
    [
        new ParallelCommands(Browser, new LoadingCommand<SubjectModel>(ApiList.UserSubjects(Models.currentStudent!.id), (List<SubjectModel> subjects) =>
        {
            GameHost.Current.Log.Info("Assign : Subjects");
            if (Models.selectedLevel is { } level) level.subjects = subjects;
        }, Browser),
        new LoadingCommand<IconData>(ApiList.LevelIcons(Models.selectedLevel!.id, true, false, -1, null, 0), Models.levelIconsHolder.Replace, Browser)),
        new ActionCommand(LoadIcons, Browser)
    ];

    static void LoadIcons()
    {
        // Without a selected subject this part is empty, and only the subjects' icons are
        // requested.
        var chapters = Models.selectedSubject?.ChapterTypes.SelectMany(static group => group.chapters).Select(static chapter => chapter.iconId) ?? [];
        var subjects = Models.selectedLevel?.Subjects.Select(static subject => subject.iconId) ?? [];
        Models.levelIconsHolder.LoadSheetsOf(chapters.Concat(subjects), Browser, "levelIcon");
    }
}
