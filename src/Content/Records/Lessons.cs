/*
 * Holds the data of the lessons in plain classes with public fields and no logic. A Level lists
 * its subjects, but a Subject lists no chapters: a Chapter points back to its subject, level and
 * type by number. Below the chapter the objects nest again, from exercises to questions to fields.
 * Nothing here checks a value or keeps the numbers and the nested objects in step, so the code
 * that fills them has to.
 */
namespace Norvel.Content.Records;

sealed class Level
{
    public int id;
    public string name = "";
    public int index;
    public bool isDev;
    public List<Subject> subjects = [];
}

sealed class Subject
{
    public int id, levelId, index;
    public string title = "", description = "";
    public int iconId = -1, language = 1;
    public bool isLanguage, isSpecial, isComingSoon;
    public int totalStars, collectedStars;
    public double progress;
    public int rewardType = 2;
    public List<string> atlasNames = [];
    public bool isLoaded, isAtlasesLoaded;
    /// <summary>The years that learn this subject.</summary>
    public List<int> levels = [];
}

sealed class ChapterType
{
    public int id;
    public string name = "";
    public int index;
}

sealed class Chapter
{
    public int id, index, subjectId, levelId, chapterTypeId;
    public int iconId = -1;
    public string title = "", longTitle = "", description = "";
    public int chapterCategory = 1, chapterTime, language = 1;
    public bool isUnlocked = true, isComingSoon, isDone;
    public int doneExercises, totalTime, nbMistakes, totalStars, collectedStars;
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
    public List<Question> questions = [];
}

sealed class Question
{
    /// <summary>
    /// The exercise already names its chapter, and the question repeats it: an exercise that moves
    /// to another chapter needs a new chapterId here too.
    /// </summary>
    public int id, chapterId, exerciseId, index, templateId, languageId;
    public string mainQuestion = "", subQuestion = "", hint = "", successMessage = "", fontFamily = "";
    public int mainQuestionVocalId, subQuestionVocalId, successVocalId, successIconId;
    public int time, timerType, points;
    public bool useMathExpressions, isAutoPlay, skipFixingData;
    public string difficultyLevel = "medium", additionalData = "", srtUrl = "", pdfUrl = "";
    /// <summary>
    /// A new question has no situation: the number starts at -1 and the object below at null, and
    /// setting one doesn't set the other.
    /// </summary>
    public int situationId = -1;
    public Situation? situation;
    public List<Label> tags = [];
    public List<Field> fields = [];
    public int state;
    public bool isEdited;
}

sealed class Field
{
    public int id, questionId, templateId;
    /// <summary>
    /// A field has no list of children. Parents and children stand side by side in the question's
    /// list, and a child is tied to its parent only by this number, which starts at -1.
    /// </summary>
    public int parentId = -1;
    public bool isParent, isChild;
    public string textA = "", textB = "";
    public int iconA = -1, iconB = -1;
    public bool toggleA, toggleB;
    public int index;
    public string type = "text";
    public double xPos, yPos;
    public string groupId = "0";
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

sealed class Label
{
    public int id, levelId, subjectId;
    public string label = "";
}
