/*
 * Lays out the parent's home, with its systems before its panels, and the additive scene in which
 * a child is added.
 */
using Norvel.Accounts;
using Norvel.Accounts.Care;
using Norvel.Accounts.Children;
using Norvel.Presentation;
using Norvel.Shell.EntryPoints;

namespace Norvel.App.Scenes;

static class ParentHomeScene
{
    public static void Build(Builder inScene)
    {
        var plan = PlayerScene.Begin<ParentHomeEP>(inScene, SoundFiles.Find("Music"));
        plan.System<GlowStarsSystem>();
        plan.System<EditStudentSystem>();
        plan.System<StudentListSystem>();
        plan.System<ParentAccountSettingsSystem>();
        plan.System<ParentHomeSystem>();
        // Last: it opens the home, once everybody else is wired.
        plan.System<AccountVerificationSystem>();
        plan.Panel(ParentHomePanel.Build);
        plan.Panel(StudentListPanel.Build);
    }

    /// <summary>
    /// The system is passed as a factory, so that each call makes a new AddStudentSystem and no
    /// state stays from an earlier child.
    /// </summary>
    public static void AddChild(Builder inScene) => ScenePlan.Additive(inScene, [AddStudentPanel.Build, AlertPopUp.Build], [static () => new AddStudentSystem()]);
}
