using System.Numerics;
using Kiv.Simulation.Movement;
using Kiv.Simulation.Players;
using Kiv.Tables.Characters;
using Kiv.Tables.Match;
using static Kiv.Client.Match.JOVMeshCharacter;
using static Kiv.Client.Match.JOVMeshShaderProvider;
using static Kiv.Tables.Items.ItemTableEnums.ItemType3;

namespace Kiv.Client.Match;

/// <summary>The body of a player: its character or the one it was turned into, and what it rides.</summary>
public sealed class PlayerFigure
{
    /// <summary>Cells that a character is high.</summary>
    public const float Size = 1.15f;

    /// <summary>Characters have numbers from here on; below them a shape is a bubble.</summary>
    private const int FirstCharacter = 1;

    private readonly MatchView _view;
    private readonly Player _player;
    private readonly JOVMeshCharacter? _own;
    private readonly Dictionary<int, JOVMeshVehicle> _vehicles = [];
    private JOVMeshCharacter? _shape;
    private int _vehicleId;
    private float _speed = 1;
    private float _busy;
    private float _gestureLeft;
    private StFacingAngle _asked;
    private StFacingAngle? _posed;
    private Coat _coat = new(1, Color.White.WithAlpha(0), null, true);

    /// <param name="prepared">Taken in place of a new figure.</param>
    public PlayerFigure(MatchView view, Player player, JOVMeshCharacter? prepared = null)
    {
        (_view, _player, _asked) = (view, player, player.FacingAngle);
        Root = new SceneObject($"Player {player.UID}", view.Root);
        _own = Adopt(prepared.IsAlive() ? prepared : Create(player.CharacterType, view.FindSlot(player.UID)?.PartIDs ?? []));
    }

    public SceneObject Root { get; }

    /// <summary>The shape that it has now.</summary>
    public JOVMeshCharacter? Character => _shape ?? _own;

    /// <summary>The items that its own character wears.</summary>
    public IEnumerable<int> Worn => _own?.ItemIdentifiers ?? [];

    /// <summary>Cells that its name stands higher, so that a rider's face and what it wears on top are seen.</summary>
    public float ExtraHeight => (Vehicle != null ? 0.2f : 0) + (!IsBubble && Character?.GetItem(EPartsEquipRegion.kHeadTop) > 0 ? 0.2f : 0);

    /// <summary>What it is seen riding: nothing on a cloud or in another shape.</summary>
    public JOVMeshVehicle? Vehicle { get; private set; }

    /// <summary>Plays something to its end before it goes back to walking and standing.</summary>
    public bool IsBusy => _busy > 0;

    /// <summary>The player has become a bubble: nothing of its character is seen.</summary>
    public bool IsBubble { get; private set; }

    /// <summary>It is seen as a hunter of tag. After the match it still is, when the player isn't one any more.</summary>
    public bool IsHunter { get; private set; }

    public bool IsOnCloud
    {
        get;
        set
        {
            if (field == value)
                return;
            field = value;
            Mount();
            if (!value)
                Play(EPlayerAnimState.kOutVehicle, untilEnd: true);
        }
    }

    public float Scale { get; set; } = 1;

    /// <summary>The last state asked for.</summary>
    public EPlayerAnimState State { get; private set; }

    /// <summary>Where it looks: some states turn it to the camera until its player turns or walks.</summary>
    public StFacingAngle Facing => _posed ?? _asked;

    /// <param name="untilEnd">Nothing but another call interrupts it.</param>
    public void Play(EPlayerAnimState state, bool untilEnd = false)
    {
        if (state == EPlayerAnimState.kNone || PlayerAnimStateTable.GetTableRow((int)state) is not { } row)
            return;
        var speed = row.IsChangeAnimSpeedByMoveSpeed ? MathF.Max(0.1f, _player.Speed / MathF.Max(0.1f, SlowestSpeed)) : 1;
        if (state == State && speed == _speed && !untilEnd)
            return;
        (State, _speed, _gestureLeft) = (state, speed, 0);
        if (row.Direction is >= 1 and <= 4)
            _posed = StFacingAngle.FromDirectionType((EDirectionType)row.Direction);
        else if (state != EPlayerAnimState.kStand)
            _posed = null;
        var isMounted = Vehicle != null || IsOnCloud;
        var length = Character?.PlayAnimation((EState)(isMounted ? row.RidingCharacterAnimation : row.CharacterAnimation), speed) ?? 0;
        Character?.SetDefaultAnimation(isMounted ? EState.kRidingStand : row.UseDefaultAnimation ? (EState)row.DefaultAnimation : EState.kStand);
        if (Vehicle != null && Vehicle.PlayAnimation((JOVMeshVehicle.EState)row.VehicleAnimation) is var ridden && row.MainIsVehicleState)
            length = ridden;
        // Standing has no end, and a player who gives up a charge may walk off at once.
        _busy = untilEnd && state != EPlayerAnimState.kStand ? length : 0;
    }

    /// <summary>A state of the mesh itself, such as a feeling. It lasts until its end, or until the player does something else.</summary>
    /// <param name="usingPriority">Gives way to what is more important, such as being trapped.</param>
    public void Play(EState state, float speed = 1, bool usingPriority = false)
    {
        if (Character?.PlayAnimation(state, speed, usingPriority) is not (> 0 and var length))
            return;
        _gestureLeft = Character.GetAnimationPlayType(state) == JOVMeshAnimator.State.PlayType.kOnce ? length / speed : 0;
        if (state is EState.kRidingStand or EState.kRidingWalk)
            Vehicle?.PlayAnimation(state == EState.kRidingWalk ? JOVMeshVehicle.EState.kWalk : JOVMeshVehicle.EState.kStand, speed);
    }

    public void Interrupt() => _busy = 0;

    /// <summary>Mounts the vehicle of that row, or gets off.</summary>
    public void Ride(int vehicleId)
    {
        _vehicleId = vehicleId;
        Mount();
    }

    /// <summary>Another character, or a bubble. The own one waits until <see cref="TurnBack"/>.</summary>
    public void TurnInto(int shape)
    {
        var mesh = shape < FirstCharacter ? null
            : shape == (int)ECharacterIds.kZombie ? JOVMeshCreator.Instance.CreateHunter(_player.CharacterType)
            : Create(shape, []);
        if (mesh != null || shape < FirstCharacter)
            Change(Adopt(mesh), isBubble: mesh == null);
        IsHunter = shape == (int)ECharacterIds.kZombie;
    }

    public bool TurnBack()
    {
        if (_shape == null && !IsBubble)
            return false;
        Change(null, isBubble: false);
        IsHunter = false;
        return true;
    }

    /// <param name="height">Of the feet above the ground.</param>
    public void Update(float delta, Vector3 feet, StFacingAngle facing, float height = 0)
    {
        _busy = MathF.Max(0, _busy - delta);
        if (_gestureLeft > 0 && (_gestureLeft -= delta) <= 0)
            State = EPlayerAnimState.kNone;
        if (facing != _asked && !IsBusy)
            _posed = null;
        _asked = facing;
        Root.Transform.Position = feet;
        if (Character == null)
            return;
        if (_view.ColorOf(_player) is var color && color != Character.CurrentTeamIndex)
        {
            Character.SetTeamColor(color);
            Vehicle?.SetTeamColor(color);
        }
        Character.Transform.Scale = new Vector3(Size * Scale);
        Character.Lift = height / (Size * Scale);
        Vehicle?.Transform.Scale = new Vector3(Scale);
        Vehicle?.Lift = height / Scale;
        var turn = Quaternion.CreateFromAxisAngle(Vector3.UnitY, float.DegreesToRadians(Facing.ToAngle()));
        // The camera tilts a player on the ground enough.
        var lean = Quaternion.CreateFromAxisAngle(Vector3.UnitX, Vehicle == null ? 0 : float.DegreesToRadians(_player.Riding.RotX));
        Character.SetCharacterRotation(Quaternion.Concatenate(turn, lean));
    }

    /// <param name="tint">Laid over the figure as strongly as its alpha.</param>
    /// <param name="outline">Null is the usual ink.</param>
    public void Paint(float alpha, Color tint, Color? outline, bool hasShadow)
    {
        var coat = new Coat(alpha, tint, outline, hasShadow);
        if (_coat == coat)
            return;
        _coat = coat;
        Paint();
    }

    private float SlowestSpeed => _player.GetGameData().GetUserSpeed(_player.MinSpeedLevel);

    internal static JOVMeshCharacter? Create(int characterId, IEnumerable<int> parts)
    {
        var mesh = JOVMeshCreator.Instance.CreateCharacter(characterId);
        if (mesh != null)
            JOVMeshCreator.Instance.MatchCharacterMeshByItemList(parts, mesh);
        return mesh;
    }

    private JOVMeshCharacter? Adopt(JOVMeshCharacter? mesh)
    {
        if (mesh == null)
            return null;
        mesh.SetParent(Root);
        mesh.SetLocalPosition(Vector3.Zero);
        mesh.SetLayerAll(Layers.Default);
        mesh.SetSortingOrder(0);
        mesh.SetActive(true);
        mesh.SetAnimations(EAnimationPreset.kIngame, EAnimationPreset.kEmotion, EAnimationPreset.kResult);
        mesh.SetTeamColor(_view.ColorOf(_player));
        mesh.SetShadow(JOVPartedMesh.EShadowType.kIngame);
        return mesh;
    }

    private void Change(JOVMeshCharacter? shape, bool isBubble)
    {
        _shape?.Object.Destroy();
        (_shape, IsBubble, _busy) = (shape, isBubble, 0);
        _own?.SetActive(shape == null && !isBubble);
        Mount();
    }

    private void Mount()
    {
        _own?.GetOutVehicle();
        Vehicle?.SetActive(false);
        (Vehicle, State) = (null, EPlayerAnimState.kNone);
        if (_vehicleId > 0 && !IsOnCloud && _shape == null && !IsBubble)
        {
            Vehicle = FindVehicle(_vehicleId);
            Vehicle.SetActive(true);
            _own?.GetIntoVehicle(Vehicle);
        }
        Paint();
    }

    private JOVMeshVehicle FindVehicle(int id)
    {
        if (_vehicles.TryGetValue(id, out var vehicle))
            return vehicle;
        vehicle = JOVMeshCreator.Instance.CreateVehicle(id);
        vehicle.SetParent(Root);
        return _vehicles[id] = vehicle;
    }

    private void Paint()
    {
        Paint(Character, _coat.HasShadow && Vehicle == null);
        Paint(Vehicle, _coat.HasShadow);
    }

    private void Paint(JOVPartedMesh? mesh, bool hasShadow)
    {
        if (mesh == null)
            return;
        mesh.SetAlpha(_coat.Alpha);
        mesh.SetColor(ShaderProperty.kTintColor, _coat.Tint);
        mesh.DrawOutline(_coat.Outline != null);
        if (_coat.Outline is { } outline)
            mesh.SetColor(ShaderProperty.kOutlineColor, outline);
        mesh.SetShadow(hasShadow ? JOVPartedMesh.EShadowType.kIngame : JOVPartedMesh.EShadowType.kNone);
    }

    private readonly record struct Coat(float Alpha, Color Tint, Color? Outline, bool HasShadow);
}
