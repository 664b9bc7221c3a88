using System.Globalization;
using System.Text.Json;
using Norvel.Server;

namespace Norvel.App;

/// <summary>Remembers the user's last step, and reports errors together with it. Nothing of this is shown on the screen.</summary>
public sealed class CrashesSystem : AppSystem
{
    /// <summary>The largest number of stored errors. Without it, an error in every frame would make the file grow without end.</summary>
    const int MostCopies = 50;

    // Stored in a field, because errors also occur while the program ends, when GetPlayerModel may return null.
    PlayerModels models = null!;
    LogsModel? _lastLog;
    PlayerSceneName _playerSceneName;
    // True while an error is being reported. Errors that occur meanwhile are ignored, so that they don't hide the first one.
    bool isReporting;

    string LogsKey => models.playerPrefKeys.logsKey;

    protected override void OnEnabled() => Host.Log.OnEntry += HandleLog;
    protected override void OnDisabled() => Host.Log.OnEntry -= HandleLog;

    public override void Initialize()
    {
        base.Initialize();
        models = Application.GetPlayerModel()!;
        models.logs.Clear();
        ClearLogs();
        Application.OnPlayerSceneChange += PlayerSceneChanged;
        _playerSceneName = Application.CurrentScene;
    }

    public void OnAddTrace(LogsModel log) => _lastLog = log;

    void HandleLog(LogEntry inEntry)
    {
        if (isReporting || inEntry.Kind is not (LogKind.Error or LogKind.Exception) || _lastLog is not { } trace) return;
        if (models.ignoredLogs.Exists(pattern => inEntry.Text.Contains(pattern.name, StringComparison.Ordinal))) return;
        isReporting = true;
        trace.message = inEntry.Text;
        trace.logType = inEntry.Kind.ToString();
        trace.errorThrownAt = Host.Clock.Now;
        if (!models.logs.Contains(trace)) models.logs.Add(trace);
        Host.Guard(SaveLogsToStoredSettings, trace);
        isReporting = false;
    }

    void SaveLogsToStoredSettings(LogsModel inTrace)
    {
        List<LogData> copies = [.. LoadLogsFromStoredSettings()?.TakeLast(MostCopies - 1) ?? [],
            new LogData { logTime = inTrace.loggedAt.ToString(CultureInfo.InvariantCulture), log = new LogsModelSerialized(inTrace) }];
        Host.Settings.Set(LogsKey, Json.Write(new LogsContainer { logs = copies }));
    }

    /// <returns>Null when nothing is stored, or when it can't be read.</returns>
    List<LogData>? LoadLogsFromStoredSettings()
    {
        if (Host.Settings.Get(LogsKey) is not { Length: > 0 } stored) return null;
        try { return Json.Read<LogsContainer>(stored).logs; }
        catch (JsonException) { return null; }
    }

    void PlayerSceneChanged(PlayerSceneName currentScene)
    {
        _playerSceneName = currentScene;
        SendLogger();
    }

    /// <summary>Sends the errors to the back-end. If that fails, they are sent at the next change of scene.</summary>
    public void SendLogger()
    {
        models.logs.RemoveAll(trace => models.ignoredLogs.Exists(pattern => trace.message.Contains(pattern.name, StringComparison.Ordinal)));
        if (_playerSceneName == PlayerSceneName.Intro || models.logs.Count == 0) return;
        var sent = models.logs.ConvertAll(static trace => trace.ToJson());
        Send(sent, () =>
        {
            // Removes only the errors that were sent. A later error after the same step is stored in the same record, so the contents are compared.
            models.logs.RemoveAll(trace => sent.Contains(trace.ToJson()));
            ClearLogs();
        });
    }

    /// <summary>
    /// Sends all stored errors, also those of earlier starts, and then deletes them. If another error was stored meanwhile, all stay for the next time.
    /// </summary>
    public void SendStoredLogs()
    {
        if (LoadLogsFromStoredSettings() is not { Count: > 0 } copies) return;
        var stored = Host.Settings.Get(LogsKey);
        Send(copies.ConvertAll(static copy => Json.Write(copy.log)), () =>
        {
            if (Host.Settings.Get(LogsKey) == stored) Host.Settings.Delete(LogsKey);
        });
    }

    void Send(List<string> inLogs, Action inSuccess)
    {
        var request = DataBaseManager.CreatePostRequest(ApiList.Logs());
        request.sort = RequestSort.Silent;
        request.form.AddList("logs", inLogs);
        if (models.currentStudent is { id: > 0 } pupil) request.form.Add("studentId", pupil.id);
        DataBaseManager.SendRequest(request, _ => inSuccess(), error =>
        {
            isReporting = true;
            Host.Log.Error("Submit Logs Failed: " + error);
            isReporting = false;
        });
    }

    /// <summary>Deletes the stored errors once the newest is a day old.</summary>
    void ClearLogs()
    {
        if (Host.Settings.Get(LogsKey).Length == 0) return;
        if (LoadLogsFromStoredSettings() is not { } copies) this.LeaveTrace("logContainerFailed", "logContainerFailed");
        else if (copies.Count > 0 && DateTime.TryParse(copies[^1].logTime, CultureInfo.InvariantCulture, out var newest) && Host.Clock.Now - newest >= TimeSpan.FromDays(1))
            Host.Settings.Delete(LogsKey);
    }

    public override void ReleaseReferences() => _lastLog = null;
}
