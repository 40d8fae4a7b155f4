using System.Numerics;
using Kiv.Client.Util;
using Kiv.Engine.Scene;

namespace Kiv.Client.View.Mesh;

/// <summary>A character with what it wears: one item for each part of its body.</summary>
public sealed partial class JOVMeshCharacter : JOVPartedMesh
{
    protected override void OnInitialized() => MeshAnimator.SetDefaultAnimation((int)EState.kStand);

    internal void SetDefaultMeshSegment(ItemResource item) => AddMeshSegment(item.Segment);

    public SceneObject? FindBone(EBoneType bone) => FindBone((int)bone);

    public void SetAnimations(params IEnumerable<EAnimationPreset> presets) => SetAnimations(presets.Select(preset => (int)preset));

    /// <returns>The clip's length in seconds.</returns>
    public float PlayAnimation(EState state, float speed = 1, bool usingPriority = false) =>
        MeshAnimator.PlayAnimation((int)state, speed, usingPriority);

    public void SetDefaultAnimation(EState state, bool ignorePrevious = false) => MeshAnimator.SetDefaultAnimation((int)state, ignorePrevious);

    public void PlayAnimationByDuration(EState state, float duration, float speed = 1, bool isReserved = false, Action<int>? onFinished = null) =>
        MeshAnimator.PlayAnimationByDuration((int)state, duration, speed, isReserved, onFinished);

    public void ClearAnimationCallbacks() => MeshAnimator.ClearAnimationCallbacks();

    public void SetClipGroup(EState state) => MeshAnimator.SetClipGroup((int)state);

    public float GetAnimationLength(EState state) => MeshAnimator.GetAnimationLength((int)state);

    public JOVMeshAnimator.State.PlayType GetAnimationPlayType(EState state) => MeshAnimator.GetAnimPlayType((int)state);

    public EState MeshAnimatorState => MeshAnimator.IsPlaying ? (EState)MeshAnimator.CurrentState : EState.kNone;

    public static EState ParseState(string name) => Enum.Parse<EState>(name);
}
