using Norvel.App;

namespace Norvel.Server;

public enum AnalyticEventNames
{
    OpenApp = 0, OpenScene = 1, CloseScene = 2, SignUp = 3, LoginParent = 4, LoginStudent = 5, OpenSubject = 9, OpenChapter = 10,
    CompleteTutorial = 11, GetReward = 12, InteractWithTumbo = 13, EnergyFood = 14, HappinessDonuts = 15
}

/// <summary>One value of a logged event.</summary>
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
/// Logs what people do in the program. The events stay on this computer, as lines
/// of the log: a service that collects them would be called in <see cref="Send"/>.
/// </summary>
public sealed class AnalyticsSystem : AppSystem
{
    sealed class Slot { public AnalyticsSystem? Instance; }

    MessagingServiceSystem? messagingService;

    MessagingServiceSystem? MessagingService => messagingService = messagingService.OrNull() ?? GetSystem<MessagingServiceSystem>();

    public override void Initialize()
    {
        base.Initialize();
        Host.Service<Slot>().Instance = this;
    }

    public static void LogEvent(AnalyticEventNames inEventKey, params EventParameter[] inItems) => LogEvent(inEventKey.ToString(), inItems);

    // An event that can't be logged is skipped, so that callers need no error handling.
    public static void LogEvent(string inEventName, params EventParameter[] inItems)
    {
        if (GameHost.Current.Service<Slot>().Instance.OrNull() is { } system && system.MessagingService?.IsDependencyEstablished == true)
            system.Send(inEventName, inItems.Select(static item => item.ToServiceParameter()));
    }

    void Send(string inName, IEnumerable<(string name, object value)> inValues) =>
        Host.Log.Info($"Event {inName} {string.Join(", ", inValues.Select(static item => $"{item.name}: {item.value}"))}".TrimEnd());

    public override void ReleaseReferences() => messagingService = null;
}

/// <summary>Tells the <see cref="AnalyticsSystem"/> whether events can be logged.</summary>
public sealed class MessagingServiceSystem : AppSystem, IAssignable
{
    public bool IsDependencyEstablished { get; private set; }

    public override void Initialize()
    {
        base.Initialize();
        IsDependencyEstablished = false;
    }

    // Events can always be logged, because they are only written to the program's own log.
    public void Assign()
    {
        IsDependencyEstablished = true;
        AnalyticsSystem.LogEvent(AnalyticEventNames.OpenApp);
    }

    public override void ReleaseReferences() { }
}

/// <summary>Logs that its scene was opened and closed.</summary>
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
