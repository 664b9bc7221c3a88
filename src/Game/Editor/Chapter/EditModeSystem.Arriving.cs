/*
 * Passes late questions through the old-data conversion with the open editor model, and adds late
 * icons and clips to that model's holders, handing over ShowFiles as the callback.
 */
using Norvel.App;
using Norvel.App.Loading;
using Norvel.Editor.Situations;
using Norvel.Server;

namespace Norvel.Editor.Chapter;

/// <summary>Takes over questions, pictures and clips that are loaded after the chapter was opened.</summary>
partial class EditModeSystem
{
    internal static void Receive(QuestionModel inQuestion) => new ConvertOldDataToNew().FixData(Application.GetEditorModel()!, inQuestion);

    internal void AddToChapter(IconModel inIcon)
    {
        var icons = Application.GetEditorModel()!.chapterIconsHolder;
        // An id already held is skipped, and then ShowFiles isn't handed over either.
        if (!icons.HasIcon(inIcon.id)) icons.Add(inIcon, ShowFiles);
    }

    internal void AddToChapter(AudioModel inClip)
    {
        var clips = Application.GetEditorModel()!.audioModelHolder;
        if (!clips.HasAudioClip(inClip.id)) clips.Add(inClip, ShowFiles);
    }

    void ShowFiles()
    {
        // As a callback, this may run after the system is destroyed.
        if (this.IsAlive()) Need<SituationView>().ShowFiles();
    }
}
