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

    /// <summary>What has changed without the author’s doing at this moment. The names of one or of many follow.</summary>
    public const string
        OtherTemplate = "You now see another template, which a colleague has chosen meanwhile",
        OwnTemplate = "What you chose as a template before you left is in use now",
        MovedAway = "A colleague has moved something elsewhere meanwhile, where it stays",
        Deleted = "Something has been deleted meanwhile",
        PartDeleted = "A colleague has deleted a part meanwhile",
        Full = "There is no room for more, for a colleague has added something meanwhile",
        Overtaken = "You now see what a colleague has written meanwhile in the same place",
        Unseen = "Something has been changed here that you have not seen yet",
        Elsewhere = "A colleague has moved it elsewhere meanwhile.";

    public const string
        NotShown = "Nothing was deleted or changed.\nA colleague has changed something there meanwhile, and that can’t be loaded now.",
        ChangedSituation = "This situation was changed after you wrote here last. The newer words stay.";

    /// <param name="inNames">What the sentence is about, unless that is plain.</param>
    public static string About(string inSentence, string inNames = "") => inSentence + (inNames.Length > 0 ? $": {inNames}." : ".");

    public static string DatabaseError(string errorBody) => DataBaseManager.IsOutdated(errorBody) ? About(OtherTemplate)
        : DataBaseManager.IsGone(errorBody) ? "This has been deleted meanwhile."
        : "Request Failed ! \n with Error: " + errorBody;
}
