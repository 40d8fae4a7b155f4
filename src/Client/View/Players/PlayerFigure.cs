using System.Numerics;
using Kiv.Client.View.Map;
using Kiv.Client.View.Mesh;
using Kiv.Common;
using Kiv.Engine.Scene;
using Kiv.Simulation.Movement;
using Kiv.Simulation.Players;
using Kiv.Tables.Characters;
using Kiv.Tables.Match;
using static Kiv.Client.View.Mesh.JOVMeshShaderProvider;

namespace Kiv.Client.View.Players;

/// <summary>The body of a player: its character or the one it was turned into, and what it rides.</summary>
public sealed class PlayerFigure
{
    /// <summary>Cells that a character is high.</summary>
    private const float Size = 1.15f;

    /// <summary>Characters have numbers from here on; below them a shape is a bubble.</summary>
    private const int FirstCharacter = 1;

    private readonly Player _player;
    private readonly string _theme;
    private readonly JOVMeshCharacter? _own;
    private readonly Dictionary<int, JOVMeshVehicle> _vehicles = [];
    private JOVMeshCharacter? _shape;
    private JOVMeshVehicle? _vehicle;
    private EPlayerAnimState _state;
    private float _busy;
    private float _alpha = 1;
    private Color _tint = Color.White.WithAlpha(0);

    public PlayerFigure(MatchView view, Player player)
    {
        (_player, _theme) = (player, view.Art.Theme);
        Root = new SceneObject($"Player {player.UID}", view.Root);
        _own = Create(player.CharacterType);
    }

    public SceneObject Root { get; }

    /// <summary>Plays something to its end before it goes back to walking and standing.</summary>
    public bool IsBusy => _busy > 0;

    /// <summary>The player has become a bubble: nothing of its character is seen.</summary>
    public bool IsBubble { get; private set; }

    public float Scale { get; set; } = 1;

    /// <summary>The last state asked for.</summary>
    public EPlayerAnimState State => _state;

    private JOVMeshCharacter? Character => _shape ?? _own;

    /// <param name="untilEnd">Nothing but another call interrupts it.</param>
    public void Play(EPlayerAnimState state, bool untilEnd = false)
    {
        if (state == EPlayerAnimState.kNone || state == _state && !untilEnd || PlayerAnimStateTable.GetTableRow((int)state) is not { } row)
            return;
        _state = state;
        var speed = row.IsChangeAnimSpeedByMoveSpeed ? _player.Speed / MathF.Max(0.1f, _player.GetGameData().GetUserSpeed(_player.MinSpeedLevel)) : 1;
        var rider = _vehicle == null ? row.CharacterAnimation : row.RidingCharacterAnimation;
        var length = Character?.PlayAnimation((JOVMeshCharacter.EState)rider, speed) ?? 0;
        if (_vehicle != null && _vehicle.PlayAnimation((JOVMeshVehicle.EState)row.VehicleAnimation) is var ridden && row.MainIsVehicleState)
            length = ridden;
        _busy = untilEnd ? length : 0;
    }

    public void Interrupt() => _busy = 0;

    /// <summary>Mounts the vehicle of that row, or gets off.</summary>
    public void Ride(int vehicleId)
    {
        if (_vehicle != null)
        {
            Character?.GetOutVehicle();
            Character?.SetShadow(JOVPartedMesh.EShadowType.kIngame);
            _vehicle.SetActive(false);
            _vehicle = null;
        }
        _state = EPlayerAnimState.kNone;
        if (vehicleId <= 0)
            return;
        if (!_vehicles.TryGetValue(vehicleId, out _vehicle))
        {
            _vehicles[vehicleId] = _vehicle = JOVMeshCreator.Instance.CreateVehicle(vehicleId);
            _vehicle.SetParent(Root);
            _vehicle.SetIngameShadow(_theme);
        }
        _vehicle.SetActive(true);
        Character?.GetIntoVehicle(_vehicle);
        Paint();
    }

    /// <summary>Another character, or a bubble. The own one waits until <see cref="TurnBack"/>.</summary>
    public void TurnInto(int shape)
    {
        TurnBack();
        IsBubble = shape < FirstCharacter;
        _shape = IsBubble ? null : Create(shape);
        _own?.SetActive(_shape == null && !IsBubble);
        Paint();
    }

    public bool TurnBack()
    {
        if (_shape == null && !IsBubble)
            return false;
        _shape?.Object.Destroy();
        (_shape, IsBubble, _state, _busy) = (null, false, EPlayerAnimState.kNone, 0);
        _own?.SetActive(true);
        Paint();
        return true;
    }

    public void Update(float delta, Vector3 feet, StFacingAngle facing)
    {
        _busy = MathF.Max(0, _busy - delta);
        Root.Transform.Position = feet;
        if (Character == null)
            return;
        Character.Transform.Scale = new Vector3(Size * Scale);
        if (_vehicle != null)
            _vehicle.Transform.Scale = new Vector3(Scale);
        Character.SetCharacterRotation(Quaternion.CreateFromAxisAngle(Vector3.UnitY, float.DegreesToRadians(facing.ToAngle())));
    }

    public void SetAlpha(float alpha)
    {
        if (_alpha == alpha)
            return;
        _alpha = alpha;
        Paint();
    }

    /// <param name="tint">Laid over the figure as strongly as its alpha.</param>
    public void SetTint(Color tint)
    {
        if (_tint == tint)
            return;
        _tint = tint;
        Paint();
    }

    private JOVMeshCharacter? Create(int characterId)
    {
        if (JOVMeshCreator.Instance.CreateCharacter(characterId) is not { } mesh)
            return null;
        mesh.SetParent(Root);
        mesh.SetAnimations(JOVMeshCharacter.EAnimationPreset.kIngame);
        mesh.SetTeamColor(MatchArt.Team(_player.Team));
        mesh.SetShadow(JOVPartedMesh.EShadowType.kIngame);
        _state = EPlayerAnimState.kNone;
        return mesh;
    }

    private void Paint()
    {
        Paint(Character);
        Paint(_vehicle);
    }

    private void Paint(JOVPartedMesh? mesh)
    {
        if (mesh == null)
            return;
        mesh.SetAlpha(_alpha);
        mesh.SetColor(ShaderProperty.kTintColor, _tint);
    }
}
