/*
 * Drives whole stages of the monster mode step by step and checks the phases, prompts, payouts and
 * saved context that result. Most tests build a Room, act on its hero and monsters, and step the
 * run until a condition holds. Others create an MMRun themselves, or through Start for a named
 * map. Where the hero has to walk, MMBot supplies the input. The nested Server answers inside the
 * request call from Next and Result, so a test must set these before the run reaches the request.
 */
using System.Numerics;
using System.Text.Json;
using Kiv.Protocol;
using Kiv.Simulation.MonsterMode;
using Kiv.Tables.Monster;
using Xunit;

namespace Kiv.Simulation.Tests.MonsterMode;

public class RunTests
{
    /// <summary>
    /// The hero starts at (2, 2), and the two 1s are dummies that must fall before the encounters
    /// begin.
    /// </summary>
    private static readonly string[] Meeting = ["M........", ".........", "..S.A.W.1", ".........", "........1"];

    /// <summary>
    /// The bot plays a chapter from stage index 0 until the context stands at index 10.
    /// </summary>
    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    [InlineData(3)]
    public void Every_stage_ends_and_a_seed_gives_one_run(int chapter)
    {
        TestTables.Load();
        // The result joins the playing time, the state of the random generator and the whole
        // context, so runs that differ in just one of them give different strings.
        string Play(int seed)
        {
            // The seed also picks the character: seeds 0 to 5 play characters 1 to 6.
            var context = MMGameContext.Create(chapter, 1, seed % 12 + 1)!;
            context.PlayerData = context.PlayerData with { HP = 1_000_000, MaxHP = 1_000_000, BaseAD = 120 * chapter };
            var run = new MMRun(context, null, null, Room.Texts, (ulong)seed);
            run.StartNewStage(0);
            var seconds = new MMBot(run).PlayToTheEnd();
            Assert.Equal((EGameLevelResult.kCleared, 10), (run.Level.Result, context.CurrentStageIndex));
            return $"{seconds} {run.Random.State} {JsonSerializer.Serialize(context)}";
        }

        string[] runs = [.. Enumerable.Range(0, 6).Select(Play)];
        Assert.Distinct(runs);
        // Seed 0 is played a second time and must give the same string, down to the generator's
        // state.
        Assert.Equal(runs[0], Play(0));
    }

    /// <summary>
    /// The input stays at its default, so the hits in the first 2 seconds come without the player
    /// doing anything. After 15 seconds the fight must still be going on, with the hero neither
    /// dead nor nearly unhurt.
    /// </summary>
    [Theory]
    [InlineData(1, "1_01")]
    [InlineData(2, "1_02a")]
    [InlineData(2, "1_02b")]
    public void In_the_first_rooms_a_newcomer_hits_at_once_and_has_time_to_read(int stage, string map)
    {
        var run = Start(chapter: 1, stage, map);
        while (run.Level.Time < 2)
            run.Step(default);
        Assert.Contains(run.Level.Monsters, monster => monster.HP < monster.MaxHP);
        while (run.Level.Time < 15)
            run.Step(default);
        Assert.Equal(MMGameLevel.EPhase.Fighting, run.Level.Phase);
        Assert.InRange(run.Level.Player.HP, 250, 600);
    }

    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    [InlineData(3)]
    public void After_the_last_boss_there_is_nothing_left_to_choose(int chapter)
    {
        var run = Start(chapter, stage: 11, $"{chapter}_11");
        // The time limit ends the loop if the stairs never open, and the check of the phase after
        // it then fails.
        while (run.Level.Phase != MMGameLevel.EPhase.StairOpen && run.Level.Time < 60)
        {
            // The loop runs over a copy, because damage may change the level's list of monsters.
            // Damage equal to a monster's own HP is enough to defeat it.
            foreach (var monster in run.Level.Monsters.ToList())
                monster.ApplyDamage(new(monster.HP, EDamageType.kNormal));
            // A defeated monster can stay in the level inside a balloon, so the hero walks towards
            // the first one left, and stands still when the list is empty.
            run.Step(new(run.Level.Monsters is [var trapped, ..] ? run.Level.Player.DirectionTo(trapped) : Vector2.Zero));
            Assert.Null(run.Prompt);
        }
        Assert.Equal(MMGameLevel.EPhase.StairOpen, run.Level.Phase);
    }

    /// <summary>
    /// With a server, the status names the next map. Loading it must fail before the stage index
    /// moves on from 1.
    /// </summary>
    [Fact]
    public void A_missing_map_leaves_the_run_in_the_room_before()
    {
        var run = new Room(server: new Server(), status: new() { map_id = "missing" }).Run;
        Assert.Throws<MMMapException>(run.StartNextStage);
        Assert.Equal(1, run.Context.CurrentStageIndex);
    }

    [Fact]
    public void A_stage_without_a_map_is_refused()
    {
        TestTables.Load();
        var run = new MMRun(MMGameContext.Create(TestTables.ChapterWithoutMap, 1, 1)!, null, null, Room.Texts, seed: 1);
        Assert.Throws<MMMapException>(() => run.StartNewStage(0));
    }

    /// <summary>
    /// The map itself is parsed outside the assertion, so the exception has to come from starting
    /// the stage. The index stays 1 although stage 2 was asked for.
    /// </summary>
    [Fact]
    public void A_faulty_monster_leaves_the_run_in_the_room_before()
    {
        var run = new Room().Run;
        var map = MMMapFile.Parse($"sketch forest {TestTables.Faulty}\nS1.");
        Assert.Contains("kFly", Assert.Throws<MMMapException>(() => run.StartNewStage(2, map: map)).Message);
        Assert.Equal(1, run.Context.CurrentStageIndex);
    }

    [Fact]
    public void A_stage_goes_from_loot_over_a_level_up_and_the_encounters_to_the_stairs()
    {
        // These offers reach the run with the reply to the clear request, not with the status it
        // starts with.
        var server = new Server { Next = new() { angel_spawn = true, devil_spawn = true, devil_addon = 40701, black_market_spawn = true } };
        server.Next.level_up_addons.AddRange([10101, 10201, 10301]);
        server.Next.angel_addons.AddRange([10102, 20201]);
        var room = new Room(Meeting, server: server, status: new());
        var bot = new MMBot(room.Run);
        // This one hit explains "hp 900 hits 1" in the clear request: 1000 - 100 = 900.
        room.Hurt(100);
        room.Level.Monsters.ToList().ForEach(room.Kill);
        room.Until(() => room.Level.Phase == MMGameLevel.EPhase.Looting);
        // The context already holds the 50 Exp when looting begins, while the hero still has 0 and
        // catches up by the time the prompt opens.
        Assert.Equal((0, 50), (room.Hero.Exp, room.Run.Context.PlayerData.Exp));

        room.Until(() => room.Run.Prompt != null);
        Assert.Equal((50, 20, 2), (room.Hero.Exp, room.Run.Context.RedVirir, Assert.IsType<MMLevelUpPrompt>(room.Run.Prompt).Level));
        // A second of walking to the right moves nobody while the prompt is open.
        Assert.Equal(new Vector2(2, 2), room.Play(1, new(Vector2.UnitX)).Hero.Position);
        Assert.Equal(3, room.All<MMNPC>().Count());
        // Answers count from 0, so 1 takes the second add-on, 10201. The 960 HP are the server's
        // figure from its reply.
        room.Run.Answer(1);
        Assert.Equal(960, room.Hero.HP);
        // The windows must come in this order. The bot walks to each, and the stairs stay shut
        // until all three are answered.
        foreach (var window in (Type[])[typeof(MMAngelPrompt), typeof(MMDevilPrompt), typeof(MMBlackMarketPrompt)])
        {
            room.Until(() => room.Run.Prompt != null, bot.Think);
            Assert.IsType(window, room.Run.Prompt);
            Assert.True(room.Level.IsFrozen && !room.Level.Board.HasOpenedStair);
            room.Run.Answer(window == typeof(MMDevilPrompt) ? 1 : 0);
        }
        room.Until(() => room.Level.Result == EGameLevelResult.kCleared, bot.Think);

        Assert.Equal(["clear 2 hp 900 hits 1", "level 10201", "MMO_ANGEL 0", "MMO_DEVIL 1", "MMO_BLACK_MARKET 0"], server.Requests);
        // The add-ons appear in the order of the choices: 10201 from the level-up, 10102 as the
        // angel's first offer, then the devil's 40701.
        Assert.Equal([10201, 10102, 40701], room.Run.Context.PlayerData.AddOnIDs);
        Assert.Equal((800, 1), (room.Run.Context.PlayerData.MaxHP, room.Run.Context.PlayerData.RevivalLife));
    }

    // The keeper comes to the hero's own place or in front of the hero.
    [Theory]
    [InlineData(".....", ".SW..", ".....")]
    [InlineData(".S...", ".....", ".W...")]
    public void The_wheel_is_reported_when_it_opens_and_pays_when_it_stops(params string[] rows)
    {
        // The rewards are 10, 20, 30, 40, 50 and 60. The index counts from 0, so 3 pays 40.
        var server = new Server { Next = new() { roulette_spawn = true, roulette_reward_index = 3 } };
        server.Next.roulette_infos.AddRange(Enumerable.Range(1, 6).Select(i => new PbMMRouletteInfo { reward_value = 10 * i }));
        var room = new Room(rows, server: server, status: new());
        room.Until(() => room.Run.Prompt != null);
        // Index 3 of 6 is half a turn, which fits a range around 8.5. One sector is 0.167 turns
        // wide, so the range stays within half a sector on either side.
        Assert.InRange(Assert.IsType<MMRoulettePrompt>(room.Run.Prompt).TargetRotationCount, 8.43, 8.56);
        // The request has gone out before the prompt is answered, but the reward is not booked
        // yet.
        Assert.Equal(("MMO_ROULETTE 0", 0), (server.Requests[^1], room.Run.Context.RedVirir));
        room.Run.Answer(0);
        Assert.Equal(40, room.Run.Context.RedVirir);
    }

    [Fact]
    public void Empty_offers_and_refusals_let_go()
    {
        // Both encounters are announced without any add-ons or rewards, and the first request,
        // which clears the stage, is refused.
        var server = new Server { Next = new() { angel_spawn = true, roulette_spawn = true }, Result = ErrorCode.EC_MM_RESUME_STAGE_MISMATCH };
        var room = new Room(Meeting, server: server, status: new());
        var bot = new MMBot(room.Run);
        room.Level.Monsters.ToList().ForEach(room.Kill);
        room.Until(() => room.Run.Prompt is MMRefusalPrompt);
        // The result has to change before the answer, since the server replies within the call.
        // Answer 1 lets the run go on; answer 0, at the end, gives it up.
        server.Result = ErrorCode.EC_OK;
        room.Run.Answer(1);
        room.Until(() => server.Requests.Contains("MMO_ANGEL 0"), bot.Think);
        server.Result = ErrorCode.EC_MM_ENCOUNTER_OBJECT_INVALID_TYPE;
        room.Until(() => room.Run.Prompt is MMRefusalPrompt, bot.Think);
        room.Run.Answer(0);
        Assert.True(room.Run.IsOver);
    }

    /// <summary>
    /// The revival restores 1000 HP, takes 200 HP from a dummy two cells away and makes the next
    /// hit do nothing.
    /// </summary>
    [Fact]
    public void A_revival_blasts_the_monsters_around_and_the_next_death_ends_the_run()
    {
        var room = new Room();
        var dummy = room.Add(2);
        room.Hurt(1000);
        Assert.Equal(1, Assert.IsType<MMRevivePrompt>(room.Play(1).Run.Prompt).ReviveCountLeft);
        room.Run.Answer(1);
        Assert.Equal((1000, 0, 200), (room.Hero.HP, room.Hurt(100), dummy.MaxHP - dummy.HP));
        // The second death brings no further prompt: a single step of 0.02 seconds later the level
        // has failed.
        room.Play(2.2f).Hero.ApplyDamage(new(1000, EDamageType.kNormal));
        Assert.Equal(EGameLevelResult.kFailed, room.Play(0.02f).Level.Result);
    }

    /// <summary>
    /// The room has no monsters, so the stairs open by themselves. A hit of 5000 then takes 999 of
    /// 1000 HP and leaves the last one.
    /// </summary>
    [Fact]
    public void With_the_stairs_open_the_stage_cannot_be_lost()
    {
        var room = new Room();
        room.Until(() => room.Level.Phase == MMGameLevel.EPhase.StairOpen);
        Assert.Equal(999, room.Hurt(5000));
        room.Until(() => room.Level.Result != null, new MMBot(room.Run).Think);
        Assert.Equal(EGameLevelResult.kCleared, room.Level.Result);
    }

    [Fact]
    public void A_resumed_run_replays_the_cleared_room_empty_and_offers_the_owed_choice()
    {
        TestTables.Load();
        var saved = MMGameContext.Create(1, 4, 1)!;
        saved.PlayerData = saved.PlayerData with { Level = 3, Exp = 100, HP = 300 };
        var status = new PbMMInGameStatus { map_id = "1_04b", level = 2, exp = 100, max_hp = 700, attack = 130, revive_left = 1 };
        status.apply_addons.Add(new() { add_on_id = 10101, apply_count = 2 });
        status.level_up_addons.AddRange([10101, 10201, 10301]);
        // The trip through JSON stands for saving and loading, so a value that is lost on the way
        // would show here.
        var context = JsonSerializer.Deserialize<MMGameContext>(JsonSerializer.Serialize(saved))!
            .Patch(new() { chapter = 1, stage_id = 3 }, new() { in_game_status = status });
        // The server says that the stage was already cleared. The run must accept this and offer
        // the level-up instead of a refusal.
        var server = new Server { Result = ErrorCode.EC_MM_ALREADY_CLEARED_STAGE };
        var run = new MMRun(context, server, status, Room.Texts, 1);

        run.StartNewStage(context.CurrentStageIndex, startFromPrevious: true);
        Assert.Equal(MMMapFile.Load(Room.Texts, "1_03a").ToJsonString(), run.Level.Map.File.ToJsonString());
        // The 300 HP come from the saved context, as the status gives only a maximum of 700.
        Assert.Equal((0, 300, 180), (run.Level.Monsters.Count, run.Level.Player.HP, run.Level.Player.GetAttackDamageFor(null)));
        for (var step = 0; step < 60; step++)
            run.Step(default);
        Assert.Equal(3, Assert.IsType<MMLevelUpPrompt>(run.Prompt).Level);
        run.StartNextStage();
        Assert.Equal(MMMapFile.Load(Room.Texts, "1_04b").ToJsonString(), run.Level.Map.File.ToJsonString());
    }

    /// <summary>
    /// Stage index 0 has no room before it, so starting from the previous one must still give a
    /// room with monsters.
    /// </summary>
    [Fact]
    public void A_run_that_was_left_in_its_first_fight_begins_with_this_fight_again()
    {
        TestTables.Load();
        var run = new MMRun(MMGameContext.Create(1, 1, 1)!, new Server(), new() { map_id = "1_01", stage = 1 }, Room.Texts, 1);
        run.StartNewStage(0, startFromPrevious: true);
        Assert.NotEmpty(run.Level.Monsters);
    }

    /// <summary>
    /// Each hit pays 2, and the eighth traps the monster for 20 more: 8 x 2 + 20 = 36. Clearing the
    /// stage adds another 20, so the context ends at 56, or at 26 after three hits.
    /// </summary>
    [Theory]
    [InlineData(8, 8 * 2 + 20)]
    [InlineData(3, 3 * 2)]
    public void The_gold_monster_pays_for_each_hit_and_leaves_unless_it_is_trapped(int hits, int virir)
    {
        // The crumb in the status brings the gold monster. The hero is disarmed so that no shot
        // adds to the counted hits.
        var room = new Room(server: new Server(), status: new() { has_crumb = true }).Disarmed();
        var goldie = room.All<MMGoldGgomul>().Single();
        for (var i = 0; i < hits; i++)
            room.Hit(goldie, 1);
        // A trapped monster is gone after 3 seconds, any other leaves after 12.
        Assert.Equal(hits == 8 ? 3 : 12, room.Until(() => goldie.IsDead), 0.05);
        room.Until(() => room.Level.Phase == MMGameLevel.EPhase.StairOpen);
        Assert.Equal((hits, virir + 20), (room.Level.HitGoldGgomulCount, room.Run.Context.RedVirir));
    }

    [Theory]
    [InlineData(1, 4, 3, 0, 0)]
    [InlineData(3, 15, 0, 0, 0)]
    [InlineData(5, 20, 0, 100, 200)]
    public void Each_skill_charges_and_fires(int character, float chargeTime, float rolled, int hurt, int damage)
    {
        var room = new Room(character: character);
        // The hero hardly shoots at this rate, so the damage measured below is the skill's.
        // Disarmed would take away control of the hero instead.
        room.Hero.BaseAttackSpeed = 0.001f;
        var dummy = room.Add(9, 3);
        Assert.Equal(chargeTime, room.Until(() => room.Hero.Skill!.IsReady), 0.05);
        // Position and HP are taken after the charging, so nothing that happened before counts.
        var (start, hp) = (room.Hero.Position, dummy.HP);
        Assert.Equal(hurt, room.Play(0.1f, new(default, Skill: true)).Hurt(100));
        Assert.Equal(rolled, Vector2.Distance(start, room.Play(1.5f).Hero.Position), 0.01);
        Assert.Equal((damage, 0), (hp - dummy.HP, room.Hero.Skill!.ChargeCount));
    }

    /// <summary>
    /// The nearer turret and the kHaeil fill the two slots. The third item disappears too, but is
    /// not kept for the slot that becomes free.
    /// </summary>
    [Fact]
    public void Items_drift_into_two_slots_and_fire_once()
    {
        var room = new Room().Disarmed();
        var dummy = room.Add(4);
        foreach (var (x, type) in (ReadOnlySpan<(int, EGameItemType)>)[(3, EGameItemType.kTurret), (4, EGameItemType.kHaeil), (5, EGameItemType.kTurret)])
            room.Level.Add(new MMGameItemObject(room.Level, new(x, 4), type));
        room.Until(() => !room.All<MMGameItemObject>().Any());
        // The button is held for five steps, yet the item hits only once, for 200.
        room.Play(0.1f, new(default, Item2: true)).Play(1.5f);
        Assert.Equal([200], room.DamageTo(dummy));
        Assert.Equal((EGameItemType.kTurret, EGameItemType.kNone), (room.Hero.GameItem1, room.Hero.GameItem2));
        // With its last monster in a balloon, the room has no target left, and pressing the button
        // must not use up the turret.
        dummy.ApplyDamage(new(dummy.HP, default, IsCritical: false));
        room.Play(0.1f).Play(0.1f, new(default, Item1: true));
        Assert.True(dummy.IsInBalloon);
        Assert.Equal(EGameItemType.kTurret, room.Hero.GameItem1);
    }

    [Fact]
    public void A_turret_fires_at_what_it_can_see_also_after_a_revival()
    {
        // Row 3 of 9 lies at y = 5, which puts the wall at (4, 5). The line from the hero at (2,
        // 4) to the hidden dummy at (5.5, 6.2) passes x = 4 at about y = 5.26, inside the wall.
        var room = new Room([.. Room.Open.Select((row, i) => i == 3 ? "....#.........." : row)], addOns: [40701]);
        room.Hero.RevivalLife = 1;
        var (hidden, seen) = (room.Add(3.5f, 2.2f), room.Add(7));
        room.Hero.TakeItem(EGameItemType.kTurret);
        room.Play(0.02f, new(default, Item1: true)).Hurt(1000);
        room.Play(0.02f).Hero.CritPercent = -1;
        room.Hero.BaseAttackSpeed = 0.001f;
        // Only hits of 60 are the turret's; the filter drops other damage, such as the revival's
        // blast.
        Assert.Equal(3, room.Play(4).DamageTo(seen).Count(damage => damage == 60));
        Assert.Empty(room.DamageTo(hidden));
    }

    [Theory]
    [InlineData(42301, 1, 0, false)]
    [InlineData(42301, 1, 1, true)]
    [InlineData(30501, 1, 0, true)]
    [InlineData(30501, 2, 0, false)]
    public void Lifts_and_piercing_are_offered_only_to_heroes_who_gain_by_them(int addOn, int character, int stuns, bool isOffered)
    {
        TestTables.Load();
        // Offers are drawn at random, so one draw proves little. An add-on counts as offered if
        // any of 300 seeds brings it up.
        Assert.Equal(isOffered, Enumerable.Range(0, 300).Any(seed =>
            new MMOffers(1, character, id => id == 42201 ? stuns : 0, new((ulong)seed)).DrawLevelUp().Contains(addOn)));
    }

    /// <summary>
    /// Stages count from 1 here, but from 0 in StartNewStage. Passing the map fixes the room
    /// whatever the seed.
    /// </summary>
    private static MMRun Start(int chapter, int stage, string map)
    {
        TestTables.Load();
        var run = new MMRun(MMGameContext.Create(chapter, 1, 1)!, null, null, Room.Texts, seed: 1);
        run.StartNewStage(stage - 1, map: MMMapFile.Load(Room.Texts, map));
        return run;
    }

    /// <summary>
    /// Each reply is delivered before the request returns, so no test has to wait for it.
    /// </summary>
    private sealed class Server : IMMRunHooks
    {
        /// <summary>
        /// Holds refused requests too, in the order they were made.
        /// </summary>
        public List<string> Requests { get; } = [];

        public ErrorCode Result { get; set; }

        /// <summary>
        /// The same object goes out with every clear reply, so a test can still fill its lists
        /// after creating the server.
        /// </summary>
        public PbMMInGameStatus Next { get; init; } = new();

        public void InGameLevelUpRequest(int addOnID, Action<SCMMInGameLevelUp> onReply) =>
            onReply(new() { result = Note($"level {addOnID}"), current_hp = 960 });

        public void ReviveRequest(Action<SCMMRevive> onReply) => onReply(new() { result = Note("revive") });

        public void ClearStageRequest(CSMMClearStage request, Action<SCMMClearStage> onReply) =>
            onReply(new() { result = Note($"clear {request.stage_id} hp {request.current_hp} hits {request.hit_count}"), in_game_status = Next });

        public void ExitStageRequest(CSMMExitGame request, Action<SCMMExitGame> onReply) => onReply(new() { result = Note("exit") });

        public void EncounterNPCRequest(MMObjectType type, int index, Action<SCMMEncounterNPC> onReply) => onReply(new() { result = Note($"{type} {index}") });

        private ErrorCode Note(string request)
        {
            Requests.Add(request);
            return Result;
        }
    }
}
