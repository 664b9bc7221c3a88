/*
 * Builds the sign-in scene around AuthEP and marks the phone section as the panel to open, while
 * Password adds the password section as an additive scene.
 */
using Norvel.Accounts.SignIn;
using Norvel.Presentation;
using Norvel.Shell.EntryPoints;

namespace Norvel.App.Scenes;

static class AuthenticationScene
{
    public static void Build(Builder inScene)
    {
        var plan = PlayerScene.Begin<AuthEP>(inScene, SoundFiles.Find("Music"));
        plan.System<SignInSystem>();
        plan.Panel(SignInPicture.Build);
        plan.Panel(PhoneSectionPanel.Build, inOpens: true);
    }

    public static void Password(Builder inScene) => ScenePlan.Additive(inScene, [PasswordSectionPanel.Build]);
}
