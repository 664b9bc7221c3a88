using Norvel.App;
using Norvel.Rewards;

namespace Norvel.Play;

/// <summary>The clocks of an exercise, an attempt and a chapter, and the way of the results to the back-end.</summary>
public sealed class ScoreSubmitSystem : AppSystem, IAssignable, ITick
{
    bool canAutoSave, isTiming, isClosed;
    ChapterModel? chapter;
    float saveTimer, timer, attemptTimer, totalTime, savedTotalTime;
    int chapterTime;

    /// <summary>It is time to keep the result of the open exercise as it stands.</summary>
    public event Action? OnAutoSave;
    /// <summary>The time allowed for an exam chapter is over.</summary>
    public event Action? OnExamEnd;
    /// <summary>An upload has arrived.</summary>
    public event Action? OnSaveDataBase;

    /// <summary>Seconds.</summary>
    public float autoSaveDuration = 10;
    /// <summary>For exams that name no time. Seconds.</summary>
    public int examTime = 600;

    public int CurrentTime => Whole(timer);
    public int AttemptTime => Whole(attemptTimer);
    public int TotalChapterTime => Whole(totalTime);
    public bool IsExam => chapter?.ChapterCategory == ChapterCategories.Exam;
    /// <summary>Its time is used up, or there is nothing left to answer.</summary>
    public bool IsExamOver => IsExam && (TotalChapterTime >= chapterTime || chapter!.IsExamDone);

    static int Whole(float inSeconds) => (int)MathF.Round(inSeconds, MidpointRounding.ToEven);

    /// <summary>On while a question is open: only then can an exam end.</summary>
    public bool AutoSave
    {
        set => (saveTimer, canAutoSave) = (0, value);
    }

    /// <summary>Takes the times of the chapter; called again when its list is built anew.</summary>
    public void Assign()
    {
        chapter = Application.Section == AppSection.Player ? Application.GetPlayerModel()?.selectedChapter : null;
        if (chapter == null) return;
        // The device may know of exercises that the back-end has not heard of.
        totalTime = savedTotalTime = IsExam ? Math.Max(chapter.totalTime, chapter.exercises.Sum(static e => e.score?.time ?? 0)) : chapter.totalTime;
        if (IsExam && chapter.chapterTime <= 0) chapter.chapterTime = examTime;
        chapterTime = chapter.chapterTime;
    }

    /// <summary>The time of an exam passes on every device.</summary>
    public void TakeOver(int inTotalTime)
    {
        if (IsExam) totalTime = Math.Max(totalTime, inTotalTime);
    }

    /// <param name="startTime">Seconds that earlier plays took.</param>
    public void StartTimer(int startTime) => (attemptTimer, timer, isTiming, isClosed) = (0, startTime, true, false);
    /// <summary>A closed exercise keeps no time, so none passes there, whatever is tried again.</summary>
    public void RestTimer() => (attemptTimer, timer, isTiming, isClosed) = (0, 0, false, true);
    public void ContinueTimer() => isTiming = !isClosed;
    public void StopTimer() => isTiming = false;

    /// <summary>Another try at a finished exercise does not count for the chapter, unless that is an exam.</summary>
    public void ReduceTotalTime()
    {
        if (IsExam) return;
        if (attemptTimer > totalTime) totalTime = savedTotalTime;
        else savedTotalTime = totalTime -= attemptTimer;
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
            // Nobody gets the time of an exam back by closing the program.
            if (IsExam) OnAutoSave?.Invoke();
        }
    }

    public void UpdateLocalScores(IReadOnlyCollection<ScoreModel> scores) => PendingScores.Write(Application.GetPlayerModel()!.playerPrefKeys.scoreKey, scores);

    /// <param name="msg">Not read: the call can follow a request.</param>
    public void UpdateScore(string msg = "") => Need<UserProgressTracker>().UpdateAchievements(_ =>
    {
        if (!Host.Settings.Has(Application.GetPlayerModel()!.playerPrefKeys.scoreKey)) OnSaveDataBase?.Invoke();
    });

    public override void ReleaseReferences()
    {
        chapter = null;
        OnAutoSave = null;
        OnExamEnd = null;
        OnSaveDataBase = null;
    }
}

/// <summary>Sends the results that were left over when the program ended or the connection was gone.</summary>
public sealed class DataUpdateSystem : AppSystem
{
    public override void Initialize()
    {
        base.Initialize();
        if (Application.GetPlayerModel() is { currentStudent: { } pupil } models && PendingScores.Read(models.playerPrefKeys.scoreKey).Count > 0) Outbox.Send(pupil.id);
    }

    public override void ReleaseReferences() { }
}
