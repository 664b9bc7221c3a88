using System.Runtime.CompilerServices;

namespace Norvel.App;

public static class Traces
{
    public const string UserStep = "userNavigationTrace";

    /// <summary>Notes a step of the user: an error that follows is reported together with it. Never put in what somebody typed.</summary>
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
