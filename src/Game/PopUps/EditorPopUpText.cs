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

    /// <summary>What has changed without the author’s doing at this moment.</summary>
    public const string
        OtherTemplate = "A colleague has given this question another template. Here it is as it stands now.",
        OwnTemplate = "The template that you chose here before you left is in use now.",
        MovedAway = "A colleague has moved this elsewhere meanwhile. It stays there.",
        Deleted = "This has been deleted meanwhile.",
        Full = "A colleague has added something here meanwhile, and now there is no room for more. Here it is as it stands now.",
        Reordered = "A colleague has changed the order meanwhile. Here it is as it stands now. Please move yours again.",
        Overtaken = "A colleague has written in the same place meanwhile. Here it is as it stands now.",
        Unseen = "Something has been changed here that you have not seen yet",
        MovedHere = "This has been moved here meanwhile",
        NotShown = "Nothing was deleted or changed.\nA colleague has written there meanwhile, and that can’t be loaded now.",
        ChangedSituation = "This situation was changed after you wrote here last. The newer words stay.";

    public static string DatabaseError(string errorBody) => DataBaseManager.IsOutdated(errorBody) ? OtherTemplate
        : DataBaseManager.IsGone(errorBody) ? Deleted
        : "Request Failed ! \n with Error: " + errorBody;
}
