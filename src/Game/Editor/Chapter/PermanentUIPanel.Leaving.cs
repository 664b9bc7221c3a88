using Norvel.App;
using Norvel.Editor.Fields;
using Norvel.Editor.Trial;
using Norvel.Server;

namespace Norvel.Editor.Chapter;

/// <summary>Whoever leaves a chapter, or closes the window over it, saves first what was typed last. Then colleagues may have it.</summary>
partial class PermanentUIPanel
{
    /// <summary>Seconds for giving the chapter back when the window closes.</summary>
    const float LastWord = 2;

    /// <summary>Seconds after which the back-end hears again that somebody works here.</summary>
    const float Sign = 60;

    Routine? leaving;

    static SavingDesk Desk => Application.GetSystem<SavingDesk>()!;

    public override void Initialize(Application app)
    {
        base.Initialize(app);
        closeBtn.OnClick += LeaveChapter;
        CallLater(nameof(Hold), static () =>
        {
            // Requests would pile up, and nobody is there to hear them.
            if (!Desk.IsOffline && Application.GetEditorModel()!.selectedChapter is { } chapter) Hold(chapter.id);
        }, Sign, Sign);
    }

    void LeaveChapter()
    {
        if (Desk.IsOffline) Need<EditorPopupsSystem>().QuickInfo("There is no connection. You can leave the chapter when it is back.");
        else Leave(inCloses: false);
    }

    internal void Leave(bool inCloses)
    {
        EndEdit();
        leaving?.Stop();
        leaving = StartRoutine(UnsavedWork.SaveFirst(inCloses, inCloses ? CloseWindow : UnlockChapter));
    }

    internal void EndEdit()
    {
        Host.Input.Focus(null);
        Need<QuizFieldContainerSystem>().EndEdit();
        Need<DesignModePanel>().settings.KeepChanges();
    }

    void UnlockChapter()
    {
        // Pressed again while the screen changes.
        if (Application.GetEditorModel()!.selectedChapter is not { } chapter) return;
        DataBaseManager.SendRequest(Records.UnlockRequest(chapter.id), static _ => OpenTree(), error =>
        {
            Host.Log.Error("Error while unlocking chapter : " + error);
            // The mark may have gone all the same.
            Hold(chapter.id);
        });
    }

    internal static void OpenTree()
    {
        var models = Application.GetEditorModel()!;
        // A situation that is being written keeps its draft with the chapter.
        GameHost.Current.Input.Focus(null);
        Desk.ForgetAll();
        (models.selectedChapter, models.selectedLevel, models.selectedChapterType, models.selectedSubject) = (null, null, null, null);
        models.audioModelHolder.ClearAll();
        Application.LoadEditorScene(EditorSceneName.MainEditor);
    }

    /// <summary>Says that somebody works here. What arrives after the author has left is taken back.</summary>
    static void Hold(int inChapter) => Records.Lock(inChapter, () =>
    {
        if (Application.GetSystem<MenuSystem>()?.SelectedChapter.id != inChapter) Records.Unlock(inChapter);
    });

    void CloseWindow()
    {
        if (Desk.IsOffline)
        {
            Host.Close();
            return;
        }
        var request = Records.UnlockRequest(Application.GetEditorModel()!.selectedChapter!.id);
        request.sort = RequestSort.Silent;
        DataBaseManager.SendRequest(request, _ => Host.Close(), _ => Host.Close(), true);
        CallLater(nameof(CloseWindow), Host.Close, LastWord);
    }
}
