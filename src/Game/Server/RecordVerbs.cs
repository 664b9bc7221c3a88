namespace Norvel.Server;

/// <summary>What single records can have done at the back-end.</summary>
public static class RecordVerbs
{
    /// <summary>Saves the question; the callback hears the stored record, and nothing when that failed.</summary>
    public static void UpdateDataBase(this QuestionModel inQuestion, Action<string>? callBack) => Records.Save(inQuestion, callBack);

    /// <summary>Deletes the tag, also from all questions that have it.</summary>
    public static void DeleteTag(this LabelModel inTag, Action? callBack) => Records.Delete(inTag, callBack);

    /// <summary>Repairs the chapter that staff is about to edit. Fields that it lacks are created on the server.</summary>
    public static void FixData(this ConvertOldDataToNew inRepair, EditorModels inModels) =>
        inRepair.FixData(inModels, static (field, stored) => Records.Create(field, stored, inComesAgain: true));

    /// <summary>Repairs a question that was loaded alone.</summary>
    public static void FixData(this ConvertOldDataToNew inRepair, EditorModels inModels, QuestionModel inQuestion) =>
        inRepair.FixData(inModels, new ExerciseModel { questions = [inQuestion] });

    /// <summary>Repairs an exercise that was loaded alone.</summary>
    public static void FixData(this ConvertOldDataToNew inRepair, EditorModels inModels, ExerciseModel inExercise) =>
        inRepair.Fix(new ChapterModel { language = inModels.selectedChapter!.language, exercises = [inExercise] }, inModels.remoteConfig, static (field, stored) => Records.Create(field, stored, inComesAgain: true));

    /// <summary>Has the question's texts drawn as mathematics from now on, also on the server.</summary>
    public static void FixQuestionUseMath(this ConvertOldDataToNew inRepair, QuestionModel questionModel) =>
        inRepair.FixQuestionUseMath(questionModel, static question => question.UpdateDataBase(null));
}
