/*
 * Checks what monsters do and what happens to them when they are beaten. One theory looks up a
 * monster and a check for each type of state, and the checks at the end of the class play the room
 * until the behaviour shows. Another fires each weapon once and compares damage, bullets and
 * clean-up. The remaining tests deal with trapped, split, frozen and transformed monsters, and
 * with bosses. Most scenes disarm the hero first, so that no shot interferes.
 */
using System.Numerics;
using Kiv.Simulation.MonsterMode;
using Kiv.Tables.Monster;
using Xunit;

namespace Kiv.Simulation.Tests.MonsterMode;

public class MonsterTests
{
    private const int Blip = 20001, BigBlip = 20002, Pinch = 20003, Bobbin = 20004, Squirt = 20005, Lily = 20006, KingPinch = 20007, BigHuff = 20008;
    private const int Dart = 20011, Pearlie = 20013, Flit = 20014, Tickle = 20015, Gull = 20016, Smudge = 20021, Roe = 20023;

    /// <summary>
    /// For each type of state: a monster that has it, and a check of what the player sees. The monster
    /// starts five cells from a hero who doesn't shoot.
    /// </summary>
    private static readonly Dictionary<string, (int Monster, Action<Room, MMMonster> Check)> States = new()
    {
        ["approach"] = (Blip, (room, _) => Assert.InRange(room.Until(() => room.Hero.HP == 950), 2.5, 4)),
        ["attack"] = (Pinch, (room, _) => Assert.InRange(room.Until(() => room.Hero.HP == 904), 2.5, 4)),
        ["roam"] = (Squirt, Roams),
        ["dash"] = (Dart, (room, dart) => Dashes(room, dart, atHero: true)),
        ["roaming dash"] = (Flit, (room, flit) => Dashes(room, flit, atHero: false)),
        ["jump"] = (Lily, Jumps),
        ["teleport"] = (Smudge, Teleports),
        ["switch"] = (KingPinch, Switches),
        ["transform"] = (Roe, Hatches),
        ["summon"] = (Gull, Summons),
        ["kill self"] = (Tickle, Bursts),
        ["scale"] = (BigHuff, Swells),
        ["aim"] = (Pearlie, Aims),
        ["straight"] = (Bobbin, Bounces),
    };

    /// <summary>
    /// Passes only the names to the theory, which looks up the rest. A new row in States becomes a
    /// case by itself.
    /// </summary>
    public static TheoryData<string> StateNames => [.. States.Keys];

    /// <summary>
    /// The monster is added after the hero has been disarmed and is handed to the check, which has
    /// the room to itself.
    /// </summary>
    [Theory]
    [MemberData(nameof(StateNames))]
    public void Each_state_shows(string state)
    {
        var room = new Room().Disarmed();
        States[state].Check(room, room.Add(5, id: States[state].Monster));
    }

    /// <summary>
    /// Each attack is used once by a monster on the hero, or by the hero on a dummy. The target stands still at a distance of
    /// three cells, or 0.9 cells for blows and areas.
    /// </summary>
    [Theory]
    [InlineData(1, 100, 1)]
    [InlineData(2, 107, 1)]
    [InlineData(3, 98, 1)]
    [InlineData(10001, 100, 1)]
    [InlineData(10002, 200, 0)]
    [InlineData(10003, 80, 0)]
    [InlineData(31, 160, 0)]
    [InlineData(71, 160, 0)]
    [InlineData(72, 320, 2)]
    [InlineData(51, 100, 1)]
    [InlineData(81, 100, 12)]
    [InlineData(91, 100, 24)]
    [InlineData(121, 150, 1)]
    [InlineData(122, 50, 0)]
    [InlineData(131, 100, 3)]
    [InlineData(151, 40, 8)]
    [InlineData(161, 300, 3)]
    [InlineData(171, 100, 1)]
    [InlineData(221, 70 + 3 * 40, 1)]
    [InlineData(222, 3 * 40, 0)]
    [InlineData(231, 4 * 30, 0)]
    [InlineData(241, 6 * 30, 0)]
    [InlineData(251, 500, 5)]
    [InlineData(252, 160, 30)]
    [InlineData(261, 8 * 30, 0)]
    public void Each_weapon_hits(int id, int damage, int bullets)
    {
        // The hero's own weapon is taken away, so the damage in the room comes from the tested
        // weapon.
        var room = new Room().Disarmed();
        var row = MMWeaponsTable.GetTableRow(id)!;
        var dummy = room.Add(row.WeaponType is 1 or 5 ? 3 : 0.9f);
        // The list pattern matches when the monsters' hitbox is the only target, which marks a
        // weapon of the hero.
        var isHeros = row.HitTargets is ["MMMonsterHitbox"];
        MMUnit target = isHeros ? dummy : room.Hero;
        // A weapon of the hero gets a second player as its owner, at the hero's position. The
        // critical chance of -1 rules out critical hits, which would make the damage vary.
        MMUnit owner = isHeros ? new MMPlayer(room.Level, room.Hero.ExtractPlayerData(), room.Hero.Position) { CritPercent = -1 } : dummy;
        var weapon = MMWeaponComponent.CreateFromTable(id, owner)!;
        var (isFinished, seen) = (false, new HashSet<MMBullet>());

        weapon.StartAttack(target, () => isFinished = true);
        // Plays 6 seconds and looks after every 0.02, because bullets can come and go between two
        // longer looks. The set counts a bullet once, however long it flies.
        for (var step = 0; step < 300; step++)
            seen.UnionWith(room.Play(0.02f).All<MMBullet>());

        // The callback must have come and the attack must be over, besides the right damage and
        // number of bullets. For 221 the damage is 70 + 3 * 40 = 190.
        Assert.Equal((damage, bullets, true, false), (room.DamageTo(target).Sum(), seen.Count, isFinished, weapon.IsAttacking));
        // Bullets and areas must have ended by themselves, not just stopped hurting.
        Assert.DoesNotContain(room.Level.Things, thing => thing is MMBullet or MMZone);
    }

    [Theory]
    [InlineData(222)]
    [InlineData(241)]
    public void An_area_or_a_beam_that_is_broken_off_is_gone(int id)
    {
        var room = new Room().Disarmed();
        var weapon = MMWeaponComponent.CreateFromTable(id, room.Add(0.9f))!;
        weapon.StartAttack(room.Hero);
        // Proves that the area exists before the attack is cancelled; one short step later it has
        // to be gone.
        Assert.Single(room.Play(0.1f).All<MMZone>());
        weapon.CancelAttack();
        Assert.False(room.Play(0.02f).All<MMZone>().Any() || weapon.IsAttacking);
    }

    [Fact]
    public void A_beaten_monster_is_trapped_then_pops_by_itself_or_at_a_touch()
    {
        var room = new Room();
        var (far, near) = (room.Add(6, 3, Blip), room.Add(2, id: Blip));
        room.Hit(far, 500);
        room.Hit(near, 500);
        // A trapped monster no longer takes hits, so the bullet isn't used up on it.
        Assert.False(far.OnTryHit(new(EAttackMethod.kBullet, room.Hero, 1)));
        // The hero walks right towards the near monster, two cells away. At a speed of 4 the touch
        // comes after 1.2 to 1.6 cells.
        var touched = room.Until(() => near.IsDead, () => new(Vector2.UnitX));
        Assert.InRange(touched, 0.3, 0.4);
        // Both were trapped at the same moment, so the time to the touch and the time after it add
        // up to the 3 seconds after which the far one pops by itself.
        Assert.Equal(3, touched + room.Until(() => far.IsDead), 0.03);
        // Touching a trapped monster doesn't hurt.
        Assert.Equal(1000, room.Hero.HP);
    }

    [Fact]
    public void A_big_one_splits_and_lasting_contact_hurts_once()
    {
        var room = new Room().Disarmed();
        room.Kill(room.Add(9, id: BigBlip));
        room.Add(0.2f);
        // The big one is still in the list after its death, followed by its two small ones and the
        // dummy.
        Assert.Equal([BigBlip, Blip, Blip, TestTables.Dummy], room.Level.Monsters.Select(monster => monster.Row.ID));
        // The dummy overlaps the hero for 2 seconds, but the list holds a single hit of 100.
        Assert.Equal([100], room.Play(2).DamageTo(room.Hero));
    }

    /// <summary>
    /// The faulty monster throws while it is beaten, by a coma shot or by ordinary damage. It must
    /// be marked dead before that and leave the room afterwards; otherwise the fight could not end.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_monster_that_cannot_split_is_dead_all_the_same(bool isByComaShot)
    {
        var room = new Room().Disarmed();
        var monster = room.Add(5, id: TestTables.FaultyMother);
        Assert.Throws<ArgumentException>(() =>
        {
            if (isByComaShot)
                monster.OnTryComaHit(new(EAttackMethod.kBullet, room.Hero, 1));
            else
                room.Hit(monster, monster.HP);
        });
        Assert.Equal((true, 0), (monster.IsDead, room.Play(2).Level.Monsters.Count()));
    }

    [Fact]
    public void A_boss_trapped_over_a_pool_drifts_within_reach_and_dies_in_slow_motion()
    {
        // Water fills the board from column 8 on. The boss is trapped at x = 13, where the hero
        // can't walk, so it has to drift to the shore.
        var room = new Room([.. Room.Open.Select(row => row[..8] + "~~~~~~~")]);
        var gull = room.Add(11, id: Gull);
        room.Hit(gull, gull.HP);
        // Other monsters pop after 3 seconds. The boss is still trapped after 10 and waits for a
        // touch.
        Assert.True(room.Play(10).Level.Monsters.Single().IsInBalloon);
        // The direction is worked out anew at each step, since the balloon moves.
        room.Until(() => gull.IsDead, () => new(room.Hero.DirectionTo(gull)));
        Assert.Equal((0.3f, true), (room.Level.TimeScale, room.Level.IsZoomWithBoss));
        // The hero can't dodge now.
        Assert.Equal(0, room.Hurt(50));
        // The slow motion and the zoom are over after 1.3 seconds.
        Assert.Equal((1, false), (room.Play(1.3f).Level.TimeScale, room.Level.IsZoomWithBoss));
    }

    [Theory]
    [InlineData(1, 0)]
    [InlineData(-1, 0.1f)]
    [InlineData(0.1f, 1)]
    [InlineData(0, -1)]
    public void A_boss_that_is_thrown_at_a_wall_lands_beside_it(float x, float y)
    {
        var room = new Room().Disarmed();
        var boss = room.Add(5, id: BigHuff);
        room.Hit(boss, boss.HP);
        // The boss is trapped already and is thrown 20 times the given vector, far beyond the
        // board in each of the four cases.
        boss.KnockBackProcedurally(20 * new Vector2(x, y), 10, null);
        room.Until(() => !boss.IsKnockingBack);
        // The whole body has to fit on the board, so the centre keeps its radius from each edge.
        // The 0.001 allows for float rounding.
        Assert.InRange(boss.Position.X, boss.ColliderRadius - 0.001f, room.Level.Board.Width - boss.ColliderRadius + 0.001f);
        Assert.InRange(boss.Position.Y, boss.ColliderRadius - 0.001f, room.Level.Board.Height - boss.ColliderRadius + 0.001f);
    }

    [Fact]
    public void A_second_form_takes_the_loot_and_the_place_of_the_first()
    {
        var room = new Room().Disarmed();
        var huff = room.Add(8, id: BigHuff);
        huff.DropItems.Add(new(1014, 7));
        // Takes four fifths of the health, which is enough to call the second form but doesn't
        // trap the first.
        room.Hit(huff, huff.HP * 4 / 5);
        room.Until(() => huff.IsGone);
        // Single shows that the first form has left the list and just one has taken its place.
        var prickly = Assert.Single(room.Level.Monsters);
        Assert.Equal((20009, new MMDrop(1014, 7)), (prickly.Row.ID, Assert.Single(prickly.DropItems)));
    }

    [Theory]
    [InlineData(Lily)]
    [InlineData(Smudge)]
    public void A_leap_that_is_broken_off_leaves_the_monster_hittable(int id)
    {
        var room = new Room().Disarmed();
        var monster = room.Add(5, id: id);
        // Waits for the part of the leap in which the monster can't be hit. The ice then breaks it
        // off there, and the monster must be hittable at once, not only after the ice.
        room.Until(() => !monster.CanBeHit);
        monster.AddAbnormality(new MMAbnormalityIce(3, 1));
        Assert.True(monster.CanBeHit);
    }

    [Fact]
    public void Ice_that_ends_on_a_trapped_monster_does_not_wake_it()
    {
        var room = new Room().Disarmed();
        var squirt = room.Add(5, id: Squirt);
        squirt.AddAbnormality(new MMAbnormalityIce(3, 1));
        room.Hit(squirt, squirt.HP);
        // A trapped monster has no state. The 2 seconds are less than the 3 after which it would
        // pop, so Single still finds it.
        Assert.Null(room.Play(2).Level.Monsters.Single().State);
    }

    [Fact]
    public void A_frozen_monster_that_is_nearly_beaten_breaks_out()
    {
        var room = new Room().Disarmed();
        var huff = room.Add(8, id: BigHuff);
        huff.AddAbnormality(new MMAbnormalityIce(3, 3));
        Assert.True(huff.IsFrozen);
        // The same four fifths of damage as in the change of form, now with ice on the monster.
        room.Hit(huff, huff.HP * 4 / 5);
        Assert.False(huff.IsFrozen);
    }

    [Fact]
    public void A_bouncing_guide_ends_at_the_hero_and_shows_its_bounces_when_the_hero_steps_aside()
    {
        var room = new Room().Disarmed();
        ((MMWBulletGun)room.Add(5).GetWeapon(171)).Aim(room.Hero.Position, 0);
        var guide = room.Play(0.02f).All<MMAimGuide>().Single();
        // The monster is to the right, so the guide ends at the right edge of the hero's hitbox.
        // There is just one point after the start, so it doesn't bounce.
        Assert.Equal(room.Hero.Position.X + room.Hero.HitBoxRadius, Assert.Single(guide.Points.Skip(1)).X, 0.01);
        room.Hero.Position += Vector2.UnitY;
        room.Play(0.02f);
        // With the hero out of the way the same guide runs on from x = 7 to the left wall, to the
        // right one and back. The turning points lie 0.25 outside the board, which is 15 wide.
        Assert.Equal([7, -0.25, 15.25, -0.25], guide.Points.Select(point => Math.Round(point.X, 2)));
    }

    [Theory]
    [InlineData(-0.05f, true)]
    [InlineData(0.05f, false)]
    public void A_cannonball_hurts_within_its_reach(float beyond, bool isHurt)
    {
        var room = new Room().Disarmed();
        room.Add(5).GetWeapon(121).StartAttack(room.Hero);
        room.Until(room.All<MMBulletCannonball>().Any);
        // The ball is in the air already and comes down where the hero was. The hero is moved to
        // the edge of its reach, measured to the hitbox: 0.05 inside hurts, 0.05 outside doesn't.
        room.Hero.Position += new Vector2(0, room.All<MMBulletCannonball>().Single().Reach + room.Hero.HitBoxRadius + beyond);
        Assert.Equal(isHurt, room.Play(3).Hero.HP < 1000);
    }

    private static void Roams(Room room, MMMonster squirt)
    {
        var start = squirt.Position;
        // The first bullet comes after about 3 seconds, and the monster must have moved by then.
        Assert.Equal(3, room.Until(room.All<MMBullet>().Any), 0.1);
        Assert.NotEqual(start, squirt.Position);
    }

    private static void Dashes(Room room, MMMonster monster, bool atHero)
    {
        room.Until(() => monster.State is MMMStateDash { IsWindingUp: true });
        var (dash, start) = ((MMMStateDash)monster.State!, monster.Position);
        // A dash at the hero has to point at the hero within about 2.6 degrees. A roaming dash
        // must point elsewhere, so the same comparison serves both.
        Assert.Equal(atHero, Vector2.Dot(dash.DashVector, monster.DirectionTo(room.Hero)) > 0.999f);
        // The place after a tenth of a second, worked out from direction and speed while the
        // monster still winds up.
        var end = start + dash.DashVector * dash.DashSpeed * 0.1f;
        // The wait ends after the first step of 0.02 seconds that moves the monster. The 0.08 that
        // follow make up the tenth.
        Assert.InRange(room.Until(() => monster.Position != start), 0.5, 0.8);
        room.Play(0.08f);
        Assert.Equal(0, Vector2.Distance(end, monster.Position), 0.01);
    }

    private static void Jumps(Room room, MMMonster lily)
    {
        room.Until(() => lily.IsInJump);
        Assert.False(lily.CanBeHit);
        // The landing hits the hero once for 60, as the hero stands still.
        Assert.Equal(0.7, room.Until(() => !lily.IsInJump), 0.03);
        Assert.Equal([60], room.DamageTo(room.Hero));
    }

    private static void Teleports(Room room, MMMonster smudge)
    {
        room.Until(() => smudge.IsInTeleport);
        var start = smudge.Position;
        // The monster can be hit again once it has arrived, so the distance is measured there.
        room.Until(() => smudge.CanBeHit);
        Assert.InRange(Vector2.Distance(start, smudge.Position), 3, 6);
    }

    private static void Switches(Room room, MMMonster king)
    {
        var seen = new HashSet<Type?>();
        // The hero has to survive 100 seconds of attacks, or the monster would lose its target.
        room.Hero.AddAbnormality(new(EAbnormalityType.kInvincible, 0));
        for (var step = 0; step < 5000; step++)
        {
            room.Play(0.02f);
            seen.Add(king.State?.GetType());
        }
        // Other states, and null between states, may turn up as well; these three must.
        Assert.Superset(new HashSet<Type?> { typeof(MMMStateDash), typeof(MMMStateAttack), typeof(MMMStateSummon) }, seen);
    }

    private static void Bursts(Room room, MMMonster tickle)
    {
        room.Until(() => tickle.IsDead);
        // Counted in the step of the death, before the bullets fly off.
        Assert.Equal(8, room.All<MMBullet>().Count());
    }

    private static void Swells(Room room, MMMonster huff)
    {
        // The comparison with 1.5 is exact, so the scale has to reach that value and not just pass
        // it.
        Assert.Equal(2.6, room.Until(() => huff.VisualScale == 1.5f), 0.1);
        Assert.InRange(room.Until(() => huff.VisualScale == 1), 0.5, 1.5);
    }

    private static void Hatches(Room room, MMMonster roe)
    {
        // The old monster goes after 6 seconds, and the list then holds only the new one.
        Assert.Equal(6, room.Until(() => roe.IsGone), 0.05);
        Assert.Equal(Dart, room.Level.Monsters.Single().Row.ID);
    }

    private static void Summons(Room room, MMMonster gull)
    {
        const int Summon = 164;
        // Sets the summoning state directly instead of waiting for the monster to choose it.
        gull.SetState(gull.FindStateWithID(Summon));
        room.Until(room.All<MMSummonMark>().Any);
        // The positions are kept in an array, because the marks are gone when the monsters appear.
        // The monsters must stand on them in the same order, after the gull itself.
        Vector2[] marks = [.. room.All<MMSummonMark>().Select(mark => mark.Position)];
        Assert.All(marks, mark => Assert.InRange(Vector2.Distance(mark, room.Hero.Position), 3.5, 4.5));
        room.Until(() => !room.All<MMSummonMark>().Any());
        Assert.Equal(marks, room.Level.Monsters.Skip(1).Select(flit => flit.Position));
    }

    private static void Aims(Room room, MMMonster pearlie)
    {
        room.Until(room.All<MMAimGuide>().Any);
        var guide = room.Play(0.9f).All<MMAimGuide>().Single();
        Assert.Equal(6, Vector2.Distance(guide.Points[0], guide.Points[^1]), 0.01);
        // The direction is kept before the hero steps aside. The shot must follow it, which shows
        // that the aim was fixed by then; the second bullet of the volley is the one compared.
        var aimed = pearlie.DirectionTo(room.Hero);
        room.Hero.Position += new Vector2(0, 2);
        room.Until(room.All<MMBullet>().Any);
        Assert.True(guide.IsGone);
        Assert.Equal(1, Vector2.Dot(aimed, room.All<MMBullet>().ElementAt(1).Velocity.Unit()), 0.001);
    }

    private static void Bounces(Room room, MMMonster bobbin)
    {
        // Holds the signs of the facing, one pair for each diagonal. In 30 seconds the monster has
        // to show four of them and may not leave the board at any step.
        var ways = new HashSet<(int, int)>();
        for (var step = 0; step < 1500; step++)
        {
            room.Play(0.02f);
            ways.Add((Math.Sign(bobbin.Facing.X), Math.Sign(bobbin.Facing.Y)));
            Assert.True(room.Level.Board.Contains(new(bobbin.Position)));
        }
        Assert.Equal(4, ways.Count);
    }
}
