using System.Numerics;
using Kiv.Engine.Drawing;
using Kiv.Engine.Meshes;

namespace Kiv.Client.Match;

public abstract partial class JOVPartedMesh
{
    /// <summary>Objects that follow its bones and share its layer, order and alpha.</summary>
    private protected List<JOVAttachableObject> Attached { get; } = [];

    internal MeshRenderer Renderer => _renderer;

    internal SkinnedPose Pose => _pose;

    /// <summary>From the space of a bone to the world's.</summary>
    internal Matrix4x4 WorldOf(int bone) => _pose.Places[bone] * _figure.Transform.World;

    private protected void Attach(JOVAttachableObject attached)
    {
        Attached.Add(attached);
        attached.Gather();
        attached.Object.SetLayerBelow(Object.Layer);
        attached.SetAlpha(Alpha);
    }

    private protected void Detach(JOVAttachableObject attached)
    {
        Attached.Remove(attached);
        attached.Object.Destroy();
    }
}
