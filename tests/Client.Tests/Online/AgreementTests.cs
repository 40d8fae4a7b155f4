/*
 * Plays matches between a judge, whose core decides, and clients connected over a simulated
 * network, then compares their boards. A test starts a match with Start or StartDuel, changes the
 * judge's core directly or sends input events to a client's core, lets simulated time pass with
 * Run, Step or Until, and checks the clients through AssertAgreement or a narrower comparison.
 * Messages take time to travel, so time has to run between an action and its check. The sweep over
 * skills gathers faults from TryOut instead of asserting at once, so a single run reports on all
 * the skills it tries.
 */
using System.Numerics;
using System.Text;
using Kiv.Client.Match;
using Kiv.Client.Models;
using Kiv.Common;
using Kiv.Journeys.Online;
using Kiv.Protocol;
using Kiv.Server;
using Kiv.Simulation.Board;
using Kiv.Simulation.Buffs;
using Kiv.Simulation.Events;
using Kiv.Simulation.Movement;
using Kiv.Simulation.Players;
using Kiv.Simulation.Referee;
using Kiv.Simulation.Skills;
using Kiv.Simulation.World;
using Kiv.Tables.Skills;
using Xunit;
using static Kiv.Protocol.GameMode;

namespace Kiv.Client.Tests.Online;

/// <summary>Clients receive only the judge's results. These tests check that their boards end up exactly like the judge's.</summary>
public sealed class AgreementTests : OnlineTest
{
    [Theory]
    [InlineData(GM_21_STANDARD_2V2)]
    [InlineData(GM_AI_HARD)]
    [InlineData(GM_CLOVER)]
    [InlineData(GM_ZOREVURO)]
    [InlineData(GM_ZOREVURO_COOP)]
    [InlineData(GM_WORM)]
    [InlineData(GM_FLAG)]
    [InlineData(GM_JUGGERNAUT)]
    [InlineData(GM_21_INDIV_SURVIVAL_16)]
    [InlineData(GM_21_TEAM_EAT_DUMPLING)]
    [InlineData(GM_21_BOUNTY_3V3)]
    [InlineData(GM_21_ELIMINATION_3V3)]
    [InlineData(GM_21_ZOMBIE)]
    [InlineData(GM_SCORING_TEAM)]
    public void Players_a_late_observer_and_the_replay_end_as_the_judge_does(GameMode mode)
    {
        var watcher = new MatchClient(AddClubMate("Cid"), World.Time);
        SpoilTheLine();
        var match = Start(mode, seconds: 70);
        match.UntilPlaying();
        match.Run(8);
        // The watcher asks to watch after eight seconds of play, so it has to catch up on what it
        // missed. Adding it to match.Clients includes it in the comparison at the end.
        watcher.Connection.Send(new CSWatchMatch { target_openid = Bob.OpenId });
        match.Clients.Add(watcher);
        match.UntilOver();

        Assert.All(match.Clients, client => AssertAgreement(match, client.Core!));
        Assert.Null(watcher.Core!.MyPlayer);
        AssertAgreement(match, Replay(match));
        // A rank's Score includes the win bonus, while the results sent to clients keep the two
        // apart. A rank with Score 120 and WinBonus 20 must therefore arrive as (100, 20). The "is
        // var" pattern matches whatever it is given and only names the result, so the default
        // branch is not taken.
        Assert.All(match.Judge.Ranks, rank => Assert.Equal((rank.Score - rank.WinBonus, rank.WinBonus),
            watcher.Result!.results[(int)rank.Player.UID] is var result ? ((int)result.mode_score, result.win_bonus_score) : default));
    }

    [Fact]
    public void A_late_observer_learns_which_boxes_were_hit_and_who_carries_the_flag()
    {
        var watcher = new MatchClient(AddClubMate("Cid"), World.Time);
        var match = StartDuel(mode: GM_21_TEAM_EAT_DUMPLING);
        // More than one HP is needed, so that a single hit leaves the box standing but damaged.
        var box = match.Judge.Core.GetTileObjects<TileObject>().First(thing => thing.HP > 1);
        box.OnBurst(1);
        match.Judge.Core.Players[1].SetFlag(true);
        watcher.Connection.Send(new CSWatchMatch { target_openid = Bob.OpenId });
        match.Clients.Add(watcher);
        match.Until(() => watcher.Core != null);
        // The callbacks can be registered only once the watcher's core exists, and the events are
        // expected in the second that follows. Comparing with lists of one element also catches a
        // box or carrier that is reported twice or wrongly.
        List<uint> hit = [];
        watcher.Core!.Events.RegisterEventCallback<TileObjectChangeEventData>(change =>
        {
            if (change.ChangeType == ETileObjectChange.kBurst)
                hit.Add(change.TileObj.UID);
        });
        List<uint> carriers = [];
        watcher.Core.Events.RegisterEventCallback<PlayerFlagStateChangedEventData>(carrier => carriers.Add(carrier.Player.UID));
        match.Run(1);
        Assert.Equal([box.UID], hit);
        Assert.Equal([match.Judge.Core.Players[1].UID], carriers);
    }

    [Fact]
    public void A_late_observer_learns_how_long_the_king_has_reigned()
    {
        var watcher = new MatchClient(AddClubMate("Cid"), World.Time);
        var match = Start(GM_JUGGERNAUT, seconds: 120);
        match.Until(() => match.Judge.Core.Players.Exists(player => player.HasPolymorphBuff));
        // The reign is at least three seconds old when the watcher joins. A client that counted
        // from its own arrival would get a later start than the judge.
        match.Run(3);
        watcher.Connection.Send(new CSWatchMatch { target_openid = Bob.OpenId });
        match.Clients.Add(watcher);
        match.Until(() => watcher.Core != null);
        Assert.Equal(StartOfReign(match.Judge.Core), StartOfReign(watcher.Core!));

        static uint StartOfReign(GameCore core) => core.Players.Find(player => player.HasPolymorphBuff)!
            .AbnormalityContainers.Find(buffs => buffs.HasAbnormalityType(EBuffType.kPolymorph))!.StartTimestamp;
    }

    [Fact]
    public void In_tag_clients_hear_whose_catch_it_was()
    {
        var match = Start(GM_21_ZOMBIE);
        match.UntilPlaying();
        // Both lists are still empty here and are filled by callbacks as the match goes on, so
        // they have to be set up before anybody is caught.
        var (judged, heard) = (Catches(match.Judge.Core), Catches(match.Clients[0].Core!));
        HashSet<ScoreChangeReason> reasons = [];
        match.Clients[0].Core!.Events.RegisterEventCallback<ScoreInfoEventData>(scores => reasons.Add(scores.ScoreChangeReason));
        // It is chance whom the hunters catch by themselves, so the test puts a player beside a hunter.
        var players = match.Judge.Core.Players.FindAll(player => !match.Clients.Exists(client => client.Core!.MyPlayer?.UID == player.UID));
        // The code below takes for granted that there is a hunter, so the match first runs until
        // one exists. The prey comes from the players whom no client controls.
        match.Until(() => match.Judge.Core.Players.Exists(player => player.HasZombiePolymorphBuff));
        match.Until(() =>
        {
            var hunter = match.Judge.Core.Players.Find(player => player.HasZombiePolymorphBuff)!;
            var prey = players.Find(player => !player.HasZombiePolymorphBuff)!;
            // The prey is put beside the hunter again at each check until the judge or the client
            // has recorded a catch, since one placement need not lead to one. After that only the
            // client's message is awaited.
            if (heard.Count == 0 && judged.Count == 0)
                match.Judge.Core.PerformSetPlayerPosition(prey, hunter.Position, prey.FacingAngle, stopped: true, ignorePass: true);
            return heard.Count > 0;
        }, seconds: 40);
        Assert.Equal(judged[0], heard[0]);
        // The score event may come later than the catch, so it gets up to one more second.
        match.Until(() => reasons.Contains(ScoreChangeReason.SCR_BITE), seconds: 1);

        static List<(uint, uint)> Catches(GameCore core)
        {
            List<(uint, uint)> catches = [];
            core.Events.RegisterEventCallback<PlayerTurnedIntoPolymorphEventData>(turned =>
            {
                // Where contributor and target are the same player, nobody was caught, so the
                // event is left out.
                if (turned.Contributor != turned.TargetPlayer)
                    catches.Add((turned.Contributor!.UID, turned.TargetPlayer.UID));
            });
            return catches;
        }
    }

    /// <summary>
    /// The client is notified of the push only after the item has landed. On the judge's board, the block was there first.
    /// </summary>
    [Theory]
    [InlineData(-0.05f, true)]
    [InlineData(0.05f, false)]
    public void A_block_pushed_as_an_item_lands_leaves_all_with_the_same_board(float pushedAfter, bool isItemKept)
    {
        // The latency of 120 ms is longer than the 50 ms by which the first case pushes ahead of
        // the landing, so that push is still under way when the item lands.
        World.Network.Latency = TimeSpan.FromMilliseconds(120);
        var match = StartDuel(order => order with { Duration = 12 });
        var judge = match.Judge.Core;
        // The push needs a breakable block with a passable, empty cell to its right. As that cell
        // holds nothing at first, an item found there at the end is the one dropped by the plane.
        var from = judge.Tiles.First(tile => tile.Find<TileObject>() is { CanBreak: true }
            && judge.TileAt(tile.Coordinate.Offset(EDirectionType.kRight)) is { CanPass: true } next && !next.Objects.Any());
        var to = judge.TileAt(from.Coordinate.Offset(EDirectionType.kRight))!;
        judge.Events.SendEvent(new AirPlaneStartEventData([new(ItemObject.PowerItemID, to.Coordinate, judge.CurrentTime + 1)], judge.CurrentTimestamp));
        // The item is dropped one second from now and then falls. The duration of the fall is in
        // milliseconds and CurrentTime in seconds, hence the division.
        var landing = judge.CurrentTime + 1 + judge.InGame.AirplaneItemDropDurationInMs / 1000f;
        match.Until(() => judge.CurrentTime >= landing + pushedAfter);
        judge.PerformTileObjectPush(from.Find<TileObject>()!, from, to, EDirectionType.kRight, judge.CurrentTimestamp);
        match.UntilOver();
        Assert.Equal(isItemKept, to.Find<ItemObject>() != null);
        Assert.All(match.Clients, client => AssertAgreement(match, client.Core!));
    }

    /// <summary>Most buffs can't reach a trapped player, so the order of the two matters.</summary>
    [Fact]
    public void A_level_lost_just_before_a_trap_is_lost_everywhere()
    {
        const int StinkBomb = 2022011, LoseBubble = 60400;
        var match = StartDuel();
        var (judge, player) = (match.Judge.Core, match.Judge.Core.Players[0]);
        // The level is raised by hand on the judge's board and on both clients'. Raised on the
        // judge's alone, it would leave the clients with nothing to lose.
        player.BubbleLevel = match.Clients[0].Core!.Players[0].BubbleLevel = match.Clients[1].Core!.Players[0].BubbleLevel = player.MinBubbleLevel + 1;
        var effect = new EffectOfSkillEventData(1, StinkBomb, 1, player.TargetCoord, ScopeAreaData.EmptyAreaData);
        // No step runs between the buff and the trap, so both fall into the same frame and only
        // their order shows that the buff came while the player was still free.
        BuffActivator.Create(judge, judge.Players[1], SkillTable.GetTableRow(StinkBomb)!, effect, EBuffGroupType.kGroup1)
            .BeginNamedBuffs(judge, judge.Players[1], player, [LoseBubble], judge.CurrentTimestamp);
        player.SetCapturedTime(5000);
        judge.ChangePlayerStateForcibly<Player.PlayerInBalloonState>(player);
        match.Run(1);
        Assert.All(match.Clients, client => Assert.Equal((true, player.MinBubbleLevel),
            (client.Core!.Players[0].IsInBalloonState, client.Core.Players[0].BubbleStatLevel)));
    }

    [Fact]
    public void After_a_ride_a_player_without_a_super_skill_has_none_again_on_every_board()
    {
        const int Ostrich = 3058;
        // All skill IDs are zero, so a SuperSkillId above zero on a client's board shows that the
        // ride has reached it. The wait below relies on this.
        var match = StartDuel(order => order with
        {
            Duration = 20, Seats = [.. order.Seats.Select(seat => seat with { Player = seat.Player with { Skills = new(0, 0, 0, 0) } })],
        });
        var rider = match.Judge.Core.Players[0];
        rider.SetVehicle(Vehicle.Create(ItemObject.GetVehicleID(Ostrich), Ostrich, invokedSkillId: 0));
        match.Until(() => match.Clients.TrueForAll(client => client.Core!.Players[0].SuperSkillId > 0), seconds: 5);
        rider.Role!.ProceedNext<Player.PlayerOutVehicleState>();
        match.UntilOver();
        Assert.All(match.Clients, client => AssertAgreement(match, client.Core!));
    }

    [Fact]
    public void Every_skill_gives_the_same_buffs_everywhere_costs_the_same_and_lets_its_user_go()
    {
        SpoilTheLine();
        using var game = new ClientHost();
        var faults = new List<string>();
        // The "or" belongs to the pattern, so SkillAvailable is required of super skills and
        // normal skills alike.
        foreach (var skill in SkillDescriptionTable.Get()!.Rows.Where(row => row.SkillAvailable
            && row.GetSkillClassType() is ESkillClassType.kSuperSkill or ESkillClassType.kNormalSkill))
        {
            var button = skill.GetSkillClassType() == ESkillClassType.kSuperSkill ? EInputType.kSuperSkillButton : EInputType.kNormalSkill01Button;
            // The skill has to sit in the slot that its button triggers. A super skill is passed
            // as the first argument; for a normal skill that argument is 0 and the ID goes into
            // BasicSkillId01.
            var skills = GameCore.StSkillConfig.CreateForTraining(button == EInputType.kSuperSkillButton ? skill.ID : 0, 0, 0, 0);
            skills = button == EInputType.kSuperSkillButton ? skills : skills with { BasicSkillId01 = skill.ID };
            var match = StartDuel(order => order with
            {
                Duration = 20, Seats = [.. order.Seats.Select(seat => seat with { Player = seat.Player with { Skills = skills } })],
            });
            // TryOut counts down from these nine tickets, so the number here and the 9 in its
            // ticket check must change together.
            GiveTickets(skill.ID, 9);
            // TryOut is an iterator, so its match advances only while AddRange enumerates it. The
            // skill ID in front tells the faults apart in the joined message.
            faults.AddRange(TryOut(match, button, skill.ID).Select(fault => $"{skill.ID}: {fault}"));
        }
        Assert.True(faults.Count == 0, string.Join('\n', faults));
    }

    /// <summary>The server sends the buffs of an item. A client that also gives them itself has them twice.</summary>
    [Theory]
    [InlineData(3016)]
    [InlineData(3017)]
    [InlineData(3025)]
    [InlineData(3026)]
    [InlineData(ItemObject.VaccineItemID)]
    public void An_item_gives_its_buffs_once_on_every_board(int item)
    {
        var match = StartDuel();
        var judge = match.Judge.Core;
        judge.InjectItem(item, judge.Players[0].TargetCoord);
        match.Run(1);
        // Without this check the comparison below would also pass if the item had given nobody a
        // buff.
        Assert.NotEmpty(judge.Players[0].AbnormalityContainers);
        Assert.All(match.Clients, client => Assert.Equal(Buffs(judge), Buffs(client.Core!)));
    }

    /// <summary>
    /// The server has cut the skill before its next step, but by the client's clock the first step was already over. So the client waits for
    /// the next one.
    /// </summary>
    [Fact]
    public void A_heat_wave_at_the_end_of_a_wind_up_holds_nobody()
    {
        const int HushHush = 1011011, HeatWave = 1028011;
        World.Network.Latency = TimeSpan.FromMilliseconds(50);
        var match = StartDuel(order => order with
        {
            Seats = [.. order.Seats.Select(seat => seat with
            {
                Player = seat.Player with { Skills = GameCore.StSkillConfig.CreateForTraining(seat.Slot == 0 ? HushHush : HeatWave, 0, 0, 0) },
            })],
        });
        var (judge, me) = (match.Judge.Core, match.Clients[0].Core!.MyPlayer!);
        // Both super skills have to be ready first, because the two presses below must follow each
        // other at a fixed interval.
        match.Until(() => judge.Players.TrueForAll(player => player.CanUseSkill(player.SuperSkillId) == PlayerResultType.kSuccess));
        judge.PerformSetPlayerPosition(judge.Players[1], me.Position, StFacingAngle.Down, stopped: true, ignorePass: true);
        match.Run(0.3);
        Press(match.Clients[0].Core!);
        // Fourteen frames at 60 a second, about 0.23 s, bring the second press to the end of the
        // first skill's wind-up. A change to the latency or to the timing of either skill can move
        // it out of that moment.
        match.Run(14 / 60.0);
        Press(match.Clients[1].Core!);
        match.Run(2);
        // The first value is read from the first player's own client, which could be left waiting
        // for a step that doesn't come. The second is read from the judge, where the cut skill
        // must not have silenced the rival.
        Assert.Equal((true, false), (me.CanMove, judge.Players[1].HasSilenceBuff));

        static void Press(GameCore core)
        {
            var me = core.MyPlayer!;
            core.Events.SendEvent(new UserSkillButtonDownEventData(me.UID, EInputType.kSuperSkillButton, me.SuperSkillId, 0));
            core.Events.SendEvent(new UserSkillButtonUpEventData(me.UID, EInputType.kSuperSkillButton, me.SuperSkillId, null));
        }
    }

    [Fact]
    public void A_rain_cloud_is_over_for_everybody_when_it_has_rained()
    {
        const int RainCloud = 1029011, Rain = 1029015;
        World.Network.Latency = TimeSpan.FromMilliseconds(20);
        var match = StartDuel(order => order with
        {
            Seats = [.. order.Seats.Select(static seat => seat with
            {
                Player = seat.Player with { Skills = GameCore.StSkillConfig.CreateForTraining(RainCloud, 0, 0, 0) },
            })],
        });
        var me = match.Clients[0].Core!.MyPlayer!;
        // The order matters. The rain is pressed with the same button as the cloud, after the
        // cloud has been cast, and each skill is waited for until the client itself finds it
        // usable.
        foreach (var skill in (int[])[RainCloud, Rain])
        {
            match.Until(() => me.CanUseSkill(skill) == PlayerResultType.kSuccess, seconds: 10);
            match.Run(0.1);
            me.CoreLogic!.Events.SendEvent(new UserSkillButtonDownEventData(me.UID, EInputType.kSuperSkillButton, skill, 0));
            me.CoreLogic.Events.SendEvent(new UserSkillButtonUpEventData(me.UID, EInputType.kSuperSkillButton, skill, null));
        }
        // No time has run since the last press, so this shows that there was a cloud to end.
        // Otherwise the check after 0.2 s could pass without one ever having appeared.
        Assert.True(me.HasRainCloudBuff);
        match.Run(0.2);
        Assert.All(match.Clients, client => Assert.Equal((false, true), (client.Core!.Players[0].HasRainCloudBuff, me.CanPutBubble)));
    }

    /// <summary>The client's run ends a moment before the judge's, so it asks for the warp while the judge is just granting it.</summary>
    [Fact]
    public void Who_runs_onto_a_swirl_at_the_edge_comes_out_at_its_exit()
    {
        const int SeaWrecks = 13, Stampede = 1012011;
        var match = StartDuel(order =>
        {
            (order.Room.map_id, order.Room.map_hash) = (SeaWrecks, MatchMaps.HashOf(SeaWrecks));
            var skills = GameCore.StSkillConfig.CreateForTraining(Stampede, 0, 0, 0);
            return order with { Seats = [.. order.Seats.Select(seat => seat with { Player = seat.Player with { Skills = skills } })] };
        });
        var (judge, core) = (match.Judge.Core, match.Clients[0].Core!);
        // Clears column 7, down which the player will run. The start at (7.5, 3.5) is the centre
        // of its cell in row 3.
        for (var row = 0; row < judge.Height; row++)
            judge.RemoveAllTileObjects(new(7, row));
        match.Until(() => judge.Players[0].CanUseSkill(Stampede) == PlayerResultType.kSuccess);
        judge.PerformSetPlayerPosition(judge.Players[0], new Vector2(7.5f, 3.5f), StFacingAngle.Down, stopped: true, ignorePass: true);
        match.Run(0.5);
        core.MyPlayer!.SetFacingAngleForce(StFacingAngle.Down);
        core.Events.SendEvent(new UserSkillButtonDownEventData(0, EInputType.kSuperSkillButton, Stampede, 0));
        core.Events.SendEvent(new UserSkillButtonUpEventData(0, EInputType.kSuperSkillButton, Stampede, null));
        match.Run(4);
        // A run straight down can't leave column 7, so column 9 on both boards means that the warp
        // was taken and that the client agrees.
        Assert.Equal((9, 9), (judge.Players[0].TargetCoord.X, core.MyPlayer.TargetCoord.X));
    }

    /// <summary>The judge learns only from the client whether the rider runs on, so it must not stop them meanwhile.</summary>
    [Fact]
    public void Rivals_never_see_a_rider_stand_still_who_runs_on_after_a_dash()
    {
        const int Ostrich = 1017011;
        World.Network.Latency = TimeSpan.FromMilliseconds(60);
        var match = StartDuel(order => order with
        {
            Seats = [.. order.Seats.Select(seat =>
                seat with { Player = seat.Player with { Skills = GameCore.StSkillConfig.CreateForTraining(Ostrich, 0, 0, 0) } })],
        });
        var (judge, core, seen) = (match.Judge.Core, match.Clients[0].Core!, match.Clients[1].Core!.Players[0]);
        // Clears row 4 over its whole width, so that no block stops the rider and is mistaken for
        // a halt.
        for (var column = 0; column < judge.Width; column++)
            judge.RemoveAllTileObjects(new(column, 4));
        judge.PerformSetPlayerPosition(judge.Players[0], new Vector2(0.5f, 4.5f), StFacingAngle.Right, stopped: true, ignorePass: true);
        match.Until(() => judge.Players[0].CanUseSkill(Ostrich) == PlayerResultType.kSuccess);
        Press();
        match.Run(1);
        Walk(match.Clients[0], 90);
        match.Run(0.4);
        // This press comes while the player is already walking, so the direction is still held
        // when the dash ends.
        Press();
        match.Run(0.3);
        var still = 0;
        // Counts the frames in which the rider stays at exactly the same X on the rival's board.
        // The count isn't reset when the rider moves on, so separate halts add up, and two such
        // frames are tolerated in all. The loop ends two cells before the right edge, where
        // standing still would be no fault.
        while (core.MyPlayer!.Position.X < judge.Width - 2)
        {
            var last = seen.Position.X;
            match.Step();
            still += seen.Position.X == last ? 1 : 0;
        }
        Assert.InRange(still, 0, 2);

        void Press()
        {
            core.Events.SendEvent(new UserSkillButtonDownEventData(0, EInputType.kSuperSkillButton, core.MyPlayer!.SuperSkillId, 0));
            core.Events.SendEvent(new UserSkillButtonUpEventData(0, EInputType.kSuperSkillButton, core.MyPlayer.SuperSkillId, null));
        }
    }

    /// <summary>
    /// Turns the super skill and buff IDs of the players into a text that can be compared between
    /// boards. The IDs are sorted, so the order in which buffs arrived doesn't matter, but
    /// duplicates stay: a buff given twice reads "5: 7 7" instead of "5: 7". IDs of zero or less
    /// are left out.
    /// </summary>
    private static string Buffs(GameCore core) => string.Join(" | ", core.Players.Select(player => $"{player.SuperSkillId}: "
        + string.Join(' ', player.AbnormalityContainers.SelectMany(buffs => buffs.Abnormalities).Select(buff => buff.BuffID).Where(id => id > 0).Order())));

    /// <summary>
    /// Sets the count in the server's inventory and in the client's own, because TryOut later
    /// checks both against the same starting number.
    /// </summary>
    private void GiveTickets(int skillId, int count)
    {
        World.Server.Run(call => call.Find(Ann.OpenId)!.Inventory.Edit(skillId).Count = count);
        DataManager.Inventory.UpdateItem(new() { item = new() { item_id = skillId, item_count = count } });
    }

    private int CountTickets(int skillId)
    {
        var count = 0;
        World.Server.Run(call => count = call.Find(Ann.OpenId)!.Inventory.Count(skillId));
        return count;
    }

    /// <summary>
    /// Tries one skill in a duel that has already started and yields a line for each fault. It puts
    /// the rival beside the caster, uses the skill once while watching the buffs, presses three
    /// more times, and finally compares uses, tickets and whole boards. The caller must enumerate
    /// it to the end, since the later checks and the rest of the match run only then.
    /// </summary>
    private IEnumerable<string> TryOut(WiredMatch match, EInputType button, int skillId)
    {
        var (judge, core) = (match.Judge.Core, match.Clients[0].Core!);
        var (caster, rival) = (judge.Players[0], judge.Players[1]);
        match.Run(3);
        foreach (var block in judge.TilesAround(caster.TargetCoord, 3).Where(tile => tile.Objects.Any(thing => thing.CanBreak)))
            judge.RemoveAllTileObjects(block.Coordinate);
        match.Run(0.3);
        // The rival goes to the first passable neighbouring cell and the caster is turned that
        // way, so a skill with a direction has somebody to hit. First throws if there is no such
        // cell, which is one reason to clear the breakable blocks beforehand.
        var way = DirectionExtension.FourDirections.ToArray().First(way => judge.TileAt(caster.TargetCoord.Offset(way))?.CanPass == true);
        judge.PerformSetPlayerPosition(rival, caster.TargetCoord.Offset(way).Center, StFacingAngle.Down, stopped: true, ignorePass: true);
        core.MyPlayer!.SetFacingAngleForce(StFacingAngle.FromDirectionType(way));
        match.Run(1);
        BringAbout(SkillTable.GetTableRow(skillId)!.GetSkillConditionType(), match);
        var isCast = false;
        // Listens on the rival's client, so isCast shows that the cast got past the judge to
        // another player. It must be registered before the press.
        match.Clients[1].Core!.Events.RegisterEventCallback<CastedSkillEventData>(casts => isCast |= casts.CastedDataList.Any(cast => cast.SkillId == skillId));
        // For a super skill this stays null, which skips the ticket check at the end.
        var cost = button == EInputType.kSuperSkillButton ? null : new SkillPurse(core, core.MyPlayer).Charge(skillId, isFree: false);
        // Asked before the press, because using the skill can change the answer. It only decides
        // how a missing cast is worded: lost on the way, or not usable at all.
        var isUsable = caster.CanUseSkill(skillId) == PlayerResultType.kSuccess;
        core.Events.SendEvent(new UserSkillButtonDownEventData(0, button, skillId, 0));
        match.Run(0.8);
        core.Events.SendEvent(new UserSkillButtonUpEventData(0, button, skillId, rival.TargetCoord));
        // Messages arrive late, so a client's board may differ from the judge's for a moment, but not for longer.
        var wrongFor = 0;
        for (var frame = 0; frame < 9 * 60; frame++)
        {
            match.Step();
            var wrong = match.Clients.Select(client => Buffs(client.Core!)).FirstOrDefault(buffs => buffs != Buffs(judge));
            // Counts frames in a row in which some client differs from the judge, and starts again
            // at zero once all agree. A fault is reported at exactly 40 frames, two thirds of a
            // second at 60 a second, so one lasting difference yields one line and not hundreds.
            wrongFor = wrong == null ? 0 : wrongFor + 1;
            if (wrongFor == 40)
                yield return $"the judge has {Buffs(judge)}, a client {wrong}";
        }
        if (!isCast)
            yield return isUsable ? "the rival never saw it" : "it could not be used";
        // A caster who is held on the judge's board as well is no fault; only a client that holds
        // them longer than the judge is.
        if (caster.CanMove && !match.Clients.TrueForAll(client => client.Core!.Players[0].CanMove))
            yield return "its user is held";
        if (Vector2.Distance(caster.Position, core.MyPlayer.Position) > 0.1f)
            yield return "its user is elsewhere";
        // The second press uses some skills again and sets others off. For the rest it comes too early.
        for (var press = 0; press < 3; press++)
        {
            core.Events.SendEvent(new UserSkillButtonDownEventData(0, button, skillId, 0));
            core.Events.SendEvent(new UserSkillButtonUpEventData(0, button, skillId, rival.TargetCoord));
            match.Run(0.8);
        }
        // Skills that a vehicle or a whirlpool has replaced come back.
        caster.RideOff();
        caster.RemoveAllInstalledTileObject(button);
        match.Run(1);
        var (judged, own) = (caster.PlayerSkillStatusInfos.GetValueOrDefault(skillId), core.MyPlayer.PlayerSkillStatusInfos.GetValueOrDefault(skillId));
        // If neither side has an entry, the counts are both null and nothing is reported. If only
        // one has, the counts differ. So own exists by the time the ready times are compared, and
        // these may be 0.01 apart.
        if (judged?.UseCount != own?.UseCount || judged?.CanUseAfter is { } ready && MathF.Abs(ready - own!.CanUseAfter) > 0.01f)
            yield return $"the judge has {judged}, its user {own}";
        // After three uses, for example, the server's inventory and the user's own display must
        // both show 9 - 3 = 6.
        if (cost != null && (CountTickets(skillId), cost.GetTicketCount()) != (9 - judged!.UseCount, 9 - judged.UseCount))
            yield return $"{judged.UseCount} uses leave {CountTickets(skillId)} of 9 tickets, and its user sees {cost.GetTicketCount()}";
        match.UntilOver();
        foreach (var line in match.Clients.SelectMany(client => match.Disagreements(client.Core!)))
            yield return line;
    }

    /// <summary>Traps the first player or puts them in front of a block, if the skill can only be used then.</summary>
    private static void BringAbout(ESkillConditionType condition, WiredMatch match)
    {
        var (judge, caster) = (match.Judge.Core, match.Judge.Core.Players[0]);
        // For conditions other than those handled here nothing is prepared, and the skill is tried
        // from where the caster stands.
        if (condition is ESkillConditionType.kSelfInBubble or ESkillConditionType.kMyTeamInBubble)
        {
            // The rival is moved away. Otherwise the rival would be trapped too, or pop the first player.
            judge.PerformSetPlayerPosition(judge.Players[1], judge.Tiles.Where(tile => tile.CanPass)
                .MaxBy(tile => Vector2.Distance(tile.Coordinate.Center, caster.Position))!.Coordinate.Center, StFacingAngle.Down, true, ignorePass: true);
            // The caster puts a bubble on their own cell and stays there until it bursts and traps
            // them. The wait looks at the client's board, as the skill is pressed there.
            match.Clients[0].Core!.Events.SendEvent(new UserBubbleButtonDownEventData(0));
            match.Until(() => match.Clients[0].Core!.MyPlayer!.IsInBalloonState, seconds: 5);
            match.Run(0.6);
        }
        else if (condition == ESkillConditionType.kCheckCanJump)
        {
            // Looks for three cells in a row: a passable one to stand on, a breakable block, and a
            // passable one to land on.
            var start = judge.Tiles.First(tile => tile.CanPass && Right(tile, 1)?.Find<TileObject>() is { CanBreak: true } && Right(tile, 2)?.CanPass == true);
            judge.PerformSetPlayerPosition(caster, start.Coordinate.Center, StFacingAngle.Right, stopped: true, ignorePass: true);
            // The client's board is set as well, to the judge's position and facing, so that the
            // client finds the same block in front when it checks the jump.
            match.Clients[0].Core!.PerformSetPlayerPosition(match.Clients[0].Core!.MyPlayer!, caster.Position, StFacingAngle.Right, true, ignorePass: true);
            match.Run(1);
        }

        // Gives null beyond the edge of the board, which the callers above treat as no match.
        Tile? Right(Tile tile, int cells) => judge.TileAt(tile.Coordinate.Offset(EDirectionType.kRight, cells));
    }

    private static RemoteGameCore Replay(WiredMatch match)
    {
        // The first client's recording is serialised and parsed again, so the stored form is
        // tested along with the playback.
        var replayer = new GameReplayContext.Replayer(GameReplayContext.ParseProtobuf(match.Clients[0].Recorder.Publish().SerializeBinary()));
        var core = GameReplayComponent.CreateGame(replayer, Encoding.UTF8.GetString(LocalMatch.ReadMapFile(match.Room.map_id)));
        core.Start(core.PlayStart);
        // The replayer goes first in each turn, so that messages which are due are there before
        // the board moves on. Both must get the same step, or the playback and the board would
        // drift apart.
        while (replayer.Context.HasMessages)
        {
            // Plays the replay four times as fast, with half as many frames.
            replayer.Update(8 / 60f);
            core.Update(8 / 60f);
        }
        core.Finish();
        // An update of zero lets the core act on Finish without moving its time on.
        core.Update(0);
        return core;
    }
}
