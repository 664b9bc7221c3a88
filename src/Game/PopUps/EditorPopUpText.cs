using Norvel.Server;

namespace Norvel.PopUps;

/// <summary>Questions and errors of the authoring tool. They stay as they are, whatever the program speaks.</summary>
public static class EditorPopUpText
{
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

    /// <summary>What a colleague has done meanwhile.</summary>
    public const string
        Changed = "Something was changed in this chapter meanwhile. You now see it as it is.",
        Full = "There is no room for more, for something was added here meanwhile.",
        Unseen = "Something has been changed here that you have not seen yet",
        Elsewhere = "A colleague has moved it elsewhere meanwhile.",
        ChangedSituation = "This situation was changed after you wrote here last. The newer words stay.";

    public static string DatabaseError(string errorBody) => DataBaseManager.IsGone(errorBody) ? "This has been deleted meanwhile." : "Request Failed ! \n with Error: " + errorBody;
}
