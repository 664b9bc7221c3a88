using Norvel.App;
using Norvel.App.Loading;
using Norvel.Server;

namespace Norvel.PopUps;

/// <summary>
/// Tells the user about problems between the program and its back-end, one at a time. It outlives the scenes, as requests do. Requests that
/// load data in the background are retried silently. The user is told only when the current screen needs these data.
/// </summary>
public sealed class ServerMessages : AppSystem, IAssignable, ITick
{
    /// <summary>Seconds until refused requests are retried.</summary>
    const float Pause = 10;
    /// <summary>
    /// Seconds without another message about a lost connection, after the user has closed one. On screens that have their data, the pupil can go on
    /// learning, and the family can sign out. The sign-in needs the connection, so its users are told at once.
    /// </summary>
    const float Aside = 60;
    /// <summary>Seconds between two checks whether a message can be shown.</summary>
    const float Glance = 0.5f;

    readonly List<(string title, Action follow)> news = [];
    // The system whose pop-up shows the first push message in the list. If the scene closes before the user has answered, that message is shown again.
    PlayerPopUpsSystem? showing;

    /// <summary>With fewer free bytes than this, the device counts as full.</summary>
    public long leastRoom = 4 << 20;

    InternetCheckSystem connection = null!;
    bool isLost;
    /// <summary>True if the message is about the connection, false if it is about a refused request.</summary>
    bool isAboutConnection;
    double asideUntil;
    /// <summary>True if the second button of the message signs the family out.</summary>
    bool offersSignOut;

    /// <summary>Signs the family out. Set by the system that ends sessions; null in the authoring tool.</summary>
    public Action? signOut;

    /// <summary>Created with the first message.</summary>
    public InternetLostPanel? lostInternetPanel;

    /// <summary>True while a message is shown.</summary>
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

    bool IsAside => Host.Clock.Seconds < asideUntil && WaitingScreen == null && Application.CurrentScene != PlayerSceneName.Authentication
        || Application.Panels.OfType<IOfflineScreen>().Any(static s => s.IsEnough);

    static IWaitingScreen? WaitingScreen =>
        Application.Panels.OfType<IWaitingScreen>().Append(Application.FindSystem<IWaitingScreen>()).FirstOrDefault(static s => s is { IsWaiting: true });

    /// <summary>True if the user can't continue because a request was refused.</summary>
    static bool IsUserStuck => WaitingScreen is { } screen && DataBaseManager.Misses(screen.WaitsFor) || DataBaseManager.IsUserWaiting;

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

    // Asks the user about the next push message. This waits while another pop-up is open, so that the user doesn't answer the wrong question.
    void ShowNews()
    {
        // These messages were for a user who has signed out.
        if (DataBaseManager.GetToken() == null) news.Clear();
        if (news.Count == 0) return;
        // A loading scene would close the message when it ends, and a message must not lead past the panel that blocks an outdated version.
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

    /// <summary>
    /// True if the message covers the way to the sign-out. Other families may use the computers of a common back-end. Without a connection, they could
    /// neither sign in nor get past the family that is signed in.
    /// </summary>
    bool MaySignOut => signOut != null && Host.Service<ProgramSettings>().HasCommonServer && DataBaseManager.GetToken() != null
        && Application.CurrentScene is PlayerSceneName.Intro or PlayerSceneName.ParentHome;

    /// <summary>Authors continue to write without a connection. Their screens show its state, so no message covers them.</summary>
    bool IsQuiet => Application.Section == AppSection.Editor && !IsOwnServerBroken;

    void ShowConnection()
    {
        var wasLost = isLost;
        isLost = connection.Status != ConnectionStatus.Connected;
        if (IsQuiet || !isLost) return;
        // From now on, refused requests wait for the connection, like all others.
        DataBaseManager.SendRefused();
        if (!IsOwnServerBroken)
        {
            // If the message is just sliding out, opening it again would cancel what the user has pressed.
            if (IsAside || lostInternetPanel is { IsAnswered: true }) return;
            isAboutConnection = true;
            var canGoBack = WaitingScreen is { GoBack: not null };
            offersSignOut = !canGoBack && MaySignOut;
            Panel.OpenPopup(canGoBack || offersSignOut, offersSignOut);
        }
        else if (!wasLost) Panel.OpenBroken();
    }

    /// <summary>Closes a message about the connection once it is restored, and one about a refused request once the user no longer waits for data.</summary>
    public void Tick()
    {
        if (!IsOpen || Panel.IsPressed || IsOwnServerBroken || connection.Status != ConnectionStatus.Connected) return;
        if (!isAboutConnection && (WaitingScreen != null || DataBaseManager.IsUserWaiting)) return;
        Panel.ClosePopup();
        // Other requests that were refused while the message was open are retried, too.
        TryLater();
    }

    void ShowRefusal()
    {
        // The user has just answered another refusal, and that answer counts for this one as well.
        if (lostInternetPanel is { IsAnswered: true }) return;
        if (connection.Status is not (ConnectionStatus.Connected or ConnectionStatus.Pending))
        {
            DataBaseManager.SendRefused();
            return;
        }
        TryLater();
        if (IsQuiet || !IsUserStuck) return;
        if (IsOwnServerBroken)
        {
            Panel.OpenBroken();
            return;
        }
        // If the device is full, the program's own back-end can't store anything either, and refuses requests.
        var (title, text) = IsDeviceFull ? ("DeviceFullTitle", "DeviceFullText") : DataBaseManager.IsServerBusy ? ("ServerBusyTitle", "ServerBusyText") : ("SomethingWrongTitle", "DownloadFailedText");
        isAboutConnection = offersSignOut = false;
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

    /// <summary>Retries only requests from the background. What the user has done is sent again only if the user wants it.</summary>
    void TryInSilence()
    {
        DataBaseManager.SendRefused(static request => request.IsBackground);
        if (DataBaseManager.HasRefused) TryLater();
    }

    /// <summary>True if the back-end in this process couldn't start, or has found its data damaged. No retry will change that.</summary>
    bool IsOwnServerBroken => Host.Service<ProgramSettings>() is { ServerStart.IsFaulted: true } or { HasDamagedData: true };

    void TryAgain()
    {
        if (IsOwnServerBroken)
        {
            Host.Close();
            return;
        }
        asideUntil = Host.Clock.Seconds + Aside;
        connection.CheckNow();
        DataBaseManager.SendRefused();
    }

    void Leave()
    {
        if (offersSignOut)
        {
            signOut!();
            return;
        }
        asideUntil = Host.Clock.Seconds + Aside;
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
