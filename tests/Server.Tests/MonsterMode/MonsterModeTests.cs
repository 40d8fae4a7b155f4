/*
 * Drives monster mode as a game client would: the tests send protocol messages to the test server
 * and check its replies and error codes. Where a state is hard to reach by playing, With changes
 * or reads the account on the server instead, for example its Run, its gear or its key timer. Join
 * creates the hero, Clear lets server time pass and reports a room as won, and Info reads the
 * player's progress. Order matters, because one test's steps share an account and many steps
 * change it. Tests of chance repeat a room a hundred times and accept a range of counts.
 */
using Kiv.Simulation.MonsterMode;
using Kiv.Tables.Monster;

namespace Kiv.Server.Tests.MonsterMode;

public sealed class MonsterModeTests : ServerTest
{
    /// <summary>
    /// Pistol is the first of a row of ids: the upgrade test expects Pistol + 1 and Pistol + 2 from
    /// levelling up and Pistol + 3 from evolution.
    /// </summary>
    private const int Red = 1014, Gems = 1009, Pistol = 310100, WeaponScroll = 210000;

    [Fact]
    public void The_bot_wins_its_way_through_all_chapters_and_the_server_counts_as_it_does()
    {
        var ann = Join(account =>
        {
            foreach (var piece in new[] { 310114, 320114, 330114, 340114 })
                account.Get<Gear>().Wear(1, account.Inventory.Grant(piece, 1).item.item_idx);
            account.With(GoldenKeys.Item, 100).Get<Training>().Levels = new() { [1] = 10, [2] = 10, [3] = 10, [4] = 10, [5] = 10, [10] = 10 };
        });
        // The run is looked up anew at each comparison, because the bot plays several runs and
        // each has its own server copy. Each fight lasts two seconds of server time.
        var bot = new ServedBot(ann, () => With(ann, account => account.Get<Hunter>().Run!), () => World.Run(2));
        // The pattern does two jobs: it ends the loop once chapter 3 is won up to stage 11, and
        // otherwise keeps the reply as the state before the next run. Each run takes the highest
        // open chapter and a new seed, so a lost run is tried again with other luck.
        for (ulong seed = 1; Info(ann) is not { max_chapter: 3, max_stage: 11 } and var before; seed++)
        {
            // Seeds 1 to 14 may be played. Reaching 15 fails the test instead of looping forever.
            Assert.True(seed < 15, "the best gear wins too seldom");
            var (run, result) = bot.Play(before.max_chapter, seed);
            Assert.True(result.exp_delta > 0);
            // The client's own count of red must equal what the server paid, but this is compared
            // just for runs that end with a cleared level and without the gold monster. Play has
            // already sent the exit, so the difference holds the whole pay.
            if (run.Level.Result == EGameLevelResult.kCleared && !run.Context.HasGoldGgomulAppeared)
                Assert.Equal(run.Context.RedVirir, Info(ann).red_virir - before.red_virir);
        }
    }

    [Fact]
    public void A_run_goes_on_in_the_room_cleared_last_and_pays_it_once()
    {
        var ann = Join();
        var begun = ann.Succeed<SCMMEnterGame>(new CSMMEnterGame { chapter = 1 }).in_game_status;
        Assert.Equal((115, 600), (begun.attack, begun.max_hp));
        // Room 1 is still waiting, so room 2 is refused although two seconds have passed.
        Assert.Equal(EC_MM_RESUME_STAGE_MISMATCH, Clear(ann, 2).result);
        Assert.True(Clear(ann, 1).in_game_status.roulette_spawn);
        // The room is the right one this time, but one second after the last clear is too soon.
        // The next line waits two more and the same request succeeds.
        Assert.Equal(EC_MM_RESUME_STAGE_MISMATCH, Clear(ann, 2, seconds: 1).result);
        var waiting = Clear(ann, 2).in_game_status;
        // Neither the add-on nor the devil is on offer in this run, so both requests must be
        // refused.
        Assert.Equal(EC_MM_INVALID_LEVEL_UP_ADD_ON_ID, ann.Ask<SCMMInGameLevelUp>(new CSMMInGameLevelUp { level_up_addon = 10811 }).result);
        Assert.Equal(EC_MM_ENCOUNTER_OBJECT_INVALID_TYPE, ann.Ask<SCMMEncounterNPC>(new CSMMEncounterNPC { object_type = MMObjectType.MMO_DEVIL }).result);
        (CSMMEnterGame, ErrorCode)[] refused =
        [
            (new() { chapter = 1 }, EC_MM_ALREADY_IN_STAGE), (new() { chapter = 2, stage_id = 2 }, EC_MM_RESUME_CHAPTER_MISMATCH),
            (new() { chapter = 1, stage_id = 3 }, EC_MM_RESUME_STAGE_MISMATCH),
        ];
        Assert.All(refused, entry => Assert.Equal(entry.Item2, ann.Ask<SCMMEnterGame>(entry.Item1).result));

        // Coming back needs the chapter and the stage that the server itself reports as current.
        // Stage 3, the room about to be played, was refused above.
        var resumed = ann.Succeed<SCMMEnterGame>(new CSMMEnterGame { chapter = 1, stage_id = Info(ann).current_stage });
        // The hero finds the same map that was announced when room 2 was cleared, and no item is
        // taken for entering again.
        Assert.Equal((waiting.map_id, 0), (resumed.in_game_status.map_id, resumed.remove_items.Count));
        Assert.Equal(EC_MM_ALREADY_CLEARED_STAGE, Clear(ann, 2).result);
        var paid = ann.Succeed<SCMMExitGame>(new CSMMExitGame { is_force_quit = true });
        // Clear claims earned_exp of 9999 for each room, yet 10 is paid: the amount does not come
        // from the client's claim.
        Assert.Equal((40, 10L, 2), (paid.rewards.Single(reward => reward.item.item_id == Red).item.count_delta, paid.exp, paid.max_stage));
        // A second exit succeeds but has nothing left to pay.
        Assert.Empty(ann.Succeed<SCMMExitGame>(new CSMMExitGame()).rewards);
    }

    [Fact]
    public void A_necklace_heals_after_the_first_fight_too()
    {
        var ann = Join(account => account.Get<Gear>().Wear(1, account.Inventory.Grant(330100, 1).item.item_idx));
        ann.Succeed<SCMMEnterGame>(new CSMMEnterGame { chapter = 1 });
        Clear(ann, 1);
        // Clear reports 500 HP, so a server value above that can come just from healing added
        // after the report.
        Assert.True(With(ann, account => account.Get<Hunter>().Run!.HP) > 500);
    }

    [Fact]
    public void A_hero_who_stays_unhurt_in_the_first_room_may_meet_the_gold_monster_in_the_next()
    {
        // The gold monster is a matter of luck, so one meeting in a hundred fresh runs is enough
        // for the unhurt hero, while a single hit must rule it out in all hundred.
        var ann = Join();
        Assert.True(MeetsGold(hits: 0));
        Assert.False(MeetsGold(hits: 1));

        bool MeetsGold(int hits) => World.Server.Run(call => Enumerable.Range(0, 100).Any(_ =>
        {
            // This works on Run directly within one server call, without messages or waiting time.
            // Any stops at the first run that has the monster.
            var run = Run.Begin(call.Find(ann.OpenId)!, chapter: 1);
            run.Clear(call, new() { hit_count = hits }, run.Waiting!);
            return run.HasGoldMonster;
        }));
    }

    /// <summary>
    /// The last two numbers bound how many of a hundred runs bring the devil. Without hits it must
    /// be all of them; with three hits the wide range of 1 to 30 leaves room for chance.
    /// </summary>
    [Theory]
    [InlineData(0, 100, 100)]
    [InlineData(3, 1, 30)]
    public void After_the_middle_boss_the_devil_comes_to_every_unhurt_hero_and_to_some_others(int hits, int least, int most) =>
        Assert.InRange(CountRuns(Join(), stage: 6, hits, static room => room.devil_spawn), least, most);

    /// <summary>
    /// The rows lie on both sides of what a ware costs: 399 red never brings the trader and 400
    /// does in 10 to 45 of a hundred runs. One gem is too little and 500 are enough.
    /// </summary>
    [Theory]
    [InlineData(Red, 399, 0, 0)]
    [InlineData(Red, 400, 10, 45)]
    [InlineData(Gems, 1, 0, 0)]
    [InlineData(Gems, 500, 10, 45)]
    public void The_trader_comes_to_players_who_can_pay_for_a_ware(int money, int amount, int least, int most)
    {
        // Join hands out 500 gems. They must go first, or the trader could come for them in the
        // rows that test red or a single gem.
        var ann = Join(static account => account.Inventory.Take(Gems, account.Inventory.Count(Gems)));
        With(ann, account => account.With(money, amount));
        // A run counts if the trader is there and at least one ware is priced in red, in the rows
        // with gems too.
        Assert.InRange(CountRuns(ann, stage: 7, hits: 1, room =>
            room.black_market_spawn && room.black_market_products.Exists(static ware => ware.price_item_id == Red)), least, most);
        With(ann, static account => account.With(Red, 400).With(Gems, 100));
        // Counts the rooms that offer the same reward twice, which must be none. A room without
        // wares compares 0 with 0 and is not counted.
        Assert.Equal(0, CountRuns(ann, stage: 7, hits: 1, static room =>
            room.black_market_products.DistinctBy(static ware => ware.reward_item_id).Count() < room.black_market_products.Count));
    }

    [Fact]
    public void A_chapter_won_without_the_last_stairs_is_paid_at_the_next_visit()
    {
        var ann = Join();
        Assert.Equal(EC_MM_CHAPTER_UNABLE_TO_ENTER, ann.Ask<SCMMEnterGame>(new CSMMEnterGame { chapter = 2 }).result);
        Assert.Equal(EC_MM_FIRST_CLEAR_NOT_AVAILABLE, Claim(4));
        ann.Succeed<SCMMEnterGame>(new CSMMEnterGame { chapter = 1 });
        // The rooms are cleared in ascending order, two seconds apart, and no exit is sent after
        // the eleventh.
        Assert.All(Enumerable.Range(1, 11), stage => Assert.Equal(EC_OK, Clear(ann, stage).result));
        // Asking for the info is the next visit. It shows the run closed (current_chapter 0),
        // chapter 2 open and three pieces of gear.
        Assert.True(Info(ann) is { max_chapter: 2, max_stage: 0, current_chapter: 0, equip_inventory.Count: 3 });
        // The claims run from left to right: stage 11 pays once, is then a duplicate, and stage 5
        // has no such reward.
        Assert.Equal([EC_OK, EC_MM_FIRST_CLEAR_DUPLICATE, EC_MM_FIRST_CLEAR_INVALID], [Claim(11), Claim(11), Claim(5)]);

        ErrorCode Claim(int stage) => ann.Ask<SCMMFirstClearReward>(new CSMMFirstClearReward { chapter = 1, stage = stage }).result;
    }

    [Fact]
    public void Keys_run_out_and_grow_back_up_to_a_limit_that_only_gifts_pass()
    {
        var ann = Join();
        // Six entries use up the keys of a new hero, so the seventh is refused.
        for (var i = 0; i < 6; i++)
        {
            ann.Succeed<SCMMEnterGame>(new CSMMEnterGame { chapter = 1 });
            ann.Succeed<SCMMExitGame>(new CSMMExitGame());
        }
        Assert.Equal(EC_MM_INSUFFICIENT_TICKET, ann.Ask<SCMMEnterGame>(new CSMMEnterGame { chapter = 1 }).result);
        // The waits add up: 600 seconds show 2 keys, 730 in all show 3, and a very long wait stops
        // at 30.
        Assert.Equal([2, 3, 30], [After(seconds: 600), After(seconds: 130), After(seconds: 99999)]);
        var told = With(ann, account =>
        {
            account.Inventory.Take(GoldenKeys.Item, 30);
            // The store is emptied and a long wait is left uncounted. The gift of 5 then reports
            // 35, so the 30 regrown keys are counted before the gift is added, and later waiting
            // neither adds to the 35 nor cuts it.
            account.Get<GoldenKeys>().CountedFrom -= 99999;
            return account.Inventory.Grant(GoldenKeys.Item, 5).item.item_count;
        });
        Assert.Equal((35, 35), (told, After(seconds: 600)));

        int After(int seconds)
        {
            // Moving the start of the count back has the effect of waiting, without running the
            // server for that long.
            With(ann, account => account.Get<GoldenKeys>().CountedFrom -= seconds);
            return Info(ann).mm_inventory.Single(item => item.item_id == GoldenKeys.Item).item_count;
        }
    }

    [Fact]
    public void A_piece_keeps_its_index_as_it_grows_and_uses_up_another()
    {
        var ann = Join(account => account.With(Red, 1000).With(WeaponScroll, 4).With(Pistol + 2, 1));
        Assert.Equal(1, LevelUp(Pistol).result_item.item.item_idx);
        // Index 1 now holds Pistol + 1, so asking for the old id finds nothing. The second request
        // names the right id but lacks scrolls until one more is given below.
        Assert.Equal([EC_ITEM_DO_NOT_HAVE, EC_NOT_ENOUGH_WEAPON_SCROLL_COUNT], [LevelUp(Pistol).result, LevelUp(Pistol + 1).result]);
        With(ann, account => account.With(WeaponScroll, 1));
        // The first step makes index 1 a Pistol + 2, which can't be levelled further and has to
        // evolve.
        Assert.Equal([EC_OK, EC_MM_ITEM_INVALID_EVOLUTION_STATE], [LevelUp(Pistol + 1).result, LevelUp(Pistol + 2).result]);
        // The base is the piece at index 2. It can't be its own material, and the worn piece at
        // index 1 is used up just when the request allows taking it off.
        Assert.Equal([EC_MM_INVALID_EVOLUTION_MATERIAL, EC_ITEM_EQUIPPED, EC_OK], [Evolve(2, false), Evolve(1, false), Evolve(1, true)]);
        var user = Info(ann);
        // One piece is left, no weapon is worn, and of 1000 red the two level steps and the
        // evolution leave 400.
        Assert.Equal((Pistol + 3, 400L, null), (user.equip_inventory.Single().item_id, user.red_virir, user.characters[0].mm_weapon));

        SCMMUpgradeItem LevelUp(int id) => ann.Ask<SCMMUpgradeItem>(new CSMMUpgradeItem { item_index = 1, item_id = id });

        ErrorCode Evolve(int material, bool takesOff) => ann.Ask<SCMMEvolutionItem>(new CSMMEvolutionItem
        {
            base_item = new() { item_index = 2, item_id = Pistol + 2 }, material_item = new() { item_index = material, item_id = Pistol + 2 },
            force_unequip = takesOff,
        }).result;
    }

    [Fact]
    public void Training_takes_a_level_a_step_and_ends_with_all_skills_at_ten()
    {
        var ann = Join(account => account.With(Red, 999999));
        // Choosing a skill is refused at this point; without a choice one step succeeds and uses
        // up the only point.
        Assert.Equal([EC_MM_PASSIVE_SELECT_NOT_AVAILABLE, EC_OK, EC_PASSIVE_SKILL_NO_SKILL_POINT], [Train(1).result, Train().result, Train().result]);
        With(ann, account => account.Get<Hunter>().Exp = 99999);
        // Six skills of ten levels make 60 steps. One was taken above, so these are steps 2 to 60,
        // and the index plus 2 is the number of a step: skill 10 first comes at step 10.
        var skills = Enumerable.Range(2, 59).Select(_ => Train().updated_skills.Single().skill_id).ToList();
        Assert.Equal(10, skills.IndexOf(10) + 2);
        Assert.Equal([10, 10, 10, 10, 10, 10], Info(ann).passive_skills.Select(skill => skill.skill_level));

        SCUpgradePassiveSkill Train(int? skill = null) =>
            ann.Ask<SCUpgradePassiveSkill>(skill is { } id ? new CSUpgradePassiveSkill { skill_id = id } : new CSUpgradePassiveSkill());
    }

    [Fact]
    public void A_package_with_dates_keeps_them_and_one_without_gets_the_running_week()
    {
        var (ann, tables) = (Join(), World.Server.Service<ServedTables>());
        tables.Replace<MMShopTable>("""
            [{"ID": 1, "Category": 2, "Condition": 2, "IsOnSale": true, "ConditionValue1": "2001-01-01", "ConditionValue2": "2002-01-01"},
             {"ID": 2, "Category": 2, "Condition": 2, "IsOnSale": true, "ConditionValue1": "2001-01-01", "ConditionValue2": "2999-01-01"},
             {"ID": 3, "Category": 2, "Condition": 2, "IsOnSale": true}]
            """);
        // Package 1 ended in the past. Package 3 has no dates, and the server fills in a current
        // period when it loads the table.
        Assert.Equal([2, 3], ann.Succeed<SCMMShopEnablePackage>(new CSMMShopEnablePackage()).packages.Select(static package => package.shop_id));
        Assert.Equal(["2001-01-01", "2001-01-01"], tables.Get<MMShopTable>().Rows.Take(2).Select(static row => row.ConditionValue1));
        Assert.NotEqual("", tables.Get<MMShopTable>().Rows[2].ConditionValue1);

        // The roles are swapped: package 2 loses its dates and is still offered, while the past
        // dates of package 3 win over the period filled in before.
        tables.Replace<MMShopTable>("""
            [{"ID": 2, "Category": 2, "Condition": 2, "IsOnSale": true},
             {"ID": 3, "Category": 2, "Condition": 2, "IsOnSale": true, "ConditionValue1": "2001-01-01", "ConditionValue2": "2002-01-01"}]
            """);
        Assert.Equal([2], ann.Succeed<SCMMShopEnablePackage>(new CSMMShopEnablePackage()).packages.Select(static package => package.shop_id));
    }

    [Fact]
    public void The_shop_sells_no_part_of_a_package_nothing_locked_and_nothing_that_has_no_room()
    {
        var ann = Join(account => account.With(Gems, 900));
        // Refused are three ids that can't be bought, and then the second purchase of 103, whose
        // limit the first has reached.
        Assert.Equal([EC_ITEM_INVALID, EC_ITEM_INVALID, EC_ITEM_INVALID, EC_OK, EC_SHOP_OVER_MAXIMUM_COUNT], new[] { 1010, 21, 102, 103, 103 }.Select(Buy));
        // With 199 more pieces the gear store is full, and the draw must fail for that reason.
        With(ann, account => account.With(Pistol, 199));
        Assert.Equal(EC_INVEN_ITEM_COUNT_LIMIT, ann.Ask<SCMMDrawShopGacha>(new CSMMDrawShopGacha { use_ticket = true }).result);

        ErrorCode Buy(int id) => ann.Ask<SCMMShopBuy>(new CSMMShopBuy { id = id }).result;
    }

    [Fact]
    public void The_shop_sells_tickets_even_if_they_are_not_on_sale()
    {
        var ann = Join();
        // The row leaves out IsOnSale, and the purchase must succeed all the same.
        World.Server.Service<ServedTables>().Replace<MMShopTable>("""
            [{"ID": 1, "Category": 1, "MMShopCategory": 11, "ItemID": 250000, "ItemCount": 5, "SalePriceType": 9, "SalePrice": 3}]
            """);
        Assert.Equal(5, ann.Succeed<SCMMShopBuy>(new CSMMShopBuy { id = 1 }).get_items.Single().item.count_delta);
    }

    /// <summary>Lets a hero clear the same room in a hundred runs.</summary>
    private int CountRuns(ProtocolClient player, int stage, int hits, Predicate<PbMMInGameStatus> isCounted) => Enumerable.Range(0, 100).Count(_ =>
    {
        With(player, account =>
        {
            var run = account.Get<Hunter>().Run = Run.Begin(account, chapter: 1);
            // Setting the last cleared room makes the wanted stage the waiting one without playing
            // up to it. The map is chosen from that room, so this has to come first.
            run.Cleared = stage - 1;
            return run.Map = run.Waiting!.GetMaps().First();
        });
        var reply = player.Succeed<SCMMClearStage>(new CSMMClearStage { stage_id = stage, current_hp = 500, hit_count = hits });
        return isCounted(reply.in_game_status);
    });

    /// <summary>
    /// Reading the info also brings the account up to date: regrown keys are counted and a chapter
    /// won is paid.
    /// </summary>
    private static PbMMUser Info(ProtocolClient player) => player.Succeed<SCShowMonsterModeInfo>(new CSShowMonsterModeInfo()).user;

    /// <summary>
    /// Returns the reply without checking it, so that tests can expect refusals too. The single hit
    /// keeps the hero from counting as unhurt.
    /// </summary>
    private SCMMClearStage Clear(ProtocolClient player, int stage, double seconds = 2)
    {
        World.Run(seconds);
        return player.Ask<SCMMClearStage>(new CSMMClearStage { stage_id = stage, current_hp = 500, hit_count = 1, earned_exp = 9999 });
    }

    private ProtocolClient Join(Action<Account>? prepare = null) => World.AddPlayer("Ann", account =>
    {
        // The hero is set up before prepare runs, so that prepare can change its gear, keys and
        // training.
        Hunter.Of(account.AtLevel(8).With(Gems, 500));
        prepare?.Invoke(account);
    });
}
