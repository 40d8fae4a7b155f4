using System.Numerics;
using Kiv.Engine.Drawing;
using Kiv.Engine.Meshes;

namespace Kiv.Client.Figures;

public abstract partial class JOVPartedMesh
{
    /// <summary>The objects that follow the bones of this mesh and use its layer, order and opacity.</summary>
    private protected List<JOVAttachableObject> Attached { get; } = [];

    internal MeshRenderer Renderer => _renderer;

    internal SkinnedPose Pose => _pose;

    /// <summary>Returns the matrix that converts positions relative to a bone into world positions.</summary>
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
