/*
 * Builds the recipes for gestures such as cheering, clapping and stamping, and the poses Crouched
 * and Landed, which jumps elsewhere in Recipes use too. A recipe here either computes its pose
 * from sine waves or lists timed poses for Recipe.Through to blend. PoseAt later asks for the pose
 * at a time and adds a swing to hair, ears and tail, so the angles set here are not the final
 * ones. In a loop, each wave must be back at its first value when the length is over, or the
 * figure jumps at the seam.
 */
using Kiv.Forge.Characters.Motion;
using static Kiv.Forge.Characters.Solids.Bone;
using static Kiv.Forge.Characters.Solids.Colours;

namespace Kiv.Forge.Clips;

/// <summary>Movements that show feelings.</summary>
public static partial class Recipes
{
    /// <summary>
    /// Each read builds a new pose, so a recipe can go on changing the result without touching
    /// another one. Jump and Win push off from it, while Ready and Charge tremble around it.
    /// </summary>
    private static Pose Crouched => new Pose()
        .Turn(ArmLeft, 30, 0, 14).Turn(ArmRight, 30, 0, -14).Turn(Head, -6).Turn(Chest, 8).Squash(0.90f);

    /// <summary>
    /// Goes 45 percent of the way from Cheer to Crouched, so the arms are still partly up when the
    /// feet touch the ground. Only the left leg and the right shin bend, which keeps the landing
    /// from looking symmetrical.
    /// </summary>
    private static Pose Landed => Pose.Lerp(Poses.Cheer, Crouched, 0.45f)
        .Shift(Root, 0, -0.033f).Turn(LegLeft, 16, 0, -10).Turn(ShinRight, -24).Squash(0.95f);

    /// <summary>Jumps again and again with both arms up.</summary>
    private static Recipe Win() => Recipe.Through("win", loops: true,
        (0, Crouched),
        (0.09f, Crouched.Copy().Squash(0.97f)),
        (0.30f, Poses.Cheer.Copy().Shift(Root, 0, 0.15f)),
        (0.36f, Poses.Cheer.Copy().Shift(Root, 0, 0.155f)),
        (0.54f, Landed.Copy().Squash(1.02f)),
        (0.60f, Landed.Copy().Squash(0.97f)),
        (0.74f, Pose.Lerp(Landed, Crouched, 0.5f).Squash(1.08f)),
        (0.90f, Crouched));

    /// <summary>Hangs the head and sobs.</summary>
    private static Recipe Lose() => new("lose", 1.6f, true, time =>
    {
        // Cutting off the negative half of the wave leaves a pause after each sob. The slow wave
        // makes the four sobs of a loop differ: the peak at 0.5 seconds reaches about 0.97, the
        // one at 1.3 only about 0.23.
        var sob = MathF.Max(0, Wave(time, 0.4f)) * (0.6f + 0.4f * Wave(time, 1.6f));
        return new Pose()
            .Turn(Chest, 6 - 3 * sob).Turn(Head, -4 - 4 * sob, 0, 4 * Wave(time, 1.6f))
            .Turn(ArmLeft, -26 - 8 * sob, 0, -8).Turn(ArmRight, -26 - 8 * sob, 0, 8)
            .Turn(LegLeft, 0, 0, -3).Turn(LegRight, 0, 0, 3)
            .Turn(Hair, 12).Turn(EarLeft, 0, 0, -22).Turn(EarRight, 0, 0, 22).Turn(Tail, -18)
            .Squash(0.96f + 0.025f * sob);
    });

    /// <summary>Shrugs.</summary>
    private static Recipe Draw()
    {
        var shrug = new Pose().Turn(ArmLeft, -10, 0, 42).Turn(ForearmLeft, -20, 0, 46).Turn(ArmRight, -10, 0, -42).Turn(ForearmRight, -20, 0, -46)
            .Turn(Head, -6, 0, 10).Squash(0.98f);
        // The shrug shoots up to 1.04 and settles at 0.34 seconds. Then the head drifts from a
        // tilt of 10 degrees to 6 until 1.10, so the figure does not freeze. The copies keep these
        // changes out of the other keys that use shrug.
        return Recipe.Through("draw", loops: false, (0, Poses.Stand), (0.22f, shrug.Copy().Squash(1.04f)), (0.34f, shrug),
            (1.10f, shrug.Copy().Turn(Head, 0, 0, -4)), (1.40f, Poses.Stand));
    }

    private static Recipe Happy() => new("happy", 0.9f, true, time =>
    {
        // The absolute value turns one wave into two hops. The plain wave below leans the body to
        // one side in the first hop and to the other in the second.
        var hop = MathF.Abs(Wave(time, 0.9f));
        return new Pose()
            .Shift(Root, 0, 0.05f * hop).Squash(0.95f + 0.08f * hop).Turn(Chest, 0, 0, 5 * Wave(time, 0.9f)).Turn(Head, -6, 0, 8 * Wave(time, 0.9f))
            .Turn(ArmLeft, -30, 0, 26 + 22 * hop).Turn(ArmRight, -30, 0, -26 - 22 * hop).Turn(ForearmLeft, 0, 0, 30).Turn(ForearmRight, 0, 0, -30)
            .Turn(LegLeft, 0, 0, 8 * hop).Turn(LegRight, 0, 0, -8 * hop).Turn(Tail, 0, 24 * Wave(time, 0.45f));
    });

    /// <summary>Stamps the foot, with the hands on the hips.</summary>
    private static Recipe Angry() => new("angry", 0.8f, true, time =>
    {
        // The foot is raised only in the positive half of the wave, so it rests on the ground for
        // 0.2 seconds between stamps.
        var stamp = MathF.Max(0, Wave(time, 0.4f));
        return Poses.HandsOnHips.Copy()
            .Turn(Chest, 5).Turn(Head, -2, 7 * Wave(time, 0.4f)).Turn(LegRight, -34 * stamp).Turn(ShinRight, 30 * stamp)
            .Squash(0.98f + 0.03f * stamp).Turn(Hair, 0, 0, 3 * Wave(time, 0.2f));
    });

    private static Recipe Dancing() => new("dancing", 1.6f, true, time =>
    {
        var (sway, beat) = (Wave(time, 1.6f), Wave(time, 0.8f));
        // Both arms add the beat with the same sign, so one rises while the other sinks: at beat 1
        // they stand at 84 and 4 degrees, at beat -1 at -4 and -84. The left leg bends while sway
        // is positive, the right one while it is negative.
        return new Pose()
            .Shift(Root, 0.03f * sway, 0.022f * MathF.Abs(beat)).Turn(Pelvis, 0, 18 * sway, 7 * sway).Turn(Chest, 0, -12 * sway, -9 * sway)
            .Turn(Head, -6, 0, 9 * sway)
            .Turn(ArmLeft, -24, 0, 40 + 44 * beat).Turn(ArmRight, -24, 0, -40 + 44 * beat).Stretch(ArmLeft, 1.2f).Stretch(ArmRight, 1.2f)
            .Turn(ForearmLeft, 0, 0, 34).Turn(ForearmRight, 0, 0, -34)
            .Turn(LegLeft, -20 * MathF.Max(0, sway)).Turn(ShinLeft, 30 * MathF.Max(0, sway)).Turn(LegRight, 20 * MathF.Min(0, sway))
            .Turn(ShinRight, -30 * MathF.Min(0, sway))
            .Squash(0.98f + 0.04f * MathF.Abs(beat)).Turn(Tail, 0, 26 * beat);
    });

    private static Recipe Greeting() => new("greeting", 1.6f, false, time =>
    {
        // Fades the arm in and out. It also scales the waving, so the movement begins and ends
        // exactly in Poses.Stand, wherever the waves are at 1.6 seconds.
        var raised = Step(0, 0.22f, time) * (1 - Step(1.3f, 1.6f, time));
        return Pose.Lerp(Poses.Stand, Poses.Wave, raised).Turn(ForearmRight, 0, 0, 24 * raised * Wave(time, 0.42f))
            .Turn(Head, 0, 0, 2 * raised * Wave(time, 0.84f));
    });

    /// <summary>Claps.</summary>
    private static Recipe Praise() => new("praise", 0.6f, true, time =>
    {
        // Runs between 0 and 1 twice in a loop, which gives two claps. The left arm goes from -16
        // degrees when closed to 14 when open, and the right arm mirrors it.
        var open = 0.5f + 0.5f * Wave(time, 0.3f);
        return new Pose()
            .Turn(ArmLeft, -76, 0, -16 + 30 * open).Turn(ArmRight, -76, 0, 16 - 30 * open).Stretch(ArmLeft, 1.25f).Stretch(ArmRight, 1.25f)
            .Turn(Head, -6, 0, 4 * Wave(time, 0.6f)).Shift(Root, 0, 0.012f * open).Squash(0.99f + 0.02f * open);
    });

    private static Recipe Surprised()
    {
        var start = Spread.Copy().Shift(Root, 0, 0.12f).Turn(Pelvis, -12).Squash(1.06f);
        return Recipe.Through("surprised", loops: false, (0, Crouched), (0.10f, start), (0.24f, Landed),
            (0.70f, Poses.Stand.Copy().Turn(Pelvis, -5).Turn(ArmLeft, -40, 0, 20).Turn(ArmRight, -40, 0, -20)), (0.95f, Poses.Stand));
    }

    /// <summary>Shakes the head.</summary>
    private static Recipe Refuse() => new("refuse", 0.8f, false, time =>
    {
        var force = Step(0, 0.1f, time) * (1 - Step(0.6f, 0.8f, time));
        // The hair turns against the head and 0.15 of a cycle later, about 0.05 seconds.
        return Poses.Stand.Copy().Turn(Head, 0, 24 * force * Wave(time, 0.32f)).Turn(Hair, 0, 0, -8 * force * Wave(time, 0.32f, -0.15f))
            .Turn(ArmLeft, 0, 0, 16 * force).Turn(ArmRight, 0, 0, -16 * force);
    });

    /// <summary>Waves with both arms to call somebody.</summary>
    private static Recipe Help() => new("help", 0.6f, true, time => new Pose()
        .Turn(ArmLeft, -14, 0, 74 + 14 * Wave(time, 0.3f)).Stretch(ArmLeft, 1.5f).Turn(ArmRight, -14, 0, -74 + 14 * Wave(time, 0.3f)).Stretch(ArmRight, 1.5f)
        .Turn(ForearmLeft, 0, 0, 24).Turn(ForearmRight, 0, 0, -24).Turn(Head, -8, 0, 5 * Wave(time, 0.6f)).Shift(Root, 0, 0.02f * MathF.Abs(Wave(time, 0.6f))));
}
