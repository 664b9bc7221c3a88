/*
 * Supplies the wording for the authoring tool's questions and errors, and holds no state. The
 * fixed texts are compile-time constants, so they can't depend on a language chosen at run time.
 * The two methods build their text from the details of a failure, and showing the result is left
 * to the caller.
 */
using Norvel.Server;

namespace Norvel.PopUps;

/// <summary>Questions and errors of the authoring tool. They are not translated. Callers put an English text before each Arabic one.</summary>
public static class EditorPopUpText
{
    /// <summary>
    /// Texts that end in a question mark need a pop-up with two answers; the others only state why
    /// something can't be done.
    /// </summary>
    public const string
        RemoveExercise = "هل تريد إزالة هذا التمرين؟",
        RemoveWord = "هل تريد إزالة هذه الكلمة؟",
        RemoveQuizField = "هل تريد إزالة هذا الحقل الاختباري؟",
        ReorderExercise = "هل تريد إعادة ترتيب هذا التمرين؟",
        MinField = "لا يمكن إزالة الكتلة",
        MaxField = "لا يمكن إضافة اختبار جديد! لقد وصلت إلى الحد الأقصى!",
        TemplateUnderConstruction = "القالب المحدد قيد الإنشاء!",
        PermanentField = "لا يمكن إزالة الحقل الدائم",
        RemoveQuestion = "هل تريد إزالة هذا السؤال؟",
        RemoveSituation = "هل تريد إزالة السند؟";

    public static string LoadAssetFailed(string inName, string other) => "Loading Asset [" + inName + "] Failed !\nwith Error : " + other;

    /// <summary>Messages about what a colleague has changed in the meantime.</summary>
    public const string
        Changed = "A colleague has changed this chapter. You now see the latest version.",
        Full = "A colleague has added something here, so there is no room for more.",
        Unseen = "A colleague has changed something here that you haven’t seen yet",
        Elsewhere = "A colleague has moved this somewhere else.",
        ChangedSituation = "A colleague has changed this situation since you last wrote here. Their version stays.";

    /// <summary>
    /// A deleted record gets a plain sentence without the error body; any other error is shown with
    /// its raw body on a second line.
    /// </summary>
    public static string DatabaseError(string errorBody) => DataBaseManager.IsGone(errorBody) ? "Somebody has deleted this." : "Request Failed ! \n with Error: " + errorBody;
}
