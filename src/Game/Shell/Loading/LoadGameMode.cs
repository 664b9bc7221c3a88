using Norvel.App;
using Norvel.App.Loading;
using Norvel.Pupil.Unsent;

namespace Norvel.Shell.Loading;

/// <summary>Loads the chapter that is about to be played, with its pictures and voices.</summary>
public static class LoadGameMode
{
    const AddressableScenesList Play = AddressableScenesList.InGame;

    static PlayerModels Models => Application.GetPlayerModel()!;

    public static List<ICommand> GetCommands()
    {
        var (chapterId, unknown) = (Models.selectedChapter!.id, PendingScores.Current.TrackUnknown(Models.PupilId));
        return
        [
            // Pictures and voices are requested only after the chapter: if its request fails, one press of "Try again" loads everything.
            new LoadingCommand<ChapterModel>(ApiList.UserExercises(Models.currentStudent!.id, chapterId), chapter =>
            {
                AssignExercises(chapter);
                PendingScores.Show(unknown(), chapter);
                Application.GetSystem<AsyncBackgroundLoader>()?.AddCommand(new ParallelCommands(Play,
                    new LoadingCommand<IconData>(ApiList.ChapterIcons(chapterId), AssignChapterIcons, Play),
                    new LoadingCommand<AudioData>(ApiList.GetVocalsByChapter(chapterId), AssignAudioByChapter, Play)));
            }, Play).Optional()
        ];
    }

    /// <summary>Selects a chapter for play and repairs its content. Every chapter must come through here, wherever it was loaded.</summary>
    public static void AssignExercises(ChapterModel inChapter)
    {
        // Without the settings the content can't be read. This line then throws, so that the chapter isn't selected.
        var isToFix = Models.remoteConfig!.fixData;
        Models.selectedChapter = inChapter;
        if (!isToFix) return;
        DataLog.Debug("..Try Fix Data");
        DataCorrectionHelper.FixData(Models);
        DataLog.Debug("..Fixed");
    }

    static void AssignChapterIcons(IconData inData)
    {
        Models.chapterIconsHolder.Replace(inData);
        RemoteAssets.FetchAhead(Models.chapterIconsHolder.MissingSheets);
        Models.chapterIconsHolder.LoadMissingSheets(Play, "chapter-exercises");
    }

    static void AssignAudioByChapter(AudioData inData)
    {
        DataLog.Debug("AssignAudio Method Executed");
        var clips = Models.audioModelHolder;
        clips.audioClipReferences = inData.references;
        clips.AudioClips = inData.vocals;
        RemoteAssets.FetchAhead(clips.MissingClips);
        List<ICommand> commands = Application.Parameters.useBatch ? [clips.GetAudioBatchCommand(Play)] : clips.GetVocalCommand(Play);
        if (commands.Count == 0) return;
        commands.Add(new ActionCommand(clips.LinkClips, Play));
        Application.GetSystem<AsyncBackgroundLoader>()?.AddCommands(commands);
    }
}
