namespace Norvel.App;

/// <summary>What the program does by itself after its start.</summary>
public sealed record ScriptedRun(IReadOnlyList<CustomNavigationStates> Steps, string Phone, string Password)
{
    /// <summary>Seconds before each step.</summary>
    public float Pause { get; init; }
    /// <summary>Whether the loading times are shown and written down.</summary>
    public bool IsMeasured { get; init; }
    /// <summary>What the steps choose; without one the first of everything.</summary>
    public Destination? Destination { get; init; }

    public static ScriptedRun To(Destination inDestination, string inPhone, string inPassword) => new(inDestination.Steps, inPhone, inPassword) { Destination = inDestination };

    /// <summary>Into an exercise, to the pet and to the trophies, and back to the children, with everything on the way measured.</summary>
    public static ScriptedRun RoundTrip(string inPhone, string inPassword) => new(
    [
        CustomNavigationStates.InputPhoneNumber, CustomNavigationStates.EnterParentHome, CustomNavigationStates.EnterMainAppSelectProfile,
        CustomNavigationStates.EnterSubjectSelection, CustomNavigationStates.EnterChapterSelection, CustomNavigationStates.EnterExerciseSelection,
        CustomNavigationStates.EnterExercise, CustomNavigationStates.ReturnToExerciseSelection, CustomNavigationStates.ReturnToChapterSelection,
        CustomNavigationStates.ReturnToSubjectSelection, CustomNavigationStates.ReturnToMainAppFromSubjects, CustomNavigationStates.EnterTumbo,
        CustomNavigationStates.ReturnToMainAppFromTumbo, CustomNavigationStates.EnterAchievements, CustomNavigationStates.ReturnToMainAppFromAchievements,
        CustomNavigationStates.ReturnToParentHome
    ], inPhone, inPassword) { IsMeasured = true, Pause = 0.5f };
}
