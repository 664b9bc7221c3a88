using System.Collections;
using Norvel.App;
using Norvel.Exercises;
using Norvel.Play.OwnJudgement;
using Norvel.Presentation;
using Norvel.Pupil.Counters;
using Norvel.Pupil.Unsent;
using Norvel.Server;
using Norvel.Ui;
using Norvel.Ui.Scenery;

namespace Norvel.Play.Hud;

/// <summary>Lets the pupil leave a chapter. On leaving, the progress of chapter and subject is updated, and the results are sent.</summary>
public sealed class InGameControlPanel : AppPanel, IReadsWithChapter, IForm
{
    /// <summary>The maximum number of seconds that a pupil who leaves has to wait until the results are sent.</summary>
    const float Patience = 5;

    bool isLeaving;

    public Button returnButton = null!;
    public BusyCover busy = null!;

    public static InGameControlPanel Build(Builder inScene)
    {
        var panel = inScene.Add<InGameControlPanel>("Control").Fill();
        panel.Canvas.Order = 6;
        panel.returnButton = panel.Inside().Tool("Back", Reading.Chapter.Back).LeadsOut().At(Reading.Chapter, Anchor.UpperLeft, 48, -40);
        panel.busy = panel.Inside().BusyCover(PlayLanguage.Text("BusyMoment"), PlayLanguage.Subject.Pale);
        return panel;
    }

    public override void Initialize(Application app)
    {
        base.Initialize(app);
        returnButton.OnClick += ReturnToSubjects;
    }

    public void ReturnToSubjects() => ReturnToSubjects(false);

    /// <param name="skip">Whether to leave without asking. A pupil who has played everything isn't asked either.</param>
    public void ReturnToSubjects(bool skip)
    {
        if (isLeaving) return;
        if (!skip && Models.selectedChapter?.exercises.Exists(static exercise => IsHalfWay(exercise) && !IsDone(exercise)) == true) UnsavedForms.Leave(Leave, this);
        else if (skip || IsOver) Leave();
        else PlayMessages.Ask("ChapterLeaveQuestion", "PlayLeaveYes", "PlayLeaveNo", Leave);
    }

    bool IForm.IsOpen => !isLeaving;
    // Closing the window doesn't store the current result. So even an exercise that would be done on leaving the chapter counts as unsaved here.
    bool IForm.IsUnsaved => Models.selectedChapter?.exercises.Exists(IsHalfWay) == true;
    PopupParameters IForm.Question => new() { message = PlayLanguage.Text("PlayLeaveQuestion"), YesText = PlayLanguage.Text("PlayLeaveYes"), NoText = PlayLanguage.Text("PlayLeaveNo") };

    static bool IsOver => Models.selectedChapter?.PlayableExercises.TrueForAll(static exercise => exercise.IsDone || IsDone(exercise)) != false;

    /// <summary>True when the exercise will be done as soon as its result is stored on leaving.</summary>
    static bool IsDone(ExerciseModel inExercise) => Need<PlayableExerciseSystem>().IsDoneNow(inExercise);

    /// <summary>True when the exercise has a solved question or typed text, but no final result. These answers are lost when the pupil leaves.</summary>
    static bool IsHalfWay(ExerciseModel inExercise) => inExercise.score?.canUpdate == true
        && inExercise.questions.Exists(static question => question.state == QuestionState.Correct || IsWritten(question));

    static bool IsWritten(QuestionModel inQuestion) => IQuestionHost.Current.Stage is { Template: { IsReady: true } template } stage && stage.Question == inQuestion
        && template.Object.GetAll<TypedAnswer>().Any(static answer => answer is { IsGiven: false, IsEmpty: false });

    void Leave()
    {
        if (isLeaving) return;
        isLeaving = true;
        // Stores the current result. The exercise is done if all questions are solved, or if it has only pages and the pupil has read all of them.
        if (!IsOpen) Need<PlayableExerciseSystem>().UpdateCurrentExerciseScore();
        ManualAnswerSystem.Close();
        this.LeaveTrace("On Confirm Return To Subjects");
        CallLater(nameof(busy), () =>
        {
            returnButton.Object.Active = IsOpen;
            OpenPanelImmediately();
            busy.IsShown = true;
        }, 0.4f);
        AudioSystem.StopAudio();
        AudioSystem.ResumeBgMusic();
        Need<ScoreSubmitSystem>().StopTimer();
        UpdateChapterProgress();
        UpdateSelectedChapter();
        UpdateSubjectProgress();
        var isOver = false;
        // The pupil can't continue to play while the results are being sent.
        Application.Interactive = false;
        Need<UserProgressTracker>().UpdateAchievements(_ => isOver = true);
        StartRoutine(LeaveOnce(() => isOver || !PendingScores.Has(Models.PupilId)));
    }

    // Results that haven't arrived after a few seconds stay stored on this device and are sent later. The pupil needn't wait for them.
    IEnumerator LeaveOnce(Func<bool> inIsOver)
    {
        var end = Host.Clock.Seconds + Patience;
        while (!inIsOver() && Host.Clock.Seconds < end && Application.GetSystem<InternetCheckSystem>() is { Status: ConnectionStatus.Connected }) yield return null;
        Application.LoadPlayerScene(PlayerSceneName.GameLoading);
    }

    public static void UpdateChapterProgress()
    {
        if (Models.selectedChapter is not { } chapter) return;
        Need<UserProgressTracker>().CheckProgress();
        var scores = chapter.PlayableExercises.ConvertAll(static e => e.score);
        chapter.collectedStars = scores.Sum(static s => s?.stars ?? 0);
        var done = scores.Count(static s => s is { isDone: true });
        chapter.doneExercises = done;
        chapter.progress = scores.Count == 0 ? 0 : 100f * done / scores.Count;
        chapter.isDone = scores.Count > 0 && done == scores.Count;
    }

    /// <summary>Copies the progress of the chapter into the record that the chapter browser shows.</summary>
    public static void UpdateSelectedChapter()
    {
        if (Models.selectedChapter is not { } chapter || Models.selectedChapterGroup?.chapters.Find(c => c.id == chapter.id) is not { } listed) return;
        (listed.collectedStars, listed.progress, listed.isDone, listed.doneExercises) = (chapter.collectedStars, chapter.progress, chapter.isDone, chapter.doneExercises);
    }

    public static void UpdateSubjectProgress()
    {
        if (Models.selectedSubject is not { } subject) return;
        var chapters = subject.ChapterTypes.SelectMany(static group => group.chapters).Where(static chapter => chapter.IsOpen).ToList();
        var exercises = chapters.Sum(static c => c.totalExercises);
        if (exercises == 0) return;
        subject.collectedStars = chapters.Sum(static c => c.collectedStars);
        subject.progress = 100f * chapters.Sum(static c => c.doneExercises) / exercises;
    }
}
