/*
 * Builds a console whose content is made anew at each refresh. Toggle opens or closes the view,
 * and Update fills it with facts, the commands of the chosen tab and the log. Update runs on
 * opening, on a change of tab, after a command, and about once a second from DeveloperView. The
 * command lists are iterators that look at the server and the match while being filled in, so the
 * rows follow the current state. Choices such as the visible log are kept in this controller or in
 * the objects the commands change, not in the view.
 */
using Kiv.Client.Launch;
using Kiv.Client.Match;
using Kiv.Client.Platform;
using Kiv.Tables;

namespace Kiv.Client.Developer;

/// <summary>
/// The developers' console. It shows the memory, the connection to the game server with ways to break it, the hosts, the guest id, and the
/// log.
/// </summary>
internal sealed class APIController() : PopupImpl<AllowBackBtn>(UISlotType.kDebugConsole), IDisposable
{
    private readonly LogCapture _log = new();
    /// <summary>
    /// Measured when the console is constructed. DescribeMemory compares later figures with these
    /// by position.
    /// </summary>
    private readonly long[] _memoryOnStartup = MeasureMemory();
    private bool _isSystemLogVisible;

    /// <summary>
    /// The numbers serve as indexes into the view's toggles, so the order here must match theirs.
    /// </summary>
    public enum TabType { GAME_SERVER, PLATFORM, ETC }

    private static KivGameServerManager Server => KivGameServerManager.Instance;

    public override bool OutlivesStage => true;

    public void Toggle()
    {
        // If the view was destroyed from elsewhere, IsShowing alone isn't enough to go by; a new
        // view is opened instead of unloading a dead one.
        if (IsShowing && ProxyRef.IsAlive())
        {
            Unload();
            return;
        }
        var view = Open<ProxyData_DeveloperConsole>();
        // The first tab is chosen before the change handler is attached; the Update at the end
        // does the first filling.
        view.Tabs.Value[(int)TabType.GAME_SERVER].Value = true;
        (view.Tabs.OnChangedToggleEvent, view.ContinueButton.Value) = (Update, Unload);
        view.ClearLogButton.Value = Refreshing(_log.Clear);
        view.ShowLogButton.Value = Refreshing(() => _isSystemLogVisible = !_isSystemLogVisible);
        Update();
    }

    public override void Update()
    {
        if (ProxyRef is not ProxyData_DeveloperConsole { IsDestroyed: false } view)
            return;
        var tab = (TabType)view.Tabs.GetSelectedIndex();
        // An error during bootup replaces all the other facts.
        view.Facts.Value = Bootstrap.ErrorOnBootup?.ToString()
            ?? string.Join('\n', DescribeMemory().Concat(tab == TabType.GAME_SERVER ? DescribeServer() : []));
        view.ShowLogLabel.Value = _isSystemLogVisible ? "Hide Log" : "Show Log";
        var commands = tab switch { TabType.GAME_SERVER => ServerCommands(), TabType.PLATFORM => PlatformCommands(), _ => EtcCommands() };
        Fill(view.Commands, commands.Select(command => new ConsoleRowData(command.Label, Color.Parse("#22304D"), Refreshing(command.Run))));
        Fill(view.Log, (_isSystemLogVisible ? _log.NewestFirst() : []).Select(static line => new ConsoleRowData(line.Text, ColorOf(line.Kind))));
    }

    public void Dispose() => _log.Dispose();

    private static void Fill(ProxyData.ItemDataListField list, IEnumerable<ConsoleRowData> rows)
    {
        // The rows are rebuilt at each refresh, so the list is told to keep its position;
        // otherwise a developer reading the log could lose their place every second.
        list.ValueField!.Clear();
        list.Add(rows, keepPosition: true);
    }

    private static Color ColorOf(LogKind kind) => Color.Parse(kind switch { LogKind.Info => "#808080", LogKind.Warning => "#FF8000", _ => "#FF0000" });

    private static long[] MeasureMemory()
    {
        var (heap, facts) = (GC.GetTotalMemory(false), GC.GetGCMemoryInfo());
        // The order is heap, bytes allocated in total, working set, and committed memory beyond
        // the heap. The committed size dates from the last garbage collection while the heap size
        // is current, so the difference can be negative: 40 MB committed and a heap of 50 MB give
        // 0.
        return [heap, GC.GetTotalAllocatedBytes(), Environment.WorkingSet, Math.Max(0, facts.TotalCommittedBytes - heap)];
    }

    private static IEnumerable<string> DescribeServer() => Server.IsInitialized
        ? [$"Started: {Server.IsStarted}", $"Connected: {Server.IsConnected}", $"Redirecting: {Server.IsRedirecting}",
            $"Waiting the Reply: {Server.IsWaitingReply}, {Server.SummarizeExpectingReplies()}"]
        : ["The game server is not initialized yet."];

    /// <summary>
    /// The rows depend on the connection: hosts are offered only before the server is initialized,
    /// ways to close the session only while there is one, and requests and cheats only after login.
    /// </summary>
    private static IEnumerable<(string Label, Action Run)> ServerCommands()
    {
        // The label shows Value, but Full goes to the clipboard, and that is the form to paste on
        // another computer.
        yield return ($"Copy Stored Guest Login ID: {UserCustomLoginId.Value}", static () => SimpleClipboard.SetText(UserCustomLoginId.Full));
        yield return ("Paste Guest Login ID", static () =>
        {
            if (!UserCustomLoginId.TryTake(SimpleClipboard.GetText()))
                Debug.LogWarning("The clipboard has no guest login id with its secret; use Copy Stored Guest Login ID on the other computer.");
        });
        yield return ("Regenerate Guest Login ID", UserCustomLoginId.Regenerate);
        // "> " marks the host that is selected now. Refreshing runs Update after the choice, which
        // moves the mark.
        foreach (var host in Server.IsInitialized ? [] : HostSetting.Factory.GetAllHostSettings())
            yield return ($"{(host.ID == HostSetting.Factory.CustomSelectedHostId ? "> " : "")}{host.ID}({host.Alias} ({host.Address}:{host.Port})", () =>
                Select(host));
        // One row for each event type that counts as a closed session, so that the client's
        // handling of each can be tried.
        foreach (var reason in Enum.GetValues<ESessionEventType>().Where(static reason => Server.IsSessionAvailable && reason.CheckSessionClosedEventType()))
            yield return ($"Kill Session by {reason}", () => Server.CloseSession(reason));
        if (!Server.IsLoggedIn)
            yield break;
        yield return ("Request Quests", static () => Server.Request<SCShowQuest>(new CSShowQuest(), null));
        yield return ("Request Unreply", static () => Server.TestUnreply(new CSShowQuest(), null));
        foreach (var command in (string[])[$"/give {EMoneyType.kVirir.ToItemID()} 1000", "/level 30", "/end", "/monster"])
            yield return ($"Command: {command}", () => Server.SendCheatMessage(command));
    }

    /// <summary>
    /// Picking a row sets the outcome that the test store keeps, and the mark moves with the next
    /// refresh.
    /// </summary>
    private static IEnumerable<(string Label, Action Run)> PlatformCommands() =>
        Enum.GetValues<TestStore.EOutcome>().Select(static outcome =>
            ($"{(outcome == TestStore.Instance.Outcome ? "> " : "")}Payments: {outcome}", (Action)(() => TestStore.Instance.Outcome = outcome)));

    private static IEnumerable<(string Label, Action Run)> EtcCommands()
    {
        yield return ("Unset TUTORIAL_ID player prefs", static () => Host.Current.Preferences.Remove("TUTORIAL_ID"));
        yield return ("Delete the Tables kept from Servers", DataTableLoader.Instance.DeleteAllTableCacheFile);
        // The command holds the match found at this refresh, not the one that is latest when the
        // row is clicked.
        if (MatchView.Latest is { } match)
            yield return ($"{(GameGizmosView.IsOver(match) ? "> " : "")}Draw the Rules' View over the Match", () => GameGizmosView.Toggle(match));
        // Only a match with a RemoteGameCore has messages whose delay can be logged.
        if (MatchView.Latest?.Core is RemoteGameCore online)
            yield return ("Log how late the Match's Messages are", () => Debug.Log(online.PrintLatency()));
        if (Server.IsLoggedIn && MatchView.Latest != null)
            yield return ("Draw where the Server Expects Players", static () => Server.SendCheatMessage("/predict"));
    }

    private static void Select(HostSetting host)
    {
        // DeveloperView sets this id to -1 when no host fits the build. The overlay's "Host" text
        // is a separate copy, so both are changed here.
        HostSetting.Factory.CustomSelectedHostId = host.ID;
        DeveloperView.Instance.Texts["Host"] = $"{host.ID}({host.Alias}) {host.Address}:{host.Port}";
    }

    private IEnumerable<string> DescribeMemory() =>
        MeasureMemory().Zip(_memoryOnStartup, ["Managed heap", "Total alloc memory", "Total reserved memory", "Total unused reserved memory"])
            .Select(static figure => $"{figure.Third} : {figure.First:N0} from {figure.Second:N0}");

    /// <summary>
    /// Combined delegates run in order, so the view is refreshed after the action has changed the
    /// state. If the action throws, the refresh is skipped.
    /// </summary>
    private Action Refreshing(Action action) => action + Update;
}

public sealed class ProxyData_DeveloperConsole : ProxyData
{
    public readonly ToggleGroupField Tabs = new();
    public readonly StringField Facts = new(), ShowLogLabel = new();
    public readonly ItemDataListField Commands = new(), Log = new();
    public readonly ButtonField ClearLogButton = new(), ShowLogButton = new(), ContinueButton = new();
}

/// <summary>
/// Serves both lists: commands have an action, while log lines leave it null and ignore clicks.
/// </summary>
public sealed class ConsoleRowData(string text, Color color, Action? run = null) : JOVScrollItemData
{
    public string Text => text;
    public Color Color => color;
    public Action? Run => run;
}

public sealed class ConsoleRow : JOVScrollItem<ConsoleRowData>
{
    public JOVText Words = null!;

    public void OnClick() => Data.Run?.Invoke();

    protected override void Show(ConsoleRowData data) => (Words.Text, Words.Color) = (data.Text, data.Color);
}
