namespace Norvel.App;

/// <summary>
/// The additive scenes, by their catalogue keys. Some members name groups of data that <see cref="Loading.AsyncBackgroundLoader"/> loads together.
/// The numbers must not change.
/// </summary>
public enum AddressableScenesList
{
    SelectLevelAdditive = 0,
    AddNewStudent = 1,
    ParentAccountSettings = 4,
    SettingsControls = 5,
    TumboSelector = 6,
    ContactUs = 7,
    MainAppTutorial = 8,
    AchievementHistory = 9,
    AchievementsDisplay = 15,
    SubjectChapterDetails = 16,
    ChaptersMenuSelection = 17,
    SubjectMenuSelection = 18,
    Zoom = 19,
    ExamResult = 20,
    Situation = 21,
    InAppNotification = 22,
    UnlockReward = 23,
    ManualAnswer = 24,
    PlayerPopUps = 25,
    ContactUsInGame = 26,
    AnswersTransition = 27,
    PlayableExercise = 28,
    ImagesZoom = 29,
    Competition = 30,
    AccountVerification = 31,
    PasswordSection = 32,
    EnterCodeSection = 33,
    VersionComparer = 34,
    ChatSupport = 35,
    /// <summary>Not used: the screen with the categories of trophies shows the nearest one.</summary>
    AchievementNotification = 37,
    UpdateParentPhone = 38,
    EditStudent = 39,
    StudentData = 40,
    AccessCodePopUp = 41,
    StudentDataVerification = 42,
    Intro = 43,
    Authentication = 44,
    ParentHome = 45,
    NavigationScene = 46,
    MainLoading = 47,
    MainApp = 48,
    GameLoading = 49,
    InGame = 50,
    SubjectChapterSelection = 52,
    PlayerProfile = 53,
    Tumbo = 54,
    Achievements = 55,
    ParentHomeLoading = 56,
    LumoraLoadingScreen = 57,
    Other = 58
}

/// <summary>Dialogs and other objects that are created under a parent object when they are needed.</summary>
public enum AddressableObjectsList
{
    AvatarSelector = 0,
    MobileWebView = 4,
    WindowsWebView = 5,
    JavaScriptHook = 6,
    TumboSelector = 8,
    SelectorRenderer = 9,
    SignUpDialog = 10,
    TumboData1 = 11,
    TumboData2 = 12,
    TumboData3 = 13,
    TumboData4 = 14,
    TumboData5 = 15,
    TumboData6 = 16,
    GraduationDialog = 17,
    ForgotPasswordDialog = 18,
    MobileLeaderboards = 19,
    DeleteProfilDialog = 20,
    DesktopLeaderboards = 21,
    VirtualKeyboard = 22
}
