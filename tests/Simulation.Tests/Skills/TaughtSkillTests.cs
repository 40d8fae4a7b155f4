/*
 * Plays each taught skill on a small board and checks its effect, then covers the harder rules
 * around walls, beams, flights, shapes and interrupted skills. The table Cases describes a board,
 * what to prepare, how to aim, how long to wait and what must then be true; one test runs them all
 * in that order. Other tests stage their own matches, and the last ones check rows of the skill
 * tables. The helpers Trapped and X turn the state of a match into short values to compare.
 */
using Kiv.Simulation.Board;
using Kiv.Simulation.Events;
using Kiv.Simulation.Movement;
using Kiv.Simulation.Players;
using Kiv.Simulation.Projectiles;
using Kiv.Simulation.Skills;
using Kiv.Simulation.World;
using Kiv.Tables.Skills;
using Xunit;
using static Kiv.Common.EDirectionType;

namespace Kiv.Simulation.Tests.Skills;

/// <summary>Tests all skills that are taught in a training. A faces right and uses the skill. A and F are friends.</summary>
public class TaughtSkillTests
{
    /// <summary>
    /// Row 0 is the last line of a board. IsDone may play the match on before it answers, so the
    /// order of its parts matters: "ostrich" presses the skill again and then reads A's column
    /// twice, a second apart. In "bombing", the aim is column 5: a short charge traps B at (4, 0)
    /// and spares C at (6, 1), while 0.9 seconds trap C and spare B at (3, 0).
    /// </summary>
    private static readonly Dictionary<string, Case> Cases = new()
    {
        ["skyfall"] = new(1001011, "A......B", 1, m => m['B'].HasStun && X(m, 'A') == 6) { Aim = 6 },
        ["wall"] = new(1002011, "A......B", 0.2f, m => m.Core.GetTileObjects<SkillWallObject>().Count() == 5),
        ["shockwave"] = new(1003011, "..C.....\n........\nA......B", 0.5f, m => m['B'].HasStun && m['C'].HasStun),
        ["bombing"] = new(1004011, "......C.\nA...B...", 1, m => Trapped(m) == "B") { Aim = 5 },
        ["bombing, second level"] = new(1004011, "......C.\nA..B....", 1, m => Trapped(m) == "C") { Aim = 5, Charge = 0.9f },
        ["beam"] = new(1006011, "A.+..F......BC", 0.7f, m => Trapped(m) == "BF"),
        ["team needle"] = new(1007011, "A......F", 0.3f, m => Trapped(m) == "") { Traps = "AF" },
        ["team shield"] = new(1008011, "A..B...F", 2.2f, m => m['A'].HasShield && m['F'].HasShield && !m['B'].HasShield),
        ["devil"] = new(1010011, "A......B", 0.7f, m => m['B'].HasReverseController),
        ["silence outlasts a trap"] = new(1011011, "A......B", 0.6f, m => Splash(m, 'B')['B'] is { IsInBalloonState: true, HasDisableUseSkill: true }),
        ["charge"] = new(1012011, "A.....#\n......B", 2.2f, m => X(m, 'A') == 5 && m['B'].HasStun),
        ["fog"] = new(1013011, "A..........B", 0.2f, m => m['B'].HasAbnormalityType(EBuffType.kFog)),
        ["guided drop breaks a shield"] = new(1014011, "A...B...C", 3.9f, m => Trapped(m) == "B")
        {
            Before = m => m.Core.AppendBuffs(m['B'], 0, EBuffGoodness.kNeutral, 9, 0, EBuffType.kShield),
        },
        ["guided drop finds a carrier"] = new(1014011, "A...B...C", 3.9f, m => Trapped(m) == "B") { Before = m => m['B'].SetFlag(true) },
        ["cyclone bursts"] = new(1015011, "..B\nA..", 0.3f, m => Trapped(m) == "B") { Before = m => m.AddBubble('B', new(2, 0), 1, fuse: 9) },
        ["cyclone touches"] = new(1015011, "F.A.B", 0.3f, m => Trapped(m) == "" && m['B'].State is Player.PlayerDeadState) { Traps = "BF" },
        ["toad"] = new(1016011, "A.#..", 1, m => X(m.Hold('A', kRight).Run(2), 'A') == 4),
        ["ostrich"] = new(1017011, "A........", 1, m => X(m.PressSkill('A').Run(1), 'A') == 2 && X(m.Run(1), 'A') == 2),
        ["octopus"] = new(1018011, "A......", 1, m => m.PressBubble('A').Run(1.5f).ToString().Trim() == "A.....o"),
        ["water fly"] = new(1019011, "A..BC", 3.7f, m => Trapped(m) == "AB"),
        ["team purify"] = new(1020011, "A.........F", 0.2f, m => !m['A'].HasStun && !m['F'].HasStun) { Before = m => Stun(m, "AF") },
        ["decoy"] = new(1021011, ".A...B", 0.3f, m => m['A'].IsUnseen && Trapped(m.Hold('A', kRight).Hold('B', kLeft).Run(1.5f)) == "B" && !m['B'].IsUnseen),
        ["hippo"] = new(1022011, "A.+B", 1, m => Trapped(m.PressSkill('A').Run(0.6f)) == "B"),
        ["warp"] = new(1023011, "A.#..", 0.3f, m => X(m.PressSkill('A').Run(0.3f), 'A') == 4 && m['A'].SuperSkillId == 1023011) { Aim = 4 },
        ["stun shot"] = new(1024011, "A..B.F+C", 0.7f, m => m['B'].HasStun && m['C'].HasStun && !m['F'].HasStun),
        ["exhaust"] = new(1025011, "A..B.C", 0.2f, m => m['B'].Speed < m['C'].Speed),
        ["stink"] = new(1026011, "A...B.C", 0.8f, m => m['B'].HasStun && m['C'].HasStun) { Aim = 5 },
        ["remote bomb"] = new(1027011, ".B.....\nA......", 0.1f, m => Trapped(m.Hold('A', kRight).Run(4)) == "" && Trapped(m.PressSkill('A').Run(0.3f)) == "B"),
        ["overheat"] = new(1028011, "A...B", 0.3f, m => !m['B'].HasShield && m['B'].CanUseSkill(1003011) == PlayerResultType.kInCooltime)
        {
            Before = m => m.Equip('B', 1003011).Core.AppendBuffs(m['B'], 0, EBuffGoodness.kGood, 9, 0, EBuffType.kShield),
        },
        ["cloud"] = new(1029011, "ABC......", 0.6f, m => Trapped(m.Hold('A', kRight).Run(1.2f)) == "BC"),
        ["dart"] = new(2001011, "A..C.........B.", 1, m => Trapped(m) == "B") { Before = m => m.AddBubble('B', new(14, 0), 1, fuse: 9) },
        ["spring"] = new(2004011, "A#.", 0.7f, m => X(m, 'A') == 2),
        ["remote bubble"] = new(2005011, "B......\nA......", 0.1f, m =>
            Trapped(m.Hold('A', kRight).Run(4)) == "" && Trapped(m.PressSkill('A').Run(0.3f)) == "B"),
        ["arrow"] = new(2006011, "A..F..B", 0.3f, m => Trapped(m) == "" && m['B'].State is Player.PlayerDeadState) { Traps = "BF" },
        ["trap"] = new(2007011, "....\n.A.B", 0.1f, m => Trapped(m.Hold('A', kUp).Run(0.5f).Hold('B', kLeft).Run(1)) == "B"),
        ["ghost"] = new(2009011, "A...", 0.1f, m => X(m.Hold('A', kRight).Run(1.5f), 'A') == 3) { Before = m => m.AddBubble('A', new(2, 0), 0, fuse: 9) },
        ["magnet"] = new(2010011, "A....F", 1.3f, m => X(m, 'F') == 0 && Trapped(m) == "") { Traps = "F" },
        ["hammer"] = new(2011011, "..B\n...\nA..", 0.5f, m => m['B'].Power == 1) { Before = m => m['B'].Power = 2 },
        ["ginseng"] = new(2012011, "A", 0.1f, m => m['A'] is { HasGinsengBuff: true, SpeedLevel: 3 }),
        ["purify"] = new(2013011, "A", 0.2f, m => !m['A'].HasStun) { Before = m => Stun(m, "A") },
        ["banana"] = new(2014011, ".......AB", 0.1f, m => X(m.Hold('B', kLeft).Run(0.3f).Release('B').Run(2), 'B') == 0),
        ["kersplash"] = new(2016011, "A.C\n.B.", 0.2f, m => Trapped(m) == "AB") { Traps = "A" },
        ["scuba"] = new(2017011, "A.....", 0.1f, m => X(m.Hold('A', kRight).Run(1), 'A') >= 3) { Traps = "A" },
        ["freezer"] = new(2018011, "A.", 2.1f, m => Trapped(Splash(m, 'A')) == "" && !m['A'].CanMove),
        ["camouflage"] = new(2019011, "A", 0.2f, m => m['A'].HasCamouflageBuff),
        ["robe"] = new(2020011, "A", 0.2f, m => m['A'].IsUnseen),
        ["curse on all"] = new(8001011, "A..............B", 0.2f, m => m['B'].HasReverseController && m['B'].HasPurifiableAbnormality()),
        ["drop on a rival"] = new(8002011, "A......B", 1.4f, m => Trapped(m) == "B"),
    };

    public static TheoryData<string> Names => [.. Cases.Keys];

    [Theory]
    [MemberData(nameof(Names))]
    public void A_skill_does_what_its_training_teaches(string name)
    {
        var played = Cases[name];
        var match = TestMatch.On(played.Board, teams: "AF").Equip('A', played.Skill);
        // Traps come first and get time to settle, while Before runs right ahead of the skill, so
        // its bubbles and buffs are still fresh when the skill is used.
        foreach (var letter in played.Traps)
            Splash(match, letter);
        match.Run(0.6f);
        played.Before?.Invoke(match);
        match['A'].SetFacingAngleForce(StFacingAngle.Right);
        // Without an aim, the button is pressed and released in one go. With an aim it stays down,
        // and the event below releases it after the charge time with the target cell; the 1 in
        // that event is the UID of A.
        match.PressSkill('A', isReleased: played.Aim == null);
        if (played.Aim is { } column)
            match.Run(played.Charge).Core.Events.SendEvent(new UserSkillButtonUpEventData(1, EInputType.kSuperSkillButton, played.Skill, new(column, 0)));
        // The message is built after IsDone has run, so it shows the board as the check left it.
        Assert.True(played.IsDone(match.Run(played.Seconds)), match.ToString());
    }

    [Theory]
    [InlineData(1006011)]
    [InlineData(1102011)]
    public void A_wall_of_sand_stops_water_that_a_skill_sends_and_stays(int skill)
    {
        const int SandWall = 1002011;
        var match = TestMatch.On("A......B").Equip('A', SandWall).Equip('B', skill);
        match['A'].SetFacingAngleForce(StFacingAngle.Right);
        match['B'].SetFacingAngleForce(StFacingAngle.Left);
        // The wall needs to stand before B sends the water, hence the half second in between.
        match.PressSkill('A').Run(0.5f).PressSkill('B').Run(1);
        Assert.Equal(("", 5), (Trapped(match), match.Core.GetTileObjects<SkillWallObject>().Count()));
        // The wall must last through the water but not for good: it still stands 1.5 seconds after
        // the press and is gone at 5.5 seconds.
        Assert.Empty(match.Run(4).Core.GetTileObjects<SkillWallObject>());
    }

    /// <summary>In the wall, the player's own skills would give no water, and no other water would reach the player.</summary>
    [Theory]
    [InlineData(1006011)]
    [InlineData(1102011)]
    public void A_wall_of_sand_leaves_out_the_cells_of_players(int skill)
    {
        const int SandWall = 1002011;
        var match = TestMatch.On("...C....\n........\nA..B.D..").Equip('A', SandWall).Equip('B', skill);
        // D is trapped beforehand to show that a player in a bubble also keeps a cell free of the
        // wall.
        Splash(match, 'D');
        match['A'].SetFacingAngleForce(StFacingAngle.Right);
        match['B'].SetFacingAngleForce(StFacingAngle.Up);
        match.PressSkill('A').Run(0.5f);
        // The wall would cover columns 1 to 5. B stands at 3 and D at 5, which leaves 1, 2 and 4.
        Assert.Equal([1, 2, 4], match.Core.GetTileObjects<SkillWallObject>().Select(wall => wall.Coordinate.X).Order());
        match.PressSkill('B').Run(1);
        // C at (3, 2) is trapped by B's own skill and B by the splash, so water gets out of B's
        // cell as well as into it. D is still in the bubble from the start.
        Assert.Equal("BCD", Trapped(Splash(match, 'B')));
    }

    /// <summary>Otherwise each press would count as a use, although it does nothing.</summary>
    [Theory]
    [InlineData(2005011, 1027011)]
    [InlineData(1027011, 2005011)]
    public void A_skill_sets_off_only_its_own_bubble(int first, int second)
    {
        // The first skill leaves its bubble on the board, and then the other skill takes its
        // place. The two rows of data try both orders.
        var match = TestMatch.On("A....").Equip('A', first).PressSkill('A').Run(0.1f).Equip('A', second);
        Assert.Equal(PlayerResultType.kUnacceptableState, match['A'].CanUseSkill(second));
        Assert.Equal((true, false), (match['A'].SetsOffBubble(first), match['A'].SetsOffBubble(second)));
    }

    [Theory]
    [InlineData(1006011)]
    [InlineData(1102011)]
    [InlineData(1022011, 1022013)]
    public void Casters_can_follow_their_own_beam(int skill, int beam = 0)
    {
        // The four rounds start the skill 0, 0.05, 0.1 and 0.15 seconds into the walk, so the beam
        // begins at different points of A's way.
        for (var steps = 0; steps < 4; steps++)
        {
            var match = TestMatch.On("A......B...").Equip('A', skill);
            // The skill with a beam of its own gives a ride at the first press, and only the
            // second press sends the water. Of the value itself, only being above zero matters.
            if (beam > 0)
                match.PressSkill('A').Run(1);
            match.Hold('A', kRight).Run(0.05f * steps).PressSkill('A').Run(1.5f);
            // Being past column 2 proves that A really walked along the beam, and the neutral
            // state that its water did no harm.
            Assert.True(X(match, 'A') > 2 && match['A'].State is Player.PlayerNeutralState, match.ToString());
            // Water can cost riders their ride instead of trapping them, so the ride has to be
            // checked as well.
            Assert.Equal(beam > 0, match['A'].Riding is not EmptyVehicle);
        }
    }

    [Theory]
    [InlineData(1006011)]
    [InlineData(1102011)]
    [InlineData(1022011, 1022013)]
    public void Water_of_others_hits_casters_in_their_own_beam(int skill, int beam = 0)
    {
        var match = TestMatch.On("...........\nA......B...").Equip('A', skill);
        if (beam > 0)
            match.PressSkill('A').Run(1);
        match.Hold('A', kRight).PressSkill('A');
        // The bubbles lie in the row above A, at columns 0 to 4, and reach one cell down. Wherever
        // A has walked to by then, one of them hits.
        for (var column = 0; column < 5; column++)
            match.AddBubble('B', new(column, 1), 1, fuse: 0.65f);
        match.Run(0.6f);
        // At 0.6 seconds the fuses of 0.65 seconds are still burning. A is unhurt in the beam so
        // far, so what follows is the work of B's water.
        Assert.True(match['A'].State is Player.PlayerNeutralState, match.ToString());
        match.Run(0.2f);
        // A rider loses the ride, while a player on foot is trapped.
        Assert.True(beam > 0 ? match['A'].Riding is EmptyVehicle : match['A'].IsInBalloonState, match.ToString());
    }

    [Theory]
    [InlineData(1011011)]
    [InlineData(1028011)]
    public void A_flight_that_a_rival_cuts_short_ends_on_free_ground_in_the_own_shape(int rivalSkill)
    {
        var match = TestMatch.On("A++++B");
        // Makes the boxes at columns 1 to 4 passable in the air only, so A can be above ground
        // that is no place to land when the flight is cut short.
        foreach (var box in match.Core.GetTileObjects<TileObject>())
            box.CanPassAir = true;
        List<ViewTask> shown = [];
        match.Core.OnPushViewTask += shown.Add;
        match.Equip('A', 1005011).PressSkill('A').Run(0.5f).Hold('A', kRight).Run(0.6f).Release('A');
        // Confirms that A is still transformed when the rival strikes. Last throws if no such task
        // was shown, so a flight that never began fails here.
        Assert.IsType<PlayerViewPolymorphTask>(shown.Last(task => task is PlayerViewPolymorphTask or PlayerViewPolymorphEndTask));
        match.Equip('B', rivalSkill).PressSkill('B').Run(0.6f);
        Assert.IsType<PlayerViewPolymorphEndTask>(shown.Last(task => task is PlayerViewPolymorphTask or PlayerViewPolymorphEndTask));
        Assert.False(match['A'].HasPolymorphBuff);
        // The cell under A must be one that can be walked on, which rules out the boxes.
        Assert.True(match.Core.TileAt(match['A'].TargetCoord)!.CanPass, match.ToString());
    }

    [Theory]
    [InlineData(1005011, EBuffType.kPolymorph)]
    [InlineData(2021011, EBuffType.kChangeSpeed)]
    [InlineData(2003011, EBuffType.kShield)]
    public void Invincible_players_can_still_use_skills_on_themselves(int skill, EBuffType expected)
    {
        var match = TestMatch.On("A..B");
        match.Core.AppendBuffs(match['A'], 0, EBuffGoodness.kGood, 9, 0, EBuffType.kInvincible);
        match.Equip('A', skill).PressSkill('A').Run(0.6f);
        Assert.True(match['A'].HasAbnormalityType(expected));
        // A rival's skill must still bounce off. This shows that the buff is in force and that
        // only the player's own skills get through.
        match.Equip('B', 1025011).PressSkill('B').Run(0.6f);
        Assert.False(match['A'].HasAbnormalityType(EBuffType.kExhaust));
    }

    [Theory]
    [InlineData(5001011, false)]
    [InlineData(5001011, true)]
    [InlineData(9001012, false)]
    public void A_shape_given_by_the_mode_returns_after_a_flight(int shapeSkill, bool isSplashed)
    {
        var match = TestMatch.On("A......B");
        List<PlayerViewTask> shown = [];
        // Keeps only the tasks that begin or end a shape, so the last entry tells which shape is
        // on view.
        match.Core.OnPushViewTask += task => shown.AddRange(task is PlayerViewPolymorphTask or PlayerViewPolymorphEndTask ? [(PlayerViewTask)task] : []);
        // Sends the effect directly, with A as the caster, because the shape comes from the mode
        // and not from a button.
        match.Core.Events.SendEvent(new EffectOfSkillEventData(1, shapeSkill, 1, match['A'].TargetCoord, ScopeAreaData.EmptyAreaData));
        match.Run(4.2f);
        var shape = Assert.IsType<PlayerViewPolymorphTask>(shown[^1]).PolymorphType;
        match.Equip('A', 1005011).PressSkill('A').Run(0.8f);
        Assert.Equal(0, Assert.IsType<PlayerViewPolymorphTask>(shown[^1]).PolymorphType);
        // During the flight, the view shows shape 0, but the zombie buff has to stay in place
        // beneath it for 5001011.
        Assert.Equal(shapeSkill == 5001011, match['A'].HasZombiePolymorphBuff);
        // Water that arrives in mid-flight must not cost A the shape either.
        if (isSplashed)
            match.AddBubble('B', match['A'].TargetCoord, power: 0, fuse: 0);
        match.Run(3);
        Assert.Equal(shape, Assert.IsType<PlayerViewPolymorphTask>(shown[^1]).PolymorphType);
        // The view alone could be right by chance, so the buff must also still name the skill that
        // gave the shape. If there is no buff, the null fails the comparison.
        Assert.Equal(shapeSkill, match['A'].FindAbnormality(EBuffType.kPolymorph)?.InvokedSkillId);
    }

    /// <summary>These skills hold their user for a moment, until the next step comes.</summary>
    [Theory]
    [InlineData(1005011)]
    [InlineData(1010011)]
    [InlineData(1011011)]
    [InlineData(1012011)]
    [InlineData(1029011)]
    [InlineData(2011011)]
    public void A_skill_that_is_stopped_before_its_second_step_lets_its_user_go(int skillId)
    {
        const int Overheat = 1028011;
        var match = TestMatch.On("A......B").Equip('A', skillId).Equip('B', Overheat).Run(0.1f).PressSkill('A').Run(0.1f).PressSkill('B');
        // Makes sure that the skill does hold its user. Otherwise the last check would pass
        // without B having released anything.
        Assert.False(match['A'].CanMove);
        match.Run(0.7f);
        Assert.True(match['A'].CanMove);
    }

    [Fact]
    public void Two_splashes_at_once_trap_a_player_once()
    {
        var match = TestMatch.On("BAC");
        var traps = match.Watch<InBubbledEventData>();
        // Skill 2016011 is used from inside a bubble, so both rivals are trapped first. Their
        // splashes have no power and leave A dry between them.
        foreach (var rival in "BC")
            Splash(match.Equip(rival, 2016011), rival);
        match.PressSkill('B').PressSkill('C').Run(0.2f);
        // B and C were trapped as well, so the filter counts only what happened to A.
        Assert.Single(traps, trap => trap.TargetPlayer == match['A']);
    }

    [Fact]
    public void Every_offered_skill_has_ten_levels_and_keeps_its_cooldown()
    {
        TestTables.Load();
        foreach (var row in SkillTable.Get()!.Rows.Where(row => row.CanSelectableSkill()))
        {
            var cooldowns = Enumerable.Range(1, 10).Select(level => SkillLevelExtension.GetSkillLevelData(row.ID, level).GetCooltimeInSec(0)).ToArray();
            // Each level must have a shorter cooldown than the one before. As the last is above
            // zero, the others are, too.
            Assert.True(cooldowns[^1] > 0 && cooldowns.Zip(cooldowns.Skip(1)).All(pair => pair.First > pair.Second), $"levels of {row.ID}");
            // The block with a free cell behind it allows a jump, and the facing and the splash
            // below meet other conditions. Nothing but the cooldown should be left to refuse the
            // skill.
            var match = TestMatch.On("A#.B").Equip('A', row.ID, leadTime: 5);
            match['A'].SetFacingAngleForce(StFacingAngle.Right);
            if (row.GetSkillConditionType() is ESkillConditionType.kSelfInBubble or ESkillConditionType.kMyTeamInBubble)
                Splash(match, 'A');
            Assert.True(match['A'].CanUseSkill(row.ID) == PlayerResultType.kInCooltime, $"cooldown of {row.ID}");
        }
    }

    /// <summary>The texts of a skill give the time and the reach from its row.</summary>
    [Fact]
    public void Effects_never_get_shorter_with_the_level_and_projectiles_fly_as_far_as_their_text_says()
    {
        TestTables.Load();
        // Levels are compared in neighbouring pairs, and equal times are allowed. For the flight,
        // speed times holding time must be a multiple of 1000: 4 and 500 give 2000 and pass, 5 and
        // 300 give 1500 and fail. A row with zero in either field passes.
        foreach (var row in SkillTable.Get()!.Rows.Where(row => row.CanSelectableSkill()))
        {
            var levels = Enumerable.Range(1, 10).Select(level => SkillLevelExtension.GetSkillLevelData(row.ID, level)!)
                .Select(level => SkillTable.GetTableRow(level.ApplySkillID)!).ToArray();
            foreach (var (lower, higher) in levels.Zip(levels.Skip(1)))
                Assert.True(lower.BuffTime01 <= higher.BuffTime01 && lower.BuffTime02 <= higher.BuffTime02, $"{lower.ID} lasts longer than {higher.ID}");
            // A projectile also hits the cell in which its flight ends, so only whole cells give the number of the text.
            Assert.True(row.ObjectSpeed * row.ObjectHoldingTime % 1000 == 0, $"flight of {row.ID}");
        }
    }

    /// <summary>Skills of rides and whirlpools have a button, too. Players can read about all of these skills.</summary>
    [Fact]
    public void Every_skill_with_a_button_ends_a_disguise()
    {
        TestTables.Load();
        foreach (var id in SkillDescriptionTable.Get()!.Rows.Select(row => row.ID))
        {
            // Each ID in the description table needs a row in the skill table, or the test fails
            // on the null.
            var skill = SkillTable.GetTableRow(id)!;
            var isDisguise = skill.FinalizeDurationInMs > 0;
            // Only an active skill can fail here, and only if it neither ends a disguise nor is
            // one itself, which a finalize duration above zero marks.
            Assert.True(skill.EndsCamouflage || isDisguise || skill.GetSkillActiveType() != ESkillActiveType.kActive, $"{id}");
        }
    }

    private static int X(TestMatch match, char player) => match[player].TargetCoord.X;

    /// <summary>
    /// UID 1 becomes A, 2 becomes B and so on, in the order of the players. B and F in bubbles give
    /// "BF", and nobody trapped gives an empty text.
    /// </summary>
    private static string Trapped(TestMatch match) =>
        string.Concat(match.Core.Players.Where(player => player.IsInBalloonState).Select(player => (char)('A' + player.UID - 1)));

    /// <summary>
    /// Wets only the player's own cell, so nobody else is hit. A player who can't be trapped stays
    /// free, which "freezer" relies on. Returning the match lets a check read the result at once.
    /// </summary>
    private static TestMatch Splash(TestMatch match, char player)
    {
        match.AddBubble(player, match[player].TargetCoord, power: 0, fuse: 0);
        return match.Run(0.1f);
    }

    /// <summary>
    /// Sets the three buffs together, so a stunned player can neither move nor use most skills; the
    /// purifying skills are expected to work all the same.
    /// </summary>
    private static void Stun(TestMatch match, string players)
    {
        foreach (var player in players)
            match.Core.AppendBuffs(match[player], 0, EBuffGoodness.kBad, 9, 0, EBuffType.kStun, EBuffType.kDisableMove, EBuffType.kDisableUseSkill);
    }

    /// <summary>
    /// Seconds counts from the press, or from the release if the skill is aimed, to the moment when
    /// IsDone is asked.
    /// </summary>
    private sealed record Case(int Skill, string Board, float Seconds, Func<TestMatch, bool> IsDone)
    {
        /// <summary>
        /// Each letter names a player who is put in a bubble before the skill is used.
        /// </summary>
        public string Traps { get; init; } = "";

        public Action<TestMatch>? Before { get; init; }

        /// <summary>The column at which A aims a charged skill, in the lowest row.</summary>
        public int? Aim { get; init; }

        /// <summary>
        /// How long the button is held, in seconds. It has no effect unless Aim is set.
        /// </summary>
        public float Charge { get; init; } = 0.2f;
    }
}
