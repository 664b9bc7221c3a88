namespace Norvel.App;

/// <summary>The steps that the program carries out by itself after its start.</summary>
public sealed record ScriptedRun(IReadOnlyList<CustomNavigationStates> Steps, string Phone, string Password)
{
    /// <summary>Seconds before each step.</summary>
    public float Pause { get; init; }
    /// <summary>Whether the loading times are shown and stored.</summary>
    public bool IsMeasured { get; init; }
    /// <summary>The exercise or screen that the steps lead to. Without it, they choose the first of everything.</summary>
    public Destination? Destination { get; init; }

    public static ScriptedRun To(Destination inDestination, string inPhone, string inPassword) => new(inDestination.Steps, inPhone, inPassword) { Destination = inDestination };

    /// <summary>Opens an exercise, the pet and the trophies, returns to the list of children, and measures all loading times.</summary>
    public static ScriptedRun RoundTrip(string inPhone, string inPassword) => new(
    [
        CustomNavigationStates.InputPhoneNumber, CustomNavigationStates.EnterParentHome, CustomNavigationStates.EnterMainAppSelectProfile,
        CustomNavigationStates.EnterSubjectSelection, CustomNavigationStates.EnterChapterSelection, CustomNavigationStates.EnterExerciseSelection,
        CustomNavigationStates.EnterExercise, CustomNavigationStates.ReturnToExerciseSelection, CustomNavigationStates.ReturnToChapterSelection,
        CustomNavigationStates.ReturnToSubjectSelection, CustomNavigationStates.ReturnToMainAppFromSubjects, CustomNavigationStates.EnterTumbo,
        CustomNavigationStates.ReturnToMainAppFromTumbo, CustomNavigationStates.EnterAchievements, CustomNavigationStates.ReturnToMainAppFromAchievements,
        CustomNavigationStates.ReturnToParentHome
    ], inPhone, inPassword)
    { IsMeasured = true, Pause = 0.5f };
}
