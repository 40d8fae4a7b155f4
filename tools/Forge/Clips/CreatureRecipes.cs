/*
 * Describes the movements of rides and pets as two lists of recipes, which ClipForge turns into
 * clips. A recipe either calculates its pose from the time or, with Recipe.Through, passes through
 * key poses at given times. Drift, Paddle, Waddle and Flutter supply basic poses made of sine
 * waves, and the recipes chain further turns and squashes onto them. In the looping recipes, each
 * wave fits a whole number of times into the clip, so the end meets the start without a jerk. Keep
 * this when changing a length.
 */
using Kiv.Forge.Characters.Motion;
using static Kiv.Forge.Characters.Solids.Bone;

namespace Kiv.Forge.Clips;

/// <summary>The movements of pets and rides. Front feet are arms, and wings are ears.</summary>
public static class CreatureRecipes
{
    /// <summary>
    /// The length in a recipe is repeated in its function, so both must change together. The last
    /// argument of Paddle scales the swing of the feet: 30 degrees in "walk", 42 in "rush" and 51
    /// in "dash". "fire" begins with exactly the pose that "charge" has at time 0, so one can
    /// follow the other without a jump. The recipes with key poses end in the resting pose, from
    /// which another movement can start.
    /// </summary>
    public static IReadOnlyList<Recipe> Rides { get; } =
    [
        new("stand", 1.8f, true, time => Drift(time, 1.8f, 1)),
        new("walk", 0.5f, true, time => Paddle(time, 0.5f, 1)),
        new("rush", 0.3f, true, time => Paddle(time, 0.3f, 1.4f).Turn(Pelvis, 5)),
        new("stun", 0.9f, true, time => Drift(time, 0.9f, 2).Turn(Root, 0, 0, 7 * Wave(time, 0.9f)).Turn(Head, 0, 0, 10 * Wave(time, 0.9f, 0.2f))),
        new("frozen", 0.4f, true, time => new Pose().Shift(Root, 0.005f * Wave(time, 0.1f), 0)),
        new("ready_start", 0.4f, true, time => Drift(time, 0.4f, 0.6f).Turn(Pelvis, -5).Squash(0.95f + 0.01f * Wave(time, 0.2f))),
        Recipe.Through("rush_end", false, (0, new Pose().Turn(Pelvis, -12)), (0.16f, new Pose().Turn(Pelvis, 6).Squash(0.94f)), (0.36f, new())),
        Recipe.Through("spawn", false,
            (0, new Pose().Shift(Root, 0, 0.8f).Stretch(Root, 0.5f)), (0.28f, new Pose().Squash(1.08f)), (0.36f, new Pose().Squash(0.78f)),
            (0.50f, new Pose().Squash(1.06f)), (0.64f, new())),
        Recipe.Through("jump", false, (0, new()), (0.10f, new Pose().Squash(0.86f)), (0.30f, new Pose().Shift(Root, 0, 0.30f).Turn(Pelvis, -8).Squash(1.05f)),
            (0.48f, new Pose().Squash(0.88f)), (0.64f, new())),
        new("bomb", 0.5f, true, time => new Pose().Squash(1 + 0.09f * Wave(time, 0.5f)).Turn(Root, 0, 0, 3 * Wave(time, 0.25f))),
        new("dash", 0.22f, true, time => Paddle(time, 0.22f, 1.7f).Turn(Pelvis, 14).Turn(Head, -12)),
        new("charge", 0.24f, true, time => new Pose().Turn(Pelvis, -9).Stretch(Head, 1.14f + 0.02f * Wave(time, 0.12f)).Squash(0.93f)),
        Recipe.Through("fire", false,
            (0, new Pose().Turn(Pelvis, -9).Stretch(Head, 1.14f).Squash(0.93f)),
            (0.08f, new Pose().Shift(Root, 0, 0.03f, -0.09f).Turn(Head, -16).Squash(1.08f)), (0.26f, new Pose().Squash(0.95f)), (0.42f, new())),
    ];

    /// <summary>
    /// "walk" and both "loading" recipes share one movement, so a change to Waddle affects all
    /// three. "use_skill" turns by 360 degrees over its length, 180 of them after 0.25, and so ends
    /// facing the way it began. In "happy", the absolute value of the wave gives two hops per clip.
    /// The squash uses the same wave, from 0.93 on the ground to 1.07 at the top, so the body
    /// stretches as it rises.
    /// </summary>
    public static IReadOnlyList<Recipe> Pets { get; } =
    [
        new("stand", 1.6f, true, time => new Pose().Squash(1 + 0.025f * Wave(time, 1.6f)).Turn(Head, -3, 0, 5 * Wave(time, 1.6f, 0.1f))
            .Turn(EarLeft, 0, 0, 6 * Wave(time, 0.8f)).Turn(EarRight, 0, 0, -6 * Wave(time, 0.8f))),
        new("walk", 0.36f, true, time => Waddle(time, 0.36f)),
        new("loading", 0.36f, true, time => Waddle(time, 0.36f)),
        new("loading_right", 0.36f, true, time => Waddle(time, 0.36f)),
        new("use_skill", 0.5f, true, time => Flutter(time).Shift(Root, 0, 0.12f + 0.03f * Wave(time, 0.5f)).Turn(Root, 0, 360 * time / 0.5f)),
        new("happy", 0.6f, true, time => Flutter(time).Shift(Root, 0, 0.09f * MathF.Abs(Wave(time, 0.6f))).Squash(0.93f + 0.14f * MathF.Abs(Wave(time, 0.6f)))),
        new("sad", 1.2f, true, time => new Pose().Turn(Head, 8, 0, 6 * Wave(time, 1.2f)).Squash(0.94f + 0.015f * Wave(time, 0.4f))),
        new("sad_end", 0.6f, true, time => Flutter(time).Squash(1 + 0.03f * Wave(time, 0.6f))),
        Recipe.Through("ready_jump", false, (0, new()), (0.10f, new Pose().Squash(0.82f)), (0.28f, new Pose().Shift(Root, 0, 0.20f).Squash(1.10f)),
            (0.44f, new Pose().Squash(0.86f)), (0.58f, new())),
        Recipe.Through("spawn", false, (0, new Pose().Stretch(Root, 0.05f)), (0.18f, new Pose().Shift(Root, 0, 0.16f).Squash(1.2f)),
            (0.32f, new Pose().Squash(0.80f)), (0.50f, new())),
    ];

    /// <summary>
    /// A sine between -1 and 1 that repeats after the given length, which must not be 0. The shift
    /// is a fraction of a cycle, not a time: 0.25 starts the wave at its peak. For example, a time
    /// of 0.1 with a length of 0.4 is a quarter of a cycle and gives 1.
    /// </summary>
    private static float Wave(float time, float length, float shift = 0) => MathF.Sin((time / length + shift) * MathF.Tau);

    /// <summary>The creature bobs up and down while its wings beat slowly.</summary>
    private static Pose Drift(float time, float length, float strength) => new Pose()
        .Shift(Root, 0, 0.010f * strength * (1 + Wave(time, length))).Squash(1 + 0.012f * Wave(time, length, 0.2f))
        .Turn(Head, 3 * strength * Wave(time, length, 0.1f))
        .Turn(EarLeft, 0, 0, 14 * Wave(time, length / 2)).Turn(EarRight, 0, 0, -14 * Wave(time, length / 2)).Turn(Tail, 5 * Wave(time, length));

    /// <summary>Diagonally opposite feet move together, as when a four-legged animal walks.</summary>
    private static Pose Paddle(float time, float length, float strength) => Drift(time, length / 2, strength)
        .Turn(ArmLeft, -30 * strength * Wave(time, length), 12 * Wave(time, length)).Turn(LegRight, -30 * strength * Wave(time, length))
        .Turn(ArmRight, 30 * strength * Wave(time, length), 12 * Wave(time, length)).Turn(LegLeft, 30 * strength * Wave(time, length))
        .Turn(Root, 0, 0, 2.5f * Wave(time, length)).Turn(EarLeft, 0, 0, 18 * Wave(time, length / 2)).Turn(EarRight, 0, 0, -18 * Wave(time, length / 2));

    /// <summary>
    /// The legs swing in opposite directions, and the absolute value lifts the body once for each
    /// step, twice per cycle. With a length of 0.36, the legs are 34 degrees out and the body is
    /// highest at 0.09, and both are back in the middle at 0.18. The head rolls against the body.
    /// </summary>
    private static Pose Waddle(float time, float length) => new Pose()
        .Shift(Root, 0, 0.035f * MathF.Abs(Wave(time, length))).Turn(Root, 0, 0, 8 * Wave(time, length)).Turn(Head, -6, 0, -6 * Wave(time, length))
        .Turn(LegLeft, 34 * Wave(time, length)).Turn(LegRight, -34 * Wave(time, length)).Turn(EarLeft, 0, 0, 22).Turn(EarRight, 0, 0, -22).Turn(Hair, -14);

    /// <summary>
    /// The wings swing between 4 and 64 degrees, mirrored by the opposite signs. A beat takes 0.1
    /// whatever the clip's length, so looping clips that use it need a multiple of 0.1.
    /// </summary>
    private static Pose Flutter(float time) =>
        new Pose().Turn(Head, -8).Turn(EarLeft, 0, 0, 34 + 30 * Wave(time, 0.1f)).Turn(EarRight, 0, 0, -34 - 30 * Wave(time, 0.1f));
}
