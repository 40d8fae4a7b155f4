using System.Numerics;

namespace Kiv.Client.Figures;

/// <summary>The mesh of a character with its clothes, its animations and the vehicle that it rides.</summary>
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

    /// <returns>The length of the clip in seconds.</returns>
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

    /// <summary>Sets the character on a vehicle. From then on, both turn together.</summary>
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

    /// <summary>Lets the character leave its vehicle. The caller must set the character's shadow.</summary>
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
        // If no animation has been started, the character plays its default one, so that it never stands completely still.
        if (MeshAnimator.CurrentState == 0)
            MeshAnimator.PlayAnimation(MeshAnimator.DefaultState);
        if (Vehicle != null && !Vehicle.IsAlive())
            GetOutVehicle();
        if (Vehicle?.SeatTransform is { } seat)
            SitOn(Vehicle, seat);
        base.Animate();
        ApplyAfterImageEffect();
    }
}
