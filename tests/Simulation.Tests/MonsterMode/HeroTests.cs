/*
 * Checks how the hero chooses targets, shoots, moves and uses the skill, and what can still hurt
 * the hero. Each test sets up a Room, adds monsters at distances from the hero, and plays it in
 * short stretches with or without stick input. Until plays on to a condition and returns the
 * seconds that took, which the tests on timing add up. The order of these calls matters, since
 * each one moves the same room forward.
 */
using System.Numerics;
using Kiv.Simulation.MonsterMode;
using Xunit;

namespace Kiv.Simulation.Tests.MonsterMode;

public class HeroTests
{
    /// <summary>
    /// There is a block to the right of the hero. One monster is directly behind the block, and the hero can see the other one.
    /// </summary>
    [Theory]
    [InlineData(8, 8.5f, false)]
    [InlineData(11, 12, true)]
    public void A_monster_in_view_is_preferred_only_within_ten_cells(float hidden, float seen, bool takesHidden)
    {
        // The block is in column 7 and the hero stands at x = 0.5. The visible monster at (8.5, 3)
        // is 9.01 cells away and beats the hidden one at 8. At (12, 3) it is 12.4 cells away,
        // beyond the limit, and the nearer hidden one is taken.
        var room = new Room([.. Room.Open.Select((row, y) => y == 4 ? "..S....#......." : row)]);
        room.Hero.Position = new(0.5f, 4.5f);
        var (behind, inView) = (room.Add(hidden), room.Add(seen, 3));
        Assert.Same(takesHidden ? behind : inView, room.Play(0.04f).Hero.AttackTarget);
    }

    [Fact]
    public void The_hero_keeps_a_target_until_the_next_move_and_its_marker_goes_when_it_is_trapped()
    {
        var room = new Room();
        var far = room.Add(8);
        var near = room.Play(0.1f).Add(3, 2);
        // The second monster is only 3.6 cells away, but it came after the hero had chosen the one
        // at 8.
        Assert.Equal((true, false), (room.Play(2).Hero.AttackTarget == far, near.IsTargeted));
        Assert.Null(room.Play(0.04f, new(Vector2.UnitY)).Hero.AttackTarget);
        // Waits until the hero is in the middle of an attack on the near monster, so the marker
        // has to go even then.
        room.Until(() => near.IsTargeted && room.Hero.Weapon!.IsAttacking);
        room.Hit(near, near.HP);
        Assert.False(near.IsTargeted);
    }

    [Fact]
    public void After_a_flying_shot_has_beaten_the_target_the_next_one_is_chosen_when_the_next_attack_is_due()
    {
        var room = new Room();
        var (near, far) = (room.Add(6), room.Add(9, 3));
        room.Until(() => room.Hero.Weapon!.IsAttacking);
        // Counts from the start of the attack. The end of the attack and the wait for the new
        // target together make one interval, 1 / 1.35 or about 0.74 seconds. The new attack then
        // begins 0.2 seconds later.
        var chosen = room.Until(() => !room.Hero.Weapon!.IsAttacking);
        room.Kill(near);
        chosen += room.Until(() => far.IsTargeted);
        Assert.Equal(1 / 1.35, chosen, 0.06);
        Assert.Equal(0.2, room.Until(() => room.Hero.Weapon!.IsAttacking), 0.04);
    }

    [Fact]
    public void Shots_out_of_a_block_end_in_it()
    {
        var room = new Room([.. Room.Open.Select((row, y) => y == 4 ? "..S....#......." : row)]);
        // Allows the hero to stand in the block. From there no shot reaches the target within 3
        // seconds; one cell further right, outside the block, the shots do.
        room.Hero.Passage |= EMMPassage.Blocks;
        room.Hero.Position = new(7.5f, 4.5f);
        var target = room.Add(3);
        Assert.Empty(room.Play(3).DamageTo(target));
        room.Hero.Position = new(8.5f, 4.5f);
        Assert.NotEmpty(room.Play(3).DamageTo(target));
    }

    [Fact]
    public void Stepping_between_shots_does_not_make_them_faster()
    {
        var room = new Room();
        room.Add(8);
        room.Until(() => room.Hero.Weapon!.IsAttacking);
        room.Play(0.2f).Play(0.04f, new(Vector2.UnitY));
        // The 0.24 seconds already played, with the step in them, and the rest of the wait must
        // make one full interval. A step that reset the interval would make the sum too small.
        Assert.Equal(1 / 1.35, 0.24 + room.Until(() => room.Hero.Weapon!.IsAttacking), 0.04);
    }

    /// <summary>There are blocks above and below, with a gap of one cell between them.</summary>
    [Theory]
    [InlineData(4.1f, true)]
    [InlineData(4.9f, true)]
    [InlineData(3.9f, false)]
    [InlineData(5.5f, false)]
    public void A_hero_slips_past_a_corner_but_is_not_led_round_a_block(float y, bool passes)
    {
        // The gap is the row from y = 4 to 5. At 4.1 and 4.9 the hero's centre is in it, though
        // the body overlaps a corner, and the hero gets through. At 3.9 and 5.5 the centre is
        // outside and the block holds.
        var room = new Room([.. Room.Open.Select((row, at) => at is 3 or 5 ? ".......#......." : row)]);
        room.Hero.Position = new(4.5f, y);
        room.Play(3, new(Vector2.UnitX));
        Assert.Equal(passes, room.Hero.Position.X > 8);
    }

    [Fact]
    public void A_hero_who_has_won_is_not_hit_by_a_late_shot()
    {
        const int Squirt = 20005;
        const int Ink = 222;
        var room = new Room().Disarmed();
        var monster = room.Add(11, id: Squirt);
        room.Until(() => room.All<MMBullet>().Any());
        MMWeaponComponent.CreateFromTable(Ink, monster)!.StartAttack(room.Hero);
        // Makes sure that an area is there besides the bullet before the monster dies. Otherwise
        // the last check could pass with nothing to clear away.
        Assert.Single(room.Play(0.1f).All<MMZone>());
        room.Kill(monster);
        room.Until(() => room.Level.Phase != MMGameLevel.EPhase.Fighting);
        Assert.DoesNotContain(room.Level.Things, thing => thing is MMBullet or MMZone);
    }

    [Fact]
    public void After_the_fight_the_skill_neither_cools_down_nor_charges()
    {
        var room = new Room();
        var monster = room.Add(8);
        room.Until(() => room.Hero.Skill!.IsReady);
        room.Kill(monster);
        room.Play(0.1f);
        room.Play(0.02f, new(default, Skill: true));
        room.Until(() => room.Level.Phase != MMGameLevel.EPhase.Fighting);
        // The skill was used after the kill but before the phase changed. A cooldown above zero
        // proves that it was really used, and 5 seconds later the same value must be left.
        var left = room.Hero.Skill!.CooltimeLeft;
        var skill = room.Play(5).Hero.Skill!;
        Assert.True(left > 0);
        Assert.Equal((left, 0), (skill.CooltimeLeft, skill.ChargeCount));
    }

    [Fact]
    public void Only_a_touch_protects_the_hero_for_a_moment()
    {
        var room = new Room().Disarmed();
        room.Add(8);
        // The hits are dealt in this order. The first doesn't protect the hero from the second,
        // but the touch makes the third do nothing. The protection still holds after 0.4 seconds
        // and is over after 0.6.
        Assert.Equal([10, 10, 0], new[] { room.Hurt(10), room.Hurt(10, method: EAttackMethod.kBodyCollision), room.Hurt(10) });
        Assert.Equal((0, 10), (room.Play(0.4f).Hurt(10), room.Play(0.2f).Hurt(10)));
    }

    [Theory]
    [InlineData(0, EMMAnimation.kRollingForward)]
    [InlineData(1, EMMAnimation.kWalk)]
    public void A_roll_is_followed_by_walking_but_not_cut_short_by_standing(float stick, EMMAnimation last)
    {
        var room = new Room();
        room.Add(12, 3);
        room.Until(() => room.Hero.Skill!.IsReady);
        room.Play(0.1f, new(Vector2.UnitX)).Play(0.02f, new(Vector2.UnitX, Skill: true));
        // Waits until the hero can be steered again. With the stick at 0 no new animation may
        // follow the roll; with 1 walking has to replace it.
        room.Until(() => room.Hero.CanControlByJoypad);
        room.Play(0.04f, new(Vector2.UnitX * stick));
        Assert.Equal(last, room.Seen<MMAnimationPlayed>().Last(played => played.Unit == room.Hero).Animation);
    }

    [Fact]
    public void A_hero_who_dies_while_rolling_stays_there()
    {
        var room = new Room();
        room.Add(12, 3);
        room.Until(() => room.Hero.Skill!.IsReady);
        var hero = room.Play(0.1f, new(Vector2.UnitX, Skill: true)).Hero;
        // Takes all the HP while the roll is still carrying the hero, so any movement left over
        // would change the position.
        hero.ApplyDamage(new(hero.HP, EDamageType.kPoison));
        var fallen = hero.Position;
        room.Play(0.2f);
        Assert.Equal(fallen, hero.Position);
    }
}
