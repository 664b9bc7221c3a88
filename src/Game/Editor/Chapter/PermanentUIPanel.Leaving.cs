using Norvel.App;
using Norvel.Editor.Arrange;
using Norvel.Editor.Fields;
using Norvel.Editor.SignIn;
using Norvel.Editor.Trial;
using Norvel.Server;

namespace Norvel.Editor.Chapter;

/// <summary>
/// Marks the open chapter as being edited, which warns colleagues. When the author leaves it or closes the window, saves the last changes and removes the mark.
/// </summary>
partial class PermanentUIPanel
{
    /// <summary>Seconds that the closing window waits for the back-end to remove the chapter's mark.</summary>
    const float LastWord = 2;

    /// <summary>Seconds between the requests that tell the back-end that the author is still editing the chapter.</summary>
    const float Sign = 60;

    Routine? leaving;

    static SavingDesk Desk => Application.GetSystem<SavingDesk>()!;

    public override void Initialize(Application app)
    {
        base.Initialize(app);
        closeBtn.OnClick += LeaveChapter;
        CallLater(nameof(Hold), static () =>
        {
            // Without a connection, these requests would only pile up.
            if (!Desk.IsOffline && Application.GetEditorModel()!.selectedChapter is { } chapter) Hold(chapter.id);
        }, Sign, Sign);
    }

    void LeaveChapter()
    {
        if (!Desk.IsOffline) Leave(inCloses: false);
        else Need<EditorPopupsSystem>().YesOrNoInfo("There is no connection\nYou can leave the chapter when it is back. Sign out instead?", () =>
        {
            EndEdit();
            Need<EditorSignInSystem>().TryLeave();
        }, null);
    }

    internal void Leave(bool inCloses) => Need<MenuElementEditor>().AskBefore(() =>
    {
        EndEdit();
        leaving?.Stop();
        leaving = StartRoutine(UnsavedWork.SaveFirst(inCloses, inCloses ? CloseWindow : UnlockChapter));
    });

    internal void EndEdit()
    {
        Host.Keyboard.Focus(null);
        Need<QuizFieldContainerSystem>().EndEdit();
        Need<DesignModePanel>().settings.KeepChanges();
    }

    void UnlockChapter()
    {
        // The button was pressed again while the next scene was loading.
        if (Application.GetEditorModel()!.selectedChapter is not { } chapter) return;
        var request = Records.UnlockRequest(chapter.id);
        // Without a connection the author goes on writing, so the chapter must not be closed later.
        request.isNowOrNever = true;
        DataBaseManager.SendRequest(request, static _ => OpenTree(), error =>
        {
            Host.Log.Error("Error while unlocking chapter : " + error);
            // The back-end may have removed the mark although its response got lost, so the chapter is marked again.
            Hold(chapter.id);
        });
    }

    internal static void OpenTree()
    {
        var models = Application.GetEditorModel()!;
        // Ends typing while the chapter is still selected, so that the draft of an open situation is stored.
        GameHost.Current.Keyboard.Focus(null);
        Desk.ForgetAll();
        (models.selectedChapter, models.selectedLevel, models.selectedChapterType, models.selectedSubject) = (null, null, null, null);
        models.audioModelHolder.ClearAll();
        Application.LoadEditorScene(EditorSceneName.MainEditor);
    }

    /// <summary>Marks the chapter as being edited. If the author has left it before the response arrives, the mark is removed again.</summary>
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
        DataBaseManager.SendRequest(request, _ => Host.Close(), _ => Host.Close());
        CallLater(nameof(CloseWindow), Host.Close, LastWord);
    }
}
