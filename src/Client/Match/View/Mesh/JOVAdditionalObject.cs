using System.Numerics;
using Kiv.Engine.Templates;

namespace Kiv.Client.Match;

/// <summary>Sprites or particles at a bone: the steam of a hood, the flame of a rocket.</summary>
[TemplateKind("additional")]
public sealed class JOVAdditionalObject : JOVAttachableObject
{
    private BoneLink? _bone;

    /// <summary>Within an accessory: one of its joints, or nothing for the accessory itself.</summary>
    [Authored("bone")] public string BoneName { get; set; } = "";

    /// <summary>Counted from the bone, and turned with it.</summary>
    [Authored] public Vector3 Offset { get; set; }

    /// <summary>Turns with the bone, as a badge on a wheel does; else it faces the camera.</summary>
    [Authored] public bool Turns { get; set; }

    internal void HangIn(string jointPrefix, string accessoryBone) => _bone = new(jointPrefix + BoneName, BoneName, accessoryBone);

    internal override void Place(JOVPartedMesh mesh)
    {
        _bone ??= new(BoneName);
        if (_bone.In(mesh.Pose) is >= 0 and var bone)
            StandAt(Matrix4x4.CreateTranslation(Offset) * mesh.WorldOf(bone), Turns);
    }
}
