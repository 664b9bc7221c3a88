namespace Norvel.Data;

public enum ChapterCategories { Normal = 1, Exam = 2 }

/// <summary>A chapter with its exercises and the pupil's results.</summary>
public sealed class ChapterModel : AppModel
{
    public int id;
    public int index;
    public int subjectId;
    public int levelId;
    public int iconId;
    public string title = "";
    public string longTitle = "";
    public string description = "";
    public int chapterCategory;
    /// <summary>The time allowed in an exam, in seconds.</summary>
    public int chapterTime;
    /// <summary>The number of exercises that can be played. It is set even when the chapter was loaded without its exercises.</summary>
    public int totalExercises;
    public int doneExercises;
    public int totalTime;
    public int nbMistakes;
    public int language;
    public bool isComingSoon;
    public bool isUnlocked;
    public bool isRelated;
    public bool isDone;
    /// <summary>True when the pupil has already finished this chapter once. A repeated exam doesn't count as another finished chapter.</summary>
    public bool wasFinished;
    public bool isAvailableToEdit;
    public int totalStars;
    public int collectedStars;
    public float progress;
    public List<ExerciseModel> exercises = [];

    Dictionary<int, ExerciseModel>? map;

    public ChapterModel() { }
    public ChapterModel(int inChapterId) => id = inChapterId;

    public ChapterModel(int inSubjectId, int inLevelId, int inIndex, string inTitle)
    {
        title = inTitle;
        index = inIndex;
        subjectId = inSubjectId;
        levelId = inLevelId;
        iconId = -1;
    }

    public ChapterCategories ChapterCategory { get => (ChapterCategories)chapterCategory; set => chapterCategory = (int)value; }
    public ContentLanguage Language { get => (ContentLanguage)language; set => language = (int)value; }
    public List<ExerciseModel> Exercises { get => exercises; set => exercises = value; }

    public bool IsOpen => isUnlocked && !isComingSoon;

    /// <summary>The exercises with at least one question. The others have nothing to play or to finish.</summary>
    public List<ExerciseModel> PlayableExercises => exercises.FindAll(static exercise => exercise.questions.Count > 0);

    /// <summary>True when all exercises that can be played are done. False while they aren't loaded.</summary>
    public bool IsComplete => PlayableExercises is { Count: > 0 } playable && playable.TrueForAll(static exercise => exercise.IsDone);

    /// <summary>True when all scored exercises are done.</summary>
    public bool IsExamDone => PlayableExercises.FindAll(IsScored) is { Count: > 0 } scored && scored.TrueForAll(static exercise => exercise.IsDone);

    static bool IsScored(ExerciseModel inExercise) => inExercise.buttonType is not (ExerciseButtonType.Text or ExerciseButtonType.Story);

    /// <summary>The exercises by id, built at the first access. Exercises that are added later are missing here.</summary>
    public Dictionary<int, ExerciseModel> ExerciseMap => map ??= MapById(exercises);

    public ExerciseModel? GetExercise(int holderId) => ExerciseMap.GetValueOrDefault(holderId);

    /// <summary>Counts the scored exercises. Texts and stories are only read, not scored.</summary>
    public int GetExercisesCount() => exercises.Count(IsScored);

    public void Clear_Exercises() => exercises.Clear();

    public override string ToJson() => Json.Write(this);
    public override Form ToForm() => new()
    {
        { "id", id }, { "name", title }, { "index", index }, { "subjectId", subjectId }, { "levelId", levelId }, { "iconId", iconId },
    };
    public override int GetId() => id;
    public override int GetIndex() => index;
    public override string GetUri(bool includeBase) => ApiList.Chapter(includeBase);
}
