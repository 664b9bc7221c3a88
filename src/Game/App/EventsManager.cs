namespace Norvel.App;

/// <summary>Gives access to the scene's <see cref="EventSystem"/> by enum members. In a scene without one, the calls do nothing.</summary>
public static class EventsManager
{
    // Works only for enums that are based on int; for others the cast throws.
    static int NumberOf<T>(T inEvent) where T : struct, Enum => (int)(object)inEvent;

    public static void AddEvent<T>(T inEvent, EventHandler inHandler) where T : struct, Enum =>
        Application.EventSystem?.AddEventListener<T>(NumberOf(inEvent), inHandler);

    public static void RemoveEvent<T>(T inEvent, EventHandler inHandler) where T : struct, Enum =>
        Application.EventSystem?.RemoveEventListener<T>(NumberOf(inEvent), inHandler);

    public static void RemoveEvent<T>(T inEvent) where T : struct, Enum => Application.EventSystem?.RemoveEventListener<T>(NumberOf(inEvent));

    public static void InvokeEvent<T>(T inEvent, object inTarget, params object[] inParams) where T : struct, Enum =>
        Application.EventSystem?.InvokeEvent<T>(NumberOf(inEvent), inTarget, inTarget.GetType(), inParams);
}
