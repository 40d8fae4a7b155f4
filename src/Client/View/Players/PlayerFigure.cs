using System.Numerics;
using Kiv.Client.View.Map;
using Kiv.Client.View.Mesh;
using Kiv.Engine.Scene;
using Kiv.Simulation.Movement;
using Kiv.Simulation.Players;
using Kiv.Tables.Characters;

namespace Kiv.Client.View.Players;

/// <summary>The body of a player: its character, turned and animated.</summary>
public sealed class PlayerFigure
{
    /// <summary>Cells that a character is high.</summary>
    private const float Size = 1.15f;

    private readonly Player _player;
    private JOVMeshCharacter? _character;
    private EPlayerAnimState _state;
    private float _busy;

    public PlayerFigure(MatchView view, Player player)
    {
        _player = player;
        Root = new SceneObject($"Player {player.UID}", view.Root);
        ShowCharacter(player.CharacterType);
    }

    public SceneObject Root { get; }

    /// <summary>Plays something to its end before it goes back to walking and standing.</summary>
    public bool IsBusy => _busy > 0;

    public float Scale { get; set; } = 1;

    public void ShowCharacter(int id)
    {
        _character?.Object.Destroy();
        _character = JOVMeshCreator.Instance.CreateCharacter(id);
        if (_character == null)
            return;
        _character.SetParent(Root);
        _character.SetAnimations(JOVMeshCharacter.EAnimationPreset.kIngame);
        _character.SetTeamColor(MatchArt.Team(_player.Team));
        _character.SetShadow(JOVPartedMesh.EShadowType.kIngame);
        (_state, _busy) = (EPlayerAnimState.kNone, 0);
    }

    /// <param name="untilEnd">Nothing but another call interrupts it.</param>
    public void Play(EPlayerAnimState state, bool untilEnd = false)
    {
        if (state == _state && !untilEnd || PlayerAnimStateTable.GetTableRow((int)state) is not { } row)
            return;
        _state = state;
        _busy = 0;
        if (_character == null)
            return;
        var speed = row.IsChangeAnimSpeedByMoveSpeed ? SpeedShare : 1;
        var length = _character.PlayAnimation((JOVMeshCharacter.EState)row.CharacterAnimation, speed);
        if (untilEnd)
            _busy = length;
    }

    public void Update(float delta, Vector3 feet, StFacingAngle facing)
    {
        _busy = MathF.Max(0, _busy - delta);
        Root.Transform.Position = feet;
        if (_character == null)
            return;
        _character.Transform.Scale = new Vector3(Size * Scale);
        _character.SetCharacterRotation(Quaternion.CreateFromAxisAngle(Vector3.UnitY, float.DegreesToRadians(facing.ToAngle())));
    }

    public void SetAlpha(float alpha)
    {
        if (_character != null && _character.Alpha != alpha)
            _character.SetAlpha(alpha);
    }

    private float SpeedShare => 1;
}
