using Norvel.App;
using Norvel.App.Loading;
using Norvel.Server;

namespace Norvel.PopUps;

/// <summary>
/// Tells the user what is wrong between the program and its back-end, one thing at a time. It outlives the scenes, as the
/// requests do. What loads in the background is tried again in silence until somebody waits for it, and not just for something else.
/// </summary>
public sealed class ServerMessages : AppSystem, IAssignable, ITick
{
    /// <summary>Seconds until data are asked for again that were refused.</summary>
    const float Pause = 10;
    /// <summary>In a chapter a lost connection is left aside for so long once its message was pressed away: what is played there lies on the device, and nobody learns who is interrupted all the time. Seconds.</summary>
    const float Aside = 60;
    /// <summary>Seconds between two looks at whether a message can be shown.</summary>
    const float Glance = 0.5f;

    readonly List<(string title, Action follow)> news = [];
    // The pop-ups that show the first of the news. When they go with their scene, that is no answer.
    PlayerPopUpsSystem? showing;

    /// <summary>With less than this the device is full. Bytes.</summary>
    public long leastRoom = 4 << 20;

    InternetCheckSystem connection = null!;
    bool isLost;
    /// <summary>The message is about the connection, not about something that was refused.</summary>
    bool isAboutConnection;
    double asideUntil;

    /// <summary>Made once there is something to say.</summary>
    public InternetLostPanel? lostInternetPanel;

    /// <summary>Something is being said.</summary>
    public bool IsOpen => lostInternetPanel is { IsOpen: true };

    bool IsDeviceFull => new DriveInfo(Host.Options.DataFolder).AvailableFreeSpace < leastRoom;

    InternetLostPanel Panel
    {
        get
        {
            if (lostInternetPanel == null)
            {
                lostInternetPanel = Host.Build(Object, InternetLostPanel.Build);
                lostInternetPanel.Initialize(TryAgain, Leave);
            }
            return lostInternetPanel;
        }
    }

    bool IsAside => Host.Clock.Seconds < asideUntil || Application.Panels.OfType<IOfflineScreen>().Any(static s => s.IsEnough);

    static IWaitingScreen? WaitingScreen =>
        Application.Panels.OfType<IWaitingScreen>().Append(Application.FindSystem<IWaitingScreen>()).FirstOrDefault(static s => s is { IsWaiting: true });

    /// <summary>Somebody can't go on without what was refused.</summary>
    static bool IsSomebodyStuck => WaitingScreen is { } screen && DataBaseManager.Misses(screen.WaitsFor) || DataBaseManager.IsUserWaiting;

    public override void Initialize()
    {
        base.Initialize();
        connection = Need<InternetCheckSystem>();
        connection.OnChecked += ShowConnection;
        DataBaseManager.OnRefused += ShowRefusal;
        DataBaseManager.OnFailed += ShowFailure;
    }

    public void Assign()
    {
        if (GetSystem<PushNotificationsSystem>() is { } messages)
            messages.OnMessage += (title, follow) =>
            {
                news.Add((title, follow));
                ShowNews();
            };
    }

    // A question that somebody is about to answer must not turn into another one.
    void ShowNews()
    {
        // These were for somebody who has signed out.
        if (DataBaseManager.GetToken() == null) news.Clear();
        if (news.Count == 0) return;
        // A loading screen would take it along, and nothing leads past a version that is too old.
        if (!showing.IsAlive() && !Application.IsLoadingScene && WaitingScreen == null && Application.GetPanel<VersionComparerPanel>() is not { IsOpen: true }
            && !PopupsView.IsSpeaking && GetSystem<PlayerPopUpsSystem>() is { } popups)
        {
            var message = news[0];
            showing = popups;
            popups.QuickChoice(message.title, () => { End(); message.follow(); }, End, null, null, inUnanswered: () => showing = null);

            void End()
            {
                news.Remove(message);
                showing = null;
            }
        }
        CancelCall(nameof(ShowNews));
        CallLater(nameof(ShowNews), ShowNews, Glance);
    }

    /// <summary>Staff go on typing without a connection: their screens tell how it stands, and nothing covers them.</summary>
    bool IsQuiet => Application.Section == AppSection.Editor && !IsOwnServerBroken;

    void ShowConnection()
    {
        var wasLost = isLost;
        isLost = connection.Status != ConnectionStatus.Connected;
        if (IsQuiet || !isLost) return;
        // What was refused waits with the others now.
        DataBaseManager.SendRefused();
        if (!IsOwnServerBroken)
        {
            if (IsAside) return;
            isAboutConnection = true;
            Panel.OpenPopup();
        }
        else if (!wasLost) Panel.OpenBroken();
    }

    /// <summary>A message goes by itself: about the connection once that is back, about a refusal once what a screen waited for has come without a press.</summary>
    public void Tick()
    {
        if (!IsOpen || Panel.IsPressed || IsOwnServerBroken || connection.Status != ConnectionStatus.Connected) return;
        if (!isAboutConnection && (WaitingScreen != null || DataBaseManager.IsUserWaiting)) return;
        Panel.ClosePopup();
        // What else was refused meanwhile has waited for an answer.
        TryLater();
    }

    void ShowRefusal()
    {
        // The user has just answered another refusal, and that answer holds for this one as well.
        if (lostInternetPanel is { IsAnswered: true }) return;
        if (connection.Status != ConnectionStatus.Connected)
        {
            DataBaseManager.SendRefused();
            return;
        }
        TryLater();
        if (IsQuiet || !IsSomebodyStuck) return;
        if (IsOwnServerBroken)
        {
            Panel.OpenBroken();
            return;
        }
        // The program's own back-end can't store anything either then, and refuses.
        var (title, text) = IsDeviceFull ? ("DeviceFullTitle", "DeviceFullText") : DataBaseManager.IsServerBusy ? ("ServerBusyTitle", "ServerBusyText") : ("SomethingWrongTitle", "DownloadFailedText");
        isAboutConnection = false;
        Panel.OpenPopup(title, text, WaitingScreen is not { GoBack: null });
    }

    void ShowFailure(string inError)
    {
        if (IsOwnServerBroken) Panel.OpenBroken();
        else if (Application.Section == AppSection.Editor && Application.Parameters.database.enablePopup)
            GetSystem<EditorPopupsSystem>()?.QuickError(EditorPopUpText.DatabaseError(inError));
    }

    void TryLater()
    {
        CancelCall(nameof(TryLater));
        CallLater(nameof(TryLater), TryInSilence, Pause);
    }

    /// <summary>What the user did goes on only when they want it to.</summary>
    void TryInSilence()
    {
        DataBaseManager.SendRefused(static request => request.IsBackground);
        if (DataBaseManager.HasRefused) TryLater();
    }

    /// <summary>The back-end of this process can't read its data, and no further try will change that.</summary>
    bool IsOwnServerBroken => Host.Service<ProgramSettings>() is { ServerStart.IsFaulted: true } or { HasDamagedData: true };

    void TryAgain()
    {
        if (IsOwnServerBroken)
        {
            Host.Close();
            return;
        }
        if (Application.CurrentScene == PlayerSceneName.InGame) asideUntil = Host.Clock.Seconds + Aside;
        connection.CheckNow();
        DataBaseManager.SendRefused();
    }

    void Leave()
    {
        WaitingScreen?.GoBack?.Invoke();
        DataBaseManager.GiveUpRefused();
        if (DataBaseManager.HasRefused) TryLater();
    }

    public override void ReleaseReferences()
    {
        connection.OnChecked -= ShowConnection;
        DataBaseManager.OnRefused -= ShowRefusal;
        DataBaseManager.OnFailed -= ShowFailure;
        lostInternetPanel = null;
    }
}
