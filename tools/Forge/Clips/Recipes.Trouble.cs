/*
 * Builds the recipes for being trapped, hit, thrown or knocked out, and for the attacks. Lock,
 * Escape and Death begin from Poses.Trapped, and many of the others start from Spread or pass
 * through it. The recipes that play once end in Poses.Stand, so standing can follow them, except
 * Death, which stays sitting. Steady states such as Stun and Fall loop, and their waves complete
 * whole cycles in the recipe's length.
 */
using Kiv.Forge.Characters.Motion;
using static Kiv.Forge.Characters.Solids.Bone;
using static Kiv.Forge.Characters.Solids.Colours;

namespace Kiv.Forge.Clips;

/// <summary>Movements for trouble with water, lightning and rivals, and for attacks on them.</summary>
public static partial class Recipes
{
    /// <summary>
    /// Built anew at each read, like Crouched, so recipes can change it freely. Further turns add
    /// to these angles and further stretches multiply these scales.
    /// </summary>
    private static Pose Spread => new Pose()
        .Turn(ArmLeft, -10, 0, 70).Stretch(ArmLeft, 1.3f).Turn(ArmRight, -10, 0, -70).Stretch(ArmRight, 1.3f)
        .Turn(LegLeft, -20, 0, 36).Turn(LegRight, -20, 0, -36).Turn(Head, -10);

    /// <summary>Treads water inside the bubble.</summary>
    private static Recipe Lock() => new("lock", 1.2f, true, time => Poses.Trapped.Copy()
        .Turn(Root, 0, 0, 8 * Wave(time, 1.2f) - 7).Shift(Root, 0, 0.012f * Wave(time, 1.2f, 0.25f))
        .Turn(LegLeft, 22 * Wave(time, 0.6f)).Turn(LegRight, -22 * Wave(time, 0.6f))
        .Turn(ShinLeft, 14 * Wave(time, 0.6f, 0.2f)).Turn(ShinRight, -14 * Wave(time, 0.6f, 0.2f))
        .Turn(ArmLeft, 0, 0, 14 * Wave(time, 0.6f)).Turn(ArmRight, 0, 0, 14 * Wave(time, 0.6f))
        .Turn(Head, 0, 0, -5 * Wave(time, 1.2f, 0.05f))
        .Turn(Hair, 0, 0, -9 * Wave(time, 1.2f, -0.12f)).Turn(EarLeft, 0, 0, 8 * Wave(time, 1.2f, -0.1f)).Turn(EarRight, 0, 0, 8 * Wave(time, 1.2f, -0.1f))
        .Turn(Tail, 0, 14 * Wave(time, 0.6f)));

    /// <summary>
    /// Each part moves around a circle, because its X wave runs a quarter cycle ahead of its Z
    /// wave: the pelvis is at 5 degrees in X at time 0 and at 7 in Z at 0.25 seconds. The shifts
    /// pass the motion upwards, to the chest 0.05 seconds later, the head 0.1 and the hair 0.25.
    /// Change both shifts of a part together, or the circle becomes a slanted line.
    /// </summary>
    private static Recipe Stun() => new("stun", 1, true, time => new Pose()
        .Turn(Pelvis, 5 * Wave(time, 1, 0.25f), 0, 7 * Wave(time, 1)).Turn(Chest, 6 * Wave(time, 1, 0.2f), 0, 6 * Wave(time, 1, -0.05f))
        .Turn(Head, 10 * Wave(time, 1, 0.15f) - 4, 0, 12 * Wave(time, 1, -0.1f))
        .Turn(ArmLeft, -8, 0, 18).Turn(ArmRight, -8, 0, -18).Turn(LegLeft, 0, 0, 8).Turn(LegRight, 0, 0, -8).Turn(Hair, 0, 0, 12 * Wave(time, 1, -0.25f)));

    /// <summary>The figure is stiff with cold and only shivers.</summary>
    private static Recipe Frozen() => new("frozen", 0.4f, true, time => new Pose()
        .Shift(Root, 0.005f * Wave(time, 0.1f), 0).Turn(ArmLeft, -58, 0, -26).Turn(ArmRight, -58, 0, 26).Turn(LegLeft, 0, 0, -5).Turn(LegRight, 0, 0, 5)
        .Turn(Head, -2, 2 * Wave(time, 0.1f)).Squash(0.97f));

    private static Recipe Shocked() => new("electric_shocked", 0.9f, false, time =>
    {
        // Full force from the first moment, because a shock has no build-up, and then a fade from
        // 0.6 to 0.9 seconds. It scales the blend and each shake, so nothing is left over when the
        // figure is back in Poses.Stand.
        var force = 1 - Step(0.6f, 0.9f, time);
        return Pose.Lerp(Poses.Stand, Spread, force)
            .Shift(Root, 0.014f * force * Wave(time, 0.07f), 0.05f * force).Turn(Head, 0, 7 * force * Wave(time, 0.09f))
            .Squash(1 + 0.05f * force * Wave(time, 0.08f))
            .Stretch(Hair, 1, 1 + 0.25f * force, 1).Turn(EarLeft, 0, 0, 20 * force).Turn(EarRight, 0, 0, -20 * force);
    });

    /// <summary>The figure is flat as a pancake, and then pops up again.</summary>
    private static Recipe Squashed() => Recipe.Through("squashed", loops: false,
        (0, Poses.Stand),
        (0.07f, Spread.Copy().Stretch(Root, 1.35f, 0.22f, 1.35f)),
        (0.70f, Spread.Copy().Stretch(Root, 1.32f, 0.25f, 1.32f)),
        (0.84f, Poses.Cheer.Copy().Shift(Root, 0, 0.08f).Squash(1.22f)),
        (0.98f, Landed),
        (1.12f, Poses.Stand));

    /// <summary>
    /// The burst throws the figure up. It turns around once in the air and lands sitting. There it shakes its head until it has faded.
    /// </summary>
    private static Recipe Death()
    {
        // The pose that the last part of the fall aims at. The keys from 0.66 seconds on are
        // copies of it with small changes, so a change here moves the whole ending.
        var sitting = new Pose()
            .Shift(Root, 0, -0.075f).Turn(Pelvis, -8)
            .Turn(LegLeft, -80, 0, 20).Turn(LegRight, -80, 0, -20).Turn(ArmLeft, 12, 0, 12).Turn(ArmRight, 12, 0, -12).Turn(Head, -2, 0, 5);
        // The throw peaks at 0.30 seconds, and at 0.58 the pose is already 70 percent sitting. The
        // full turn added below ends at that same moment, so the figure faces forward before it
        // hits the ground. It is pressed to 0.84, springs to 1.05 and rests at 0.90. The head
        // turns add to those in sitting, so its tilt goes from 5 to -4, 12 and -2 degrees.
        return Recipe.Through("death", loops: false,
            (0, Poses.Trapped),
            (0.08f, Spread.Copy().Squash(0.86f)),
            (0.30f, Spread.Copy().Shift(Root, 0, 0.34f).Squash(1.08f)),
            (0.58f, Pose.Lerp(Spread, sitting, 0.7f).Squash(1.04f)),
            (0.66f, sitting.Copy().Squash(0.84f)),
            (0.78f, sitting.Copy().Squash(1.05f)),
            (0.90f, sitting),
            (1.20f, sitting.Copy().Turn(Head, 4, 0, -9)),
            (1.70f, sitting.Copy().Turn(Head, 6, 0, 7)),
            (2.20f, sitting.Copy().Turn(Head, 8, 0, -7)))
            .With((pose, time) => pose.Turn(Root, 0, 360 * Step(0.08f, 0.58f, time)));
    }

    /// <summary>
    /// The squeezed start at 0.85 against 1.10 in the air makes the figure seem to burst out. The
    /// last key also sets the length, 0.50 seconds.
    /// </summary>
    private static Recipe Escape() => Recipe.Through("escape", loops: false,
        (0, Poses.Trapped.Copy().Squash(0.85f)),
        (0.14f, Poses.Cheer.Copy().Shift(Root, 0, 0.20f).Squash(1.10f)),
        (0.32f, Landed),
        (0.50f, Poses.Stand));

    /// <summary>Gathers strength and trembles.</summary>
    private static Recipe Charge() => new("charge", 0.24f, true, time => Crouched.Copy()
        .Turn(ArmLeft, 46, 0, 16).Turn(ArmRight, 46, 0, -16).Turn(Head, -12).Shift(Root, 0.006f * Wave(time, 0.08f), 0).Squash(1 + 0.012f * Wave(time, 0.12f)));

    /// <summary>Throws both arms forward.</summary>
    private static Recipe Cast()
    {
        var thrown = new Pose()
            .Turn(Pelvis, 10).Turn(Chest, 8).Turn(Head, -16).Turn(ArmLeft, -96, 0, -4).Stretch(ArmLeft, 1.35f).Turn(ArmRight, -96, 0, 4)
            .Stretch(ArmRight, 1.35f)
            .Turn(LegLeft, -30).Turn(LegRight, 26).Turn(Hair, 12).Turn(Tail, -14);
        // The arms are out after only 0.08 seconds, and the stretch of 1.06 then settles. The copy
        // keeps that stretch out of the next key.
        return Recipe.Through("cast", loops: false, (0, Crouched), (0.08f, thrown.Copy().Squash(1.06f)), (0.26f, thrown), (0.50f, Poses.Stand));
    }

    /// <summary>
    /// The root stays at a fixed height, so PoseAt finds no rise and adds no swing. That is why
    /// hair and ears get their lifted angles here. The arms flap together, between 76 and 104
    /// degrees with the 70 from Spread.
    /// </summary>
    private static Recipe Fall() => new("fall", 0.3f, true, time => Spread.Copy()
        .Shift(Root, 0, 0.10f).Turn(ArmLeft, 0, 0, 20 + 14 * Wave(time, 0.15f)).Turn(ArmRight, 0, 0, -20 - 14 * Wave(time, 0.15f))
        .Turn(Hair, 0, 0, 6 * Wave(time, 0.15f)).Stretch(Hair, 1, 1.12f, 1).Turn(EarLeft, 0, 0, 26).Turn(EarRight, 0, 0, -26));

    /// <summary>Swings the right arm over the head and down.</summary>
    private static Recipe Swing()
    {
        var raised = new Pose().Turn(Chest, -10, 20).Turn(Head, -2, -14).Turn(ArmRight, -150, 0, -20).Stretch(ArmRight, 1.4f)
            .Turn(ArmLeft, -20, 0, 20).Squash(1.04f);
        // The chest twists from 20 to -24 degrees during the blow, and the head turns the other
        // way, from -14 to 14, so the figure keeps looking ahead.
        var struck = new Pose().Turn(Pelvis, 14).Turn(Chest, 12, -24).Turn(Head, -20, 14).Turn(ArmRight, -50, 0, 16).Stretch(ArmRight, 1.4f)
            .Turn(ArmLeft, 34, 0, 26).Turn(LegRight, 24).Turn(LegLeft, -26).Squash(0.95f);
        // The blow itself takes only 0.08 seconds, in which the arm sweeps 100 degrees. Giving
        // struck twice holds the pose until 0.36, so the hit can be seen.
        return Recipe.Through("swing", loops: false, (0, Poses.Stand), (0.12f, raised), (0.20f, struck), (0.36f, struck), (0.55f, Poses.Stand));
    }

    private static Recipe Push()
    {
        // The head turns back by the 22 degrees that the pelvis leans, so the face stays upright.
        var pushing = new Pose()
            .Turn(Pelvis, 22).Turn(Head, -22).Turn(ArmLeft, -100, 0, 4).Stretch(ArmLeft, 1.2f).Turn(ArmRight, -100, 0, -4).Stretch(ArmRight, 1.2f)
            .Turn(LegLeft, -34).Turn(LegRight, 34).Turn(ShinRight, 10);
        return Recipe.Through("push", loops: false, (0, Poses.Stand), (0.10f, pushing), (0.26f, pushing.Copy().Turn(Pelvis, 4)), (0.40f, Poses.Stand));
    }
}
