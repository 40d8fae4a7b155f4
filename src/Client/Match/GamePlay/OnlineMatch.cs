using Kiv.Client.Widgets;
using Kiv.Simulation.Players;
using Kiv.Simulation.World;
using Kiv.Tables.Economy;
using Kiv.Tables.Match;
using R3;

namespace Kiv.Client.Match;

/// <summary>A match that a server judges. Connects its core, its presentation on the screen and the session with the server.</summary>
public sealed class OnlineMatch : IMatchSource, IDisposable
{
    private readonly MatchVerdict _verdict;
    private readonly HashSet<uint> _lostFriends = [];
    private UdpWatchdog? _watchdog;
    private (long Frame, TimeSpan Uptime) _lastUpdate;
    private bool _isAbandoned;

    /// <param name="view">Shows the core. Call <see cref="SetUp"/> for the core before you create the view.</param>
    public OnlineMatch(MatchView view, RemoteGameCore core, GameCore.StInitializerConfigure configure, MatchCast cast, SCMatchInitData init)
    {
        Core = core;
        var room = Room;
        if (!init.started && Core.MyPlayer != null)
        {
            Recorder = new GameReplayContext.Factory();
            Recorder.StartCreationFromMessages(Core, GameReplayContext.StMetaInfo.Of(Core, room.MapName, room.MapHash ?? [], room.Slots), init);
        }

        _verdict = new MatchVerdict(Core);
        Presentation = new MatchPresentation(view.Host, this, new()
        {
            Board = view,
            SlotsByPlaceIndex = cast.SlotsByPlaceIndex,
            Pad = ConfigurePad(configure, init.match_snapshot.users.Find(user => user.slot_index == room.PlayerIndex)),
            Server = ObservePushes(),
            LeaveGameAction = Leave,
            SuperSkills = room.Mode.IsSuperSkillEnabled() ? new NetworkSuperSkillChoice() : null,
        });
        // The interface shows the price of the first revival. A player who returns to the match may have paid that already, so the next
        // price replaces it.
        if (init.ShouldSerializenext_revive_cost())
            DataManager.Match.CustomData.CurrentReviveDiamondRequires.Value = init.next_revive_cost;
    }

    public RemoteGameCore Core { get; }
    public MatchPresentation Presentation { get; }
    public MatchEnd? End { get; private set; }

    /// <summary>Null for a match that the user joined late or only watches. The caller who takes the recorder disposes it.</summary>
    public GameReplayContext.Factory? Recorder { get; }

    GameCore IMatchSource.Core => Core;

    private static KivGameServerManager Server => KivGameServerManager.Instance;

    private static MatchDataContainer Room => DataManager.Match.CustomData.Data;

    /// <summary>
    /// Adds the players of the server's match to a new core, and connects the core to the session. Returns the rules that were set.
    /// </summary>
    public static GameCore.StInitializerConfigure SetUp(
        RemoteGameCore core, MatchCast cast, SCMatchInitData init, GamePlayMessageCacher cacher, SCMatchRoomRejoined? rejoined)
    {
        var room = Room;
        var lookup = rejoined?.room_info is { } info ? new PlayerRoomInfoLookupWrapper(info) : (IPlayerRoomInfoLookup)cast.Slots;
        var speeds = room.Mode.IsCustomType() && room.Config is { } custom ? (custom.SuperSkillCoolTimeId, custom.SkillCoolTimeId) : ((int, int)?)null;
        var configure = RemoteGameCore.Configure(room.Mode, init, speeds);
        core.SubscribeSessionMessagesFrom(Server, cacher);
        core.SetUp(configure, init, lookup.LookupCharacterIDByUID, room.PlayerIndex);
        if (core.IsPlayerExists(cast.FirstUID))
            core.SetFirstPlayerUID(cast.FirstUID);
        return configure;
    }

    /// <summary>
    /// Starts the countdown at the right moment, so that "Go!" appears when the server starts. Returns the seconds until then.
    /// </summary>
    /// <param name="timeReference">The server's time at which the match's own clock was 0.</param>
    /// <param name="showsCountdown">False for a player who joins late.</param>
    public float Begin(long timeReference, bool showsCountdown = true)
    {
        Core.SetGameStartedTimestamp(timeReference);
        var left = Math.Clamp(Core.PlayStart - Core.UnbufferedCurrentTime, 0, Core.PlayStart);
        Presentation.Begin(left, showsCountdown);
        return left;
    }

    public void Start()
    {
        Core.Start(0);
        _watchdog = new UdpWatchdog();
        Debug.Log($"Match {Room.MatchId} begins.");
    }

    public void Update(float delta)
    {
        var step = MeasureStep(delta);
        if (!Core.HasStarted || End != null || _isAbandoned)
            return;
        _watchdog?.Update(delta);
        Presentation.Info.LineSilentActive.Value = _watchdog is { IsLineSilent: true };
        Core.HandleMessageQueue();
        Core.Update(MathF.Min(step, GameConfig.StopMovingAfterInSec));
        TellOfLostFriends();
    }

    public void Conclude(SCMatchResult result)
    {
        // Applies the messages that arrived just before the result, so that the final picture includes them.
        Update(0);
        DisposableHelper.Emptify(ref _watchdog);
        Core.Finish();
        var user = DataManager.User.CustomData;
        var watched = DataManager.Match.ServerData.MatchStart.Value.user_to_slot.Find(seat => user.IsWatching && seat.open_id == user.WatchingTarget);
        End = _verdict.Read(result, watched?.slot_index, Room.ExitDuringGame);
        Core.OnEndGame();
        var scores = Core.Players.Select(player => $"{player.UID}: {End.Outcomes.GetValueOrDefault(player.UID)} with {Core.GetUserScore(player.UID)}");
        Debug.Log($"Match {Room.MatchId} is over. {string.Join(", ", scores)}");
    }

    /// <summary>Ends a match that gets no result. The board stands still behind the message box, and the keys operate that box.</summary>
    public void Abandon()
    {
        _isAbandoned = true;
        DisposableHelper.Emptify(ref _watchdog);
        Presentation.Halt();
    }

    /// <summary>Stops measuring the latency and returns the statistics.</summary>
    public GameResultInfo TakeLatency()
    {
        Core.StopStatisticsAndGetDataList(out var tcp, out var udp);
        return new() { TCPLatency = [.. tcp.Select(static data => data.ToRecord())], UDPLatency = [.. udp.Select(static data => data.ToRecord())] };
    }

    /// <summary>Leaves the match early. The server answers with a result for this player alone.</summary>
    public void Leave()
    {
        if (Room.ExitDuringGame || End != null)
            return;
        var latency = TakeLatency();
        Server.SendCSQuitMatch(latency.TCPLatency, latency.UDPLatency);
        Room.ExitDuringGame = true;
    }

    public void Dispose()
    {
        _watchdog?.Dispose();
        Presentation.Dispose();
    }

    /// <summary>
    /// Returns the seconds since the last frame. On a slow computer they are more than the clock's delta, which is cut off at a tenth of a
    /// second, and the others on the server don't wait. After a pause only the delta counts.
    /// </summary>
    private float MeasureStep(float delta)
    {
        var (clock, last) = (Host.Current.Clock, _lastUpdate);
        _lastUpdate = (clock.Frame, clock.Uptime);
        return clock.Frame == last.Frame + 1 ? (float)(_lastUpdate.Uptime - last.Uptime).TotalSeconds : delta;
    }

    private static MatchPushes ObservePushes() => new(
        Server.ObserveMessage<SCMatchWinningEstimate>(MessageType.sc_match_winning_estimate),
        Server.ObserveMessage<SCMatchAchieveHonor>(MessageType.sc_match_achieve_honor),
        Server.ObserveMessage<SCQuitMatch>(MessageType.sc_quit_match))
    {
        Chat = Observable.FromEvent<KivGameServerManager.ChatMessage>(
            static hear => Server.OnReceivedIngameChatMessage += hear, static hear => Server.OnReceivedIngameChatMessage -= hear),
    };

    private void TellOfLostFriends()
    {
        foreach (var slot in Room.Slots)
        {
            if (slot.State.IsAI || Core.GetPlayerByUID((uint)slot.UID) is not { IsMe: false } friend
                || (friend.Team != Core.MyPlayer?.Team && !Room.Mode.IsIndividualMatch()))
                continue;
            if (friend.IsAI ? _lostFriends.Add(friend.UID) : _lostFriends.Remove(friend.UID))
                Tell.Words(I18N.Format(friend.IsAI ? "INGAMEUI:MSG_FRIEND_LOST" : "INGAMEUI:MSG_FRIEND_BACK", TypedText.Plain(slot.Name)), 2, isModal: false);
        }
    }

    private GamePadView.StConfig ConfigurePad(GameCore.StInitializerConfigure configure, PbMatchUser? user)
    {
        var usesTickets = SkillChoice.TakesTickets(Room.Mode, DataManager.Match.CustomData.IsTreasureIsland);
        var purse = usesTickets && Core.MyPlayer is { } me ? new SkillPurse(Core, me) : null;
        return new()
        {
            SuperSkill = new(IsLocked: !configure.IsSuperSkillActivated),
            BasicSkill1 = Button(user?.active_skills.ElementAtOrDefault(0)),
            BasicSkill2 = Button(user?.active_skills.ElementAtOrDefault(1)),
            HelpAction = Room.Mode.IsIndividualMatch() ? null : () => Presentation.Hud.Find<IngameChatUISystem>()?.CallForHelp(),
        };

        GamePadView.StSkillButton Button(MatchSkill? skill) =>
            new(!configure.IsBasicSkillActivated, skill == null ? null : purse?.Charge(skill.skill_id, skill.is_free));
    }
}
