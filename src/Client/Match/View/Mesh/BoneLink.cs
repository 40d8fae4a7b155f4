using Kiv.Engine.Meshes;

namespace Kiv.Client.Match;

/// <summary>A bone by its name; its number is looked up anew only when the figure has got another skeleton.</summary>
internal sealed class BoneLink(params string[] names)
{
    private IReadOnlyList<MeshBone>? _bones;
    private int _number;

    /// <summary>The number of the first name that the skeleton has, or -1.</summary>
    public int In(SkinnedPose pose)
    {
        if (_bones != pose.Bones)
            (_bones, _number) = (pose.Bones, Find(pose));
        return _number;
    }

    private int Find(SkinnedPose pose) => names.Select(pose.Find).FirstOrDefault(number => number >= 0, -1);
}
