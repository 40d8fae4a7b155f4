using System.Numerics;
using Kiv.Engine.Drawing.Animation;
using Kiv.Engine.Drawing.Particles;
using Kiv.Engine.Meshes;
using Kiv.Engine.Templates;

namespace Kiv.Client.Figures;

/// <summary>
/// The moving and sparkling parts of a hat, a wing or an effect. The mesh of the accessory is joined with the mesh of the character, and
/// the joints in this template move its bones. When the character's state changes, the animator gets the name of the new state as a
/// trigger. Events of the animator start the particles of the same name.
/// </summary>
[TemplateKind("accessory")]
public sealed class JOVMeshAccessory : JOVAttachableObject, IAnimationListener
{
    private BoneLink _bone = new();
    private (AccessoryJoint Joint, BoneLink Bone)[] _joints = [];
    private JOVAdditionalObject[] _additionals = [];

    /// <summary>The bone to which the accessory is attached. With kNone it stays on the usual bone for its region.</summary>
    [Authored("bone")] public JOVMeshCharacter.EBoneType ParentBone { get; set; }

    /// <summary>True if the accessory always faces the camera.</summary>
    [Authored] public bool BillBoard { get; set; }

    [Authored] public bool InactiveRootWhenPaused { get; set; }

    public int ItemID { get; private set; }

    internal Matrix4x4 Placement { get; set; } = Matrix4x4.Identity;

    /// <summary>The names of the joints, separated by commas.</summary>
    internal string JointNames { get; private set; } = "";

    public void SetAnimatorTrigger(string trigger)
    {
        foreach (var animator in _animators)
        {
            if (!animator.Has(trigger))
                continue;
            // The character has only one state at a time. If it changes several times within a frame, only the last trigger counts.
            foreach (var (name, parameter) in animator.Model.Parameters)
                if (parameter.Type == AnimatorParameterType.Trigger)
                    animator.ResetTrigger(name);
            animator.SetTrigger(trigger);
        }
    }

    public override void PauseActing()
    {
        base.PauseActing();
        if (InactiveRootWhenPaused)
            Object.ActiveSelf = false;
    }

    public override void RestartActing()
    {
        Object.ActiveSelf = true;
        base.RestartActing();
    }

    public void OnAnimationEvent(string name) => Object.FindName(name)?.Get<ParticleSystem>()?.Play();

    internal void Initialize(int itemId, string bone, string jointPrefix)
    {
        (ItemID, _bone) = (itemId, new(bone));
        _joints = [.. Object.FindAll<AccessoryJoint>(includeInactive: true).Select(joint => (joint, new BoneLink(jointPrefix + joint.Object.Name)))];
        JointNames = string.Join(',', _joints.Select(one => one.Joint.Object.Name));
        _additionals = [.. Object.FindAll<JOVAdditionalObject>(includeInactive: true)];
        foreach (var additional in _additionals)
            additional.HangIn(jointPrefix, bone);
    }

    internal override void Bend(SkinnedPose pose)
    {
        foreach (var (joint, link) in _joints)
            if (link.In(pose) is >= 0 and var bone)
                pose.Hold(bone, joint.Move);
    }

    internal override void Place(JOVPartedMesh mesh)
    {
        if (_bone.In(mesh.Pose) is >= 0 and var bone)
            StandAt(Placement * mesh.WorldOf(bone), turns: !BillBoard);
        foreach (var additional in _additionals)
            additional.Place(mesh);
    }
}
