/*
 * Holds ready-made poses, each built once from a rest pose by chained calls that add turns and
 * shifts and multiply scales. Every reader gets the same object, so a caller must use Copy, Lerp
 * or Mirror before changing one, or the change shows up wherever the pose is used. Opposite signs
 * about y and z on a left and a right bone make the two sides symmetrical.
 */
using static Kiv.Forge.Characters.Solids.Bone;

namespace Kiv.Forge.Characters.Motion;

/// <summary>Poses that several clips use. The figures hold their chins up, since the camera looks down on them.</summary>
public static class Poses
{
    public static Pose Stand { get; } = new Pose()
        .Turn(ArmLeft, 0, 0, 6).Turn(ArmRight, 0, 0, -6).Turn(Head, -3, 0, 2.5f).Turn(Pelvis, 0, 0, -1);

    /// <summary>The widest moment of a step, with the left leg in front and both feet off the ground.</summary>
    public static Pose Run { get; } = new Pose()
        .Shift(Root, 0, 0.075f).Turn(Pelvis, 14, -8).Stretch(Pelvis, 1, 1.06f, 1).Turn(Chest, 3, 16).Turn(Head, -17, -8, -4)
        .Turn(LegLeft, -68, 0, 4).Stretch(LegLeft, 1.12f, 1.2f, 1.12f).Shift(LegLeft, 0, -0.012f, 0.045f).Turn(ShinLeft, 10)
        .Turn(LegRight, 58, 0, -4).Stretch(LegRight, 1.12f, 1.25f, 1.12f).Shift(LegRight, 0, -0.005f, -0.045f).Turn(ShinRight, 16)
        .Turn(ArmLeft, 78, 0, 30).Stretch(ArmLeft, 1.15f).Turn(ArmRight, -80, 0, -26).Stretch(ArmRight, 1.15f)
        .Turn(Hair, -20).Turn(Tail, 34, 12).Turn(EarLeft, -16, 18).Turn(EarRight, -16, -18);

    /// <summary>
    /// The lift of 0.06 is part of the pose, so a clip that shifts the root adds to it: 0.15 more
    /// gives 0.21.
    /// </summary>
    public static Pose Cheer { get; } = new Pose()
        .Shift(Root, 0, 0.06f).Stretch(Root, 0.97f, 1.05f, 0.97f)
        .Turn(ArmLeft, -12, 0, 74).Stretch(ArmLeft, 1.35f).Turn(ForearmLeft, 0, 0, 52)
        .Turn(ArmRight, -12, 0, -74).Stretch(ArmRight, 1.35f).Turn(ForearmRight, 0, 0, -52)
        .Turn(Head, -9, 0, -5).Turn(LegLeft, -30, 0, 18).Turn(LegRight, 20, 0, -14).Turn(ShinRight, 44).Turn(Hair, 0, 0, -4);

    /// <summary>
    /// Both the looping "lock" clip and the first key of "death" use this pose, so a change here
    /// affects the two.
    /// </summary>
    public static Pose Trapped { get; } = new Pose()
        .Turn(Root, 0, 0, 14).Turn(Head, -8, 0, -9)
        .Turn(ArmLeft, -20, 0, 66).Stretch(ArmLeft, 1.25f).Turn(ForearmLeft, 0, 0, 30)
        .Turn(ArmRight, -20, 0, -60).Stretch(ArmRight, 1.25f).Turn(ForearmRight, 0, 0, -36)
        .Turn(LegLeft, -40, 0, 30).Turn(ShinLeft, 30).Turn(LegRight, -14, 0, -34).Turn(ShinRight, 46)
        .Turn(Hair, 0, 0, 8).Turn(EarLeft, 0, 0, -10).Turn(EarRight, 0, 0, 10);

    public static Pose Wave { get; } = new Pose()
        .Turn(ArmRight, -20, 0, -76).Stretch(ArmRight, 1.75f).Turn(ForearmRight, 0, 0, -34).Stretch(ForearmRight, 0.76f)
        .Turn(ArmLeft, 0, 0, 26).Turn(ForearmLeft, -20, 0, -70)
        .Turn(Head, -4, 0, -6).Turn(Chest, 0, 0, -3).Turn(Pelvis, 0, 0, 3).Turn(LegLeft, 0, 0, 8).Turn(Tail, 0, 10);

    /// <summary>
    /// Only the head breaks the symmetry. The forearms turn against their upper arms, 95 degrees
    /// back after 30 outwards.
    /// </summary>
    public static Pose HandsOnHips { get; } = new Pose()
        .Turn(ArmLeft, 0, 0, 30).Turn(ForearmLeft, 0, 0, -95).Turn(ArmRight, 0, 0, -30).Turn(ForearmRight, 0, 0, 95).Turn(Head, -4, 0, -5);

    /// <summary>
    /// The pelvis tilts against the head, by 2 and -8 degrees, while arms and legs stay
    /// symmetrical.
    /// </summary>
    public static Pose Shy { get; } = new Pose()
        .Turn(ArmLeft, -52, 0, -22).Turn(ArmRight, -52, 0, 22).Turn(Head, 2, 0, -8).Turn(LegLeft, 0, 0, -4).Turn(LegRight, 0, 0, 4).Turn(Pelvis, 0, 0, 2);

    /// <summary>
    /// Both legs turn by the same -64 degrees about x and spread by 46 to either side.
    /// </summary>
    public static Pose Ride { get; } = new Pose()
        .Turn(LegLeft, -64, 0, 46).Turn(LegRight, -64, 0, -46).Turn(ArmLeft, -46, 0, 4).Turn(ArmRight, -46, 0, -4).Turn(Head, -4, 0, 3);
}
