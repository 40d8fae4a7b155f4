using Kiv.Forge.Characters.Motion;
using static Kiv.Forge.Characters.Solids.Bone;
using static Kiv.Forge.Characters.Solids.Colours;

namespace Kiv.Forge.Clips;

/// <summary>The movements of the heroes in Monster Mode, who hold their weapon in the right hand.</summary>
public static partial class Recipes
{
    /// <summary>Holds the right arm out, whatever it does in the pose.</summary>
    /// <param name="raised">The angle in degrees. At 80 the weapon points straight ahead.</param>
    private static Pose Aim(Pose pose, float raised)
    {
        var (arm, forearm) = (pose[ArmRight], pose[ForearmRight].Turn);
        return pose.Copy()
            .Turn(ArmRight, -raised - arm.Turn.X, -arm.Turn.Y, -arm.Turn.Z).Stretch(ArmRight, 1.15f / arm.Scale.X)
            .Turn(ForearmRight, -forearm.X, -forearm.Y, -forearm.Z);
    }

    private static Pose Recoil(float kick) => Aim(Poses.Stand, 82 + 18 * kick)
        .Turn(Chest, -5 * kick).Shift(Root, 0, 0, -0.035f * kick).Turn(LegLeft, -16).Turn(LegRight, 16).Turn(ArmLeft, 16, 0, 22).Squash(1 - 0.04f * kick);

    private static Recipe ArmedStand() => new("mm_stand", 2.4f, true, time => Aim(Breathe(time), 55));

    private static Recipe ArmedWalk() => Walk("mm_walk", 0.32f, 0).With((pose, _) => Aim(pose, 78));

    private static Recipe Shoot() => new("mm_shot", 0.36f, false, time => Recoil(Step(0.02f, 0.07f, time) * (1 - Step(0.1f, 0.36f, time))));

    private static Recipe KeepShooting() => new("mm_shot_keeping", 0.2f, true, time => Recoil(0.3f + 0.3f * Wave(time, 0.2f)));

    /// <summary>Jumps, turns around once and shoots into the sky.</summary>
    private static Recipe ArmedSkill() => Recipe.Through("mm_skill", loops: false,
        (0, Aim(Crouched, 40)), (0.14f, Aim(Poses.Cheer, 125).Shift(Root, 0, 0.2f)), (0.28f, Aim(Landed, 110)), (0.44f, Aim(Poses.Stand, 55)))
        .With((pose, time) => pose.Turn(Root, 0, 360 * Step(0.02f, 0.28f, time)));
}
