/*
 * Finds and connects the servers of a launch. The country comes first, because the region, the
 * time zone and the list of hosts depend on it. InitializeVersionServerAsync then chooses a host,
 * starts an own server if the host asks for one, and opens the session; PassLoginQueue later turns
 * the queue's redirect into the game server's session. Failed steps throw, and the waits run frame
 * by frame. On a repeated launch, servers that are already initialized are restarted instead of
 * set up again.
 */
using System.Collections;
using Kiv.Client.Platform;
using Kiv.Tables;
using static Kiv.Client.Platform.HostSetting;

namespace Kiv.Client.Launch;

public sealed partial class GameStageLaunch
{
    /// <summary>The seconds to wait for a reply, and for a connection.</summary>
    private const float PROCESS_TIMEOUT = 5, NETWORK_TIMEOUT = 10;

    private const int LaunchBanners = 1;

    private static ERegionType Region => GlobalValue.GetRegionType(GlobalValue.GetCountryName());

    /// <summary>
    /// Does nothing if a country is already selected. Otherwise the located country is stored as
    /// the selected one, behind a loading screen that the finally block removes.
    /// </summary>
    private static IEnumerator InitializeCountryAsync()
    {
        if (!string.IsNullOrEmpty(GlobalValue.SelectedCountryName))
            yield break;
        KivUIs.Instance.Open<ProxyData_LauncherLoadingUI>(UISlotType.kLauncher_Loading);
        try
        {
            yield return GuxPlatformManager.LoadLocatedCountry(static country => GlobalValue.SelectedCountryName = country.ToString());
        }
        finally
        {
            KivUIs.Instance.UnloadUI(UISlotType.kLauncher_Loading);
        }
    }

    private static void InitializeLocalization()
    {
        GameLanguage.Restore();
        // A first guess by region: South America's -3 hours become -10800 seconds.
        // InitializeVersionServerAsync replaces it if the host names its own offset.
        var hours = Factory.Choose(Region).RegionType switch { ERegionType.kAsia => 9, ERegionType.kSouthAmerica => -3, _ => 0 };
        ServerTime.SetTimeZoneOffset(TimeSpan.FromHours(hours).TotalSeconds);
    }

    private void SelectLanguage() => GameLanguage.Choose(Host.Platform.Languages);

    private static IEnumerator ShowGuxBanners()
    {
        // Each banner waits for the callback of the one before, so they don't cover each other.
        yield return new WaitForCallback(next => GuxPlatformManager.ShowBanner(LaunchBanners, _ => next()));
        yield return ShowPromotion("launch_app");
        yield return ShowPromotion("maintenance");
        if (GuxPlatformManager.GetCountry() == ZECountry.VietNam)
            yield return ShowPromotion("blocked_countries");

        // Both branches must lead to next. Without the call for a promotion that wasn't found, the
        // routine would wait forever.
        static WaitForCallback ShowPromotion(string key) => new(next => GuxPlatformManager.GetGuxPromotion(new(key), found =>
        {
            if (found.ResultType == PlatformManager.EPlatformResultType.kSucceed)
                GuxPlatformManager.ShowGuxPromotion(key, _ => next());
            else
                next();
        }));
    }

    private IEnumerator InitializeVersionServerAsync()
    {
        if (!VersionServer.IsInitialized)
        {
            // An iterator can't have out parameters, so this object carries the host between the
            // routines. StartOwnServer replaces its value, which is why the value is read again
            // for SetHost.
            var host = new RoutineResult<HostSetting>();
            yield return ChooseHost(host);
            if (host.Value!.IsOwnServer)
                yield return StartOwnServer(host);
            VersionServer.Initialize(KivVersionServerManager.DefaultConfigure);
            VersionServer.SetHost(host.Value);
            VersionServer.Start();
        }
        else
        {
            // Start a new session. The one of the previous attempt may still wait for a reply, or the server may have ended it.
            VersionServer.Restart();
        }
        if (VersionServer.Host?.TimeZoneOffset is { } zone)
            ServerTime.SetTimeZoneOffset(zone.TotalSeconds);
        // A game session left from an earlier attempt is closed here, before PassLoginQueue gets a
        // new host for it.
        if (GameServer.IsInitialized)
            GameServer.CloseSession(ESessionEventType.kClosedByClient);
    }

    private static IEnumerator ChooseHost(RoutineResult<HostSetting> chosen)
    {
        // Checked before the hosts are loaded, so an unsupported region fails without a request
        // for them.
        if (Region == ERegionType.kNotSupported)
            throw new LaunchException("Service Block Country.", I18N.Get("EC_COUNTY_DISAPPROVED_TO_CONNECT"));
        var (hosts, error) = (new List<HostSetting>(), "");
        yield return Factory.CreateHostSettingsFromAllRoutine(Region, list => hosts = list, text => error = text);
        if (hosts.Count == 0)
            throw new LaunchException("Fail Load HostSetting For VersionServer.", I18N.Format("LAUNCHER:SERVER_COMMUNICATION_FAIL", "Host ", error));
        if (hosts.Count == 1)
            chosen.Value = hosts[0];
        else
            new PopupImplServerSelect().Open(hosts, index => chosen.Value = hosts[index]);
        // A single host passes at once. With several, this waits without a time limit until the
        // player picks one.
        while (chosen.Value == null)
            yield return null;
    }

    private IEnumerator StartOwnServer(RoutineResult<HostSetting> host)
    {
        // With half of a table, players would lose what the other half describes.
        if (DataTableLoader.Instance.Fault != null)
        {
            GameTables.Load(Host.Resources);
            // The reload here renews just the tables. The mark makes InitializeTables also renew
            // what is built from them.
            _areTablesOutdated = true;
            if (DataTableLoader.Instance.Fault is { } fault)
                throw new LaunchException("A table has a fault.", I18N.Format("LAUNCHER:OWN_SERVER_FAILED", fault));
        }
        DataTableLoader.Instance.UseCache(null);
        var start = Bootstrap.Options.OwnServer?.Invoke(host.Value!) ?? throw new ConnectionFailureException(host.Value!.Alias);
        while (!start.IsCompleted)
            yield return null;
        // The task wraps its error, so the innermost one is taken. Its message may be a text key,
        // which is translated, or plain text, which is shown as it is.
        host.Value = start.Exception?.GetBaseException() is { } error
            ? throw new LaunchException("The own server didn't start.", I18N.Format("LAUNCHER:OWN_SERVER_FAILED",
                I18N.Contains(error.Message) ? I18N.Get(error.Message) : error.Message))
            : start.Result;
    }

    private IEnumerator WaitForServerAvailable(KivServerManager server)
    {
        // Connect is called in every frame until the server can send, so it must tolerate repeated
        // calls. Unscaled time is counted, so the limit of 10 seconds doesn't depend on the game's
        // speed.
        for (var left = NETWORK_TIMEOUT; !server.CanSendMessage; left -= Host.Clock.UnscaledDelta)
        {
            if (left <= 0)
                throw new ConnectionFailureException(server.GetType().Name);
            server.Connect();
            yield return null;
        }
    }

    /// <summary>Sends a request to the version server and waits for any reply, even one that reports an error.</summary>
    private IEnumerator Ask<TReply>(string name, Func<Action<TReply>, Action<Exception>, IDisposable> send, Action<TReply>? onReply = null)
        where TReply : class
    {
        // Null means that no reply has come, which is why TReply must be a class.
        var (reply, failure) = (default(TReply), default(Exception));
        using var request = send(answer => reply = answer, error => failure = error);
        // A reply ends the loop before the failure is looked at, so it wins if both arrive between
        // two frames. A reply given during send needs no wait at all.
        for (var left = PROCESS_TIMEOUT; reply == null; left -= Host.Clock.UnscaledDelta)
        {
            if (failure != null || left <= 0)
                throw failure ?? new RequestTimeoutException(name);
            yield return null;
        }
        onReply?.Invoke(reply);
    }

    private IEnumerator PassLoginQueue()
    {
        Say(I18N.Get("LAUNCHER:MSG_CONNECTING_SOON"));
        using var queue = new LoginQueue(Host.Preferences);
        // No time limit here, because a queue may be long: it ends with a redirect or a failure.
        while (queue.Redirect == null)
        {
            if (queue.Failure != null)
                throw queue.Failure;
            yield return null;
        }
        var host = Factory.CreateFromSCRedirectMessage(queue.Redirect, VersionServer.Host);
        if (GameServer.IsInitialized)
        {
            GameServer.Restart(host);
            yield break;
        }
        // The same order as for the version server: configure, set the host, then start.
        GameServer.Initialize(KivGameServerManager.DefaultConfigure);
        GameServer.SetHost(host);
        GameServer.Start();
    }
}
