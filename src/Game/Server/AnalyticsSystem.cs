using Norvel.App;
using Norvel.Engine;

namespace Norvel.Server;

public enum AnalyticEventNames
{
    OpenApp = 0, OpenScene = 1, CloseScene = 2, SignUp = 3, LoginParent = 4, LoginStudent = 5, OpenSubject = 9, OpenChapter = 10,
    CompleteTutorial = 11, GetReward = 12, InteractWithTumbo = 13, EnergyFood = 14, HappinessDonuts = 15
}

public readonly record struct EventsNameMap(AnalyticEventNames nameKey, string eventName);

/// <summary>One value that belongs to an event.</summary>
public readonly struct EventParameter
{
    public enum ParameterType { Int = 0, String = 1, Bool = 2 }

    readonly ParameterType _type;

    public readonly string Name;
    public readonly int IntValue;
    public readonly string? StringValue;
    public readonly bool BoolValue;

    EventParameter(string inName, ParameterType inType, int inInt = 0, string? inText = null, bool inFlag = false) =>
        (Name, _type, IntValue, StringValue, BoolValue) = (inName, inType, inInt, inText, inFlag);

    public static EventParameter IntParameter(string inName, int inValue) => new(inName, ParameterType.Int, inInt: inValue);
    public static EventParameter StringParameter(string inName, string inValue) => new(inName, ParameterType.String, inText: inValue);
    public static EventParameter BoolParameter(string inName, bool inValue) => new(inName, ParameterType.Bool, inFlag: inValue);

    public (string name, object value) ToServiceParameter() => (Name, _type switch
    {
        ParameterType.Int => (long)IntValue,
        ParameterType.String => StringValue ?? "",
        ParameterType.Bool => BoolValue.ToString(),
        _ => "Invalid Value"
    });
}

/// <summary>
/// Counts what people do. The events stay on this computer, as lines of the log: a service that collects them would take
/// them over in <see cref="Send"/>.
/// </summary>
public sealed class AnalyticsSystem : AppSystem
{
    sealed class Slot { public AnalyticsSystem? Instance; }

    readonly Dictionary<AnalyticEventNames, string> _map = [];
    MessagingServiceSystem? messagingService;

    public EventsNameMap[] eventNames = [.. Enum.GetValues<AnalyticEventNames>().Select(static name => new EventsNameMap(name, name.ToString()))];

    MessagingServiceSystem? MessagingService => messagingService = messagingService.OrNull() ?? GetSystem<MessagingServiceSystem>();

    public override void Initialize()
    {
        base.Initialize();
        Host.Service<Slot>().Instance = this;
        foreach (var (key, name) in eventNames) _map.TryAdd(key, name);
    }

    public static void LogEvent(AnalyticEventNames inEventKey, params EventParameter[] inItems) => LogEvent(system => system._map[inEventKey], inItems);
    public static void LogEvent(string inEventName, params EventParameter[] inItems) => LogEvent(_ => inEventName, inItems);

    // Whoever reports an event is never troubled by it.
    static void LogEvent(Func<AnalyticsSystem, string> inName, EventParameter[] inItems)
    {
        if (GameHost.Current.Service<Slot>().Instance.OrNull() is not { } system || system.MessagingService?.IsDependencyEstablished != true) return;
        try { system.Send(inName(system), inItems.Select(static item => item.ToServiceParameter())); }
        catch (KeyNotFoundException error) { system.Host.Log.Error($"Error({error.Message}) Occured on line: 0"); }
    }

    void Send(string inName, IEnumerable<(string name, object value)> inValues) =>
        Host.Log.Info($"Event {inName} {string.Join(", ", inValues.Select(static item => $"{item.name}: {item.value}"))}".TrimEnd());

    public override void ReleaseReferences() => _map.Clear();
}

/// <summary>Says whether events and messages can be used at all.</summary>
public sealed class MessagingServiceSystem : AppSystem, IAssignable
{
    public bool IsDependencyEstablished { get; private set; }

    public override void Initialize()
    {
        base.Initialize();
        IsDependencyEstablished = false;
    }

    // Both are part of the program here: there is nothing that could be missing.
    public void Assign()
    {
        IsDependencyEstablished = true;
        AnalyticsSystem.LogEvent(AnalyticEventNames.OpenApp);
    }

    public override void ReleaseReferences() { }
}

/// <summary>Reports that its scene was opened and closed.</summary>
public sealed class SceneLifeTimeSystem : AppSystem
{
    EventParameter scene;

    public override void Initialize()
    {
        base.Initialize();
        scene = EventParameter.StringParameter("Scene_Name", Host.Scenes.Active.Name);
        AnalyticsSystem.LogEvent(AnalyticEventNames.OpenScene, scene);
    }

    public override void ReleaseReferences() => AnalyticsSystem.LogEvent(AnalyticEventNames.CloseScene, scene);
}
