using System.Numerics;

namespace Kiv.Client.Match;

/// <summary>A character: what it wears, what it does and what it rides.</summary>
public sealed partial class JOVMeshCharacter : JOVPartedMesh
{
    public JOVMeshVehicle? Vehicle { get; private set; }

    public bool IsInVehicle => Vehicle != null;

    protected override void OnInitialized()
    {
        MeshAnimator.SetDefaultAnimation((int)EState.kStand);
        MeshAnimator.OnStateChanged += TriggerAccessories;
    }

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

    public static EState ParseState(string name) => Enum.Parse<EState>(name, ignoreCase: true);

    /// <summary>Sits on the vehicle from now on; turning the character turns both.</summary>
    public void GetIntoVehicle(JOVMeshVehicle? vehicle)
    {
        if (vehicle == null)
            return;
        Vehicle = vehicle;
        vehicle.SetTeamColor(CurrentTeamIndex == SYMBOL_ORIGIN_COLOR ? DefaultColor : CurrentTeamIndex);
        SetShadow(EShadowType.kNone);
        vehicle.SetShadow(EShadowType.kIngame);
        ShareAfterImage(vehicle);
    }

    /// <summary>Stands on its own feet again. Its shadow is up to the caller.</summary>
    public JOVMeshVehicle? GetOutVehicle()
    {
        var left = Vehicle;
        Vehicle = null;
        StandUp();
        return left.IsAlive() ? left : null;
    }

    public override void SetCharacterRotation(Quaternion rotation)
    {
        if (Vehicle.IsAlive())
            Vehicle.SetCharacterRotation(rotation);
        else
            base.SetCharacterRotation(rotation);
    }

    public override Quaternion GetCharacterRotation() => Vehicle.IsAlive() ? Vehicle.GetCharacterRotation() : base.GetCharacterRotation();

    public override void Animate()
    {
        // Nobody stands stiff: left to itself a character breathes.
        if (MeshAnimator.CurrentState == 0)
            MeshAnimator.PlayAnimation(MeshAnimator.DefaultState);
        if (Vehicle != null && !Vehicle.IsAlive())
            GetOutVehicle();
        if (Vehicle?.SeatTransform is { } seat)
            SitOn(Vehicle, seat);
        base.Animate();
    }
}
