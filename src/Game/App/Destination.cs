using System.Text.Json;

namespace Norvel.App;

/// <summary>A question, an exercise, a chapter or a screen to start with, and the steps that lead there.</summary>
public sealed record Destination
{
    /// <summary>The scenes between the sign-in and a question, each with the step that leads to the next one.</summary>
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

    /// <summary>Scenes that the program can't start with: they only lead to others, or show what another screen passes to them.</summary>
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
    /// <summary>True when the screen is only shown to users who are not signed in.</summary>
    public bool IsForStrangers => !Steps.Contains(CustomNavigationStates.EnterParentHome);
    /// <summary>The name of the scene that is opened from the hub after the last step; empty for none.</summary>
    public string Beyond { get; private init; } = "";
    /// <summary>0 when any level will do.</summary>
    public int Level { get; private init; }
    public int Subject { get; private init; }
    public int Chapter { get; private init; }
    public int Exercise { get; private init; }
    public int Question { get; private init; }
    /// <summary>The program's language in which pupils see the subject; empty for subjects that are shown in all languages.</summary>
    public string Language { get; private init; } = "";

    /// <param name="inWanted">The number of a question, an exercise or a chapter, or the name of a scene.</param>
    /// <param name="inCourse">The built course, a JSON file.</param>
    /// <param name="inScenes">The names of all scenes.</param>
    /// <exception cref="ArgumentException">
    /// The course or the program has nothing with this number or name. The message lists what there is.
    /// </exception>
    public static Destination Find(string inWanted, string inCourse, IEnumerable<string> inScenes) =>
        int.TryParse(inWanted, out var number) ? FindNumber(number, inCourse) : FindScene(inWanted, inScenes);

    static Destination FindScene(string inName, IEnumerable<string> inScenes)
    {
        var scenes = inScenes.Except(Passages).Order(StringComparer.Ordinal).ToList();
        var name = scenes.Find(scene => scene.Equals(inName, StringComparison.OrdinalIgnoreCase))
            ?? throw new ArgumentException($"There is no screen \"{inName}\". There are: {string.Join(", ", scenes)}.");
        var onRoad = Array.FindIndex(Road, stop => stop.scene == name);
        return onRoad >= 0 ? new() { Steps = StepsTo(name) } : new() { Steps = StepsTo(nameof(PlayerSceneName.MainApp)), Beyond = name };
    }

    static List<CustomNavigationStates> StepsTo(string inScene) => [.. Road.TakeWhile(stop => stop.scene != inScene).Select(static stop => stop.next)];

    static Destination FindNumber(int inNumber, string inCourse)
    {
        // An exercise's number is that of its chapter with two more digits. A question's number adds another two.
        using var file = JsonDocument.Parse(File.ReadAllBytes(inCourse));
        var workshops = Parts(file.RootElement, "levels").Where(static level => level.GetProperty("isDev").GetBoolean()).Select(Id).ToList();
        var chapters = Parts(file.RootElement, "chapters").Where(c => !workshops.Contains(c.GetProperty("levelId").GetInt32())).ToList();
        var chapter = Named(chapters, inNumber > 99_999 ? inNumber / 10_000 : inNumber > 999 ? inNumber / 100 : inNumber, "chapter");
        var subject = Parts(file.RootElement, "subjects").First(subject => Id(subject) == chapter.GetProperty("subjectId").GetInt32());
        var found = new Destination
        {
            Level = chapter.GetProperty("levelId").GetInt32(), Subject = Id(subject), Chapter = Id(chapter),
            Language = subject.GetProperty("isLanguage").GetBoolean() ? "" : ((ContentLanguage)subject.GetProperty("language").GetInt32()).GetCode(),
        };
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
