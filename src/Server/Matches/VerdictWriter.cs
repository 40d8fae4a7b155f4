/*
 * Collects the messages that a tick's events give rise to and hands them out in order. The
 * constructor subscribes to the core's bus: events that need no stored state go through Tell and
 * Describe into _messages, and the ListenTo methods register further handlers. After a tick, Take
 * compares each player with what the clients were told, adds the differences and returns the list.
 * Describe can also be called directly, and then adds nothing to the list.
 */
using Kiv.Simulation.Events;
using Kiv.Simulation.Monsters;
using Kiv.Simulation.Referee;
using Kiv.Simulation.World;
using Kiv.Tables.Match;

namespace Kiv.Server;

/// <summary>
/// Listens to a judge's bus and writes the messages that keep every client's board the same. This file holds the messages about the match
/// as a whole.
/// </summary>
internal sealed partial class VerdictWriter
{
    private readonly LocalMatch _match;
    private readonly GameCore _core;
    private List<object> _messages = [];
    private List<object> _taken = [];

    public VerdictWriter(LocalMatch match)
    {
        (_match, _core) = (match, match.Core);
        // Each type registered with Tell needs a case in Describe. For a type without one,
        // Describe returns null, and Tell would put that null among the messages.
        On<ScoreInfoEventData>(Tell);
        On<FeverModeOnEventData>(Tell);
        On<HonerAchieveEventData>(Tell);
        On<ZoneStateEventData>(Tell);
        On<RecvMagneticFieldShrinkEventData>(Tell);
        On<MagneticFieldStatusEventData>(Tell);
        On<FlagBaseStateChangedEventData>(Tell);
        On<PlayerFlagStateChangedEventData>(Tell);
        On<BountyChangedEventData>(Tell);
        On<ZombieWarpStateChangedEventData>(Tell);
        On<ZombieWarpPlayerEscapedEventData>(Tell);
        On<ReadySpitBubbleEventData>(Tell);
        On<SpawnMonsterEventData>(Tell);
        On<MonsterMoveEventData>(Tell);
        On<MonsterKilledEventData>(Tell);
        ListenToBoard();
        // Stores the hit points and buttons of the players present now. Take looks up every player
        // there, so the core must have its players before this constructor runs.
        ListenToPlayers();
        ListenToSkills();
        ListenToZones();
    }

    private uint Now => _core.CurrentTimestamp;

    /// <summary>Returns the messages of the latest tick in order. Call it after each tick. The list is reused by the next call.</summary>
    public List<object> Take()
    {
        CloseExplosion();
        // Runs when the tick's events have been handled, so it sees only the final values. Two
        // hits that take a player from 3 hit points to 1 give one message with 1.
        foreach (var player in _core.Players)
            TellChanges(player);
        Forecast();
        // Empties the list handed out last time and makes it the next one to fill, so two lists
        // are enough for the whole match. With [a, b] waiting, the caller gets [a, b] and
        // _messages is empty again.
        _taken.Clear();
        (_taken, _messages) = (_messages, _taken);
        return _taken;
    }

    /// <summary>Returns the message for an event that can be described without this class's state, and null for other events.</summary>
    public object? Describe(IKivEventData record) => record switch
    {
        ScoreInfoEventData scores => Describe(scores),
        FeverModeOnEventData => new SCMatchNotify { ts = Now, type = MatchNotifyType.MNT_FEVERMODE },
        HonerAchieveEventData honor => new SCMatchAchieveHonor { user_id = honor.PlayerID, achieve_honors = { honor.HonorID }, ts = Now },
        ZoneStateEventData zone => new SCMatchNotifyDominionBase
        {
            base_infos =
            {
                new() { base_index = zone.Zone, seize_team = zone.Holder, charging_team = zone.Challenger, charging_time = (int)zone.EventTimestamp },
            },
        },
        RecvMagneticFieldShrinkEventData field => new SCMagneticFieldShrink
        {
            type = field.ShrinkType, start_timestamp = (int)field.StartTimestamp, duration = (int)field.Duration.SecToMs(),
            curr_bottom_left = field.CurrentBottomLeft.ToServer(), curr_top_right = field.CurrentTopRight.ToServer(),
            safe_bottom_left = field.SafeBottomLeft.ToServer(), safe_top_right = field.SafeTopRight.ToServer(),
        },
        MagneticFieldStatusEventData field =>
            Fill(new SCMagneticFieldSatus(), news => news.status, field.Status.Select(one => new SCMagneticFieldSatus.Status
            {
                user_id = (int)one.Key.UID, status = one.Value,
            })),
        FlagBaseStateChangedEventData home => Describe(home),
        PlayerFlagStateChangedEventData flag => new SCMatchNotifyFlagCarry { user_id = flag.Player.UID, is_flag = flag.HasFlag },
        BountyChangedEventData bounty =>
            new SCMatchUserBounties { ts = Now, user_bounties = { new() { id = bounty.TargetPlayer.UID, bounty = (uint)bounty.Bounty } } },
        ZombieWarpStateChangedEventData exit => new SCMatchZombieEnableWarp { ts = Now, objects = { new() { x = exit.Coord.X, y = exit.Coord.Y } } },
        ZombieWarpPlayerEscapedEventData escape => new SCMatchZombieEnterWarp { user_id = escape.Player.UID },
        ReadySpitBubbleEventData spit =>
            Fill(new SCMatchAlertSpoutObject { ts = spit.EventTimestamp, delay = spit.Delay.SecToMs() }, news => news.object_ids, spit.TargetUID),
        SpawnMonsterEventData spawn => Describe(spawn.TargetMonster),
        MonsterMoveEventData move => new SCMatchMoveMonster
        {
            monster_move_infos =
            {
                new()
                {
                    uid = (int)move.Monster.UID, direction = (int)move.Direction, pos_x = move.ToCoord.X, pos_y = move.ToCoord.Y, move_time = move.MoveTime,
                },
            },
        },
        MonsterKilledEventData kill => Fill(new SCMatchKillMonster { uid = (int)kill.Monster.UID }, news => news.items,
            kill.Drops.Select(drop => DescribeItem(drop.ItemUID, drop.ItemID, drop.Coordinate))),
        _ => null,
    };

    public static SCMatchScoreInfo Describe(ScoreInfoEventData scores)
    {
        var news = new SCMatchScoreInfo { ts = scores.Timestamp };
        // A negative goal leaves the field unset, while a goal of 0 is sent.
        if (scores.GoalScore >= 0)
            news.score_goal = (uint)scores.GoalScore;
        if (scores.ScoreChangeReason != ScoreChangeReason.SCR_UNKNOWN)
            news.change_reason = scores.ScoreChangeReason;
        news.team_score.AddRange(scores.TeamScoreMap.Select(team => new PbTeamScore { team_id = team.Key, score = team.Value }));
        news.user_score.AddRange(scores.UserScoreMap.Select(user => new SCMatchScoreInfo.PbUserScore { id = user.Key, score = user.Value }));
        return news;
    }

    private static SCMatchNotifyBasements Describe(FlagBaseStateChangedEventData home)
    {
        var news = new SCMatchNotifyBasements { basement_infos = { new() { x = home.Coord.X, y = home.Coord.Y, stack = home.FlagCount } } };
        // If no player is behind the change, stacked_user stays unset.
        if (home.Player != null)
            news.stacked_user = home.Player.UID;
        return news;
    }

    private SCMatchSPawnMonster Describe(Monster monster)
    {
        // The message counts in cells, as the one about monster moves does, so the exact position
        // is converted first.
        var cell = new StCellCoord(monster.Position);
        // A monster without a planned move gets the present time as its move_time.
        var info = new SCMatchSPawnMonster.MonsterSpawnInfo
        {
            uid = (int)monster.UID, monster_type = monster.MonsterID, pos_x = cell.X, pos_y = cell.Y,
            direction = (int)monster.FacingAngle.ToDirection(), move_time = monster.NextMoveTime ?? Now,
        };
        return new() { monster_spawn_infos = { info } };
    }

    /// <summary>
    /// Lets a message whose list comes from a query be built within one expression, such as an arm
    /// of the switch in Describe. AddRange runs the query here, so the list keeps the entries of
    /// this moment even if the game goes on.
    /// </summary>
    private static TMessage Fill<TMessage, TEntry>(TMessage message, Func<TMessage, List<TEntry>> list, IEnumerable<TEntry> entries)
    {
        list(message).AddRange(entries);
        return message;
    }

    private void Tell(IKivEventData record) => _messages.Add(Describe(record)!);

    /// <summary>
    /// Tell fits each event type because a method that takes IKivEventData can serve as the
    /// callback for a class that implements it.
    /// </summary>
    private void On<T>(EventCallback<T> callback) where T : class, IKivEventData => _core.Events.RegisterEventCallback(callback);
}
