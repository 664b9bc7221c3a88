using Norvel.App;
using Norvel.App.Loading;
using Norvel.Editor.Pickers;
using Norvel.Editor.Situations;
using Norvel.Server;

namespace Norvel.Editor.Chapter;

/// <summary>What comes in after the chapter was opened passes here: it may have pictures and voices that the chapter came without.</summary>
partial class EditModeSystem
{
    /// <summary>A question as the back-end has it by now.</summary>
    internal QuestionModel Read(string inReply)
    {
        var question = Json.Read<QuestionModel>(inReply);
        Receive(question);
        return question;
    }

    internal void Receive(QuestionModel inQuestion)
    {
        new ConvertOldDataToNew().FixData(Application.GetEditorModel()!, inQuestion);
        LoadNewFiles();
    }

    /// <summary>The pictures and voices that are stored in the chapter by now.</summary>
    internal void LoadNewFiles()
    {
        var chapter = Need<MenuSystem>().SelectedChapter.id;
        Load<IconData>(ApiList.ChapterIcons(chapter), found => found.icons.ForEach(Keep));
        Load<AudioData>(ApiList.GetVocalsByChapter(chapter), found => found.vocals.ForEach(Keep));

        void Load<T>(string inAddress, Action<T> inTake)
        {
            var request = DataBaseManager.CreateGetRequest(inAddress);
            (request.isSilent, request.repeats) = (true, Records.Repeats);
            DataBaseManager.SendRequest(request, reply =>
            {
                if (this.IsAlive()) inTake(Json.Read<T>(reply));
            }, null, true);
        }
    }

    internal void Keep(IconModel inIcon)
    {
        var icons = Application.GetEditorModel()!.chapterIconsHolder;
        if (!icons.HasIcon(inIcon.id)) icons.Keep(inIcon, ShowFiles);
    }

    internal void Keep(AudioModel inClip)
    {
        var clips = Application.GetEditorModel()!.audioModelHolder;
        if (!clips.HasAudioClip(inClip.id)) clips.Keep(inClip, ShowFiles);
    }

    void ShowFiles()
    {
        if (!this.IsAlive()) return;
        foreach (var picture in panel.Page.GetAll<PictureButton>()) picture.Show(picture.GetCurrentIcon);
        Need<SituationView>().ShowFiles();
    }
}
