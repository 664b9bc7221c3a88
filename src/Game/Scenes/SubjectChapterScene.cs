/*
 * Builds the scene in which a subject and a chapter are chosen, and the three additive screens for
 * subjects, chapters and details. Build prepares the plan and gives its entry point the
 * background.
 */
using Norvel.Accounts;
using Norvel.App;
using Norvel.Presentation;
using Norvel.Shell.Browser;

namespace Norvel.Scenes;

static class SubjectChapterScene
{
    public static void Build(Builder inScene)
    {
        var plan = PlayerScene.Begin<SubjectChapterEP>(inScene, SoundFiles.Find("Music"));
        plan.System<SubjectChapterDetailsSystem>();
        // A pupil who returns from play sees the same colours as before.
        var subject = SubjectChapterEP.IsBackFromPlay ? Application.GetPlayerModel()!.selectedSubject : null;
        // Without a subject, which is the case unless the pupil is back from play, the ground gets
        // null instead of a look. Begin must come first, because the entry point that stores the
        // ground belongs to the plan.
        plan.Entry<SubjectChapterEP>().ground = BrowserGround.Build(inScene, subject == null ? null : BrowserGround.LookOf(subject));
        WaitingSign.Build(inScene);
    }

    /// <summary>
    /// Each of the three screens names the other two, so a fourth would have to be added to all of
    /// them.
    /// </summary>
    public static void Subjects(Builder inScene) =>
        ScenePlan.Additive(inScene, [SubjectsPanel.Build], null, AddressableScenesList.SubjectChapterDetails, AddressableScenesList.ChaptersMenuSelection);

    public static void Chapters(Builder inScene) =>
        ScenePlan.Additive(inScene, [ChaptersPanel.Build], null, AddressableScenesList.SubjectChapterDetails, AddressableScenesList.SubjectMenuSelection);

    public static void Details(Builder inScene) =>
        ScenePlan.Additive(inScene, [SubjectChapterDetailsView.Build], null, AddressableScenesList.ChaptersMenuSelection, AddressableScenesList.SubjectMenuSelection);
}
