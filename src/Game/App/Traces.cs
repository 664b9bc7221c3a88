using System.Runtime.CompilerServices;

namespace Norvel.App;

public static class Traces
{
    public const string UserStep = "userNavigationTrace";

    /// <summary>
    /// Remembers a step of the user, so that an error that follows is reported together with it. It must not contain text that the user has typed.
    /// </summary>
    public static void LeaveTrace(this Component inWhere, string inAction, string inLogType = UserStep, [CallerMemberName] string inFunction = "") =>
        Application.GetSystem<CrashesSystem>()?.OnAddTrace(new LogsModel
        {
            action = inAction,
            scene = Application.CurrentScene.ToString(),
            className = inWhere.GetType().Name,
            functionName = inFunction,
            logType = inLogType,
            loggedAt = inWhere.Host.Clock.Now,
            gameObjectName = inWhere.Name
        });
}
