using System.Numerics;
using Kiv.Engine.Templates;

namespace Kiv.Client.Figures;

/// <summary>Sprites or particles that are attached to a bone, such as the flame of a rocket.</summary>
[TemplateKind("additional")]
public sealed class JOVAdditionalObject : JOVAttachableObject
{
    private BoneLink? _bone;

    /// <summary>
    /// The bone to which this object is attached. In the template of an accessory it can be one of the accessory's joints, or empty for the
    /// accessory itself.
    /// </summary>
    [Authored("bone")] public string BoneName { get; set; } = "";

    /// <summary>The distance from the bone. It rotates together with the bone.</summary>
    [Authored] public Vector3 Offset { get; set; }

    /// <summary>True to rotate together with the bone, like a badge on a wheel. Otherwise the object always faces the camera.</summary>
    [Authored] public bool Turns { get; set; }

    internal void HangIn(string jointPrefix, string accessoryBone) => _bone = new(jointPrefix + BoneName, BoneName, accessoryBone);

    internal override void Place(JOVPartedMesh mesh)
    {
        _bone ??= new(BoneName);
        if (_bone.In(mesh.Pose) is >= 0 and var bone)
            StandAt(Matrix4x4.CreateTranslation(Offset) * mesh.WorldOf(bone), Turns);
    }
}
