namespace Norvel.App;

/// <summary>A raised event, as its listeners receive it.</summary>
public sealed class CallbackEvent(Type inType, int inDex, object inTarget, object[] inParams)
{
    /// <summary>The type of the sender.</summary>
    public readonly Type type = inType;
    /// <summary>The number of the enum member that was raised.</summary>
    public readonly int index = inDex;
    public readonly object target = inTarget;
    public readonly object[] Params = inParams;
}

public delegate void EventHandler(CallbackEvent inEvent);

/// <summary>
/// The events of the authoring tool. Each enum is a group of events, each member one event. They are raised through <see cref="EventsManager"/>.
/// </summary>
public sealed class EventSystem : AppSystem
{
    readonly Dictionary<(Type family, int number), EventHandler?> _eventMap = [];

    public bool HasEvent<T>(int inEventIndex) where T : struct, Enum => _eventMap.ContainsKey((typeof(T), inEventIndex));

    public void AddEventListener<T>(int inEventIndex, EventHandler inEventHandler) where T : struct, Enum =>
        _eventMap[(typeof(T), inEventIndex)] = _eventMap.GetValueOrDefault((typeof(T), inEventIndex)) + inEventHandler;

    /// <summary>Removes every listener of the event.</summary>
    public void RemoveEventListener<T>(int inEventIndex) where T : struct, Enum => _eventMap.Remove((typeof(T), inEventIndex));

    public void RemoveEventListener<T>(int inEventIndex, EventHandler inEventhandler) where T : struct, Enum
    {
        if (_eventMap.TryGetValue((typeof(T), inEventIndex), out var listeners)) _eventMap[(typeof(T), inEventIndex)] = listeners - inEventhandler;
    }

    /// <summary>Calls the listeners before it returns. If one of them throws, the others aren't called, and the caller gets the exception.</summary>
    public void InvokeEvent<T>(int inEventIndex, object inTarget, Type inTargetType, params object[] inParams) where T : struct, Enum =>
        _eventMap.GetValueOrDefault((typeof(T), inEventIndex))?.Invoke(new CallbackEvent(inTargetType, inEventIndex, inTarget, inParams));

    public override void ReleaseReferences() => _eventMap.Clear();
}
