using Kiv.Client.Launch;
using Kiv.Client.Results;
using Kiv.Client.Tutorials;
using Kiv.Client.Widgets;
using Kiv.Simulation.Players;
using R3;

namespace Kiv.Client.Match;

/// <summary>
/// One match that a server judges, from the loading screen to the result. Each time the stage is entered, it is left exactly once.
/// </summary>
[Stage(StageEnum.kGamePlay)]
public sealed partial class GameStageGamePlay : GameStage
{
    private const string MatchOver = nameof(ErrorCode.EC_GAME_MATCH_NOT_FOUND);

    private readonly Stack<IDisposable> _held = [];
    private IDisposable? _routine;
    private bool _hasFinalized;
    private SCMatchLoadingComplete? _loading;
    private SCMatchPing? _lastPing;
    private SCMatchResult? _result;
    private IDisposable? _leaveMenu;

    public override bool HasAsyncLoadSequence => true;

    /// <summary>Null while the match is still loading.</summary>
    public OnlineMatch? Match { get; private set; }

    public static bool CanSerializeReplay => Recording.Instance.Recorder != null;

    private static KivGameServerManager Server => KivGameServerManager.Instance;

    private static MatchDataContainer Room => DataManager.Match.CustomData.Data;

    /// <summary>
    /// Returns the replay file of the last match, once: further calls return null. Also null if the user joined late or only watched.
    /// </summary>
    public static byte[]? SerializeReplayBinary()
    {
        var bytes = Recording.Instance.Recorder?.Publish().SerializeBinary();
        Recording.Instance.Dispose();
        return bytes;
    }

    public override void InitializeOnceAtStartup() => NetworkUIView!.KeepAlive = true;

    public override void EnterStage(StageContext? context)
    {
        base.EnterStage(context);
        var info = context as MatchingInfo ?? throw new InvalidProgramException("stage_context must be MatchingInfo");
        _hasFinalized = false;
        IsLoadComplete = false;
        _loading = null;
        _lastPing = null;
        _result = null;
        Recording.Instance.Dispose();
        KivUIs.Instance.InactivateSlot(UISlotType.kGlobal_TopUserInfo);

        Listen<SCMatchLoadingComplete>(MessageType.sc_match_loading_complete, loading => _loading = loading);
        Listen<SCMatchPing>(MessageType.sc_match_ping, ping => _lastPing = ping);
        Listen<SCMatchResult>(MessageType.sc_match_result, OnMatchResultReceived);
        Listen<SCMatchRoomLeft>(MessageType.sc_match_room_left, _ =>
        {
            // A user who stops watching from a custom room also leaves the room, and was asked before. So no message follows.
            if (!Room.ExitDuringGame || Match?.Core.MyPlayer != null)
                BreakOff(MatchOver);
        });
        _routine = this.StartDisposableRoutine(DoMainRoutine(info), _ => Fail());
        TutorialManager.Instance.TrackMatchAfterTraining("A09. ST_NormalMatchAfterGetShockwave");
    }

    public override void UpdateStage()
    {
        base.UpdateStage();
        SoundClipController.Instance.IsLineLost = !Server.IsConnected;
        // Without a session, the messages that loading waits for may never arrive.
        if (!Server.IsSessionAvailable)
            TryAbandon();
        else if (_result != null && TryFinalize())
            ShowResult(_result);
    }

    public override void ExitStage()
    {
        base.ExitStage();
        TryFinalize();
        while (_held.TryPop(out var held))
            Host.Guard(held, static part => part.Dispose());
        // Otherwise the versus screen would keep the meshes of all its figures in memory until the next match.
        (Match, _versus) = (null, null);
        SoundClipController.Instance.ClearManagedClips();
        SoundClipController.Instance.IsLineLost = false;
        SplashSkipperUtility.UnsetSkipSplashExpiration();
        Server.IsWallclockSyncEnabled = false;
    }

    /// <summary>True for a popped player who won't come back. They may leave the match.</summary>
    private static bool IsOut(Player player, RemoteGameCore core) =>
        player.State is Player.PlayerDeadState && player.LastReservedRevivalTs <= core.CurrentTimestamp;

    internal static void GoToLobby()
    {
        DataManager.Match.CustomData.State.Value = MatchData.EStageID.kNotInGame;
        UISceneManager.Rewind(StageEnum.kLobby);
    }

    private bool IsPlaying() =>
        Match is { End: null, Core: { HasStarted: true, MyPlayer: { } me } core } && !Room.ExitDuringGame && !IsOut(me, core);

    private T Hold<T>(T part) where T : IDisposable
    {
        _held.Push(part);
        return part;
    }

    private void Listen<T>(MessageType type, Action<T> handler) where T : class => Hold(Server.ObserveMessage<T>(type).Subscribe(handler));

    private void OnMatchResultReceived(SCMatchResult result)
    {
        _result ??= result;
        if (result.ShouldSerializecredit_point())
            DataManager.User.ServerData.CreditPoint.Value = result.credit_point;
    }

    /// <summary>Stops the loading. Returns false if the stage is already being left.</summary>
    private bool TryFinalize()
    {
        DisposableHelper.Emptify(ref _routine);
        DisposableHelper.Emptify(ref _leaveMenu);
        var isFirst = !_hasFinalized;
        _hasFinalized = true;
        return isFirst;
    }

    /// <summary>Leaves the stage without showing a result.</summary>
    private bool TryAbandon()
    {
        if (!TryFinalize())
            return false;
        Match?.Abandon();
        return true;
    }

    private void Fail()
    {
        if (TryAbandon())
            Server.CloseSession(ESessionEventType.kClientException);
    }

    /// <summary>
    /// Shows why there is no match and then goes to the lobby. Does nothing if a result has arrived, because that is shown instead.
    /// </summary>
    private void BreakOff(string reason)
    {
        if (_result == null && Server.IsSessionAvailable && TryAbandon())
            SharedOkMessageBox.Instance.Add(I18N.Get(reason), GoToLobby);
    }

    private void ShowResult(SCMatchResult result)
    {
        if (!Room.ExitDuringGame && result.results.ElementAtOrDefault(Room.PlayerIndex) is { result: MatchResult.MatchResultType.MRT_QUIT })
        {
            Match?.Abandon();
            var none = new GameResultInfo();
            SharedOkMessageBox.Instance.Add(I18N.Get("NETWORK:GONE_IN_MATCH"), Room.Type == GameType.GT_CUSTOM
                ? () => StayInRoom(none, () => LeaveWithoutResult(result, none)) : () => LeaveForResult(result));
            return;
        }
        if (Match == null)
        {
            LeaveForResult(result);
            return;
        }
        _versus?.Dispose();
        _guide?.Dispose();
        Match.Presentation.Finished += () => LeaveForResult(result);
        try
        {
            Match.Conclude(result);
        }
        catch (Exception error)
        {
            Debug.LogException(error);
            LeaveForResult(result);
        }
    }

    private void LeaveForResult(SCMatchResult result)
    {
        var latency = Match?.TakeLatency() ?? new GameResultInfo();
        if (!result.skip_result && GameStageScoreResult.HasPanel(Room.Mode) && UISceneManager.MoveNext(StageEnum.kGameScoreResult, latency))
            return;
        if (DataManager.Match.CustomData.Data.Value is not { Type: GameType.GT_CUSTOM, ExitDuringGame: false })
        {
            LeaveWithoutResult(result, latency);
            return;
        }
        StayInRoom(latency, () => LeaveWithoutResult(result, latency));
    }

    /// <param name="leave">Runs if the player can't go back to the custom room.</param>
    internal static void StayInRoom(GameResultInfo latency, Action leave)
    {
        // A user who came to watch a friend has no seat in the friend's room.
        if (DataManager.User.CustomData.IsWatching)
        {
            leave();
            return;
        }
        Server.SendCSSCStayInMatch(latency.ToStayInMatch(), reply =>
        {
            if (reply.result != ErrorCode.EC_OK)
                SharedOkMessageBox.Instance.Add(I18N.Get(reply.result.ToString()), leave);
            else if (!UISceneManager.Rewind(StageEnum.kCustomMatchingRoom))
                leave();
        });
    }

    /// <param name="goBack">Runs when the client is connected to the game server again, unless the returned object is disposed before.</param>
    internal static IDisposable QuitRoom(GameResultInfo latency, Action goBack)
    {
        // A player who was removed from the room is on the game server already.
        if (Server.Flavor != "game" && Room.IsMeObserver)
            Server.SendCSSCWatchQuit(new CSWatchQuit());
        else if (Server.Flavor != "game")
            Server.SendCSQuitMatch(latency.TCPLatency, latency.UDPLatency);
        return Server.WaitForBecameGameFlavorServer().Subscribe(_ => goBack());
    }

    private void LeaveWithoutResult(SCMatchResult result, GameResultInfo latency) => Hold(QuitRoom(latency, () =>
    {
        // MoveBack returns to the treasure island. An open popup would be closed instead, so all popups are closed first.
        UISceneManager.ForceCloseAllPopups();
        DataManager.Match.CustomData.State.Value = MatchData.EStageID.kNotInGame;
        if (!result.skip_result || UISceneManager.MoveBack() != UISceneManager.EMoveBackResult.kSucceeded)
            GoToLobby();
    }));

    /// <summary>
    /// The recorder of the last match. It exists longer than the stage, because the result screen offers to save the replay.
    /// </summary>
    private sealed class Recording : Singleton<Recording>, IDisposable
    {
        public GameReplayContext.Factory? Recorder { get; set; }

        public void Dispose()
        {
            Recorder?.Dispose();
            Recorder = null;
        }
    }
}
