namespace Norvel.Data;

/// <summary>
/// The addresses of the back-end's endpoints, one method each. Without the base, only the path after "/v2/" or "/v3/" is returned.
/// Responses under "/v2/" are bare records. Under "/v3/", the record is in an envelope: an object that also contains the status.
/// </summary>
public static partial class ApiList
{
    /// <summary>Read from the settings at each call, so that a change takes effect at once.</summary>
    public static string BaseAddress => GameHost.Current.Service<AppParameters>().database.BaseUrl;

    // Accounts and sign-in
    public static string Login(bool includeBase = true) => V3("auth/login", includeBase);
    public static string VerifyEnteredPhone(bool includeBase = true) => V3("auth/check-phone", includeBase);
    public static string CreateIncompleteAccounts(bool includeBase = true) => V3("auth/register", includeBase);
    public static string VerifyRegistration(bool includeBase = true) => V3("auth/parent-verify", includeBase);
    public static string GetVerificationCode(bool includeBase = true) => V3("auth/parent-verify/resend", includeBase);
    public static string GetUser(bool includeBase = true) => V3("auth/parent", includeBase);
    public static string SignOut(bool includeBase = true) => V3("auth/logout", includeBase);
    public static string UpdateParentPhone(bool includeBase = true) => V3("auth/parent/update-phone", includeBase);
    public static string ResetCode(bool includeBase = true) => V3("auth/password-reset/create", includeBase);
    public static string ResetPassword(bool includeBase = true) => V3("auth/password-reset/reset", includeBase);
    public static string VerifyStudents(bool includeBase = true) => V3("auth/verify-students", includeBase);
    public static string CheckParent(bool includeBase = true) => V2("check-parent", includeBase);
    public static string EditorLogin(bool includeBase = true) => V2("auth/login/EDITOR", includeBase);
    public static string SignOutV2(bool includeBase = true) => V2("auth/logout", includeBase);
    public static string TrackStudentLogin(int inStudentId, bool includeBase = true) => V2($"auth/student/{inStudentId}/track", includeBase);
    public static string DeleteParentAccount(bool includeBase = true) => V2("users", includeBase);
    public static string User(bool includeBase = true) => V2("users", includeBase);

    // Pupils and their content
    public static string Students(bool includeBase = true) => V3("students", includeBase);
    public static string Students(int inId, bool includeBase = true) => V3($"students/{inId}", includeBase);
    public static string UpdateLevel(int studentId, bool includeBase = true) => V3($"students/{studentId}/update-level", includeBase);
    public static string Graduation(int studentId, bool includeBase = true) => V2($"students/{studentId}/graduate", includeBase);
    public static string UserSubjects(int userId, bool includeBase = true) => V3($"students/{userId}/subjects", includeBase);
    public static string UserChapters(int userId, int subjectId, bool includeBase = true) => V3($"students/{userId}/subjects/{subjectId}/chapters", includeBase);
    public static string GetSubjectGroupedChapters(int inUserId, int inSubjectId, bool includeBase = true) => V3($"students/{inUserId}/subjects/{inSubjectId}/chapter-types", includeBase);
    public static string ChapterTypesExclusively(int studentId, int subjectId) => V3($"students/{studentId}/subjects/{subjectId}/chapterTypes", true);
    public static string GroupChapters(int studentId, int subjectId, int groupId) => V3($"students/{studentId}/subjects/{subjectId}/chapterTypes/{groupId}/chapters", true);
    public static string UserExercises(int userId, int chapterId, bool includeBase = true) => V3($"students/{userId}/chapters/{chapterId}", includeBase);
    public static string Score(int userId, bool includeBase = true) => V3($"students/{userId}/scores", includeBase);
    public static string GetAchievements(int inUserId, bool includeBase = true) => V3($"students/{inUserId}/achievements", includeBase);

    // Support chat
    public static string UserConversations(int inStudentID, bool includeBase = true) => V3($"students/{inStudentID}/support/conversation", includeBase);
    public static string MarkSeenConversation(int inStudentID, int inConversationId, bool includeBase = true) =>
        V3($"students/{inStudentID}/support/conversation/{inConversationId}/mark-seen", includeBase);
    public static string GetParentConversation(bool includeBase = true) => V3("support/conversation", includeBase);
    public static string MarkSeenParentConversation(int inConversationId, bool includeBase = true) => V3($"support/conversation/{inConversationId}/mark-seen", includeBase);
    public static string GetDeviceConversation(string inDeviceId, bool includeBase = true) => V3($"devices/{Encoded(inDeviceId)}/support/conversation", includeBase);
    public static string MarkSeenDeviceConversation(string inDeviceId, bool includeBase = true) => V3($"devices/{Encoded(inDeviceId)}/support/conversation/mark-seen", includeBase);

    // Public data, configuration and logs
    public static string AvailableCountries(bool includeBase = true) => V3("countries", includeBase);
    public static string Country(int countryId, bool includeBase = true) => V3($"countries/{countryId}", includeBase);
    public static string Level(bool includeBase = true) => V3("levels", includeBase);
    public static string LevelV2(bool includeBase = true) => V2("levels", includeBase);
    public static string Subject(bool includeBase = true) => V3("subjects", includeBase);
    public static string AvailableLanguages(bool includeBase = true) => V3("languages", includeBase);
    public static string GetStaticData(int languageId, bool includeBase = true) => V3($"languages/{languageId}/content", includeBase);
    public static string DownloadContentByLanguage(int languageId, bool includeBase = true) => V3($"languages/{languageId}/content/download", includeBase);
    public static string SetStaticData(int languageId, bool includeBase = true) => V2($"locales/{languageId}/set-content", includeBase);
    public static string RemoteConfig(bool includeBase = true) => V2("getConfig", includeBase);
    public static string IgnoredLogs(bool includeBase = true) => V3("crash-reports/exceptions/ignored", includeBase);
    public static string IgnoredLogsTypes(bool includeBase = true) => V3("crash-reports/types", includeBase);
    public static string CrashReports(bool includeBase = true) => V3("crash-reports", includeBase);
    public static string ClientLogs(bool includeBase = true) => V3("client-logs", includeBase);
    public static string Logs(bool includeBase = true) => V2("logs/store", includeBase);
    public static string ServerUnavailableReport() => V3("sever-failed", true);
    public static string PushNotificationSubscribe(bool includeBase = true) => V2("push-notifications/subscribe", includeBase);
    public static string CheckPushNotification(bool includeBase = true) => V2("check-push-data", includeBase);
    public static string SendMail(bool includeBase = true) => V2("mail", includeBase);
    public static string MailTopics(bool includeBase = true) => V2("mail/topics", includeBase);

    static string V2(string inPath, bool includeBase) => includeBase ? $"{BaseAddress}/v2/{inPath}" : inPath;
    static string V3(string inPath, bool includeBase) => includeBase ? $"{BaseAddress}/v3/{inPath}" : inPath;

    /// <summary>Escapes a typed text, so that it stays one value whatever it contains.</summary>
    static string Encoded(string inText) => Uri.EscapeDataString(inText);
}
