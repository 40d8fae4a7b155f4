/*
 * Offers the recipes to callers through All and holds the helpers they share. Wave supplies the
 * repeated motion, Step fades parts in and out, and Breathe is the standing pose that the idle
 * movements build on. The idle variations last 2.4 seconds like Stand or fade back to rest, so
 * they can take turns with it. Angles are in degrees, and turns add to what a pose already has, so
 * poses are copied before they are changed.
 */
using Kiv.Forge.Characters.Motion;
using static Kiv.Forge.Characters.Solids.Bone;
using static Kiv.Forge.Characters.Solids.Colours;

namespace Kiv.Forge.Clips;

/// <summary>The movements of all figures with two legs.</summary>
public static partial class Recipes
{
    /// <summary>
    /// The methods that build recipes are private, so a new one reaches callers only when it is
    /// added here. The list is built once, when the class is first used. Crouched, Landed and
    /// Spread are computed at each read and not stored, so it does not matter in which order the
    /// static members are set up.
    /// </summary>
    public static IReadOnlyList<Recipe> All { get; } =
    [
        Stand(), LookRound(), Yawn(), Bounce(), Walk("walk", 0.32f, 0), Walk("slow_walk", 0.64f, -4), Walk("rush", 0.24f, 14), Swim("scuba", 50),
            Swim("skywalk", 12), Slide(),
        Lock(), Stun(), Frozen(), Shocked(), Squashed(), Death(), Escape(),
        Win(), Lose(), Draw(), Happy(), Angry(), Dancing(), Greeting(), Praise(), Surprised(), Refuse(), Help(),
        Jump(), Spawn(), Vanish(), Appear(), Mount(), Ride("riding_stand", 0.9f, 1), Ride("riding_walk", 0.32f, 2.5f), RideStunned(),
        Charge(), Cast(), Fall(), Swing(), Push(), Ready(),
        Knock(), WaveHello(), Laugh(), Proud(), ArmedStand(), ArmedWalk(), Shoot(), KeepShooting(), ArmedSkill(),
    ];

    /// <summary>
    /// A sine between -1 and 1 that repeats every length seconds, which must not be zero. The shift
    /// is a part of a cycle: 0.25 starts at the peak, and a negative shift makes a part follow
    /// later. For example, Wave(0.1, 0.4) is 1.
    /// </summary>
    private static float Wave(float time, float length, float shift = 0) => MathF.Sin((time / length + shift) * MathF.Tau);

    private static Recipe Stand() => new("stand", 2.4f, true, time => Breathe(time));

    /// <summary>
    /// Sways from one foot to the other, with two knee bends on each side. The movement is large enough to be visible in a match.
    /// </summary>
    private static Pose Breathe(float time)
    {
        // The dip starts at 0 and reaches 1 at 0.3, 0.9, 1.5 and 2.1 seconds, twice for each
        // direction of the sway. All cycles here fit into 2.4 seconds, so Breathe(2.4) meets
        // Breathe(0).
        var (sway, dip) = (Wave(time, 2.4f), 0.5f - 0.5f * MathF.Cos(time / 0.6f * MathF.Tau));
        // At the lowest point the body is squashed to 0.978. The head follows the sway about 0.19
        // seconds late and the hair about 0.38, so the motion seems to run up through the body.
        return Poses.Stand.Copy()
            .Squash(1.012f - 0.034f * dip).Shift(Pelvis, 0.010f * sway, 0).Turn(Pelvis, 0, 4 * sway, 2 * sway).Turn(Chest, 0, 0, -3.5f * sway)
            .Turn(LegLeft, 0, 0, 3 - 5 * sway).Turn(LegRight, 0, 0, -3 - 5 * sway)
            .Turn(Head, -2 + 2.5f * dip, -3 * sway, -3.5f * Wave(time, 2.4f, -0.08f))
            .Turn(ArmLeft, -6 * sway, 0, 6 + 8 * dip).Turn(ArmRight, 6 * sway, 0, -6 - 8 * dip).Turn(ForearmLeft, -14).Turn(ForearmRight, -14)
            .Turn(Hair, 0, 0, -5 * Wave(time, 2.4f, -0.16f)).Turn(Tail, 0, 16 * Wave(time, 1.2f))
            .Turn(EarLeft, 0, 0, 4 * Wave(time, 1.2f)).Turn(EarRight, 0, 0, -4 * Wave(time, 1.2f));
    }

    /// <summary>Changes smoothly from standing to another movement and back.</summary>
    private static Recipe Meanwhile(string name, Func<float, Pose> pose) =>
        new(name, 2.4f, false, time => Pose.Lerp(Breathe(time), pose(time), Step(0, 0.25f, time) * (1 - Step(2.05f, 2.4f, time))));

    /// <summary>
    /// Meanwhile does the fading, so the waves run at full strength all the time and need not end
    /// at zero.
    /// </summary>
    private static Recipe WaveHello() => Meanwhile("stand_wave", time => Poses.Wave.Copy()
        .Turn(ForearmRight, 0, 0, 26 * Wave(time, 0.4f)).Turn(ArmRight, 0, 0, 8 + 5 * Wave(time, 0.4f)).Turn(Head, 0, 0, 3 * Wave(time, 0.8f))
        .Squash(1 + 0.018f * Wave(time, 0.4f)));

    /// <summary>
    /// Upper arm and forearm share one wave, so they strike together: the forearm bends between 0
    /// and -60 degrees while the upper arm goes from -80 to -112.
    /// </summary>
    private static Recipe Knock() => new("knock", 0.4f, true, time => Poses.Stand.Copy()
        .Turn(Pelvis, 6).Turn(Head, -8, 0, 6).Turn(ArmRight, -96 - 16 * Wave(time, 0.4f)).Stretch(ArmRight, 1.5f)
        .Turn(ForearmRight, -30 - 30 * Wave(time, 0.4f)).Turn(ArmLeft, 20));

    /// <summary>Laughs and holds the belly.</summary>
    private static Recipe Laugh() => Meanwhile("stand_laugh", time => Poses.Shy.Copy()
        .Turn(Chest, -6).Turn(Head, -9 + 3 * Wave(time, 0.24f), 0, 8 + 6 * Wave(time, 1.2f)).Squash(1 + 0.025f * Wave(time, 0.24f))
        .Shift(Root, 0, 0.008f + 0.008f * Wave(time, 0.24f)).Turn(Tail, 0, 24 * Wave(time, 0.3f)));

    /// <summary>Taps a foot, with the hands on the hips.</summary>
    private static Recipe Proud() => Meanwhile("stand_proud", time => Poses.HandsOnHips.Copy()
        .Turn(Pelvis, 0, -12, 3).Turn(Head, -3 + 2 * Wave(time, 0.4f), 10).Turn(LegRight, -12 - 10 * Wave(time, 0.4f), 0, -10).Squash(1.02f));

    /// <summary>Looks left and right, and then goes on standing.</summary>
    private static Recipe LookRound() => new("stand_look", 2.4f, false, time =>
    {
        // Adds three steps to get 0, 1, -1 and 0 again: one side from 0.4 to 0.9 seconds, the
        // other from 1.3 to 1.8. The middle step counts double because it has to cross from 1 to
        // -1.
        var turn = Step(0.1f, 0.4f, time) - 2 * Step(0.9f, 1.3f, time) + Step(1.8f, 2.2f, time);
        return Breathe(time).Turn(Head, 0, 30 * turn).Turn(Chest, 0, 8 * turn).Turn(Hair, 0, 0, 5 * turn);
    });

    /// <summary>Yawns and stretches both arms up.</summary>
    private static Recipe Yawn() => new("stand_yawn", 2.4f, false, time =>
    {
        // Rises until 0.8 seconds, holds until 1.5 and is gone at 2.1. Scales below are written as
        // 1 plus a share of it, so at zero they leave Breathe unchanged.
        var force = Step(0.2f, 0.8f, time) * (1 - Step(1.5f, 2.1f, time));
        return Breathe(time)
            .Turn(ArmLeft, -10 * force, 0, 74 * force).Stretch(ArmLeft, 1 + 0.45f * force).Turn(ForearmLeft, 0, 0, 38 * force)
            .Turn(ArmRight, -10 * force, 0, -74 * force).Stretch(ArmRight, 1 + 0.45f * force).Turn(ForearmRight, 0, 0, -38 * force)
            .Turn(Chest, -6 * force).Turn(Head, -8 * force, 0, 6 * force).Squash(1 + 0.05f * force);
    });

    /// <summary>Hops twice for joy.</summary>
    private static Recipe Bounce() => new("stand_hop", 1.2f, false, time =>
    {
        var active = Step(0, 0.15f, time) * (1 - Step(0.95f, 1.2f, time));
        // Peaks at 0.25 and 0.75 seconds. The factor active makes the movement start and end at
        // rest.
        var hop = MathF.Abs(Wave(time, 1));
        return Poses.Stand.Copy()
            .Shift(Root, 0, 0.055f * hop * active).Squash(1 + (0.07f * hop - 0.035f) * active).Turn(Head, -4 * active, 0, 6 * active * Wave(time, 1))
            .Turn(ArmLeft, 0, 0, 26 * hop * active).Turn(ArmRight, 0, 0, -26 * hop * active);
    });

    /// <summary>A walk of two steps, which is repeated.</summary>
    private static Recipe Walk(string name, float length, float lean)
    {
        // The head turns back by the lean, so the figure looks ahead at any lean. Both poses are
        // made once here and shared by every call of the function below.
        var run = Poses.Run.Copy().Turn(Pelvis, lean).Turn(Head, -lean);
        var mirrored = run.Mirror();
        return new(name, length, true, time =>
        {
            // One full circle for each length, so the loop closes at any speed. Time 0 gives run,
            // half the length gives mirrored, and the halves between them bend the right and then
            // the left leg.
            var (sin, cos) = MathF.SinCos(time / length * MathF.Tau);
            // Is 0 when the legs are far apart and 1 when they pass each other, twice in a cycle.
            // At 1 the body is 0.05 lower and the legs shrink to 0.86 of their length.
            var passing = sin * sin;
            // One leg carries the body while the other one swings forward with a bent knee.
            return Pose.Lerp(mirrored, run, 0.5f + 0.5f * cos)
                .Shift(Root, 0, -0.05f * passing).Squash(1.03f - 0.07f * passing)
                .Stretch(LegLeft, 1, 1 - 0.14f * passing, 1).Stretch(LegRight, 1, 1 - 0.14f * passing, 1)
                .Turn(ShinRight, 62 * MathF.Max(sin, 0)).Turn(LegRight, -26 * MathF.Max(sin, 0))
                .Turn(ShinLeft, 62 * MathF.Max(-sin, 0)).Turn(LegLeft, -26 * MathF.Max(-sin, 0));
        });
    }

    /// <summary>
    /// The head takes back only 80 percent of the lean: at 50 degrees for scuba, 10 remain. The
    /// legs kick twice for each stroke of the arms.
    /// </summary>
    private static Recipe Swim(string name, float lean) => new(name, 0.8f, true, time => new Pose()
        .Shift(Root, 0, 0.09f + 0.02f * Wave(time, 0.8f)).Turn(Pelvis, lean).Turn(Head, -lean * 0.8f)
        .Turn(LegLeft, 26 * Wave(time, 0.4f)).Turn(LegRight, -26 * Wave(time, 0.4f)).Turn(ShinLeft, 14).Turn(ShinRight, 14)
        .Turn(ArmLeft, -30, 0, 50 + 34 * Wave(time, 0.8f)).Turn(ArmRight, -30, 0, -50 - 34 * Wave(time, 0.8f)).Stretch(ArmLeft, 1.2f).Stretch(ArmRight, 1.2f)
        .Turn(Tail, 20, 20 * Wave(time, 0.4f)).Turn(Hair, -14));

    /// <summary>
    /// Both arms add the wave with the same sign, so they tip like a balancing pole. The root does
    /// not move, so PoseAt adds no swing, and hair, tail and ears are blown back here.
    /// </summary>
    private static Recipe Slide() => new("slide", 0.5f, true, time => new Pose()
        .Shift(Root, 0, -0.02f).Turn(Pelvis, -16, 30).Turn(Chest, 8).Turn(Head, 4, -24)
        .Turn(LegLeft, -46, 0, 12).Turn(LegRight, 12, 0, -22).Turn(ShinRight, 30)
        .Turn(ArmLeft, 0, 0, 64 + 8 * Wave(time, 0.25f)).Turn(ArmRight, 0, 0, -64 + 8 * Wave(time, 0.25f)).Stretch(ArmLeft, 1.2f).Stretch(ArmRight, 1.2f)
        .Turn(Hair, -20 + 5 * Wave(time, 0.25f)).Turn(Tail, 24).Turn(EarLeft, -14, 14).Turn(EarRight, -14, -14));

    private static Recipe Jump() => Recipe.Through("jump", loops: false,
        (0, Poses.Stand),
        (0.09f, Crouched),
        (0.28f, Poses.Cheer.Copy().Shift(Root, 0, 0.22f).Squash(1.06f)),
        (0.44f, Landed),
        (0.60f, Poses.Stand));

    /// <summary>
    /// Falls from a height of 0.9 to the ground in 0.26 seconds. The squash to 0.80 and the stretch
    /// to 1.05 after it absorb the impact.
    /// </summary>
    private static Recipe Spawn() => Recipe.Through("spawn", loops: false,
        (0, Spread.Copy().Shift(Root, 0, 0.9f).Stretch(Root, 0.7f)),
        (0.26f, Spread.Copy().Squash(1.10f)),
        (0.33f, Crouched.Copy().Squash(0.80f)),
        (0.48f, Poses.Cheer.Copy().Squash(1.05f)),
        (0.66f, Poses.Stand));

    /// <summary>Spins and disappears. Stays gone a little longer, until the player has moved to the new place.</summary>
    private static Recipe Vanish() => Recipe.Through("vanish", loops: false,
        (0, Poses.Stand),
        (0.10f, Crouched),
        (0.28f, Spread.Copy().Shift(Root, 0, 0.18f).Squash(1.15f)),
        (0.50f, Spread.Copy().Shift(Root, 0, 0.45f).Stretch(Root, 0.04f)),
        (0.65f, Spread.Copy().Shift(Root, 0, 0.45f).Stretch(Root, 0.04f)))
        .With((pose, time) => pose.Turn(Root, 0, 720 * Step(0.08f, 0.62f, time)));

    /// <summary>
    /// Begins with the tiny raised pose in which Vanish ends, so the two join. The step starts at
    /// -0.1 seconds, so the figure is already spinning at time 0, and the angle reaches 0 at 0.40,
    /// just after landing.
    /// </summary>
    private static Recipe Appear() => Recipe.Through("appear", loops: false,
        (0, Spread.Copy().Shift(Root, 0, 0.45f).Stretch(Root, 0.04f)),
        (0.24f, Spread.Copy().Shift(Root, 0, 0.18f).Squash(1.12f)),
        (0.38f, Landed),
        (0.56f, Poses.Stand))
        .With((pose, time) => pose.Turn(Root, 0, -720 * (1 - Step(-0.1f, 0.40f, time))));

    /// <summary>
    /// Ends in Poses.Ride, the pose around which the riding recipes move.
    /// </summary>
    private static Recipe Mount() => Recipe.Through("mount", loops: false,
        (0, Crouched), (0.16f, Poses.Cheer.Copy().Shift(Root, 0, 0.20f)), (0.32f, Poses.Ride.Copy().Squash(0.90f)), (0.42f, Poses.Ride));

    /// <summary>
    /// The strength scales the bobbing and the lean: riding_walk with 2.5 bobs by 0.015 and leans
    /// the chest by 5 degrees, riding_stand by 0.006 and 2.
    /// </summary>
    private static Recipe Ride(string name, float length, float strength) => new(name, length, true, time => Poses.Ride.Copy()
        .Shift(Root, 0, 0.006f * strength * Wave(time, length)).Squash(1 + 0.010f * strength * Wave(time, length, 0.1f))
        .Turn(Chest, 2 * strength).Turn(Head, -2 * strength + 1.2f * strength * Wave(time, length, 0.2f), 0, 2 * Wave(time, length * 2))
        .Turn(Hair, -5 * strength * Wave(time, length, -0.1f)).Turn(Tail, 8 * Wave(time, length)));

    private static Recipe RideStunned() => new("riding_stun", 1, true, time => Poses.Ride.Copy()
        .Turn(Chest, 0, 0, 8 * Wave(time, 1)).Turn(Head, 8 * Wave(time, 1, 0.25f), 0, 12 * Wave(time, 1, 0.1f)).Turn(ArmLeft, 30).Turn(ArmRight, 30));

    /// <summary>
    /// The arms already stand at 30 degrees in Crouched, so these turns leave the left one at -20
    /// and the right one at 20, like a runner at the start.
    /// </summary>
    private static Recipe Ready() => new("ready", 0.5f, true, time => Crouched.Copy()
        .Turn(Head, -8).Shift(Root, 0.006f * Wave(time, 0.5f), 0).Turn(ArmLeft, -50).Turn(ArmRight, -10).Squash(1 + 0.012f * Wave(time, 0.25f)));
}
