namespace Norvel.Backend.Records;

sealed class Level
{
    public int id;
    public string name = "";
    public int index;
    public bool isDev;
    public List<Subject> subjects = [];
}

class Subject
{
    public int id, levelId, index;
    public string title = "", description = "";
    public int iconId = -1;
    public int language = 1;
    public bool isLanguage, isSpecial, isComingSoon;
    public int totalStars, collectedStars;
    public double progress;
    public int rewardType = 2;
    public List<string> atlasNames = [];
    public Icon? icon;
    public bool isLoaded, isAtlasesLoaded;
}

sealed class ChapterType
{
    public int id;
    public string name = "";
    public int index;
    public bool isSelected;
    public List<Chapter> chapters = [];
}

sealed class Category
{
    public int id;
    public string name = "", description = "";
}

class Chapter
{
    public int id, index, subjectId, levelId;
    public int iconId = -1;
    public string title = "", longTitle = "", description = "";
    public int chapterCategory = 1, chapterTime;
    public int language = 1;
    public bool isUnlocked = true, isComingSoon, isDone;
    /// <summary>True when the pupil has finished the chapter before, even if it was restarted since. It doesn't count a second time.</summary>
    public bool wasFinished;
    public int totalExercises, doneExercises, totalTime, nbMistakes;
    public int totalStars, collectedStars;
    public double progress;
    public bool isAvailableToEdit = true, isRelated;
    public List<Exercise> exercises = [];
}

sealed class Exercise
{
    public int id, chapterId;
    public string title = "";
    public int index;
    public bool enabled = true;
    public int scoreId, displayIndex, buttonType;
    public Score? score;
    public List<Question> questions = [];
}

class Score
{
    public int id, exerciseId, score, time;
    public bool isDone;
    public int totalMistakes, stars;
    public bool canUpdate = true;
    public int attemptTime, attemptMistakes;
    public bool initialStatus;
    public string nextTimeResetAt = "";
    /// <summary>The number of the gain that the device has paid for this result; empty in responses.</summary>
    public string payment = "";
    /// <summary>When the exercise was finished, in seconds by the device's clock; 0 in responses.</summary>
    public long endedAt;
    /// <summary>The chapter's round, from 1: each restart begins another one. Devices send it back.</summary>
    public int round;
    /// <summary>When that round began, with fractions of a second; empty for the first round.</summary>
    public string roundBegunAt = "";
}

sealed class Question
{
    public int id, chapterId, exerciseId, index, templateId;
    public int languageId = 1;
    public string mainQuestion = "", subQuestion = "", hint = "", successMessage = "", fontFamily = "";
    public int mainQuestionVocalId, subQuestionVocalId, successVocalId, successIconId;
    public int time, timerType, points;
    public bool useMathExpressions, isAutoPlay, skipFixingData;
    public string difficultyLevel = "medium", additionalData = "", srtUrl = "", pdfUrl = "";
    public int situationId = -1;
    public Situation? situation;
    public List<Label> tags = [];
    public List<Field> fields = [];
    public int state;
    public bool isEdited;
    /// <summary>Whether pupils can play and solve the question. The back-end's class Judge decides it; it is never read from requests.</summary>
    public bool isComplete = true;
}

sealed class Field
{
    public int id, questionId, templateId;
    public int parentId = -1;
    public bool isParent, isChild;
    public string textA = "", textB = "";
    public int iconA = -1, iconB = -1;
    public bool toggleA, toggleB;
    public int index;
    public string type = "text";
    public double xPos, yPos;
    public string groupId = "";
    public int textAVocal, textBVocal;
    public string fontFamily = "", audioData = "", additionalData = "";
    public int enumType;
    public bool textAHasFraction, textBHasFraction;
}

sealed class Situation
{
    public int id, questionId;
    public string title = "", text = "";
    public int iconId, vocalTitleId, vocalNameId, elements;
    public bool isText, hasIcon, hasText, hasAudio, isMathematical;
}

class Label
{
    public int id, levelId, subjectId;
    public string label = "";
}

sealed class TemplateCount
{
    public int templateId, totalCount, totalInLevel;
    public List<SubjectCount> perSubject = [];
}

sealed class SubjectCount
{
    public int subject, count;
}
