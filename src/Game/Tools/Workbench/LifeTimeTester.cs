using Norvel.App;

namespace Norvel.Tools.Workbench;

/// <summary>Logs when its object is created, when it is enabled, and when its first frame begins.</summary>
public sealed class LifeTimeTester : Component
{
    const string fileDebug = "LIFE_TIME_TESTER";

    protected override void OnCreated() => Say("Awake");
    protected override void OnEnabled() => Say("OnEnable");
    protected override void OnStart() => Say("Start");

    void Say(string inMoment)
    {
        DataLog.Debug($"{fileDebug} {Name} {inMoment}");
    }
}
