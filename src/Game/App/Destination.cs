using System.Text.Json;

namespace Norvel.App;

/// <summary>A question, an exercise, a chapter or a screen to begin with, and the way there.</summary>
public sealed record Destination
{
    /// <summary>The scenes on the way from the sign-in to a question, each with the step that leads on from it.</summary>
    static readonly (string scene, CustomNavigationStates next)[] Road =
    [
        (nameof(PlayerSceneName.Authentication), CustomNavigationStates.InputPhoneNumber),
        (nameof(AddressableScenesList.PasswordSection), CustomNavigationStates.EnterParentHome),
        (nameof(PlayerSceneName.ParentHome), CustomNavigationStates.EnterMainAppSelectProfile),
        (nameof(PlayerSceneName.MainApp), CustomNavigationStates.EnterSubjectSelection),
        (nameof(PlayerSceneName.SubjectChapterSelection), CustomNavigationStates.EnterChapterSelection),
        (nameof(AddressableScenesList.ChaptersMenuSelection), CustomNavigationStates.EnterExerciseSelection),
        (nameof(PlayerSceneName.InGame), CustomNavigationStates.EnterExercise),
        (nameof(AddressableScenesList.PlayableExercise), default)
    ];

    /// <summary>Scenes that nobody can begin with: they only lead elsewhere, or show what another screen hands them.</summary>
    static readonly string[] Passages =
    [
        nameof(PlayerSceneName.Intro), nameof(PlayerSceneName.NavigationScene), nameof(PlayerSceneName.ParentHomeLoading), nameof(PlayerSceneName.MainLoading),
        nameof(PlayerSceneName.SelectLevel),
        nameof(PlayerSceneName.GameLoading), nameof(AddressableScenesList.PlayerPopUps),
        nameof(AddressableScenesList.SubjectMenuSelection), nameof(AddressableScenesList.SubjectChapterDetails), nameof(AddressableScenesList.AnswersTransition),
        nameof(AddressableScenesList.MainAppTutorial), nameof(AddressableScenesList.UnlockReward), nameof(AddressableScenesList.AchievementHistory),
        nameof(AddressableScenesList.AddNewStudent), nameof(AddressableScenesList.EditStudent), nameof(AddressableScenesList.StudentData),
        nameof(AddressableScenesList.StudentDataVerification), nameof(AddressableScenesList.AccountVerification)
    ];

    public IReadOnlyList<CustomNavigationStates> Steps { get; private init; } = [];
    /// <summary>Whether it is only seen by somebody who is not signed in.</summary>
    public bool IsForStrangers => !Steps.Contains(CustomNavigationStates.EnterParentHome);
    /// <summary>A scene to open from the hub when the steps are done.</summary>
    public string Beyond { get; private init; } = "";
    /// <summary>0 where it doesn't matter.</summary>
    public int Level { get; private init; }
    public int Subject { get; private init; }
    public int Chapter { get; private init; }
    public int Exercise { get; private init; }
    public int Question { get; private init; }

    /// <param name="inWanted">A number of the course, or the name of a scene.</param>
    /// <param name="inCourse">The built course, a JSON file.</param>
    /// <param name="inScenes">The names of all scenes.</param>
    /// <exception cref="ArgumentException">There is no such thing; the message says what there is.</exception>
    public static Destination Find(string inWanted, string inCourse, IEnumerable<string> inScenes) =>
        int.TryParse(inWanted, out var number) ? FindNumber(number, inCourse) : FindScene(inWanted, inScenes);

    static Destination FindScene(string inName, IEnumerable<string> inScenes)
    {
        var scenes = inScenes.Except(Passages).Order(StringComparer.Ordinal).ToList();
        var name = scenes.Find(scene => scene.Equals(inName, StringComparison.OrdinalIgnoreCase)) ?? throw new ArgumentException($"There is no screen \"{inName}\". There are: {string.Join(", ", scenes)}.");
        var onRoad = Array.FindIndex(Road, stop => stop.scene == name);
        return onRoad >= 0 ? new() { Steps = StepsTo(name) } : new() { Steps = StepsTo(nameof(PlayerSceneName.MainApp)), Beyond = name };
    }

    static List<CustomNavigationStates> StepsTo(string inScene) => [.. Road.TakeWhile(stop => stop.scene != inScene).Select(static stop => stop.next)];

    static Destination FindNumber(int inNumber, string inCourse)
    {
        // Numbers follow from places, two digits each.
        using var file = JsonDocument.Parse(File.ReadAllBytes(inCourse));
        var workshops = Parts(file.RootElement, "levels").Where(static level => level.GetProperty("isDev").GetBoolean()).Select(Id).ToList();
        var chapters = Parts(file.RootElement, "chapters").Where(c => !workshops.Contains(c.GetProperty("levelId").GetInt32())).ToList();
        var chapter = Named(chapters, inNumber > 99_999 ? inNumber / 10_000 : inNumber > 999 ? inNumber / 100 : inNumber, "chapter");
        var found = new Destination { Level = chapter.GetProperty("levelId").GetInt32(), Subject = chapter.GetProperty("subjectId").GetInt32(), Chapter = Id(chapter) };
        if (inNumber == found.Chapter) return found with { Steps = StepsTo(nameof(PlayerSceneName.InGame)) };
        var exercise = Named(Parts(chapter, "exercises"), inNumber > 99_999 ? inNumber / 100 : inNumber, "exercise");
        found = found with { Exercise = Id(exercise), Steps = StepsTo(nameof(AddressableScenesList.PlayableExercise)) };
        return inNumber == found.Exercise ? found : found with { Question = Id(Named(Parts(exercise, "questions"), inNumber, "question")) };
    }

    static List<JsonElement> Parts(JsonElement inRecord, string inList) => [.. inRecord.GetProperty(inList).EnumerateArray()];
    static int Id(JsonElement inRecord) => inRecord.GetProperty("id").GetInt32();

    static JsonElement Named(List<JsonElement> inRecords, int inId, string inKind)
    {
        var place = inRecords.FindIndex(record => Id(record) == inId);
        return place >= 0 ? inRecords[place] : throw new ArgumentException($"There is no {inKind} {inId}. There are: {string.Join(", ", inRecords.Select(Id).Order())}.");
    }
}
