using System.Numerics;
using Kiv.Engine.Meshes;
using Kiv.Engine.Templates;

namespace Kiv.Client.Figures;

/// <summary>
/// Controls the bone of the same name in an accessory's mesh. Moving, scaling or rotating this object does the same to the bone.
/// </summary>
[TemplateKind("joint")]
public sealed class AccessoryJoint : Component, ITemplateReader
{
    private Vector3 _rest;

    /// <summary>The axis around which the object's angle rotates the bone.</summary>
    [Authored] public Vector3 Axis { get; set; } = Vector3.UnitZ;

    internal BoneMove Move => new(Transform.Position - _rest, new Quaternion(Axis * Transform.Rotation.Z, Transform.Rotation.W), Transform.Scale);

    // Stores the position from the template now, before an animator changes it.
    public void Read(TemplateElement element) => _rest = Transform.Position;
}
