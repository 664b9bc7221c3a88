/*
 * Builds the browser for subjects and chapters, and the three additive scenes that fill it.
 * IsBackFromPlay decides twice: in Build for the look of the ground, in Execute for the menu that
 * opens.
 */
using Norvel.Presentation;
using Norvel.Shell.Browser;

namespace Norvel.App.Scenes;

static class SubjectChapterScene
{
    public static void Build(Builder inScene)
    {
        var plan = PlayerScene.Begin<SubjectChapterEP>(inScene, SoundFiles.Find("Music"));
        plan.System<SubjectChapterDetailsSystem>();
        // Who comes back from play finds the colours that were left.
        var subject = SubjectChapterEP.IsBackFromPlay ? Application.GetPlayerModel()!.selectedSubject : null;
        // A null look stands for a visit that does not come from play.
        plan.Entry<SubjectChapterEP>().ground = BrowserGround.Build(inScene, subject == null ? null : BrowserGround.LookOf(subject));
    }

    /// <summary>
    /// Each of the three menus names the other two, so a further menu concerns all three lists.
    /// </summary>
    public static void Subjects(Builder inScene) =>
        ScenePlan.Additive(inScene, [SubjectsPanel.Build], null, AddressableScenesList.SubjectChapterDetails, AddressableScenesList.ChaptersMenuSelection);

    public static void Chapters(Builder inScene) =>
        ScenePlan.Additive(inScene, [ChaptersPanel.Build], null, AddressableScenesList.SubjectChapterDetails, AddressableScenesList.SubjectMenuSelection);

    public static void Details(Builder inScene) =>
        ScenePlan.Additive(inScene, [SubjectChapterDetailsView.Build], null, AddressableScenesList.ChaptersMenuSelection, AddressableScenesList.SubjectMenuSelection);
}

/// <summary>Opens the subjects, or after play the chapters that the pupil came from.</summary>
public sealed class SubjectChapterEP : AppEntry
{
    public BrowserGround ground = null!;

    /// <summary>
    /// Needs both the way through GameLoading and a selected subject. A missing model gives false,
    /// which is why Build may read the model without a check once this is true.
    /// </summary>
    public static bool IsBackFromPlay => Application.PreviousScene == PlayerSceneName.GameLoading && Application.GetPlayerModel()?.selectedSubject != null;

    public override void Execute()
    {
        base.Execute();
        // The panel is made by the additive scene, so it can only be looked up in the callback,
        // after that scene has opened.
        if (IsBackFromPlay) AddressableScenesSystem.OpenScene(AddressableScenesList.ChaptersMenuSelection, static () => Need<ChaptersPanel>().OpenPanel());
        else AddressableScenesSystem.OpenScene(AddressableScenesList.SubjectMenuSelection, static () => Need<SubjectsPanel>().OpenPanel());
    }
}
