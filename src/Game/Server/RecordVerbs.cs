namespace Norvel.Server;

/// <summary>Saves, deletes and repairs single records at the back-end.</summary>
public static class RecordVerbs
{
    /// <summary>Saves the question. The callback gets the stored record, and doesn't run if that failed.</summary>
    public static void UpdateDataBase(this QuestionModel inQuestion, Action<string>? callBack) => Records.Save(inQuestion, callBack);

    /// <summary>Deletes the tag, and removes it from all questions that have it.</summary>
    public static void DeleteTag(this LabelModel inTag, Action? callBack) => Records.Delete(inTag, callBack);

    /// <summary>Repairs the chapter that staff are about to edit. Missing fields are created on the server.</summary>
    public static void FixData(this ConvertOldDataToNew inRepair, EditorModels inModels) =>
        inRepair.FixData(inModels, static (field, stored) => Records.Create(field, stored, inComesAgain: true));

    /// <summary>Repairs a question that was loaded alone.</summary>
    public static void FixData(this ConvertOldDataToNew inRepair, EditorModels inModels, QuestionModel inQuestion) =>
        inRepair.FixData(inModels, new ExerciseModel { questions = [inQuestion] });

    /// <summary>Repairs an exercise that was loaded alone.</summary>
    public static void FixData(this ConvertOldDataToNew inRepair, EditorModels inModels, ExerciseModel inExercise) =>
        inRepair.Fix(new ChapterModel { language = inModels.selectedChapter!.language, exercises = [inExercise] }, inModels.remoteConfig,
            static (field, stored) => Records.Create(field, stored, inComesAgain: true));

    /// <summary>Shows the question's texts as mathematics from now on, and saves that on the server.</summary>
    public static void FixQuestionUseMath(this ConvertOldDataToNew inRepair, QuestionModel questionModel) =>
        inRepair.FixQuestionUseMath(questionModel, static question => question.UpdateDataBase(null));
}
