
/*
 * Casts pet states to integers for the inherited animator and back again.
 */
namespace Kiv.Client.Figures;

public sealed class JOVMeshPet : JOVCreatureMesh
{
    public enum EState { kNone, kStand, kWalk, kUseSkill, kReadyJump, kSpawn, kHappy, kSad, kSadEnd, kLoading, kLoadingRight }

    public enum EBoneType { kNone, kPelvis, kShadowPoint, kBodyFX }

    /// <summary>
    /// Initialize calls this last, because the animator must exist before its crossfade can be set.
    /// </summary>
    protected override void OnInitialized() => MeshAnimator.CrossfadeLength = 0.3f;

    public float PlayAnimation(EState state, float speed = 1) => MeshAnimator.PlayAnimation((int)state, speed);

    public void SetDefaultAnimation(EState state, bool ignorePrevious = false) => MeshAnimator.SetDefaultAnimation((int)state, ignorePrevious);

    /// <summary>
    /// A stopped animator gives kNone, whatever number its CurrentState holds.
    /// </summary>
    public EState MeshAnimatorState => MeshAnimator.IsPlaying ? (EState)MeshAnimator.CurrentState : EState.kNone;
}
