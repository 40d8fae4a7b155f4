using System.Numerics;
using Kiv.Client.Figures;
using Kiv.Simulation.Movement;
using Kiv.Simulation.Players;
using Kiv.Tables.Characters;
using Kiv.Tables.Match;
using static Kiv.Client.Figures.JOVMeshCharacter;
using static Kiv.Client.Figures.JOVMeshShaderProvider;
using static Kiv.Tables.Items.ItemTableEnums.ItemType3;

namespace Kiv.Client.Match;

/// <summary>
/// The body of a player on the board: the player's own character or the shape into which a skill has turned the player, and the vehicle.
/// </summary>
public sealed class PlayerFigure
{
    /// <summary>The height of a character in cells.</summary>
    public const float Size = 1.15f;

    /// <summary>The highest point of the tallest character without a hat, as a fraction of the usual height.</summary>
    private const float TallestHead = 1.18f;

    /// <summary>The lowest id of a character. A shape with a smaller number is a bubble.</summary>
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
    private Coat _coat = new(1, 1, Color.White.WithAlpha(0), Color.Clear, null, true);

    /// <param name="prepared">A mesh that is used instead of a new one.</param>
    public PlayerFigure(MatchView view, Player player, JOVMeshCharacter? prepared = null)
    {
        (_view, _player, _asked) = (view, player, player.FacingAngle);
        Root = new SceneObject($"Player {player.UID}", view.Root);
        _own = Adopt(prepared.IsAlive() ? prepared : Create(player.CharacterType, view.FindSlot(player.UID)?.PartIDs ?? []));
    }

    public SceneObject Root { get; }

    /// <summary>The mesh of the character that is visible now.</summary>
    public JOVMeshCharacter? Character => _shape ?? _own;

    /// <summary>The ids of the items that the player's own character wears.</summary>
    public IEnumerable<int> Worn => _own?.ItemIdentifiers ?? [];

    /// <summary>
    /// How much higher the player's name must be, in cells, so that it doesn't cover a rider's face, a hat, the ears of a tall hood or a cloud.
    /// </summary>
    public float ExtraHeight => (Vehicle != null ? 0.3f : 0) + (IsBubble || Character == null ? 0
        : Character.GetItem(EPartsEquipRegion.kHeadTop) > 0 && Character.GetItem(EPartsEquipRegion.kEffect) == 0 ? 0.2f
        : Size * MathF.Max(0, Character.Top - TallestHead));

    /// <summary>The visible vehicle. Null while the player rides a cloud or is a bubble.</summary>
    public JOVMeshVehicle? Vehicle { get; private set; }

    /// <summary>True while an animation is playing that must finish before the player can walk or stand again.</summary>
    public bool IsBusy => _busy > 0;

    /// <summary>True while a skill has turned the player into a bubble. The character is invisible then.</summary>
    public bool IsBubble { get; private set; }

    /// <summary>
    /// Whether the player is shown as a hunter in a game of tag. After the match this stays true, although the match has ended the
    /// transformation.
    /// </summary>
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

    /// <summary>The animation state that was requested last.</summary>
    public EPlayerAnimState State { get; private set; }

    /// <summary>
    /// The direction in which the character looks. Some animations turn it to the camera until the player turns or walks.
    /// </summary>
    public StFacingAngle Facing => _posed ?? _asked;

    /// <param name="untilEnd">True if only another call of this method may interrupt the animation.</param>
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
        var pose = (EState)(isMounted ? row.RidingCharacterAnimation : row.CharacterAnimation);
        var length = Character?.PlayAnimation(pose, speed) ?? 0;
        // These two never end, so they can't keep the player busy. A player who stops charging a skill or mounts a vehicle can move on at once.
        if (pose is EState.kStand or EState.kRidingStand)
            length = 0;
        Character?.SetDefaultAnimation(isMounted ? EState.kRidingStand : row.UseDefaultAnimation ? (EState)row.DefaultAnimation : EState.kStand);
        if (Vehicle != null && Vehicle.PlayAnimation((JOVMeshVehicle.EState)row.VehicleAnimation) is var ridden && row.MainIsVehicleState)
            length = ridden;
        _busy = untilEnd ? length : 0;
    }

    /// <summary>
    /// Plays an animation of the mesh itself, such as an emotion. It ends after its last frame, or when the player does something else.
    /// </summary>
    /// <param name="usingPriority">True to ignore the call while a more important animation is playing, such as that of a trapped
    /// player.</param>
    public void Play(EState state, float speed = 1, bool usingPriority = false)
    {
        if (Character?.PlayAnimation(state, speed, usingPriority) is not (> 0 and var length))
            return;
        _gestureLeft = Character.GetAnimationPlayType(state) == JOVMeshAnimator.State.PlayType.kOnce ? length / speed : 0;
        if (state is EState.kRidingStand or EState.kRidingWalk)
            Vehicle?.PlayAnimation(state == EState.kRidingWalk ? JOVMeshVehicle.EState.kWalk : JOVMeshVehicle.EState.kStand, speed);
    }

    public void Interrupt() => _busy = 0;

    /// <summary>Sets the player on the vehicle with this id, or lets the player leave it.</summary>
    public void Ride(int vehicleId)
    {
        _vehicleId = vehicleId;
        Mount();
    }

    /// <summary>
    /// Turns the player into another character or into a bubble. The player's own character is hidden until <see cref="TurnBack"/> is
    /// called.
    /// </summary>
    public void TurnInto(int shape)
    {
        var mesh = shape < FirstCharacter ? null
            : (ECharacterIds)shape switch
            {
                ECharacterIds.kZombie => JOVMeshCreator.Instance.CreateHunter(_player.CharacterType),
                ECharacterIds.kRezozero => JOVMeshCreator.Instance.CreateCrab(_player.CharacterType),
                _ => Create(shape, []),
            };
        if (mesh != null || shape < FirstCharacter)
            Change(Adopt(mesh), isBubble: mesh == null);
        IsHunter = shape == (int)ECharacterIds.kZombie;
        if (IsHunter)
            Play(EPlayerAnimState.kSpawn, untilEnd: true);
    }

    public bool TurnBack()
    {
        if (_shape == null && !IsBubble)
            return false;
        Change(null, isBubble: false);
        IsHunter = false;
        return true;
    }

    /// <param name="height">The height of the feet above the ground.</param>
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
        // Only riders lean. For players on the ground the tilt of the camera is enough.
        var lean = Quaternion.CreateFromAxisAngle(Vector3.UnitX, Vehicle == null ? 0 : float.DegreesToRadians(_player.Riding.RotX));
        Character.SetCharacterRotation(Quaternion.Concatenate(turn, lean));
    }

    /// <param name="vehicleAlpha">The opacity of the vehicle. An invisible rider can sit on a visible one.</param>
    /// <param name="tint">A colour that is laid over the character. Its alpha sets how strong it is.</param>
    /// <param name="emphasis">A second colour, which is laid over the tint in the same way.</param>
    /// <param name="outline">The colour of the outline. Null for the usual dark outline.</param>
    public void Paint(float alpha, float vehicleAlpha, Color tint, Color emphasis, Color? outline, bool hasShadow)
    {
        var coat = new Coat(alpha, vehicleAlpha, tint, emphasis, outline, hasShadow);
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
        mesh.SetIngameShadow(_view.Art.Theme);
        mesh.SetShadow(JOVPartedMesh.EShadowType.kIngame);
        return mesh;
    }

    private void Change(JOVMeshCharacter? shape, bool isBubble)
    {
        _shape?.Object.Destroy();
        (_shape, IsBubble, _busy) = (shape, isBubble, 0);
        shape?.Refresh();
        _own?.SetActive(shape == null && !isBubble);
        Mount();
    }

    private void Mount()
    {
        _own?.GetOutVehicle();
        _shape?.GetOutVehicle();
        Vehicle?.SetActive(false);
        (Vehicle, State) = (null, EPlayerAnimState.kNone);
        if (_vehicleId > 0 && !IsOnCloud && !IsBubble)
        {
            Vehicle = FindVehicle(_vehicleId);
            Vehicle.SetActive(true);
            Character?.GetIntoVehicle(Vehicle);
        }
        Paint();
    }

    private JOVMeshVehicle FindVehicle(int id)
    {
        if (_vehicles.TryGetValue(id, out var vehicle))
            return vehicle;
        vehicle = JOVMeshCreator.Instance.CreateVehicle(id);
        vehicle.SetParent(Root);
        vehicle.SetIngameShadow(_view.Art.Theme);
        return _vehicles[id] = vehicle;
    }

    private void Paint()
    {
        Paint(Character, _coat.Alpha, _coat.HasShadow && Vehicle == null);
        Paint(Vehicle, _coat.VehicleAlpha, _coat.HasShadow);
    }

    private void Paint(JOVPartedMesh? mesh, float alpha, bool hasShadow)
    {
        if (mesh == null)
            return;
        mesh.SetAlpha(alpha);
        mesh.SetColor(ShaderProperty.kTintColor, _coat.Tint);
        mesh.SetColor(ShaderProperty.kEmphasizingColor, _coat.Emphasis.WithAlpha(1));
        mesh.SetShaderProperty(ShaderProperty.kEmphasizingPow, _coat.Emphasis.A);
        mesh.DrawOutline(_coat.Outline != null);
        if (_coat.Outline is { } outline)
            mesh.SetColor(ShaderProperty.kOutlineColor, outline);
        mesh.SetShadow(hasShadow ? JOVPartedMesh.EShadowType.kIngame : JOVPartedMesh.EShadowType.kNone);
    }

    private readonly record struct Coat(float Alpha, float VehicleAlpha, Color Tint, Color Emphasis, Color? Outline, bool HasShadow);
}
