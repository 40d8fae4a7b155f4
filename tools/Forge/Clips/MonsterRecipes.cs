using Kiv.Forge.Characters.Motion;
using static Kiv.Forge.Characters.Solids.Bone;

namespace Kiv.Forge.Clips;

/// <summary>The movements of all monsters. They hop, so that the same clips fit any number of legs.</summary>
public static class MonsterRecipes
{
    public static IReadOnlyList<Recipe> All { get; } =
    [
        new("stand", 1.2f, true, time => Flap(new Pose().Squash(1 + 0.05f * Wave(time, 1.2f)).Turn(Head, 0, 0, 4 * Wave(time, 1.2f)), 8 * Wave(time, 0.6f))),
        new("walk", 0.45f, true, time => Flap(Hop(MathF.Abs(Wave(time, 0.9f))), 20 * Wave(time, 0.45f))),
        new("stun", 1, true, time => new Pose().Turn(Root, 7 * Wave(time, 1, 0.25f), 0, 9 * Wave(time, 1)).Squash(0.92f)),
        new("lock", 1.2f, true, time => Flap(new Pose().Shift(Root, 0, 0.1f).Turn(Root, 0, 0, 14 * Wave(time, 1.2f)), 30 * Wave(time, 0.3f))),
        // The monster strikes after half a second.
        Recipe.Through("attack", false,
            (0, new()), (0.1f, Coil(0)), (0.42f, Coil(0)), (0.5f, Flap(new Pose().Shift(Root, 0, 0.08f, 0.3f).Turn(Root, 24).Squash(1.16f), 40)),
            (0.8f, new())),
        Recipe.Through("hit", false, (0, new()), (0.06f, new Pose().Shift(Root, 0, 0, -0.08f).Turn(Root, -16).Squash(0.8f)), (0.3f, new())),
        // The monster whirls away into the air. It grows neither wider nor much higher, because it may be beside a wall.
        Recipe.Through("death", false,
            (0, new()), (0.1f, Flap(new Pose().Squash(0.75f), -30)), (0.2f, Flap(new Pose().Shift(Root, 0, 0.12f).Turn(Root, 0, 60).Squash(1.12f), 50)),
            (0.45f, Flap(new Pose().Shift(Root, 0, 0.36f).Turn(Root, 0, 360).Stretch(Root, 0.5f), 50)),
            (0.7f, Flap(new Pose().Shift(Root, 0, 0.7f).Turn(Root, 0, 900).Stretch(Root, 0.02f), 50))),
        Recipe.Through("spawn", false, (0, new Pose().Stretch(Root, 1.2f, 0.03f, 1.2f)), (0.25f, Hop(1.4f)), (0.42f, Hop(0)), (0.6f, new())),
        new("wind_up", 0.2f, true, Coil),
        new("dash", 0.2f, true, time => Flap(new Pose().Shift(Root, 0, 0.05f).Turn(Root, 18).Stretch(Root, 0.9f, 0.95f, 1.25f), -25 + 15 * Wave(time, 0.2f))),
        Recipe.Through("land", false, (0, new()), (0.07f, Flap(new Pose().Squash(0.62f), -30)), (0.22f, new Pose().Squash(1.1f)), (0.4f, new())),
        new("fly", 0.3f, true, time => Flap(new Pose().Squash(1.18f), 30 + 20 * Wave(time, 0.3f))),
        Recipe.Through("vanish", false, (0, new()), (0.2f, Flap(new Pose().Squash(0.75f), 30)),
            (0.5f, new Pose().Turn(Root, 0, 360).Stretch(Root, 0.3f, 1.4f, 0.3f))),
        Recipe.Through("appear", false, (0, new Pose().Stretch(Root, 0.2f, 1.5f, 0.2f)), (0.16f, new Pose().Squash(0.78f)), (0.36f, new())),
        new("cast", 0.5f, true, time => Flap(Hop(0.6f * MathF.Abs(Wave(time, 1))).Turn(Root, -8, 0, 9 * Wave(time, 0.5f)), 45 + 20 * Wave(time, 0.25f))),
    ];

    private static float Wave(float time, float length, float shift = 0) => MathF.Sin((time / length + shift) * MathF.Tau);

    private static Pose Hop(float height) => new Pose().Shift(Root, 0, 0.13f * height).Squash(0.86f + 0.24f * height);

    /// <summary>
    /// The monster leans far back and trembles. This pose alone tells the player that an attack is coming, so it must be clear from any side.
    /// </summary>
    private static Pose Coil(float time) => Flap(new Pose().Shift(Root, 0.03f * Wave(time, 0.1f), 0, -0.14f).Turn(Root, -26).Squash(0.7f), 60);

    private static Pose Flap(Pose pose, float degrees) => pose.Turn(EarLeft, 0, 0, degrees).Turn(EarRight, 0, 0, -degrees);
}
