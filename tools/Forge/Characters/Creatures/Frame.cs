/*
 * Turns a few joint positions into the skeleton of a new, otherwise empty Figure. Builders
 * override the joints that differ, call Build and then add solids to the result.
 */
using System.Numerics;
using Kiv.Forge.Characters.Solids;

namespace Kiv.Forge.Characters.Creatures;

/// <summary>The skeleton of a creature with four feet, two feet or none. Its front feet are the arms, and its wings are the ears.</summary>
public sealed record Frame
{
    /// <summary>
    /// The chest is put 0.05 above the hips, so raising them lifts both.
    /// </summary>
    public float Hips { get; init; } = 0.14f;
    public Vector3 Neck { get; init; } = new(0, 0.32f, 0);
    public Vector3 FrontFoot { get; init; } = new(0.17f, 0.18f, 0.17f);
    public Vector3 HindFoot { get; init; } = new(0.17f, 0.18f, -0.27f);
    public Vector3 Wing { get; init; } = new(0.2f, 0.4f, 0);
    public Vector3 Tail { get; init; } = new(0, 0.2f, -0.3f);

    public Figure Build()
    {
        // Callers give only the side with positive X, and the other is its mirror image.
        static Vector3 Other(Vector3 place) => place with { X = -place.X };
        // The entries name their parent but not themselves, so their order alone tells which bone
        // each one is. Don't reorder them.
        return new Figure
        {
            HeadSize = 1,
            Skeleton =
            [
                new(null, Vector3.Zero),
                new(Bone.Root, new(0, Hips, 0)),
                new(Bone.Pelvis, new(0, Hips + 0.05f, 0)),
                new(Bone.Chest, Neck),
                new(Bone.Pelvis, FrontFoot), new(Bone.ArmLeft, FrontFoot),
                new(Bone.Pelvis, Other(FrontFoot)), new(Bone.ArmRight, Other(FrontFoot)),
                new(Bone.Pelvis, HindFoot), new(Bone.LegLeft, HindFoot),
                new(Bone.Pelvis, Other(HindFoot)), new(Bone.LegRight, Other(HindFoot)),
                new(Bone.Pelvis, Tail),
                new(Bone.Head, Neck + new Vector3(0, 0.1f, 0)),
                new(Bone.Chest, Wing), new(Bone.Chest, Other(Wing)),
            ],
        };
    }
}
