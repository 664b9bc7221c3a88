using Norvel.App;
using Norvel.Pupil.Counters;
using Norvel.Pupil.Unsent;

namespace Norvel.Play;

/// <summary>Measures the time of an exercise, an attempt and a chapter, and sends the results to the back-end.</summary>
public sealed class ScoreSubmitSystem : AppSystem, IAssignable, ITick
{
    bool canAutoSave, isTiming, isClosed;
    ChapterModel? chapter;
    float saveTimer, timer, attemptTimer, subtracted, totalTime, savedTotalTime;
    int chapterTime;

    /// <summary>Raised when the current result of the open exercise should be stored.</summary>
    public event Action? OnAutoSave;
    /// <summary>Raised when the time allowed for an exam has run out.</summary>
    public event Action? OnExamEnd;
    /// <summary>Raised when the back-end has all results.</summary>
    public event Action? OnSaveDataBase;

    /// <summary>Seconds between two automatic saves during an exam.</summary>
    public float autoSaveDuration = 10;
    /// <summary>The time in seconds for exams that don't define one.</summary>
    public int examTime = 600;

    public int CurrentTime => Whole(timer);
    public int AttemptTime => Whole(attemptTimer);
    public int TotalChapterTime => Whole(totalTime);
    public bool IsExam => chapter?.ChapterCategory == ChapterCategories.Exam;
    /// <summary>True when the time of the exam is used up, or when there is nothing left to answer.</summary>
    public bool IsExamOver => IsExam && (TotalChapterTime >= chapterTime || chapter!.IsExamDone);

    static int Whole(float inSeconds) => (int)MathF.Round(inSeconds, MidpointRounding.ToEven);

    /// <summary>Must be on while a question is open. Only then is the result saved automatically, and only then can an exam's time run out.</summary>
    public bool AutoSave
    {
        set => (saveTimer, canAutoSave) = (0, value);
    }

    /// <summary>Reads the times of the chapter. Called again when the exercise list is rebuilt.</summary>
    public void Assign()
    {
        chapter = Application.Section == AppSection.Player ? Application.GetPlayerModel()?.selectedChapter : null;
        if (chapter == null) return;
        // The back-end's total lacks the results that are still stored on this device, so the sum of the exercises' times may be larger.
        totalTime = savedTotalTime = IsExam ? Math.Max(chapter.totalTime, chapter.exercises.Sum(static e => e.score?.time ?? 0)) : chapter.totalTime;
        if (IsExam && chapter.chapterTime <= 0) chapter.chapterTime = examTime;
        chapterTime = chapter.chapterTime;
    }

    /// <summary>Takes over the time of an exam from the back-end, because the pupil may have spent some on another device.</summary>
    public void TakeOver(int inTotalTime)
    {
        if (IsExam) totalTime = Math.Max(totalTime, inTotalTime);
    }

    /// <param name="startTime">The seconds that earlier attempts took.</param>
    public void StartTimer(int startTime) => (attemptTimer, subtracted, timer, isTiming, isClosed) = (0, 0, startTime, true, false);
    /// <summary>Stops the time for a closed exercise, where it isn't counted. <see cref="ContinueTimer"/> doesn't start it again.</summary>
    public void RestTimer() => (attemptTimer, subtracted, timer, isTiming, isClosed) = (0, 0, 0, false, true);
    public void ContinueTimer() => isTiming = !isClosed;
    public void StopTimer() => isTiming = false;

    /// <summary>Subtracts the time of this attempt from the chapter's, because repeating a finished exercise doesn't count. In an exam it does.</summary>
    public void ReduceTotalTime()
    {
        if (IsExam) return;
        // Each answer of the attempt calls this, so only the seconds since the last call are subtracted.
        var passed = attemptTimer - subtracted;
        subtracted = attemptTimer;
        if (passed > totalTime) totalTime = savedTotalTime;
        else savedTotalTime = totalTime -= passed;
    }

    public void Tick()
    {
        var passed = PlayClock.Delta;
        if (isTiming)
        {
            timer += passed;
            attemptTimer += passed;
            totalTime += passed;
        }
        if (!canAutoSave) return;
        saveTimer += passed;
        if (IsExam && totalTime >= chapterTime)
        {
            OnAutoSave?.Invoke();
            AutoSave = false;
            OnExamEnd?.Invoke();
        }
        else if (saveTimer >= autoSaveDuration)
        {
            saveTimer = 0;
            // The time of an exam is stored regularly, so that a pupil can't get it back by closing the program.
            if (IsExam) OnAutoSave?.Invoke();
        }
    }

    public void UpdateLocalScores(IReadOnlyCollection<ScoreModel> scores)
    {
        // After a sign-out during play, there is no pupil any more.
        if (Application.GetPlayerModel()!.currentStudent is { } pupil) PendingScores.Write(pupil.id, scores);
    }

    /// <param name="msg">Ignored. With this parameter, the method can be the callback of a request.</param>
    public void UpdateScore(string msg = "") => Need<UserProgressTracker>().UpdateAchievements(_ =>
    {
        if (!PendingScores.Has(Application.GetPlayerModel()!.PupilId)) OnSaveDataBase?.Invoke();
    });

    public override void ReleaseReferences()
    {
        chapter = null;
        OnAutoSave = null;
        OnExamEnd = null;
        OnSaveDataBase = null;
    }
}
