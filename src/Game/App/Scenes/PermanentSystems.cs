using Norvel.App.Loading;
using Norvel.Engine;
using Norvel.Presentation;
using Norvel.Server;
using Norvel.Shell.PopUps;

namespace Norvel.App.Scenes;

/// <summary>The systems that outlive every scene. Their order is that of their start and of their ticks.</summary>
static class PermanentSystems
{
    public static void Player(SceneObject inRoot)
    {
        Connection(inRoot);
        inRoot.System<AudioSystem>();
        inRoot.System<MLSystem>();
        inRoot.System<MessagingServiceSystem>();
        inRoot.System<AnalyticsSystem>();
        inRoot.System<PushNotificationsSystem>();
        inRoot.System<AddressableObjectsSystem>();
        inRoot.System<AsyncBackgroundLoader>();
    }

    public static void Editor(SceneObject inRoot)
    {
        Connection(inRoot);
        inRoot.System<AudioSystem>();
        inRoot.System<MLSystem>();
        inRoot.System<AddressableObjectsSystem>();
    }

    // First of all: whatever starts later may already send.
    static void Connection(SceneObject inRoot)
    {
        var connection = inRoot.System<InternetCheckSystem>();
        connection.lostInternetPanel = InternetLostPanel.Build(connection.Inside());
    }

    static T System<T>(this SceneObject inRoot) where T : AppSystem, new() => inRoot.AddChild(typeof(T).Name).Add<T>();
}
