/*
 * Builds the clips for two-legged figures, each as a recipe with a name and a length. Stand, Walk,
 * Trapped and Lose compute a pose directly from the time, while Die and Win go through key poses.
 * The looping formulas use periods that fit a whole number of times into the clip, so that its end
 * meets its start. Each pose is changed only after Copy or Lerp, or when newly made, since the
 * ones in Poses are shared.
 */
using static Kiv.Forge.Characters.Solids.Bone;

namespace Kiv.Forge.Characters.Motion;

/// <summary>The movements of all figures with two legs.</summary>
public static class Recipes
{
    public static IReadOnlyList<Recipe> All { get; } = [Stand(), Walk(), Trapped(), Die(), Win(), Lose()];

    /// <summary>
    /// The length is the period, and the shift is a fraction of it. Wave(0.6, 2.4) is a quarter of
    /// the way round and gives 1, and a negative shift makes a part lag behind.
    /// </summary>
    private static float Wave(float time, float length, float shift = 0) => MathF.Sin((time / length + shift) * MathF.Tau);

    private static Recipe Stand() => new("stand", 2.4f, true, time =>
    {
        // Rises from 0 to 1 at 1.2 seconds and falls back to 0 at 2.4, so the loop starts and ends
        // breathed out.
        var breath = 0.5f - 0.5f * MathF.Cos(time / 2.4f * MathF.Tau);
        return Poses.Stand.Copy()
            .Squash(1 + 0.02f * breath)
            .Turn(Head, -2 * breath, 0, 1.5f * Wave(time, 2.4f, 0.1f))
            .Turn(ArmLeft, 0, 0, 4 * breath).Turn(ArmRight, 0, 0, -4 * breath)
            .Turn(Hair, 2 * Wave(time, 2.4f, -0.1f)).Turn(Tail, 0, 9 * Wave(time, 2.4f))
            .Turn(EarLeft, 0, 0, 3 * Wave(time, 1.2f)).Turn(EarRight, 0, 0, -3 * Wave(time, 1.2f));
    });

    /// <summary>Two steps.</summary>
    private static Recipe Walk()
    {
        const float Length = 0.32f;
        // Made once and only read by the function below, which gets a new pose from Lerp each
        // time.
        var mirrored = Poses.Run.Mirror();
        return new("walk", Length, true, time =>
        {
            var (sin, cos) = MathF.SinCos(time / Length * MathF.Tau);
            // Is 1 when the legs pass each other, at 0.08 and 0.24 seconds, and 0 at the wide
            // moments, so the body sinks twice per loop.
            var passing = sin * sin;
            // The cosine gives Run at 0 seconds and its mirror image at 0.16. The sine is positive
            // between them, when the right leg comes forward, so the right knee bends first and
            // the left one in the second half.
            var pose = Pose.Lerp(mirrored, Poses.Run, 0.5f + 0.5f * cos);
            // One leg carries, the other swings forward with a bent knee.
            return pose
                .Shift(Root, 0, -0.05f * passing).Squash(1.03f - 0.07f * passing)
                .Stretch(LegLeft, 1, 1 - 0.14f * passing, 1).Stretch(LegRight, 1, 1 - 0.14f * passing, 1)
                .Turn(ShinRight, 62 * MathF.Max(sin, 0)).Turn(LegRight, -26 * MathF.Max(sin, 0))
                .Turn(ShinLeft, 62 * MathF.Max(-sin, 0)).Turn(LegLeft, -26 * MathF.Max(-sin, 0));
        });
    }

    /// <summary>Treads water inside the bubble.</summary>
    private static Recipe Trapped() => new("lock", 1.2f, true, time => Poses.Trapped.Copy()
        .Turn(Root, 0, 0, 8 * Wave(time, 1.2f) - 7).Shift(Root, 0, 0.012f * Wave(time, 1.2f, 0.25f))
        .Turn(LegLeft, 22 * Wave(time, 0.6f)).Turn(LegRight, -22 * Wave(time, 0.6f))
        .Turn(ShinLeft, 14 * Wave(time, 0.6f, 0.2f)).Turn(ShinRight, -14 * Wave(time, 0.6f, 0.2f))
        .Turn(ArmLeft, 0, 0, 14 * Wave(time, 0.6f)).Turn(ArmRight, 0, 0, 14 * Wave(time, 0.6f))
        .Turn(Head, 0, 0, -5 * Wave(time, 1.2f, 0.05f))
        .Turn(Hair, 0, 0, -9 * Wave(time, 1.2f, -0.12f)).Turn(EarLeft, 0, 0, 8 * Wave(time, 1.2f, -0.1f)).Turn(EarRight, 0, 0, 8 * Wave(time, 1.2f, -0.1f))
        .Turn(Tail, 0, 14 * Wave(time, 0.6f)));

    /// <summary>Thrown up by the burst, once round in the air, and down on the seat.</summary>
    private static Recipe Die()
    {
        var spread = new Pose()
            .Turn(ArmLeft, -10, 0, 70).Stretch(ArmLeft, 1.3f).Turn(ArmRight, -10, 0, -70).Stretch(ArmRight, 1.3f)
            .Turn(LegLeft, -20, 0, 36).Turn(LegRight, -20, 0, -36).Turn(Head, -14);
        var sitting = new Pose()
            .Shift(Root, 0, -0.075f).Turn(Pelvis, -8)
            .Turn(LegLeft, -80, 0, 20).Turn(LegRight, -80, 0, -20).Turn(ArmLeft, 12, 0, 12).Turn(ArmRight, 12, 0, -12).Turn(Head, 12, 0, 5);
        // Keys copy spread and sitting, because Squash would otherwise change the pose for the
        // other keys too. The full turn added at the end uses the times of the second and fourth
        // key, 0.08 and 0.58, so these must be changed together.
        return Recipe.Through("death", loops: false,
            (0, Poses.Trapped),
            (0.08f, spread.Copy().Squash(0.86f)),
            (0.30f, spread.Copy().Shift(Root, 0, 0.34f).Squash(1.08f)),
            (0.58f, Pose.Lerp(spread, sitting, 0.7f).Squash(1.04f)),
            (0.66f, sitting.Copy().Squash(0.84f)),
            (0.78f, sitting.Copy().Squash(1.05f)),
            (0.90f, sitting),
            (1.20f, sitting.Copy().Turn(Head, 6, 0, -9)))
            .With((pose, time) => pose.Turn(Root, 0, 360 * Solids.Colours.Step(0.08f, 0.58f, time)));
    }

    /// <summary>Leaps with both arms up, again and again.</summary>
    private static Recipe Win()
    {
        var crouch = new Pose().Turn(ArmLeft, 30, 0, 14).Turn(ArmRight, 30, 0, -14).Turn(Head, 6).Turn(Chest, 8).Squash(0.90f);
        // Cancels what the blend keeps of Cheer: 55 percent of its lift of 0.06 is 0.033, and the
        // left leg's -30 and the right shin's 44 degrees shrink to -16.5 and 24.2. If the share of
        // 0.45 changes, these numbers must follow.
        var landed = Pose.Lerp(Poses.Cheer, crouch, 0.45f).Shift(Root, 0, -0.033f).Turn(LegLeft, 16, 0, -10).Turn(ShinRight, -24);
        // The first and last key are the same crouch, so the leaps join without a jump.
        return Recipe.Through("win", loops: true,
            (0, crouch),
            (0.09f, crouch.Copy().Squash(0.97f)),
            (0.30f, Poses.Cheer.Copy().Shift(Root, 0, 0.15f)),
            (0.36f, Poses.Cheer.Copy().Shift(Root, 0, 0.155f)),
            (0.54f, landed.Copy().Squash(0.97f)),
            (0.60f, landed.Copy().Squash(0.92f)),
            (0.74f, Pose.Lerp(landed, crouch, 0.5f).Squash(1.05f)),
            (0.90f, crouch));
    }

    /// <summary>Hangs its head and sobs.</summary>
    private static Recipe Lose() => new("lose", 1.6f, true, time =>
    {
        // Only the upper half of each wave counts, which leaves a pause after each of the four
        // sobs. The slow wave varies their strength: they peak at about 0.75, 0.97, 0.45 and 0.23.
        var sob = MathF.Max(0, Wave(time, 0.4f)) * (0.6f + 0.4f * Wave(time, 1.6f));
        return new Pose()
            .Turn(Chest, 12 - 4 * sob).Turn(Head, 6 - 5 * sob, 0, 4 * Wave(time, 1.6f))
            .Turn(ArmLeft, -26 - 8 * sob, 0, -8).Turn(ArmRight, -26 - 8 * sob, 0, 8)
            .Turn(LegLeft, 0, 0, -3).Turn(LegRight, 0, 0, 3)
            .Turn(Hair, 12).Turn(EarLeft, 0, 0, -22).Turn(EarRight, 0, 0, 22).Turn(Tail, -18)
            .Squash(0.96f + 0.025f * sob);
    });
}
