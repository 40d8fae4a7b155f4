using Kiv.Engine.Meshes;

namespace Kiv.Client.Figures;

/// <summary>Finds a bone by its name. It only searches again if the character has got another skeleton.</summary>
internal sealed class BoneLink(params string[] names)
{
    private IReadOnlyList<MeshBone>? _bones;
    private int _number;

    /// <summary>The index of the first of the names that the skeleton contains, or -1.</summary>
    public int In(SkinnedPose pose)
    {
        if (_bones != pose.Bones)
            (_bones, _number) = (pose.Bones, Find(pose));
        return _number;
    }

    private int Find(SkinnedPose pose) => names.Select(pose.Find).FirstOrDefault(number => number >= 0, -1);
}
