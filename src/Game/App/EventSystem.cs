namespace Norvel.App;

/// <summary>A raised event as its listeners get it.</summary>
public sealed class CallbackEvent(Type inType, int inDex, object inTarget, object[] inParams)
{
    /// <summary>What the sender is.</summary>
    public readonly Type type = inType;
    /// <summary>The number of the enumerator that was raised.</summary>
    public readonly int index = inDex;
    public readonly object target = inTarget;
    public readonly object[] Params = inParams;
}

public delegate void EventHandler(CallbackEvent inEvent);

/// <summary>Events of the authoring tool. Any enumeration is a family of them, with numbers of its own; they are raised through <see cref="EventsManager"/>.</summary>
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

    /// <summary>The listeners run before this returns. One that fails ends the call, and the sender hears of it.</summary>
    public void InvokeEvent<T>(int inEventIndex, object inTarget, Type inTargetType, params object[] inParams) where T : struct, Enum =>
        _eventMap.GetValueOrDefault((typeof(T), inEventIndex))?.Invoke(new CallbackEvent(inTargetType, inEventIndex, inTarget, inParams));

    public override void ReleaseReferences() => _eventMap.Clear();
}
