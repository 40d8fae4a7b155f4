using System.Numerics;
using Kiv.Client.View.Map;
using Kiv.Client.View.Mesh;
using Kiv.Common;
using Kiv.Engine.Drawing;
using Kiv.Engine.Scene;
using Kiv.Engine.Text;
using Kiv.Simulation.Players;

namespace Kiv.Client.View.Players;

/// <summary>One player on the board.</summary>
public sealed class PlayerView
{
    private const float Size = 1.15f;

    /// <summary>The feet stand this far below the player's position.</summary>
    private static readonly Vector2 Feet = new(0, -0.38f);

    private readonly MatchView _view;
    private readonly Player _player;
    private readonly SceneObject _object;
    private readonly JOVMeshCharacter? _mesh;
    private readonly Sprite? _trapBack = MatchArt.Load("Ingame/bubble/trap_back");
    private readonly Sprite? _trapFront = MatchArt.Load("Ingame/bubble/trap_front");
    private readonly Sprite? _trapShadow = MatchArt.Load("Ingame/bubble/trap_shadow");
    private readonly Sprite? _ring = MatchArt.Load("Ingame/mark/own_ring");
    private readonly Sprite? _arrow = MatchArt.Load("Ingame/mark/own_arrow");
    private readonly Sprite? _sign;
    private readonly TextLayout _name = new() { Align = TextAlign.Center, Style = TextStyle.Default with { Size = 0.21f, Weight = FontWeight.Bold, Outline = 0.03f } };
    private JOVMeshCharacter.EState _pose;

    public PlayerView(MatchView view, Player player)
    {
        (_view, _player) = (view, player);
        _object = new SceneObject($"Player {player.UID}", view.Root);
        _mesh = JOVMeshCreator.Instance.CreateCharacter(player.CharacterType);
        _sign = MatchArt.Load($"Ingame/mark/team_{MatchArt.Team(player.Team)}");
        _name.Text = view.Options.Names.GetValueOrDefault(player.UID, "");
        if (_mesh == null)
            return;
        _mesh.SetParent(_object);
        _mesh.Transform.Scale = new Vector3(Size);
        _mesh.SetTeamColor(MatchArt.Team(player.Team));
        _mesh.SetShadow(JOVPartedMesh.EShadowType.kIngame);
    }

    private Vector2 Position => _player.Position;

    public void Update(float delta)
    {
        var isDead = _player.State is Player.PlayerDeadState;
        _object.ActiveSelf = !isDead;
        if (isDead || _mesh == null)
            return;
        var isTrapped = _player.IsInBalloonState;
        var feet = Position + Feet + new Vector2(0, isTrapped ? 0.1f + Bob : 0);
        _object.Transform.Position = new Vector3(feet, Depth.Walker(Position.Y));
        _mesh.SetCharacterRotation(Quaternion.CreateFromAxisAngle(Vector3.UnitY, float.DegreesToRadians(_player.FacingAngle.Value * 10)));
        var pose = isTrapped ? JOVMeshCharacter.EState.kLock
            : _player.Toward != EDirectionType.kNone ? JOVMeshCharacter.EState.kWalk : JOVMeshCharacter.EState.kStand;
        if (pose != _pose)
            _mesh.PlayAnimation(_pose = pose);
    }

    public void Draw(in Painter painter)
    {
        if (!_object.IsActive)
            return;
        var z = Depth.Walker(Position.Y);
        if (_player.IsInBalloonState)
        {
            var at = Position + new Vector2(0, Bob - 0.1f);
            painter.Put(_trapShadow, Position, z + 0.6f);
            painter.Put(_trapBack, at, z, order: -2);
            painter.Put(_trapFront, at, z, order: 2);
        }
        else if (_player.IsMe)
            painter.Put(_ring, Position + Feet, z + 0.7f);

        var top = Position + new Vector2(0, 0.92f);
        _name.Draw(painter.Renderer, Matrix3x2.CreateTranslation(top + new Vector2(0.08f, 0)), new SortKey(Layers.Default, Depth.Signs, 1), Color.White);
        painter.Put(_sign, top - new Vector2(_name.Size.X / 2 + 0.06f, 0), Depth.Signs);
        if (_player.IsMe)
            painter.Put(_arrow, top + new Vector2(0, 0.3f + 0.05f * MathF.Sin(_view.Time * 6)), Depth.Signs);
    }

    private float Bob => 0.06f * MathF.Sin(_view.Time * MathF.Tau / 1.2f);
}
