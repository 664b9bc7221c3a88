using System.Text.Json.Serialization;

namespace Norvel.Data;

public enum QuestionState { InProgress = 0, Correct = 1, Wrong = 2 }

public enum QuestionTimerType { None = 0, TimedAnswer = 1, WaitForCountdown = 2 }

/// <summary>One screen of an exercise: its texts, clips, layout settings and fields.</summary>
public sealed class QuestionModel : AppModel
{
    /// <summary>The limits for a question's time, in seconds. Pupils couldn't answer in less than the shortest time.</summary>
    public const int LeastTime = 5, MostTime = 3600;

    public int id;
    public int chapterId;
    public int exerciseId;
    public int index;
    public int languageId;
    public int situationId;
    /// <summary>The server's id of the template that plays the question. It is not a <see cref="TemplateName"/> number.</summary>
    public int templateId;
    public int mainQuestionVocalId, subQuestionVocalId, successVocalId;
    public string srtUrl = "";
    public string pdfUrl = "";
    public string mainQuestion = "";
    public string subQuestion = "";
    public string successMessage = "";
    public string fontFamily = "";
    public int successIconId;
    public string hint = "";
    public int time;
    public int timerType;
    public int points;
    public bool useMathExpressions;
    public bool isAutoPlay;
    public string difficultyLevel = "";
    /// <summary>Layout settings of the template as JSON text.</summary>
    public string additionalData = "";
    public bool skipFixingData;
    public QuestionState state;
    public bool isEdited;
    /// <summary>Whether pupils can play and solve the question. The back-end decides it after each change.</summary>
    public bool isComplete = true;
    public SituationModel? situation;
    public List<QuizFieldModel> fields = [];
    public List<LabelModel> tags = [];

    public QuestionModel() { }
    public QuestionModel(int inQuestionId) => id = inQuestionId;

    public QuestionModel(int inChapterId, int inExerciseId, int inIndex, int inTemplateId, int inLanguageId)
    {
        chapterId = inChapterId;
        exerciseId = inExerciseId;
        index = inIndex;
        templateId = inTemplateId;
        languageId = inLanguageId;
        situationId = -1;
        difficultyLevel = "medium";
    }

    public List<QuizFieldModel> Fields { get => fields; set => fields = value; }
    public List<LabelModel> Tags { get => tags; set => tags = value; }
    /// <summary>Whether authors can set this time: 0 for none, or a time within the limits. If negative, pupils wait that long before they answer.</summary>
    public static bool IsTime(int inSeconds) => Math.Abs(inSeconds) is 0 or (>= LeastTime and <= MostTime);
    public QuestionTimerType TimerType { get => (QuestionTimerType)timerType; set => timerType = (int)value; }
    /// <summary>
    /// True when all texts of the question are shown as mathematics: its author has switched that on, or one of them contains a fraction.
    /// </summary>
    public bool IsMath => useMathExpressions || Array.Exists([mainQuestion, subQuestion, successMessage], FractionText.IsIn)
        || fields.Exists(static part => FractionText.IsIn(part.textA) || FractionText.IsIn(part.textB));
    public bool HasSuccessIcon => successIconId > 0;
    public bool HasFontFamily => fontFamily != "";
    public bool HasSituation => situation is { IsValid: true };

    public QuizFieldModel? GetFieldByType(QuizFieldsType inType) => fields.Find(field => field.QFType == inType);

    public QuizFieldModel? GetFieldByOrder(QuizFieldsType inType, int inOrder) =>
        fields.Find(field => field.QFType == inType && field.index == inOrder);

    public List<QuizFieldModel> GetFieldsByType(QuizFieldsType inType) => fields.FindAll(field => field.QFType == inType);

    public override string ToJson() => Json.Write(this);
    public override Form ToForm() => StoredContent.ToStored(this);

    /// <summary>Returns the values as they are used in play, not as they are stored.</summary>
    internal override Form PlainForm() => new()
    {
        { "id", id }, { "index", index }, { "templateId", templateId }, { "exerciseId", exerciseId }, { "languageId", languageId },
        { "situationId", situationId }, { "mainQuestion", mainQuestion }, { "subQuestion", subQuestion }, { "hint", hint },
        { "time", time }, { "points", points }, { "chapterId", chapterId }, { "additionalData", additionalData },
        { "useMathExpressions", useMathExpressions }, { "mainQuestionVocalId", mainQuestionVocalId },
        { "subQuestionVocalId", subQuestionVocalId }, { "successVocalId", successVocalId }, { "isAutoPlay", isAutoPlay },
        { "successMessage", successMessage }, { "fontFamily", fontFamily }, { "successIconId", successIconId },
        { "difficultyLevel", string.IsNullOrEmpty(difficultyLevel) ? "medium" : difficultyLevel },
        { "tags", string.Join(',', tags.Select(static tag => tag.id).Order()) },
    };

    internal override string WordsIn(string inKey) => inKey switch
    {
        "mainQuestion" => mainQuestion,
        "subQuestion" => subQuestion,
        "successMessage" => successMessage,
        _ => "",
    };

    internal override Form Changes(Form? inSent = null)
    {
        var changes = base.Changes(inSent);
        // The order of the questions is saved with their exercise.
        changes.Remove("index");
        // A layout only fits its template, and a colleague may have chosen another one. So the template's id is sent with it.
        if (changes.ContainsKey("additionalData")) changes.Add("layoutOf", templateId);
        return changes;
    }

    public override int GetId() => id;
    public override string GetUri(bool includeBase) => ApiList.Question(includeBase);
}
