using System.Numerics;
using Kiv.Client.View.Effects;
using Kiv.Client.View.Map;
using Kiv.Common;
using Kiv.Simulation.Movement;
using Kiv.Simulation.Players;
using Kiv.Tables.Characters;

namespace Kiv.Client.View.Players;

/// <summary>One player on the board: figure, bubble when trapped, dust, name.</summary>
public sealed class PlayerView
{
    /// <summary>A popped player stays to be seen for so long.</summary>
    private const float DeadSeconds = 2;

    /// <summary>The feet stand this far below the player's position; in a bubble it floats higher.</summary>
    private static readonly Vector2 Feet = new(0, -0.38f);
    private static readonly Vector2 TrappedFeet = new(0, -0.2f);

    private readonly MatchView _view;
    private readonly PlayerSprites _sprites;
    private readonly PlayerSign _sign;
    private Player.PlayerState? _state;
    private StCellCoord _cell;
    private float _deadFor;

    public PlayerView(MatchView view, Player player, PlayerSprites sprites)
    {
        (_view, Player, _sprites, _cell) = (view, player, sprites, player.TargetCoord);
        Motion = new PlayerMotion(player);
        Figure = new PlayerFigure(view, player);
        _sign = new PlayerSign(view, player, sprites);
        IsHidden = view.Options.StartsHidden;
    }

    public Player Player { get; }
    public PlayerMotion Motion { get; }
    public PlayerFigure Figure { get; }

    /// <summary>Nobody in a bush sees others who are in another, and nobody sees the popped.</summary>
    public bool IsVisible { get; private set; } = true;

    /// <summary>Kept out of the picture by whoever runs the match.</summary>
    public bool IsHidden { get; set; }

    /// <summary>Over the head, where signs and bubbles of speech begin.</summary>
    public Vector2 Head => Motion.Position + new Vector2(0, Motion.Height + PlayerSign.NameY);

    private int Owner => (int)Player.UID;
    private bool IsTrapped => _state is Player.PlayerInBalloonState;
    private bool IsDead => _state is Player.PlayerDeadState;

    public void Show(bool withEffect)
    {
        IsHidden = false;
        if (!withEffect)
            return;
        _view.Effects.PlayOn(EEffect.Spawn, Figure.Root, Owner);
        Figure.Play(EPlayerAnimState.kSpawn, untilEnd: true);
    }

    public void Dispose()
    {
        _view.Effects.StopAll(Owner);
        Figure.Root.Destroy();
    }

    public void Update(float delta)
    {
        if (Player.State is { } state && state != _state)
            Enter(state);
        Motion.Update(delta);
        _deadFor = IsDead ? _deadFor + delta : 0;
        NoticeCell();

        IsVisible = !IsHidden && (!IsDead || _deadFor < DeadSeconds) && (Player.IsMe || _view.Sight.SeesInto(_cell));
        Figure.Root.ActiveSelf = IsVisible;
        Figure.Scale = IsTrapped ? 0.8f : 1;
        var feet = Motion.Position + (IsTrapped ? TrappedFeet + new Vector2(0, Bob) : Feet) + new Vector2(0, Motion.Height);
        Figure.Update(delta, new Vector3(feet, Depth.Walker(Motion.Position.Y)), IsTrapped ? StFacingAngle.Down : Player.FacingAngle);
        if (!IsTrapped && !IsDead && !Figure.IsBusy)
            Figure.Play(Walking());
        KickUpDust(IsVisible && !IsTrapped && !IsDead && Player.Toward != EDirectionType.kNone && Player.CanMove);
        Keep(EEffect.RespawnBarrier, IsVisible && !IsDead && Player.IsSpawnBarrierActive);
    }

    public void Draw(in Painter painter)
    {
        if (!IsVisible)
            return;
        var (at, z) = (Motion.Position, Depth.Walker(Motion.Position.Y));
        if (IsTrapped)
            DrawBubble(painter, at, z);
        else if (Player.IsMe && !IsDead)
            painter.Put(_sprites.Ring, at + Feet, z + 0.7f);
        if (!IsDead)
            _sign.Draw(painter, at + new Vector2(0, Motion.Height + (IsTrapped ? 0.1f : 0)));
    }

    /// <summary>Half of it behind whoever is inside, half in front. Its water sinks while the time in it runs out.</summary>
    private void DrawBubble(in Painter painter, Vector2 at, float z)
    {
        var wobble = 0.03f * MathF.Sin(_view.Time * 5);
        var size = new Vector2(1 + wobble, 1 - wobble);
        var floating = at + new Vector2(0, Bob);
        painter.Put(_sprites.TrapShadow, at, z + 0.6f);
        painter.Put(_sprites.TrapBack, floating, size, z, -2, 0, Engine.Drawing.Look.Plain);
        var captured = Player.CapturedTimeInfo;
        if (captured.TotalDurationInMs > 0)
        {
            var left = Math.Clamp((float)captured.GetTimeLeftInMs(_view.Core.CurrentTimestamp) / captured.TotalDurationInMs, 0, 1);
            painter.PutPart(_sprites.TrapBack, new Rect(-1, -1, 2, 0.6f + 1.28f * left), default, floating, size, z, -1, 0, 0.7f);
        }
        painter.Put(_sprites.TrapFront, floating, size, z, 2, 0, Engine.Drawing.Look.Plain);
    }

    private void Enter(Player.PlayerState state)
    {
        var before = _state;
        _state = state;
        switch (state)
        {
            case Player.PlayerDeadState:
                Motion.Snap();
                _view.Effects.PlayOn(EEffect.OutBubble, Figure.Root, Owner);
                Figure.Play(EPlayerAnimState.kDeath);
                break;
            case Player.PlayerInBalloonState:
                Motion.Snap();
                Figure.Play(EPlayerAnimState.kLock);
                break;
            case Player.PlayerOutBalloonState:
                _view.Effects.PlayOn(EEffect.OutBubble, Figure.Root, Owner);
                Figure.Play(EPlayerAnimState.kEscape, untilEnd: true);
                break;
            case Player.PlayerWarpReadyState:
                Figure.Play(EPlayerAnimState.kPortal);
                _view.Effects.PlayOn(EEffect.WarpReady, Figure.Root, Owner);
                break;
            case Player.PlayerSpawnState when before != null:
            case Player.PlayerRespawnState:
                Motion.Snap();
                _view.Effects.PlayOn(EEffect.Spawn, Figure.Root, Owner);
                Figure.Play(EPlayerAnimState.kSpawn, untilEnd: true);
                break;
        }
        if (before is Player.PlayerWarpReadyState)
            _view.Effects.Stop(EEffect.WarpReady, Owner);
    }

    private EPlayerAnimState Walking() =>
        Player.Toward != EDirectionType.kNone && Player.CanMove ? EPlayerAnimState.kWalk : EPlayerAnimState.kStand;

    private void NoticeCell()
    {
        var cell = new StCellCoord(Motion.Position);
        if (cell == _cell)
            return;
        _view.Objects.Rustle(_cell);
        _view.Objects.Rustle(cell);
        _cell = cell;
    }

    private void KickUpDust(bool walks)
    {
        Keep(EEffect.Footdust, walks && !Player.IsSaveBonusActive);
        Keep(EEffect.SaveBonusDust, walks && Player.IsSaveBonusActive);
    }

    /// <summary>Plays an effect once where the player is.</summary>
    public void PlayEffect(EEffect effect) => _view.Effects.PlayOn(effect, Figure.Root, Owner);

    /// <summary>Plays an endless effect as long as it is wanted.</summary>
    public void Keep(EEffect effect, bool wanted)
    {
        if (wanted == _view.Effects.IsPlaying(effect, Owner))
            return;
        if (wanted)
            _view.Effects.PlayOn(effect, Figure.Root, Owner);
        else
            _view.Effects.Stop(effect, Owner);
    }

    private float Bob => 0.06f * MathF.Sin(_view.Time * MathF.Tau / 1.2f + Player.UID);
}
