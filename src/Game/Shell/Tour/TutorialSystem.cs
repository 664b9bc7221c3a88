using Norvel.App;
using Norvel.Server;
using Norvel.Shell.Hub;
using Norvel.Ui;

namespace Norvel.Shell.Tour;

public enum TutorialName { MainAppTutorial = 0 }

/// <summary>A button that the pupil's pet explains.</summary>
/// <param name="IsAtStart">Whether the button is on the side where reading begins. The pet stands on the other side.</param>
/// <param name="IsLow">Whether there is no room for the hand below the button.</param>
public sealed record TutorialElement(Button Target, string TextId, bool IsAtStart, bool IsLow = false)
{
    public bool SkipElement => !Target.Object.ActiveInTree;
}

/// <summary>Shows a new pupil around the hub, once. An interrupted tour is repeated the next time.</summary>
public sealed class TutorialSystem : AppSystem
{
    /// <summary>Seconds until the whole hub has appeared.</summary>
    const float Entrance = 1.2f;

    List<TutorialName> skipData = [];

    public override void Initialize()
    {
        base.Initialize();
        skipData = Host.Settings.ReadList<TutorialName>(Models.playerPrefKeys.tutorialSkipKey);
    }

    /// <summary>True if the pupil has seen the tour, or has already learned on another device and so knows the hub.</summary>
    bool IsKnown(TutorialName inName) =>
        skipData.Contains(inName) || Models.achievements is not { stars: 0, totalExercises: 0 } || IScriptRunner.Current != null;

    /// <param name="inCallback">Called at the end of the tour, or at once if there is nothing to show.</param>
    public void Execute(TutorialName inName, Action inCallback)
    {
        if (IsKnown(inName))
        {
            inCallback();
            return;
        }
        Log("//. Playing Tutorial: " + inName);
        AddressableScenesSystem.OpenScene(AddressableScenesList.MainAppTutorial, () => Need<TutorialPanel>().Play(GetElements(), Entrance, () =>
        {
            UpdateSkipData(inName);
            inCallback();
        }));
    }

    /// <summary>Returns the buttons that the tour explains. Screens that have no button in the hub are left out.</summary>
    static List<TutorialElement> GetElements()
    {
        var doors = Need<HomePanel>().Object.GetAll<NavigationButton>().ToDictionary(static door => door.scene, static door => door.Get<Button>()!);
        var name = Models.currentStudent is { fullName.Length: > 0 } ? "HubTutorialProfile" : "HubTutorialName";
        List<TutorialElement> elements = [];
        foreach (var (scene, text, isAtStart) in ((PlayerSceneName, string, bool)[])
            [(PlayerSceneName.Tumbo, "HubTutorialPetHome", true), (PlayerSceneName.PlayerProfile, name, true), (PlayerSceneName.Achievements, "HubTutorialTrophies", false)])
            if (doors.TryGetValue(scene, out var door)) elements.Add(new(door, text, isAtStart));
        elements.Add(new(doors[PlayerSceneName.SubjectChapterSelection], "HubTutorialLearn", false, IsLow: true));
        return elements;
    }

    public void UpdateSkipData(TutorialName inName)
    {
        Log($"Add {inName} to Skipped Tutos");
        skipData.Add(inName);
        Host.Settings.Set(Models.playerPrefKeys.tutorialSkipKey, Json.WriteList(skipData));
        AnalyticsSystem.LogEvent(AnalyticEventNames.CompleteTutorial, EventParameter.StringParameter("TutorialName", inName.ToString()));
    }

    public override void ReleaseReferences() => skipData = [];
}
