/*
 * Feeds hand-made, reordered or late messages to a client's match and checks what the client makes
 * of them, often against the judge's core of the same match. Tests of a running match begin with
 * StartDuel, put messages straight into Ann.Inbox or act on the judge, and then let match.Step or
 * match.Run process them. In the tests with Cid, a third client joins late and has to learn the
 * state from the server. Player 0 is Ann and player 1 is Bob. Errors that a test provokes must be
 * taken out of Errors, or the base class fails the test on disposal.
 */
using System.Numerics;
using System.Text;
using Kiv.Client.Match;
using Kiv.Common;
using Kiv.Journeys.Online;
using Kiv.Protocol;
using Kiv.Simulation.Events;
using Kiv.Simulation.Projectiles;
using Kiv.Simulation.Referee;
using Kiv.Simulation.World;
using Kiv.Tables.Match;
using Kiv.Tables.Skills;
using Xunit;

namespace Kiv.Client.Tests.Online;

/// <summary>Tests how a client's match handles messages that our own server rarely sends, or that arrive in the wrong order.</summary>
public sealed class RemoteCoreTests : OnlineTest
{
    /// <summary>
    /// Pins the bit layout of a packed move, which both ends of the line must share. From the
    /// lowest bit up it holds 21 bits of time, 7 of angle, 15 each of x and y, and 5 of id. A
    /// coordinate is stored as (value + 1) * 500, so 3.25 becomes 2125 and 7.5 becomes 4250. That
    /// gives steps of 0.002, hence the tolerance below.
    /// </summary>
    [Fact]
    public void A_word_holds_a_move()
    {
        var move = new CSMatchMove { client_ts = 70_000, move = new() { posX = 3.25f, posY = 7.5f, angle = 9, dir = Direction.Right } };
        var word = NetworkUtil.PackUDPMove(move);
        Assert.Equal(70_000 | 9ul << 21 | 2125ul << 28 | 4250ul << 43 | 31ul << 58, word);
        var read = NetworkUtil.UnpackUDPMove(word);
        Assert.Equal((70_000u, 31u, Direction.Right, false), (read.ts, read.id, read.move.dir, read.ShouldSerializereason()));
        Assert.True(Vector2.Distance(new(3.25f, 7.5f), read.move.GetPosition()) < 0.002f);

        // An x of -2 lies below the lowest value that fits, so it is stored as 0 and reads back as
        // -1. A stopped move has no direction, and the top bit, set by hand here, reads back as
        // the reason MR_STUCK.
        var odd = NetworkUtil.UnpackUDPMove(NetworkUtil.Pack(0, 3, new(-2, 0), 9, isStopped: true) | 1ul << 63);
        Assert.Equal((-1f, Direction.NONE, MoveReason.MR_STUCK), (odd.move.posX, odd.move.dir, odd.reason));
    }

    /// <summary>
    /// Order is judged by udp_sent_count and mseq, not just by the time stamp. The datagram
    /// numbered 999 is refused after number 1000 although its server_ts is 100 later, and an exact
    /// repeat of number 1000 is refused as well.
    /// </summary>
    [Fact]
    public void Late_moves_are_dropped_and_a_faulty_message_spoils_no_other()
    {
        var match = StartDuel();
        var core = match.Clients[0].Core!;
        var (bob, now) = (core.Players[1], core.CurrentTimestamp);
        var start = bob.Position;
        // Real datagrams would move Bob as well, so they are all dropped, and the short run lets
        // the client finish with those already on their way.
        World.Network.DropsDatagram = () => true;
        match.Run(0.1);

        Assert.True(IsFollowed(0.1f, new() { server_ts = now + 200, udp_sent_count = 1000 }));
        Assert.False(IsFollowed(-0.1f, new() { server_ts = now + 300, udp_sent_count = 999 }));
        Assert.False(IsFollowed(-0.1f, new() { server_ts = now + 200, udp_sent_count = 1000 }));
        // This message raises the sequence number to 7. The two datagrams after it have the same
        // server_ts, so only their mseq decides: 6 was sent before this message and is refused, 7
        // is followed.
        Ann.Inbox.Add(new SCMatchMove { id = 1, ts = 1, mseq = 7, move = NetworkUtil.CreateCharacterMove(bob) });
        Assert.False(IsFollowed(-0.1f, new() { server_ts = now + 400, mseq = { 6 } }));
        // The assertion throws inside the client's handling of the message and so plays the part
        // of a faulty handler. The move queued behind it must still be followed, and the failure
        // must be logged exactly once.
        core.Receiving += message => Assert.IsNotType<SCMatchRemoveObject>(message);
        Ann.Inbox.Add(new SCMatchRemoveObject());
        Assert.True(IsFollowed(-0.1f, new() { server_ts = now + 400, mseq = { 7 } }));
        Assert.Equal(1, Errors.RemoveAll(error => error.Contains(nameof(SCMatchRemoveObject), StringComparison.Ordinal)));

        // Offsets count from Bob's first position, not from his present one. A refused move
        // therefore leaves him 0.2 away from the place asked for, far outside the tolerance of
        // 0.01.
        bool IsFollowed(float offset, SCUDPMatchMove moves)
        {
            moves.packed_moves.Add(NetworkUtil.Pack(0, 1, start + new Vector2(offset, 0), 0, isStopped: true));
            Ann.Inbox.Add(moves);
            match.Step();
            return Math.Abs(bob.Position.X - start.X - offset) < 0.01f;
        }
    }

    /// <summary>After the last pop of a match nobody returns, so no countdown appears. In modes with another goal that never holds.</summary>
    [Theory]
    [InlineData(GameMode.GM_STANDARD_1V1, 1u, false)]
    [InlineData(GameMode.GM_STANDARD_1V1, 2u, true)]
    [InlineData(GameMode.GM_CLOVER_CUSTOM, 2u, false)]
    public void Only_a_pop_that_scores_can_end_a_match(GameMode mode, uint score, bool isLast)
    {
        // Bob's team needs 3 points and Ann is the one who pops. With a score of 1 the pop makes
        // it 2 and the match goes on, with 2 it makes 3 and ends a standard match. The score has
        // to be queued before the death, because the client judges the death by the score it
        // knows.
        var match = StartDuel(mode: mode);
        var core = match.Clients[0].Core!;
        // Null means that no death event came at all, which fails the test for either expected
        // value.
        bool? told = null;
        core.Events.RegisterEventCallback<PlayerDeathEventData>(death => told = death.IsFinaleDeathEvent);
        var scores = new PbTeamScore { team_id = (uint)core.Players[1].Team, score = score };
        Ann.Inbox.Add(new SCMatchScoreInfo { ts = core.CurrentTimestamp, score_goal = 3, team_score = { scores } });
        Ann.Inbox.Add(new SCMatchDead { ts = core.CurrentTimestamp, object_id = 0, toucher_id = 1, respawn_delay = 3000 });
        match.Step();
        Assert.Equal(isLast, told);
    }

    /// <summary>After a short tap, the cast is on its way when the server allows the player to charge.</summary>
    [Fact]
    public void Only_others_start_to_charge_because_the_server_says_so()
    {
        // Both players get the same message, but the client is Ann's, so only Bob may begin to
        // charge. Her own charging must not be started by the server's answer.
        const int Charged = 1004011;
        var match = StartDuel();
        var core = match.Clients[0].Core!;
        foreach (var player in core.Players)
            Ann.Inbox.Add(new SCMatchPrepareSkill { id = player.UID, skill_id = Charged, ts = core.CurrentTimestamp });
        match.Run(0.1);
        Assert.Equal([false, true], core.Players.Select(player => player.IsCharging(Charged)));
    }

    /// <summary>
    /// Sets up a client's core from a snapshot alone, without a running match. Of the three
    /// core_info entries two come out as equipped: 0.86 of type 1 is found as level 5 and 1.5 of
    /// type 4 as level 1, while 0.5 of type 1 yields nothing.
    /// </summary>
    [Fact]
    public void A_snapshot_tells_a_core_by_its_effect_and_lends_the_skill_of_a_vehicle()
    {
        const int Own = 1013011, Lent = 1017012;
        var order = WiredMatch.Order(GameMode.GM_STANDARD_1V1, [Ann.OpenId, Bob.OpenId]);
        var map = Encoding.UTF8.GetString(LocalMatch.ReadMapFile(order.Room.map_id));
        var user = new PbMatchUser
        {
            x = 1, y = 1, max_hp = 1, current_hp = 1, super_skill = new() { skill_id = Own, cooldown_ms = 1000 },
            vehicle_skill = new() { skill_id = Lent, cooldown_ms = 9000, skill_use_count = 2 },
            core_info =
            {
                new() { core_type = 1, core_effect = 0.86f }, new() { core_type = 1, core_effect = 0.5f }, new() { core_type = 4, core_effect = 1.5f },
            },
        };
        var init = new SCMatchInitData { match_snapshot = new() { game_duration = 60_000, users = { user } } };
        using var core = RemoteGameCore.Create(map, InGameConfigTable.Get()!, order.Room.map_id);
        core.SubscribeSessionMessagesFrom(new MatchClient(Ann, World.Time));
        core.SetUp(RemoteGameCore.Configure(order.Room.game_mode, init), init, _ => 1, mySlot: 0);

        var me = core.MyPlayer!;
        Assert.Equal([(6011002, 5, 0.86f), (6041001, 1, 1.5f)], me.EquipedCoreDatas.Select(one => (one.CoreId, one.CoreLevel, one.AbilityValue)));
        // The vehicle's skill takes over the button of the super skill, and its 9000 ms become 9
        // seconds.
        Assert.Equal((Lent, 9f), (me.GetSkillIdFromInputType(EInputType.kSuperSkillButton), me.PlayerSkillStatusInfos[Lent].CanUseAfter));
        // The player's own skill takes the cooldown and the use count of the vehicle's skill too,
        // so its own 1000 ms do not show.
        Assert.Equal((9f, 2), (me.PlayerSkillStatusInfos[Own].CanUseAfter, me.PlayerSkillStatusInfos[Own].UseCount));
    }

    /// <summary>The message about the pop waits behind a lost packet, but the player's next moves don't.</summary>
    [Fact]
    public void A_datagram_that_overtakes_a_pop_moves_nobody()
    {
        var match = StartDuel();
        var (judge, seen, late) = (match.Judge.Core, match.Clients[0].Core!.Players[1], new List<object>());
        var judged = judge.Players[1];
        var start = judged.Position;
        // Bob tries up to four directions, since walls may block some, until he is half a cell
        // from his start. Otherwise his return after the pop might not move him visibly.
        for (var angle = 0; angle < 360 && Vector2.Distance(judged.Position, start) < 0.5f; angle += 90)
        {
            Walk(match.Clients[1], angle);
            match.Run(0.3);
            Walk(match.Clients[1], angle, isDown: false);
        }
        // Gives the client time to catch up with the judge before the position is noted.
        match.Run(0.5);
        var before = seen.Position;
        judge.TryPop(judged);
        for (var frame = 0; frame < 20; frame++)
        {
            // These lines stand in for match.Step, because the messages must be taken out between
            // their arrival and the client's update. Only datagrams get through, while the rest is
            // kept in its order.
            World.Run(WiredMatch.Frame);
            late.AddRange(Ann.Inbox.Where(message => message is not SCUDPMatchMove));
            Ann.Inbox.RemoveAll(message => message is not SCUDPMatchMove);
            match.Clients[0].Update();
        }
        // Makes sure that the judge really moved Bob. Without this, the unchanged view in the next
        // assertion would prove nothing.
        Assert.True(Vector2.Distance(before, judged.Position) > 0.3f);
        Assert.Equal(before, seen.Position);
        Ann.Inbox.AddRange(late);
        match.Step();
        Assert.Equal(judged.Position, seen.Position);
    }

    /// <summary>
    /// The client trusts its own position until the server's echo is about a cell away. It ignores
    /// an echo at 0.9 cells and jumps to one at 1.1. Datagrams are dropped so that no real echo
    /// interferes.
    /// </summary>
    [Theory]
    [InlineData(0.9f, false)]
    [InlineData(1.1f, true)]
    public void An_echo_a_cell_away_puts_the_player_there(float cells, bool snaps)
    {
        var match = StartDuel();
        var core = match.Clients[0].Core!;
        World.Network.DropsDatagram = () => true;
        match.Run(0.3);
        // Near the left edge the echo lies to the right, elsewhere to the left, so that the place
        // stays on the map.
        var place = core.MyPlayer!.Position + new Vector2(core.MyPlayer.Position.X < 3 ? cells : -cells, 0);
        Ann.Inbox.Add(new SCUDPMatchMove { server_ts = core.CurrentTimestamp, packed_moves = { NetworkUtil.Pack(core.CurrentTimestamp, 0, place, 0, true) } });
        match.Step();
        Assert.Equal(snaps, Vector2.Distance(place, core.MyPlayer.Position) < 0.35f);
    }

    /// <summary>
    /// A new direction has just two steps to reach the judge, so it must not wait for a later
    /// regular report.
    /// </summary>
    [Fact]
    public void A_turn_is_told_at_once()
    {
        var match = StartDuel();
        foreach (var angle in (float[])[0, 90, 270])
        {
            Walk(match.Clients[0], angle);
            match.Step();
            match.Step();
            Assert.Equal(angle, match.Judge.Core.Players[0].FacingAngle.ToAngle());
            match.Run(0.11);
        }
    }

    [Fact]
    public void A_buff_in_a_snapshot_lasts_until_its_end()
    {
        const int Superman = 4001011;
        var match = StartDuel();
        // Moves the match clock far from its start, so that an end counted from the wrong moment
        // would miss by much more than 2 ms.
        match.Run(30);
        var ann = match.Judge.Core.Players[0];
        match.Judge.Core.Events.SendEvent(new EffectOfSkillEventData(0, Superman, 1, ann.TargetCoord, Simulation.Skills.ScopeAreaData.EmptyAreaData));
        match.Clients.Add(new(AddClubMate("Cid"), World.Time));
        match.Clients[2].Connection.Send(new CSWatchMatch { target_openid = Ann.OpenId });
        match.UntilPlaying();
        match.Run(1);
        var seen = match.Clients[2].Core!.Players[0].AbnormalityContainers;
        // Has to come first, because Assert.All passes on an empty list.
        Assert.NotEmpty(seen);
        // The cast to long lets the difference go below zero instead of wrapping.
        Assert.All(seen, buffs => Assert.InRange(ann.AbnormalityContainers[0].ExpireTimestamp - (long)buffs.ExpireTimestamp, -2, 2));
        // The client needs the skill to see who hunts, and who flies as a bomb.
        Assert.All(seen.SelectMany(static buffs => buffs.Abnormalities), static buff => Assert.Equal(Superman, buff.InvokedSkillId));
    }

    [Fact]
    public void A_late_player_gets_the_pops_so_far_the_owners_of_traps_and_the_buffs_that_end_early()
    {
        const int Superman = 4001011;
        var match = StartDuel();
        var (judge, bob) = (match.Judge.Core, match.Judge.Core.Players[1]);
        var trap = SkillTable.Get()!.Rows.First(row => SkillObjectTable.GetTableRow(row.ObjectID).GetObjectType() == ESkillObjectType.kTack);
        // The trap, the buff and the pop count exist before Cid joins, so he can know them only
        // from what he is sent on joining.
        judge.PerformProjectileOrInstalledObject(new() { Owner = bob, FromCoord = bob.TargetCoord, BuffActivatorList = [], SkillData = trap, MaxIndex = 1 });
        judge.Events.SendEvent(new EffectOfSkillEventData(1, Superman, 1, bob.TargetCoord, Simulation.Skills.ScopeAreaData.EmptyAreaData));
        bob.KillCount = 3;
        match.Clients.Add(new(AddClubMate("Cid"), World.Time));
        match.Clients[2].Connection.Send(new CSWatchMatch { target_openid = Ann.OpenId });
        match.UntilPlaying();
        var core = match.Clients[2].Core!;
        Assert.Equal(3, core.Players[1].KillCount);
        Assert.Equal(core.Players[1], Assert.Single(core.GetTileObjects<SkillTrapObject>()).Owner);
        Assert.NotEmpty(core.Players[1].AbnormalityContainers);
        // Ends the buffs on the judge ahead of their time. The client has to be told, as waiting
        // for the end it knows would take longer than the 0.2 seconds below.
        bob.AbnormalityContainers.ForEach(buffs => buffs.ForceProceedNextSkill());
        match.Run(0.2);
        Assert.Empty(core.Players[1].AbnormalityContainers);
    }

    /// <summary>
    /// Both bonuses last 3000 ms and Cid has to be in the match within a second, so they still run
    /// when the speeds are compared. The run of 4 seconds then outlasts them, and his client must
    /// end them by itself.
    /// </summary>
    [Fact]
    public void A_late_player_sees_the_speed_after_a_return_or_a_rescue_until_it_ends()
    {
        var match = StartDuel();
        var (judge, usual) = (match.Judge.Core, Speeds(match.Judge.Core));
        judge.Players[0].ApplySpawnBuffs(judge.CurrentTimestamp + 3000);
        judge.Players[1].ApplySaveBonus(judge.CurrentTimestamp + 3000);
        match.Clients.Add(new(AddClubMate("Cid"), World.Time));
        match.Clients[2].Connection.Send(new CSWatchMatch { target_openid = Ann.OpenId });
        match.Until(() => match.Clients[2].Core is { HasStarted: true }, 1);
        // Shows that the bonuses still work on the judge. If they had ended, equal speeds would
        // say nothing about the snapshot.
        Assert.True(Speeds(judge)[0] > usual[0] && Speeds(judge)[1] > usual[1]);
        Assert.Equal(Speeds(judge), Speeds(match.Clients[2].Core!));
        match.Run(4);
        Assert.Equal(usual, Speeds(match.Clients[2].Core!));

        static float[] Speeds(GameCore core) => [.. core.Players.Select(static player => player.Speed)];
    }

    [Fact]
    public void A_late_player_sees_flying_things_where_they_are()
    {
        var match = StartDuel();
        var (judge, bob) = (match.Judge.Core, match.Judge.Core.Players[1]);
        var skill = SkillTable.Get()!.Rows.First(row => SkillObjectTable.GetTableRow(row.ObjectID).GetObjectType() == ESkillObjectType.kProjectile);
        // Clears Bob's row so that nothing stops the projectile before Cid sees it. It flies
        // towards the farther side for the same reason.
        foreach (var tile in judge.Tiles.Where(tile => tile.Coordinate.Y == bob.TargetCoord.Y))
            judge.RemoveAllTileObjects(tile.Coordinate);
        match.Run(0.1);
        judge.PerformProjectileOrInstalledObject(new()
        {
            UID = 5, Owner = bob, FromCoord = bob.TargetCoord, ToDir = bob.TargetCoord.X > 5 ? EDirectionType.kLeft : EDirectionType.kRight,
            BuffActivatorList = [], SkillData = skill, MaxIndex = 1, InvokeTimestamp = judge.CurrentTimestamp,
        });
        // The projectile must be well on its way before Cid joins, otherwise a client that starts
        // it afresh at Bob's place would pass too.
        match.Run(0.25);
        match.Clients.Add(new(AddClubMate("Cid"), World.Time));
        match.Clients[2].Connection.Send(new CSWatchMatch { target_openid = Ann.OpenId });
        match.Until(() => match.Clients[2].Core is { HasStarted: true }, 1);
        Assert.Equal(Assert.Single(judge.ProjectileList).CurrentPos.X, Assert.Single(match.Clients[2].Core!.ProjectileList).CurrentPos.X, 1f);
    }

    /// <summary>
    /// If a sample is negative, all are shifted up until the lowest is 0: -5 and 5 become 0 and 10,
    /// with a mean of 5. Samples without a negative one stay as they are.
    /// </summary>
    [Theory]
    [InlineData(new[] { 10, 20, 30 }, 10, 30, 20)]
    [InlineData(new[] { -5, 5 }, 0, 10, 5)]
    public void Latency_is_reported_without_repeats_and_never_below_zero(int[] samples, int min, int max, int mean)
    {
        var statistics = new UDPLatencyStatistics();
        foreach (var (i, sample) in samples.Index())
        {
            statistics.AddDiffMs(sample, (uint)i + 1);
            // Repeats the sequence number with a value that would spoil the maximum. It must not
            // enter the figures, yet it counts as received, which is why the total is twice the
            // number of samples.
            statistics.AddDiffMs(999, (uint)i + 1);
        }
        statistics.StopStatistics();
        // A second stop must not add another record.
        statistics.StopStatistics();
        var record = Assert.Single(statistics.LatencyDataList).ToRecord();
        Assert.Equal((min, max, mean), (record.min_ms, record.max_ms, record.avg_ms));
        Assert.Contains($"RecvUDPTotalCount {2 * samples.Length}", statistics.PrintAllData());
    }
}
