/*
 * Lists the systems that stay while scenes change, one list for the player and one for the
 * authoring tool. IntroScene and EditorScenes.Authentication hand the matching method to their
 * plan together with new models, and later entries fetch the systems from there with Need.
 */
using Norvel.Accounts;
using Norvel.App;
using Norvel.App.Loading;
using Norvel.Editor;
using Norvel.Pet.Choice;
using Norvel.Presentation;
using Norvel.Pupil;
using Norvel.Pupil.Counters;
using Norvel.Pupil.Pet;
using Norvel.Server;
using Norvel.Shell.Transition;
using Norvel.Tools;

namespace Norvel.Scenes;

/// <summary>The systems that outlive every scene. They are started and updated in this order.</summary>
static class PermanentSystems
{
    public static void Player(SceneObject inRoot)
    {
        // Comes first, because the systems after it may send requests as soon as they start.
        inRoot.System<InternetCheckSystem>();
        inRoot.System<ServerMessages>();
        inRoot.System<SessionEnd>();
        inRoot.System<UnsavedForms>();
        inRoot.System<SampleTelephone>();
        inRoot.System<AudioSystem>();
        inRoot.System<MLSystem>();
        inRoot.System<MessagingServiceSystem>();
        inRoot.System<AnalyticsSystem>();
        inRoot.System<PushNotificationsSystem>();
        inRoot.System<CrashesSystem>();
        inRoot.System<BenchmarkSystem>();
        inRoot.System<AutomationSystem>();
        inRoot.System<AddressableObjectsSystem>();
        inRoot.System<AsyncBackgroundLoader>();
        // Being permanent, it lets a catalogue that AuthEP began to load during the sign-in still
        // serve ParentHomeEP.
        inRoot.System<CatalogLoaderSystem>();
        inRoot.System<SessionTimer>();
        inRoot.System<TumboManager>();
        inRoot.System<TumboSelectorSystem>();
        inRoot.System<MainAppTransitionSystem>();
        // Its StartSystem is empty: no time is counted until StartChecker is called.
        inRoot.System<UserProgressTracker>();
    }

    /// <summary>
    /// A permanent system that editor scenes need must be listed here too. EditorMainLoadingEP, for
    /// example, gets its MLSystem from this list.
    /// </summary>
    public static void Editor(SceneObject inRoot)
    {
        inRoot.System<InternetCheckSystem>();
        inRoot.System<ServerMessages>();
        inRoot.System<SavingDesk>();
        inRoot.System<UnsavedWork>();
        inRoot.System<AudioSystem>();
        inRoot.System<MLSystem>();
        inRoot.System<AddressableObjectsSystem>();
        inRoot.System<CatalogLoaderSystem>();
        inRoot.System<TumboManager>();
    }

    /// <summary>
    /// Gives the system a child object of its own, named after its type.
    /// </summary>
    static T System<T>(this SceneObject inRoot) where T : AppSystem, new() => inRoot.AddChild(typeof(T).Name).Add<T>();
}
