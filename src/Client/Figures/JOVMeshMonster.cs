
/*
 * Passes a monster's animation states to the inherited mesh animator as plain integers, so the
 * enum numbers matter there and not the names.
 */
namespace Kiv.Client.Figures;

public sealed class JOVMeshMonster : JOVCreatureMesh
{
    /// <summary>
    /// The numbers differ from EGgomulState: 3 is kAttack here but kStun there, so a cast between
    /// the two picks another state.
    /// </summary>
    public enum EState
    {
        kNone, kStand, kWalk, kAttack, kHit, kDeath, kLock, kSpawn, kStun,
        kAction1 = 101, kAction2, kAction3, kAction4, kAction5, kAction6, kAction7,
    }

    /// <summary>The animation states of monsters whose model uses this set.</summary>
    public enum EGgomulState { kNone, kStand, kWalk, kStun, kLock, kEscape, kDeath, kSpawn }

    public enum EBoneType { kNone, kPelvis, kShadowPoint, kBodyFx, kDummyForFx, kShotPoint, kDummyHeadtop }

    public float PlayAnimation(EState state, float speed = 1, Action<int>? onFinished = null) =>
        MeshAnimator.PlayAnimation((int)state, speed, onFinished: onFinished);

    public void SetDefaultAnimation(EState state, bool ignorePrevious = false) => MeshAnimator.SetDefaultAnimation((int)state, ignorePrevious);
}
