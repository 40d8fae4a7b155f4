
namespace Kiv.Client.Figures;

public sealed class JOVMeshVehicle : JOVCreatureMesh
{
    public const string SEAT_TR_NAME = "dummy_seat";

    public enum EState
    {
        kNone, kStand, kWalk, kStun, kRush, kReadyStart, kRushEnd, kFrozen,
        kBomb = 201, kSpawn = 901, kJump, kOstrichDash = 1001, kOctopusFire = 1101, kHippoChargingFire = 1201, kHippoFire,
    }

    public enum EBoneType { kNone, kSeat, kPelvis, kShadowPoint }

    public enum EAnimationPreset { kNone, kIngame }

    /// <summary>The place where the rider sits. Null if the model has no seat.</summary>
    public SceneObject? SeatTransform => FindBone(SEAT_TR_NAME);

    public float PlayAnimation(EState state, float speed = 1) => MeshAnimator.PlayAnimation((int)state, speed);

    public void SetDefaultAnimation(EState state, bool ignorePrevious = false) => MeshAnimator.SetDefaultAnimation((int)state, ignorePrevious);

    public float GetAnimationLength(EState state) => MeshAnimator.GetAnimationLength((int)state);

    public JOVMeshAnimator.State.PlayType GetAnimationPlayType(EState state) => MeshAnimator.GetAnimPlayType((int)state);

    public EState MeshAnimatorState => MeshAnimator.IsPlaying ? (EState)MeshAnimator.CurrentState : EState.kNone;

    /// <summary>Shows or hides the vehicle. Hiding it also notifies callers that wait for the end of its animation.</summary>
    public override void SetActive(bool active)
    {
        var disappears = Object.ActiveSelf && !active;
        base.SetActive(active);
        if (disappears)
            MeshAnimator.NotifyAnimFinishIfHas();
    }
}
