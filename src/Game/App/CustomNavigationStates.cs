namespace Norvel.App;

/// <summary>
/// The steps of a scripted run. Each is carried out by the screen that opens next, so a list of steps follows the order of the screens.
/// </summary>
public enum CustomNavigationStates
{
    EnterMainAppSelectProfile = 0,
    EnterSubjectSelection = 1,
    EnterChapterSelection = 2,
    EnterExerciseSelection = 3,
    EnterExercise = 4,
    ReturnToExerciseSelection = 5,
    ReturnToChapterSelection = 6,
    ReturnToSubjectSelection = 7,
    ReturnToMainAppFromSubjects = 8,
    EnterTumbo = 9,
    ReturnToMainAppFromTumbo = 10,
    EnterAchievements = 11,
    ReturnToMainAppFromAchievements = 12,
    ReturnToParentHome = 14,
    InputPhoneNumber = 15,
    EnterParentHome = 16
}
