/*
 * Leads the pupil through a chapter. Execute takes effect once and either shows the list or starts
 * the first exercise directly. GeneratePanelData builds the tiles on its first call and afterwards
 * only refreshes them, until ResetExam clears isGenerated. A press on a tile closes the list and
 * hands the exercise to GameplaySystem; ShowExerciseList brings the list back with fresh progress.
 * generatedExercises holds the tiles in the order of the chapter's exercises, and selectedButton
 * is the tile with the frame.
 */
using Norvel.App;
using Norvel.Exercises;
using Norvel.Messages;
using Norvel.Play.Exam;
using Norvel.Play.Hud;
using Norvel.Play.OwnJudgement;
using Norvel.Presentation;
using Norvel.Pupil.Counters;
using Norvel.Ui.Keyboard;

namespace Norvel.Play.List;

/// <summary>Opens a chapter. Shows the list of its exercises, or starts the first one at once if the chapter is a story or an exam paper.</summary>
public sealed class SelectExerciseSystem : AppSystem
{
    readonly List<ExerciseButton> generatedExercises = [];
    ChapterModel? selectedChapter;
    ExerciseButton? selectedButton;
    bool isGenerated, isExecuted;

    public string exerciseAsset = nameof(ExerciseButton);
    public bool singleQuestion = true;

    static GameplaySystem Gameplay => Need<GameplaySystem>();

    public override void Initialize()
    {
        base.Initialize();
        selectedChapter = Application.GetPlayerModel()?.selectedChapter;
    }

    public void Execute()
    {
        // The handlers below must be added only once, or one event would be handled twice. A call
        // without a chapter returns before isExecuted is set, so it doesn't use up the one run.
        if (isExecuted || selectedChapter is not { } chapter) return;
        isExecuted = true;
        Gameplay.SetAvailableExercises(chapter);
        Gameplay.OnExerciseSelected += HighlightExercise;
        Need<ScoreSubmitSystem>().OnExamEnd += EndExam;
        var exercises = chapter.PlayableExercises;
        if (!exercises.Exists(static e => e.questions.Exists(static q => TemplatesSystem.KindOf(q).tile is ExerciseButtonType.Exam or ExerciseButtonType.Story)))
        {
            ShowExerciseList();
            return;
        }
        // The check above has found an exercise, so index 0 exists. The tiles are needed although
        // the list stays closed: HighlightExercise searches them, and the last step takes the
        // first one.
        GeneratePanelData();
        Need<SelectExercisePanel>().DisableResult();
        GetPanel<ChatSupportButton>()?.GoToPlayable();
        Gameplay.ExerciseSelected(exercises[0], 0);
        this.LetScriptGoOn(generatedExercises[0]);
    }

    public void ShowExerciseList() => ShowExerciseList(ExamResultPanel.Show);

    void ShowExerciseList(Action inExamIsOver)
    {
        InGameHUDPanel.CloseCloserLooks();
        ManualAnswerSystem.Close();
        GeneratePanelData();
        // The frame marks the exercise with which the pupil should go on. When everything is done, there is none.
        if (selectedButton?.Model?.IsDone != false) HighlightExercise(generatedExercises.Find(static tile => tile.Model?.IsDone == false)?.Model?.id ?? 0);
        // If the list is already open, the refresh above is all that happens.
        if (Need<SelectExercisePanel>() is not { IsOpen: false } panel) return;
        if (selectedButton != null) panel.scroll.Reveal(selectedButton.Rect);
        if (Need<ScoreSubmitSystem>().IsExamOver) inExamIsOver();
        // The panels behind the list are closed, so that they aren't drawn and no key reaches them.
        panel.OpenPanel(() =>
        {
            Need<InGameHUDPanel>().ClosePanelImmediately();
            Need<QuestionBubblesPanel>().ClosePanelImmediately();
            if (Gameplay.CurrentExercise != null) GetPanel<PlayableExercisePanel>()?.ClosePanelImmediately();
        });
        Need<InGameControlPanel>().OpenPanel();
        GetPanel<ChatSupportButton>()?.GoToList();
        if (generatedExercises.Count > 0) this.LetScriptGoOn(generatedExercises[0]);
    }

    public void GeneratePanelData()
    {
        if (selectedChapter is not { } chapter) return;
        var panel = Need<SelectExercisePanel>();
        var exercises = chapter.PlayableExercises;
        var all = exercises.Count;
        // The cast keeps the fraction: 3 of 8 gives 0.375, where whole numbers would give 0. An
        // empty chapter counts as 0, which avoids dividing by zero.
        var progress = all == 0 ? 0 : (float)exercises.Count(static e => e.IsDone) / all;
        if (isGenerated)
        {
            panel.UpdateProgress(progress, all == 0);
            panel.SetVisual();
            foreach (var tile in generatedExercises) tile.UpdateVisuals();
            return;
        }
        isGenerated = true;
        BuildTiles(panel, exercises);
        panel.UpdateVisuals(progress, string.IsNullOrEmpty(chapter.longTitle) ? chapter.title : chapter.longTitle, all == 0);
        // UpdateVisuals may already have arranged the list, but with the panel's earlier number of
        // tiles. This call brings in the new number.
        panel.UpdateGeneralLayout(all);
        // Comes before SetVisual, which reads TotalChapterTime from this system.
        Need<ScoreSubmitSystem>().Assign();
        panel.SetVisual();
    }

    void BuildTiles(SelectExercisePanel inPanel, List<ExerciseModel> inExercises)
    {
        var pool = Need<PoolSystem>();
        // BindData draws displayIndex and buttonType at once, so whatever Number changes in them
        // must be there before the loop.
        Need<TemplatesSystem>().Number(inExercises, singleQuestion);
        foreach (var exercise in inExercises)
        {
            var tile = pool.Spawn<ExerciseButton>(exerciseAsset);
            tile.OnSelectExercise += ExerciseSelected;
            tile.BindData(exercise, generatedExercises.Count + 1);
            // Release leaves the frame as it was, so a tile from the pool may still have one and
            // react to the Enter key.
            tile.SetOutline(false);
            inPanel.AddChild(tile);
            generatedExercises.Add(tile);
            exercise.score ??= new ScoreModel { exerciseId = exercise.id };
            // Keeps whether the exercise was done when the tiles were built. A later refresh
            // leaves this value alone.
            exercise.score.initialStatus = exercise.IsDone;
            for (var i = 0; i < exercise.questions.Count; i++) exercise.questions[i].index = i;
        }
    }

    public void ExerciseSelected(ExerciseButton inTile)
    {
        // The pupil may press a second tile with another finger while the list is closing. That press doesn't count.
        if (inTile.Model is not { } exercise || Need<SelectExercisePanel>() is not { IsOpen: true } panel) return;
        panel.ClosePanel();
        Need<InGameControlPanel>().ClosePanel();
        GetPanel<ChatSupportButton>()?.GoToPlayable();
        Gameplay.ExerciseSelected(exercise, 0);
    }

    /// <summary>
    /// Moves the frame to another tile. If no tile has the id, the old frame goes and none replaces
    /// it; ShowExerciseList passes 0 for this when everything is done.
    /// </summary>
    public void HighlightExercise(int inExerciseId)
    {
        selectedButton?.SetOutline(false);
        selectedButton = generatedExercises.Find(tile => tile.Model?.id == inExerciseId);
        selectedButton?.SetOutline(true);
    }

    /// <summary>Called when the time of an exam has run out. Stops the question, drops a piece that is being dragged, and shows the result.</summary>
    public void EndExam()
    {
        Host.Post(new InputEvent(InputKind.FocusLost));
        Host.Keyboard.Focus(null);
        Need<VirtualKeyboardSystem>().CloseKeyboardDialog();
        AudioSystem.StopAudio();
        Need<ScoreSubmitSystem>().StopTimer();
        Need<InGameHUDSystem>().StopTimer();
        Need<TemplatesTutorialSystem>().EndTutorial();
        Gameplay.Report();
        // Here the result panel is handed to ShowReached as its follow-up, whereas the public
        // ShowExerciseList opens it directly.
        ShowExerciseList(static () => Need<UserProgressTracker>().ShowReached(ExamResultPanel.Show));
    }

    /// <summary>Begins the exam again, with the chapter that the back-end has sent.</summary>
    public void ResetExam()
    {
        // Empties the list of tiles. That is why isGenerated must be false before
        // ShowExerciseList, or GeneratePanelData would refresh no tiles instead of building new
        // ones. Execute isn't run again, so its handlers aren't added twice.
        DespawnExercises();
        selectedChapter = Application.GetPlayerModel()!.selectedChapter!;
        Gameplay.SetAvailableExercises(selectedChapter);
        // The viewer has its own reference to the chapter and would otherwise go on counting the
        // old scores.
        Need<SelectExercisePanel>().resultsViewer.selectedChapter = selectedChapter;
        isGenerated = false;
        // The old tile is back in the pool and may now be spawned for a different exercise, so its
        // frame must not be changed through this field.
        selectedButton = null;
        ShowExerciseList();
    }

    public void DespawnExercises()
    {
        foreach (var tile in generatedExercises)
        {
            tile.Release();
            Need<PoolSystem>().Despawn(tile.Object);
        }
        generatedExercises.Clear();
    }

    public override void ReleaseReferences()
    {
        generatedExercises.Clear();
        selectedChapter = null;
        selectedButton = null;
    }
}
