namespace Norvel.App;

/// <summary>Reaches the scene's <see cref="EventSystem"/> by enumerators. Where there is none, nothing happens.</summary>
public static class EventsManager
{
    // Only enumerations whose members are whole numbers of the usual size; others fail here.
    static int NumberOf<T>(T inEvent) where T : struct, Enum => (int)(object)inEvent;

    public static void AddEvent<T>(T inEvent, EventHandler inHandler) where T : struct, Enum =>
        Application.EventSystem?.AddEventListener<T>(NumberOf(inEvent), inHandler);

    public static void RemoveEvent<T>(T inEvent, EventHandler inHandler) where T : struct, Enum =>
        Application.EventSystem?.RemoveEventListener<T>(NumberOf(inEvent), inHandler);

    public static void RemoveEvent<T>(T inEvent) where T : struct, Enum => Application.EventSystem?.RemoveEventListener<T>(NumberOf(inEvent));

    public static void InvokeEvent<T>(T inEvent, object inTarget, params object[] inParams) where T : struct, Enum =>
        Application.EventSystem?.InvokeEvent<T>(NumberOf(inEvent), inTarget, inTarget.GetType(), inParams);
}
