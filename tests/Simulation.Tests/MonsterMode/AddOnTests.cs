/*
 * Checks the add-ons a hero can gain in monster mode by the numbers a player would notice. A table
 * pairs each tested kind with a scene and two expected results, and one theory plays that scene in
 * a fresh Room, first without the add-on and then with it. The small functions at the end build
 * the scenes: some fix when the add-on is gained, before or after damage or the arrival of a
 * monster, and others do the measuring. Further tests cover where add-ons come from, how copies
 * stack and what a new stage keeps.
 */
using System.Numerics;
using Kiv.Simulation.MonsterMode;
using Kiv.Tables.Monster;
using Xunit;
using static Kiv.Tables.Monster.EAddOnType;

namespace Kiv.Simulation.Tests.MonsterMode;

public class AddOnTests
{
    /// <summary>
    /// Blip serves the scene that measures walking speed. Squirt serves those that need a monster's
    /// bullet in the air.
    /// </summary>
    private const int Blip = 20001;
    private const int Squirt = 20005;
    private const int Flyer = TestTables.FlyingDummy;

    /// <summary>
    /// For each kind of add-on: a scene, and what a player would notice in it without and with the add-on.
    /// The scene calls its action to get the add-on.
    /// </summary>
    /// <remarks>120_100 means two numbers: 120 and then 100.</remarks>
    private static readonly Dictionary<EAddOnType, (Func<Room, Action, double> Scene, double Without, double With)> Kinds = new()
    {
        [kAttackBoost] = (Shot(), 100, 125),
        [kAttackSpeedBoost] = (ShotsIn(10), 14, 16),
        [kCritBoost] = (Gained(room => room.Hero.CritPercent + 1), 0, 10),
        [kSpeedBoost] = (Walked(), 4, 4.48),
        [kShortRangeAttackBoost] = (Shot(distance: 2.5f), 100, 130),
        [kLongRangeAttackBoost] = (Shot(distance: 9), 100, 150),
        [kStayAttackBoost] = (Shot(wait: 5), 100, 160),
        [kAdditionalBaseAttackDamage] = (Shot(), 100, 110),
        [kAdditionalBaseAttackSpeed] = (ShotsIn(25), 34, 35),
        [kAdditionalFixedDamageForMeleeAttackMonster] = (ShotsAtBoth, 100_100, 120_100),
        [kAdditionalFixedDamageForRangedAttackMonster] = (ShotsAtBoth, 100_100, 100_120),
        [kAdditionalFixedDamageForGroundWalkingMonster] = (ShotsAtBoth, 100_100, 120_100),
        [kAdditionalFixedDamageForFlyingMonster] = (ShotsAtBoth, 100_100, 100_120),
        [kPeriodicAdditionalDamage] = (DamageIn(2.3f), 300, 390),
        [kStartingTimeAttackBoost] = (Gained(room => FirstHit(room) * 1000 + FirstHit(room.Play(8))), 100_100, 150_100),
        [kStartingTimeAttackSpeedBoost] = (ShotsIn(4), 6, 8),
        [kStartingTimeMoveSpeedBoost] = (Walked(), 4, 5.2),
        [kSpeedBoostByPlayerAttack] = (Gained(room => Fight(room, 25).Hero.MoveSpeed), 4, 4.8),
        [kHealthBoost] = (Gained(room => room.Hero.HP), 1000, 1200),
        [kHeal] = (Hurt(room => room.Hero.HP), 500, 900),
        [kVampire] = (Hurt(HPAfterKill), 500, 515),
        [kHealBoost] = (Hurt(HPAfterHeal), 600, 630),
        [kDeathStrugglingAttackBoost] = (Hurt(room => FirstHit(room)), 100, 150),
        [kDeathStrugglingAttackSpeedBoost] = (Hurt(room => room.Hero.AttackSpeed), 1.35, 2.025),
        [kDeathStrugglingDodgeBoost] = (Hurt(room => room.Hero.DodgeFilters.Boost(0.1f)), 0.1, 0.15),
        [kDeathStrugglingHealBoost] = (Hurt(HPAfterHeal), 600, 650),
        [kAdditionalMaximumHitPoint] = (Gained(room => room.Hero.MaxHP), 1000, 1050),
        [kAdditionalHeal] = (Hurt(HPAfterHeal), 600, 605),
        [kFixedHealVampire] = (Hurt(HPAfterKill), 500, 505),
        [kHealAtAchievedGameFinished] = (Hurt(room => After(() => room.Kill(room.Add(3)), () => room.Play(1).Hero.HP)), 500, 530),
        [kHealByMonsterKilled] = (Hurt(HPAfterKill), 500, 505),
        [kPoisonBullet] = (OneShot((room, target) => room.Play(3.1f).DamageTo(target).Sum()), 100, 220),
        [kIceBullet] = (OneShot((room, target) => room.Until(() => !target.IsFrozen) > 0.95f ? 1 : 0), 0, 1),
        [kLightningBullet] = (Neighbour(0, 1.5f), 0, 15),
        [kBounceWall] = (Gained(Bounces), 0, 1),
        [kPierce] = (Neighbour(2, 0), 0, 70),
        [kRicochet] = (Neighbour(0, 3), 0, 70 + 34),
        [kComaBullet] = (Gained(room => Fight(room, 25).Seen<MMComaKilled>().Count), 0, 1),
        [kExpBoost] = (Gained(room => After(() => Enumerable.Repeat(11, 10).ToList().ForEach(room.Hero.AddExp), () => room.Hero.Exp)), 110, 113),
        [kInvincible] = (Gained(room => Idle(room, 3.5f).Hurt(100) * 1000 + room.Play(2).Hurt(100)), 100_100, 100),
        [kThroughWater] = (Crossed(), 0, 1),
        [kThroughBlock] = (Crossed(), 0, 1),
        [kReviveTicket] = (Gained(room => After(() => room.Hurt(1000), () => room.Play(0.1f).Hero.HP)), 0, 1000),
        [kFuseArrow] = (Beaten((room, target) => room.Until(() => target.IsDead) < 2 ? 1 : 0), 0, 1),
        [kAdditionalDodge] = (Gained(room => room.Hero.DodgeRate), 0, 0.03),
        [kOrbitalShield] = (Gained(Swallowed), 0, 1),
        [kCriticalDamageBoost] = (CriticalShot, 200, 250),
        [kReduceShootingPreDelay] = (Gained(room => room.Hero.FilterShootingPreDelay(1)), 1, 0.7),
        [kReactiveDamage] = (Attacked((_, attacker) => attacker.MaxHP - attacker.HP), 0, 120),
        [kAdditionalKnockBack] = (OneShot((room, target) => room.Play(0.1f).Hero.DistanceTo(target)), 3.12, 3.24),
        [kRandomCriticalDamageBoost] = (CriticalShot, 200, 280),
        [kRandomAdditionalDodge] = (Gained(room => room.Hero.DodgeRate), 0, 0.08),
        [kDeathStrugglingInvincible] = (Gained(room => room.Hurt(750) + room.Hurt(100) + Idle(room, 4.2f).Hurt(10) + room.Hurt(1)), 861, 761),
        [kReactiveKnockBack] = (Attacked((room, attacker) => room.Play(0.02f).Hero.DistanceTo(attacker)), 2, 4.5),
        [kRandomSmokeGrenade] = (Gained(HurtInSmoke), 110, 10),
        [kMonsterMissileReactiveExplosion] = (Attacked((_, attacker) => attacker.MaxHP - attacker.HP), 0, 180),
        [kFinalShotKnockBack] = (Gained(FinalShot), 3, 5.5),
        [kStunAttack] = (Gained(room => Fight(room, 10).Seen<MMStunShake>().Count > 0 ? 1 : 0), 0, 1),
        [kAerialAttack] = (Gained(Lift), 0, 0.3),
        [kShotOnDeath] = (Present(TestTables.Dummy, (room, other) => After(() => room.Kill(room.Add(7)), () => other.MaxHP - other.HP)), 0, 80),
        [kMonsterMissileJammer] = (Present(Squirt, (room, _) => FirstBullet(room).Velocity.Length()), 5, 3.75),
        [kRandomAdditionalMonsterPreAttackDelay] = (Present(Squirt, (room, _) => Math.Round(FirstBullet(room).StartTime, 1)), 3, 3.3),
        [kRandomMonsterAttackDamageDeboost] = (Present(Squirt, (room, _) => FirstBullet(room).Traits.Damage), 65, 52),
        [kRandomMonsterMoveSpeedDeboost] = (Present(Blip, (room, blip) => Speed(room, blip)), 1.5, 1.125),
        [kRandomPoisoningMonster] = (Present(TestTables.Dummy, (room, dummy) => room.Play(3.5f).DamageTo(dummy).Sum()), 0, 45),
        [kMultiShot] = (DamageIn(0.9f), 100, 180),
        [kFrontArrow] = (DamageIn(0.9f), 100, 150),
        [kDigonalArrow] = (Neighbour(0.2f, 2.2f), 0, 80),
        [kRearArrow] = (Volley(-Vector2.UnitX), 0, 1),
        [kSideArrow] = (Volley(Vector2.UnitY), 0, 1),
        [kReduceDamage] = (Gained(room => room.Hurt(100)), 100, 98),
        [kRandomReduceDamage] = (Gained(room => room.Hurt(100)), 100, 90),
        [kReduceDamageProcedurally] = (Gained(room => room.Hurt(100) * 1000 + room.Hurt(100)), 100_100, 90_080),
        [kReduceDamageFromMeleeAttackMonster] = (HurtByBoth, 100_100, 90_100),
        [kReduceDamageFromRangedAttackMonster] = (HurtByBoth, 100_100, 100_090),
        [kReduceDamageFromGroundWalkingMonster] = (HurtByBoth, 100_100, 90_100),
        [kReduceDamageFromFlyingMonster] = (HurtByBoth, 100_100, 100_090),
        [kReduceDamageFromBodyCollision] = (Gained(room => room.Hurt(100) * 1000 + room.Hurt(100, method: EAttackMethod.kBodyCollision)), 100_100, 100_084),
    };

    /// <summary>
    /// The three kinds taken out have no row in Kinds. A new enum value without a row fails at the
    /// lookup in Each_kind_shows, so a kind can't be forgotten silently.
    /// </summary>
    public static TheoryData<EAddOnType> AllKinds => [.. Enum.GetValues<EAddOnType>().Except([kSlowEnemyProjectile, kDodgeChance, kInstantDeath])];

    /// <summary>
    /// Takes the types of the add-on table and removes those that events, account add-ons or parts
    /// can give. Whatever is left has no source, and the assertion then shows it.
    /// </summary>
    [Fact]
    public void Every_kind_can_be_gained()
    {
        // This test reads the tables directly and builds no Room, so it loads them itself first.
        TestTables.Load();
        IEnumerable<int> gained =
        [
            .. MMAddonEventTable.Get()!.Rows.Select(row => row.AddOnID), .. MMAccountAddOnTable.Get()!.Rows.Select(row => row.AddOnID),
            .. MMPartsTable.Get()!.Rows.SelectMany(row => row.GetAddOns()).Select(addOn => addOn.AddOnID),
        ];
        // A gained id without a row in the add-on table counts as the enum's zero value instead of
        // throwing, so it can't hide a type that is missing, unless that type is zero itself.
        Assert.Empty(MMAddOnTable.Get()!.Rows.Select(row => row.Type).Except(gained.Select(id => MMAddOnTable.GetTableRow(id)?.Type ?? 0)));
    }

    /// <summary>
    /// Runs the scene of one kind twice and compares both results exactly. The run without the
    /// add-on comes first: if it fails, the scene has changed and not the add-on.
    /// </summary>
    [Theory]
    [MemberData(nameof(AllKinds))]
    public void Each_kind_shows(EAddOnType kind)
    {
        var (scene, without, with) = Kinds[kind];
        // Only the two kinds that pass obstacles need a special map, with a bar between the hero
        // and the right side. The others leave the map null.
        string[]? map = kind switch { kThroughWater => Barred('~'), kThroughBlock => Barred('#'), _ => null };
        double Play(int seed, bool gains)
        {
            // Each play gets its own room, so nothing gained or hurt in one run reaches the next.
            // Only the seed can differ between plays that gain the same add-on.
            var room = new Room(map, seed: (ulong)seed);
            // The id is the kind's value times 100 plus 1: a kind of value 104 gives 10401.
            // Without the add-on the scene still makes the call, with id 0, so both runs take the
            // same steps. Rounding to three places lets float results such as 4.48 equal the
            // doubles in the table.
            return Math.Round(scene(room, () => room.Hero.AddNewAddOn(gains ? (int)kind * 100 + 1 : 0)), 3);
        }

        Assert.Equal(without, Play(1, gains: false));
        // These kinds depend on chance, so one of the seeds 1 to 8 has to give the exact value. A
        // change in the order in which random numbers are drawn can make all eight miss.
        if (kind is kComaBullet or kStunAttack || kind.ToString().StartsWith("kRandom"))
            Assert.Contains(with, Enumerable.Range(1, 8).Select(seed => Play(seed, gains: true)));
        else
            Assert.Equal(with, Play(1, gains: true));
    }

    /// <summary>
    /// Compares the hero's values before and after the change of stage. If the add-ons were applied
    /// a second time, speed, damage, health or revivals would grow; if they were lost, the values
    /// would fall back.
    /// </summary>
    [Fact]
    public void A_new_stage_keeps_what_was_gained_and_repeats_nothing()
    {
        var room = new Room();
        foreach (var id in (int[])[10401, 10801, 10901, 20101, 40701, 10301])
            room.Hero.AddNewAddOn(id);
        var before = (room.Hero.MoveSpeed, room.Hero.AttackSpeed, room.Hero.BaseAD, room.Hero.MaxHP, room.Hero.RevivalLife);
        room.Play(0.02f).Run.StartNextStage();
        Assert.Equal(before, (room.Hero.MoveSpeed, room.Hero.AttackSpeed, room.Hero.BaseAD, room.Hero.MaxHP, room.Hero.RevivalLife));
        // The critical chance isn't part of the tuple. It is compared with a fixed 20 after the
        // change instead.
        Assert.Equal(20, room.Hero.CritPercent);
    }

    /// <summary>
    /// Gains several copies at once through the room's constructor and checks where the stacking
    /// stops.
    /// </summary>
    [Fact]
    public void Copies_stack_within_their_limits()
    {
        var room = new Room(addOns: [60101, 60101, .. Enumerable.Repeat(50501, 5)]);
        var gun = (MMWBulletGun)room.Hero.Weapon!;
        // Single also demands that each of the three entries holds exactly one shot, so an
        // additional shot in an entry fails here before the percentages are compared.
        Assert.Equal([72f, 72, 80], gun.ShotDescription.Select(array => array.SingleShots.Single().DamagePercentage));
        // Five copies still leave a scale above zero, so the monsters' missiles become slow but
        // don't stop.
        Assert.Equal(0.2f, room.Level.MonsterMissileSpeedScaler);
        // Five copies lead to four shots in this entry, which shows the limit.
        Assert.Equal(4, ((MMWBulletGun)new Room(addOns: [.. Enumerable.Repeat(60401, 5)]).Hero.Weapon!).ShotDescription[1].SingleShots.Length);
    }

    /// <summary>
    /// Puts the sign in column 3 of every row and keeps the width: "......" becomes "...~..". The
    /// bar runs from the top to the bottom, so there is no way round it.
    /// </summary>
    private static string[] Barred(char sign) => [.. Room.Open.Select(row => row[..3] + sign + row[4..])];

    /// <summary>
    /// Gains the add-on before anything else happens in the scene. Effects that start with the
    /// gain, or last only for a while after it, are therefore counted from the beginning.
    /// </summary>
    private static Func<Room, Action, double> Gained(Func<Room, double> measure) => (room, gain) => After(gain, () => measure(room));

    /// <summary>
    /// The damage has to come before the gain. From 1000 HP the hero falls to 500, which leaves
    /// room for healing and brings on the effects of low health. With kHeal the result is 900; at
    /// full health there would be nothing to see.
    /// </summary>
    private static Func<Room, Action, double> Hurt(Func<Room, double> measure) => (room, gain) =>
    {
        room.Hurt(500);
        gain();
        return measure(room);
    };

    /// <summary>
    /// The monster is there before the add-on is gained, so the scene shows that the add-on reaches
    /// monsters already in the room. The hero is disarmed, so the monster isn't shot and the first
    /// bullet in the air is the monster's.
    /// </summary>
    private static Func<Room, Action, double> Present(int id, Func<Room, MMMonster, double> measure) => (room, gain) =>
    {
        var monster = room.Disarmed().Add(8, id: id);
        return After(gain, () => measure(room, monster));
    };

    /// <summary>
    /// The wait passes before the target is added, so the hero has stood still for that long when
    /// the first shot is fired. After 5 seconds kStayAttackBoost turns 100 into 160.
    /// </summary>
    private static Func<Room, Action, double> Shot(float distance = 3, float wait = 0) => Gained(room => FirstHit(room.Play(wait), distance));

    /// <summary>
    /// Counts shots by their sound, whether they hit or not. At 1.35 attacks a second, 10 seconds
    /// have room for 13 full intervals, and with the shot at the start that makes 14.
    /// </summary>
    private static Func<Room, Action, double> ShotsIn(float seconds) => Gained(room => Fight(room, seconds).Seen<MMSound>().Count(s => s.Name == "mm_shot"));

    /// <summary>
    /// Adds up the damage to all units in the room. 300 in 2.3 seconds is three hits of 100.
    /// </summary>
    private static Func<Room, Action, double> DamageIn(float seconds) => Gained(room => Fight(room, seconds).Seen<MMDamaged>().Sum(hit => hit.Damage.Damage));

    /// <summary>
    /// The hero starts at x = 2, which is taken off. One second to the right at a speed of 4 gives
    /// 4, and 4.48 with kSpeedBoost.
    /// </summary>
    private static Func<Room, Action, double> Walked() => Gained(room => room.Play(1, new(Vector2.UnitX)).Hero.Position.X - 2);

    /// <summary>
    /// The bar fills x from 3 to 4, so a hero beyond 4 has passed it. One free second of walking
    /// would lead from 2 to 6.
    /// </summary>
    private static Func<Room, Action, double> Crossed() => Gained(room => room.Play(1, new(Vector2.UnitX)).Hero.Position.X > 4 ? 1 : 0);

    /// <summary>
    /// Counts bullets that fly within about 8 degrees of the given way. The target stands to the
    /// right, so ordinary shots don't count. The time is short because only bullets still in flight
    /// are found.
    /// </summary>
    private static Func<Room, Action, double> Volley(Vector2 way) =>
        Gained(room => Fight(room, 0.34f).All<MMBullet>().Count(bullet => Vector2.Dot(bullet.Velocity.Unit(), way) > 0.99f));

    /// <summary>The hero stops shooting after the first hit on a dummy three cells away.</summary>
    private static Func<Room, Action, double> OneShot(Func<Room, MMMonster, double> measure) => Gained(room =>
    {
        var target = room.Add(3);
        room.Until(() => target.HP < target.MaxHP);
        // Disarming comes after the hit, so what follows is the work of the add-on. With
        // kPoisonBullet the sum is the shot's 100 and another 120.
        return measure(room.Disarmed(), target);
    });

    /// <summary>
    /// Measures what reaches a second monster while the hero shoots at the one three cells away.
    /// The second is added first but stands further off in each scene that uses this. The 1.5
    /// seconds give a shot time to jump or pass on: kPierce brings 70 to a monster two cells behind
    /// the target.
    /// </summary>
    private static Func<Room, Action, double> Neighbour(float x, float y) => (room, gain) =>
    {
        var other = room.Add(3 + x, y);
        return OneShot((_, _) => room.Play(1.5f).DamageTo(other).Sum())(room, gain);
    };

    /// <summary>
    /// Losing all its HP traps the target but doesn't kill it yet. The measurement starts at that
    /// moment, so kFuseArrow can be told by a death in less than 2 seconds.
    /// </summary>
    private static Func<Room, Action, double> Beaten(Func<Room, MMMonster, double> measure) => Gained(room =>
    {
        var target = room.Add(3);
        room.Hit(target, target.HP);
        return measure(room, target);
    });

    /// <summary>
    /// The attacker is named in the hit, so a reactive add-on knows whom to answer. The hero is
    /// disarmed, so the attacker's lost HP comes from that answer and not from a shot.
    /// </summary>
    private static Func<Room, Action, double> Attacked(Func<Room, MMMonster, double> measure) => Gained(room =>
    {
        var attacker = room.Disarmed().Add(2);
        room.Hurt(10, attacker);
        return measure(room, attacker);
    });

    /// <summary>
    /// Joins an action and a measurement in one expression. The measurement is passed as a function
    /// because it has to be evaluated after the action.
    /// </summary>
    private static double After(Action action, Func<double> measure)
    {
        action();
        return measure();
    }

    private static Room Fight(Room room, float seconds)
    {
        room.Add(3);
        return room.Play(seconds);
    }

    /// <summary>
    /// Lets time pass with a monster in the room that the hero doesn't shoot.
    /// </summary>
    private static Room Idle(Room room, float seconds) => Fight(room.Disarmed(), seconds);

    /// <summary>
    /// Returns the damage of the first hit alone. The target is removed afterwards, so a scene can
    /// call this twice and the second call meets a new target; its HP can still be read.
    /// </summary>
    private static int FirstHit(Room room, float distance = 3, int id = TestTables.Dummy)
    {
        var target = room.Add(distance, id: id);
        room.Until(() => target.HP < target.MaxHP);
        target.Remove();
        return target.MaxHP - target.HP;
    }

    /// <summary>
    /// The dummy's damage goes in the thousands and the flyer's in the rest. The table uses the
    /// dummy as the melee and walking monster, and the flyer as the ranged and flying one.
    /// </summary>
    private static double ShotsAtBoth(Room room, Action gain) => After(gain, () => FirstHit(room) * 1000 + FirstHit(room, id: Flyer));

    /// <summary>
    /// The same pair as attackers: the damage from the dummy is multiplied by 1000, then the damage
    /// from the flyer is added.
    /// </summary>
    private static double HurtByBoth(Room room, Action gain) => After(gain, () => room.Hurt(100, room.Add(3)) * 1000 + room.Hurt(100, room.Add(5, id: Flyer)));

    /// <summary>
    /// The chance is set after the gain, so an add-on that changes it can't undo the setting. At 99
    /// the shot is a critical one and does 200 instead of 100.
    /// </summary>
    private static double CriticalShot(Room room, Action gain) => After(gain, () => After(() => room.Hero.CritPercent = 99, () => FirstHit(room)));

    private static double HPAfterKill(Room room) => After(() => room.Kill(room.Add(3)), () => room.Hero.HP);

    private static double HPAfterHeal(Room room) => After(() => room.Hero.Health.Heal(100), () => room.Hero.HP);

    /// <summary>
    /// Gives the speed of the last step, not the average over the half second, so the time the
    /// monster needs to set off doesn't count.
    /// </summary>
    private static double Speed(Room room, MMMonster monster) =>
        After(() => room.Play(0.5f), () => Vector2.Distance(monster.Position, monster.PreviousPosition) / MMRun.StepTime);

    /// <summary>
    /// Takes the first bullet in the room, whoever fired it. The scene has to see to it that only
    /// the wanted side can shoot.
    /// </summary>
    private static MMBullet FirstBullet(Room room)
    {
        room.Until(room.All<MMBullet>().Any);
        return room.All<MMBullet>().First();
    }

    /// <summary>
    /// The target only draws a steep shot and is removed at once, so the bullet flies on to the
    /// wall. Each bounce adds a new velocity to the set; the first velocity is not a bounce and is
    /// taken off. Two velocities mean one bounce.
    /// </summary>
    private static double Bounces(Room room)
    {
        var target = room.Add(0.5f, 3);
        var bullet = FirstBullet(room);
        target.Remove();
        HashSet<Vector2> ways = [];
        for (; !bullet.IsDestroyed; room.Play(0.02f))
            ways.Add(bullet.Velocity);
        return ways.Count - 1;
    }

    private static double Swallowed(Room room)
    {
        var squirt = room.Disarmed().Add(5, id: Squirt);
        var bullet = FirstBullet(room);
        // Without the squirt no second bullet can follow and disturb the result.
        squirt.Remove();
        // Puts the bullet right on the shield instead of waiting for them to meet. If there is no
        // shield, the bullet stays where it is and should survive the next step.
        bullet.Position = room.All<MMOrbitShield>().FirstOrDefault()?.Position ?? bullet.Position;
        room.Play(0.02f);
        // The full 1000 HP shows that the bullet didn't end by hitting the hero.
        return bullet.IsDestroyed && room.Hero.HP == 1000 ? 1 : 0;
    }

    private static double HurtInSmoke(Room room)
    {
        room.Add(3);
        // The time limit ends the wait when no cloud comes, as in the run without the add-on.
        room.Until(() => room.All<MMSmokeCloud>().Any() || room.Level.Time > 20);
        // Smoke stops the first hit and lets the kWeapon one through: 0 + 10 = 10, against 100 +
        // 10 = 110 without it.
        return room.Hurt(100) + room.Hurt(10, method: EAttackMethod.kWeapon);
    }

    private static double FinalShot(Room room)
    {
        var target = room.Add(3, id: Flyer);
        // One HP is left, so the hero's next shot is the one that traps the target, and that shot
        // has to push it.
        room.Hit(target, target.HP - 1);
        room.Until(() => target.IsInBalloon);
        return room.Play(1).Hero.DistanceTo(target);
    }

    private static double Lift(Room room)
    {
        var target = room.Add(3);
        target.ActiveStunAttackEffect(5, false, 0, 100);
        // The height is read right at the first hit, while the target is still in the air.
        room.Until(() => target.HP < target.MaxHP);
        return target.AerialHeight;
    }
}
